/*
 * Shows the matching settings in groups, each under breadcrumbs that lead to its section or
 * subgroup, or a note when nothing matches. The rows come from SettingsBlocks, which gets the
 * search words but no section id, so no heading anchors appear among the results.
 */
import SearchOff from '@mui/icons-material/SearchOff'
import Box from '@mui/material/Box'
import Breadcrumbs from '@mui/material/Breadcrumbs'
import Link from '@mui/material/Link'
import Typography from '@mui/material/Typography'
import { memo, type PropsWithChildren } from 'react'
import type { SearchResultGroup } from './engine/search.ts'
import { Highlights } from './marks.tsx'
import { SettingsBlocks } from './SettingsBlocks.tsx'

interface SettingsSearchResultsProps {
  query: string
  words: readonly string[]
  groups: readonly SearchResultGroup[]
  onSelectSection: (sectionId: string) => void
  onSelectSubgroup: (sectionId: string, subgroupId: string) => void
}

/** Groups out of view are not laid out, which keeps typing fluent when nearly everything matches. */
const GROUP_STYLE = {
  contentVisibility: 'auto',
  containIntrinsicHeight: 'auto 300px',
  mt: 4,
  '&:first-of-type': { mt: 1 },
}

/**
 * The body passes the deferred query, memoized words and groups, and stable callbacks. The memo
 * can thus skip the render that a keystroke causes before the deferred query catches up.
 */
export const SettingsSearchResults = memo(function SettingsSearchResults(
  props: SettingsSearchResultsProps,
) {
  const { query, words, groups, onSelectSection, onSelectSubgroup } = props
  if (groups.length === 0) return <NoResults query={query} />

  return (
    <Highlights aria-label="Search results">
      {groups.map(({ section, subgroup, settings }) => {
        // One section and subgroup can yield both a group of shortcuts and a group of other
        // settings. The flag is part of the key to tell the two apart.
        const isShortcut = settings.some((node) => node.type === 'setting' && node.shortcutTo)
        return (
          <Box key={`${section.id}/${subgroup?.id}/${isShortcut}`} sx={GROUP_STYLE}>
            <Breadcrumbs separator="›" sx={{ mb: 1 }}>
              <Crumb onClick={() => onSelectSection(section.id)}>{section.title}</Crumb>
              {subgroup && (
                <Crumb onClick={() => onSelectSubgroup(section.id, subgroup.id)}>
                  {subgroup.title}
                </Crumb>
              )}
            </Breadcrumbs>
            <SettingsBlocks nodes={settings} highlightWords={words} />
          </Box>
        )
      })}
    </Highlights>
  )
})

/**
 * Rendered as a button, because it changes the state of the dialog and has no address to link to.
 */
function Crumb(props: PropsWithChildren<{ onClick: () => void }>) {
  return (
    <Link
      component="button"
      underline="hover"
      variant="body1"
      sx={{
        fontWeight: 600,
        verticalAlign: 'baseline',
        '&.Mui-focusVisible': { outlineOffset: -1 },
      }}
      {...props}
    />
  )
}

/**
 * A long query without spaces may break at any point, so it can't widen the page.
 */
function NoResults({ query }: { query: string }) {
  return (
    <Box sx={{ my: 8, textAlign: 'center', overflowWrap: 'anywhere' }}>
      <SearchOff color="disabled" sx={{ fontSize: 48 }} />
      <Typography variant="h5" component="h2" gutterBottom>
        No settings match “{query.trim()}”
      </Typography>
      <Typography color="textSecondary">Try a different or shorter word.</Typography>
    </Box>
  )
}
