/*
 * Draws the settings sections as a horizontally scrolling tab strip. The parent owns the
 * selection: a click only reports the section id through the callback, and the strip moves once a
 * new selected id comes back as a prop. The props shape is shared with the side navigation, which
 * extends it.
 */
import Box from '@mui/material/Box'
import Tab from '@mui/material/Tab'
import Tabs from '@mui/material/Tabs'
import type { SettingsSchema } from '../engine/nodes.ts'
import { ChangedDot } from '../marks.tsx'

export interface SectionNavigationProps {
  sections: SettingsSchema
  /** Absent while search results are shown. */
  selectedId?: string
  changedIds: ReadonlySet<string>
  onSelectSection: (sectionId: string) => void
}

export function SettingsSectionTabs({
  sections,
  selectedId,
  changedIds,
  onSelectSection,
}: SectionNavigationProps) {
  // MUI Tabs takes false, not undefined, to mean that no tab is selected, so an absent id is
  // turned into false.
  return (
    <Box
      component="nav"
      aria-label="Settings sections"
      sx={{ mb: 3, borderBottom: 1, borderColor: 'divider' }}
    >
      <Tabs
        value={selectedId ?? false}
        onChange={(_event, sectionId) => onSelectSection(sectionId)}
        variant="scrollable"
        scrollButtons="auto"
        allowScrollButtonsMobile
        sx={{ '& .MuiTabs-scrollButtons.Mui-disabled': { display: 'none' } }}
      >
        {sections.map(({ id, icon, title }) => (
          <Tab
            key={id}
            value={id}
            sx={{ flexDirection: 'row', gap: 1, minHeight: 48, textTransform: 'none' }}
            label={
              <>
                {icon}
                {title}
                {changedIds.has(id) && <ChangedDot />}
              </>
            }
          />
        ))}
      </Tabs>
    </Box>
  )
}
