/*
 * Lays out the settings side column: the parent's search field on top, a scrolling list of
 * sections in the middle and the version line fixed below it. The parent holds the selection, so
 * clicks go up through callbacks and come back as props. Each section item works out its own
 * subgroups from the config and unfolds them under its button only while it is selected.
 */
import Box from '@mui/material/Box'
import Collapse from '@mui/material/Collapse'
import Divider from '@mui/material/Divider'
import ListItemButton from '@mui/material/ListItemButton'
import ListItemIcon from '@mui/material/ListItemIcon'
import { alpha, styled } from '@mui/material/styles'
import { Fragment, memo, type ReactNode } from 'react'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { type SettingsSection, visibleSubgroups } from '../engine/nodes.ts'
import { ChangedDot } from '../marks.tsx'
import type { SectionNavigationProps } from './SettingsSectionTabs.tsx'
import { SettingsSubgroupNav } from './SettingsSubgroupNav.tsx'
import { SettingsVersionLine } from './SettingsVersionLine.tsx'

interface SubgroupNavigationProps {
  activeSubgroupId?: string
  /**
   * Takes both ids. The nested list reports just the subgroup id, and the section item adds its
   * own section id before passing it on.
   */
  onSelectSubgroup: (sectionId: string, subgroupId: string) => void
}

interface SettingsSideNavProps extends SectionNavigationProps, SubgroupNavigationProps {
  searchField: ReactNode
}

const Aside = styled('aside')(({ theme: { palette } }) => ({
  display: 'flex',
  flexDirection: 'column',
  flex: 'none',
  width: 272,
  borderRight: `1px solid ${palette.mode === 'dark' ? palette.divider : palette.grey[300]}`,
  backgroundColor:
    palette.mode === 'dark' ? alpha(palette.background.default, 0.6) : palette.action.hover,
}))

/**
 * MUI gives a selected button separate hover and focus backgrounds under these longer selectors,
 * so they are repeated here to keep one background in all three states. The negative offset equals
 * the outline's width, which draws the focus ring inside the button's edge.
 */
const SectionButton = styled(ListItemButton)(
  ({ theme: { palette, shape, spacing, typography } }) => ({
    ...typography.body1,
    marginBottom: 2,
    padding: spacing(1, 1.5),
    borderRadius: shape.borderRadius,
    color: palette.text.secondary,
    '&:hover': { color: palette.text.primary },
    '&.Mui-focusVisible': {
      outline: `2px solid ${palette.primary.main}`,
      outlineOffset: -2,
      backgroundColor: 'transparent',
    },
    '&.Mui-selected, &.Mui-selected:hover, &.Mui-selected.Mui-focusVisible': {
      color: palette.text.primary,
      fontWeight: 500,
      backgroundColor: palette.mode === 'dark' ? palette.action.selected : 'rgba(0, 0, 0, 0.1)',
    },
  }),
)

export function SettingsSideNav(props: SettingsSideNavProps) {
  const { sections, selectedId, changedIds, activeSubgroupId, searchField } = props
  // A divider goes wherever a section's group differs from the one before it, so sections of one
  // group must be neighbours: the groups undefined, undefined, system give one divider, before the
  // third. Unselected items get undefined instead of the active subgroup id, so scrolling between
  // subgroups changes the props of the selected item alone.
  return (
    <Aside>
      <Box sx={{ p: 2, pb: 1.5 }}>{searchField}</Box>
      <Box
        component="nav"
        aria-label="Settings sections"
        sx={{ flex: 1, overflowY: 'auto', px: 1, pb: 1 }}
      >
        {sections.map((section, index) => (
          <Fragment key={section.id}>
            {index > 0 && section.group !== sections[index - 1]?.group && <Divider sx={{ m: 1 }} />}
            <SettingsNavItem
              section={section}
              isSelected={section.id === selectedId}
              isChanged={changedIds.has(section.id)}
              activeSubgroupId={section.id === selectedId ? activeSubgroupId : undefined}
              onSelectSection={props.onSelectSection}
              onSelectSubgroup={props.onSelectSubgroup}
            />
          </Fragment>
        ))}
      </Box>
      <Box sx={{ px: 1, py: 1, borderTop: 1, borderColor: 'divider' }}>
        <SettingsVersionLine />
      </Box>
    </Aside>
  )
}

interface SettingsNavItemProps extends SubgroupNavigationProps {
  section: SettingsSection
  isSelected: boolean
  isChanged: boolean
  onSelectSection: (sectionId: string) => void
}

/**
 * The memo compares props shallowly, so it saves work only while the parent passes the same
 * section objects and callbacks from one render to the next.
 */
const SettingsNavItem = memo(function SettingsNavItem(props: SettingsNavItemProps) {
  const { section, isSelected, isChanged, activeSubgroupId, onSelectSection, onSelectSubgroup } =
    props
  // Decides both whether the panel opens and what it lists. A selected section with no subgroups
  // keeps its panel closed, and a panel that closes leaves the DOM once its 180 ms transition
  // ends.
  const subgroups = visibleSubgroups(section, useConfig().config)
  return (
    <>
      <SectionButton
        selected={isSelected}
        aria-current={isSelected ? 'page' : undefined}
        onClick={() => onSelectSection(section.id)}
      >
        <ListItemIcon sx={{ minWidth: 36, color: 'inherit' }}>{section.icon}</ListItemIcon>
        <span style={{ flex: 1 }}>{section.title}</span>
        {isChanged && <ChangedDot />}
      </SectionButton>
      <Collapse in={isSelected && subgroups.length > 0} timeout={180} unmountOnExit>
        <SettingsSubgroupNav
          subgroups={subgroups}
          activeId={activeSubgroupId}
          onSelect={(subgroupId) => onSelectSubgroup(section.id, subgroupId)}
        />
      </Collapse>
    </>
  )
})
