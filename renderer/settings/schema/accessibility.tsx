/*
 * Declares the settings section for custom team and driver colors. A row supplies the title,
 * keywords and config key, and the editor follows as a custom entry of its own instead of being
 * that row's input.
 */
import AccessibilityNew from '@mui/icons-material/AccessibilityNew'
import { ColorCustomizationList } from '../editors/colors/ColorCustomizationList.tsx'
import type { SettingsSection } from '../engine/nodes.ts'
import { row } from './rows.tsx'

/**
 * The Appearance section has a shortcut row that points at the id "color-customizations", so
 * renaming the id here needs the same change there.
 */
export const accessibilitySection: SettingsSection = {
  id: 'accessibility',
  title: 'Accessibility',
  description: 'Custom colors for teams and drivers',
  icon: <AccessibilityNew fontSize="small" />,
  settings: [
    row({
      id: 'color-customizations',
      title: 'Color customizations',
      description:
        "If you have a color vision deficiency, or you'd like a different color to represent a team, you can customize the colors used in the app",
      keywords: ['color', 'colour', 'color blind', 'team colors'],
      configKeys: ['colorCustomizations'],
    }),
    { type: 'custom', children: <ColorCustomizationList /> },
  ],
}
