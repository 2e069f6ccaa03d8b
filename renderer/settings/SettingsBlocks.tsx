/*
 * Lays out a list of setting nodes as outlined cards, both for a whole section and for a group of
 * search results. toBlocks first cuts the flat list into blocks and drops the subgroups that the
 * current config hides. SettingsBlocks then renders a card for each block, under a heading when
 * the block comes from a subgroup. SectionView does this for one section and hands down its id,
 * from which the heading anchors are built.
 */
import Paper from '@mui/material/Paper'
import { styled } from '@mui/material/styles'
import Typography from '@mui/material/Typography'
import { Fragment, memo } from 'react'
import type { Config } from '../../shared/config/config.ts'
import { useConfig } from '../main_window/kit/useConfig.tsx'
import {
  isSubgroupVisible,
  type RowNode,
  type SettingsNode,
  type SettingsSection,
  type SettingsSubgroup,
  subgroupAnchorId,
} from './engine/nodes.ts'
import { ExperimentalBadge } from './marks.tsx'
import { SettingRow } from './SettingRow.tsx'

interface SettingsBlocksProps {
  nodes: readonly SettingsNode[]
  /** Without it the headings carry no anchors. */
  sectionId?: string
  highlightWords?: readonly string[]
}

interface Block {
  readonly subgroup?: SettingsSubgroup
  readonly rows: readonly RowNode[]
}

const Card = styled(Paper)(({ theme }) => ({
  container: 'settings-block / inline-size',
  overflow: 'clip',
  ...(theme.palette.mode === 'dark' && { backgroundColor: 'transparent' }),
}))

export const SectionView = memo(function SectionView({ section }: { section: SettingsSection }) {
  return (
    <section aria-label={section.title}>
      <SettingsBlocks nodes={section.settings} sectionId={section.id} />
    </section>
  )
})

/** A card for each visible subgroup, and one for each run of rows between subgroups. */
export function SettingsBlocks({ nodes, sectionId, highlightWords }: SettingsBlocksProps) {
  const { config } = useConfig()
  // The index counts the blocks that are shown, so a hidden subgroup at the top leaves no gap
  // above the first card. A run of rows has no id and takes its index as key.
  return toBlocks(nodes, config).map(({ subgroup, rows }, index) => (
    <Fragment key={subgroup?.id ?? index}>
      {subgroup && (
        <SubgroupHeading
          id={sectionId && subgroupAnchorId(sectionId, subgroup.id)}
          title={subgroup.title}
          experimental={subgroup.experimental}
          first={index === 0}
        />
      )}
      <Card variant="outlined" sx={subgroup || index === 0 ? undefined : { mt: 2 }}>
        {rows.map((row, rowIndex) =>
          row.type === 'setting' ? (
            <SettingRow key={row.id} setting={row} highlightWords={highlightWords} />
          ) : (
            // biome-ignore lint/suspicious/noArrayIndexKey: A custom row has no id.
            <Fragment key={rowIndex}>{row.children}</Fragment>
          ),
        )}
      </Card>
    </Fragment>
  ))
}

interface SubgroupHeadingProps {
  id?: string
  title: string
  experimental?: boolean
  first: boolean
}

function SubgroupHeading({ id, title, experimental, first }: SubgroupHeadingProps) {
  return (
    <Typography
      id={id}
      variant="h5"
      component="h3"
      sx={{ mt: first ? 0 : 4, mb: 1, fontSize: 16, scrollMarginTop: 16 }}
    >
      {title} {experimental && <ExperimentalBadge />}
    </Typography>
  )
}

/**
 * For the nodes a, b, subgroup S, c the result is three blocks: [a, b], S with its own rows, and
 * [c].
 */
function toBlocks(nodes: readonly SettingsNode[], config: Config): Block[] {
  const blocks: Block[] = []
  let run: RowNode[] = []
  for (const node of nodes) {
    if (node.type === 'subgroup') {
      // Even a hidden subgroup ends the run, so the rows before and after it land in separate
      // cards.
      run = []
      if (isSubgroupVisible(node, config)) blocks.push({ subgroup: node, rows: node.settings })
    } else {
      // The block holds the same array as `run`, so the rows pushed later show up in the block
      // already in the list. The push must come after this length check, or no block would ever be
      // added.
      if (run.length === 0) blocks.push({ rows: run })
      run.push(node)
    }
  }
  return blocks
}
