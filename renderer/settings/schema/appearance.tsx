/*
 * Builds the Appearance settings section, covering the theme, windows and the home page. It is a
 * function of the platform, where the sibling sections are constants, because one window row
 * exists only on some platforms and its description differs between them. The option lists and
 * platform notes are constants kept outside the function, so they keep their identity between
 * calls.
 */
import PaletteOutlined from '@mui/icons-material/PaletteOutlined'
import { ScheduleTab } from '../../../shared/config/enumerations.ts'
import { OpenColorCustomizationsButton } from '../editors/buttons.tsx'
import { RichChoiceList } from '../editors/choices.tsx'
import { ColorThemeSwitch } from '../editors/switches.tsx'
import type { SettingsSection } from '../engine/nodes.ts'
import { choiceRow, row, subgroup, switchRow } from './rows.tsx'

/**
 * The values are what gets stored and the labels are only shown, so a label can be reworded
 * without touching saved settings. Without "as const" each value would widen to string and type
 * checking would lose the exact names.
 */
const ALWAYS_ON_TOP_LEVEL_OPTIONS = [
  {
    value: 'floating',
    label: 'Floating',
    longLabel: 'Floating (on top of other windows, but behind the task bar/Dock)',
  },
  {
    value: 'pop-up-menu',
    label: 'Popup-menu',
    longLabel: 'Popup-menu (on top of other windows and task bar/Dock)',
  },
] as const

/**
 * Written out by hand, so a tab added to the enumeration doesn't appear here until it gets an
 * entry with a label.
 */
const SCHEDULE_TAB_LABELS = [
  { value: ScheduleTab.FORMULA_1, label: 'Formula 1' },
  { value: ScheduleTab.FORMULA_2, label: 'Formula 2' },
  { value: ScheduleTab.FORMULA_3, label: 'Formula 3' },
  { value: ScheduleTab.F1_ACADEMY, label: 'F1 Academy' },
  { value: ScheduleTab.PORSCHE, label: 'Porsche' },
  { value: ScheduleTab.ALL, label: 'All' },
] as const

/**
 * Doubles as the list of platforms that offer the square corners row: one without a note, such as
 * linux, gets no row. Each note is placed in the middle of the description with a full stop added
 * after it, so write it without one.
 */
const SQUARE_CORNERS_BY_PLATFORM: Readonly<Record<string, string>> = {
  darwin: 'Fullscreen then fills the screen in place instead of moving to its own Space',
  win32: 'Windows 10 already has square corners',
}

export function appearanceSection(platform: string): SettingsSection {
  // Undefined for a platform without a note. The conditional spread below then adds an empty
  // array, so the row is left out with no hole in the list. For win32 the description reads "…
  // meet without gaps. Windows 10 already has square corners. Applies to player windows …".
  const cornersNote = SQUARE_CORNERS_BY_PLATFORM[platform]
  // The color customizations row here is a shortcut. It names the Accessibility row in shortcutTo,
  // has an id of its own so the two don't clash, and lists no config keys because the setting
  // belongs to the other row. The always on top row passes its key twice, to the row and to its
  // choice list, and both must name the same setting.
  return {
    id: 'appearance',
    title: 'Appearance',
    description: 'The color theme, windows and what the home page shows',
    icon: <PaletteOutlined fontSize="small" />,
    settings: [
      subgroup('theme', 'Theme', [
        row({
          id: 'color-theme',
          title: 'Color theme',
          description: 'Toggle between light and dark mode',
          keywords: ['dark mode', 'light mode', 'colour theme'],
          configKeys: ['colorTheme'],
          input: <ColorThemeSwitch />,
        }),
        row({
          id: 'color-customizations-shortcut',
          title: 'Color customizations',
          description:
            "Change the colors used for teams and drivers. They're set up under Accessibility",
          keywords: ['colour', 'team colors', 'color blind'],
          shortcutTo: 'color-customizations',
          input: <OpenColorCustomizationsButton />,
        }),
        switchRow('disableBackgroundBlur', {
          id: 'disable-blur',
          title: 'Disable background blur',
          description:
            "In some cases the app uses background blur to make overlays more readable. If your computer can't handle it, you can disable it here",
          keywords: ['performance', 'transparency'],
        }),
      ]),
      subgroup('windows', 'Windows', [
        row({
          id: 'always-on-top-level',
          title: 'Always on top level',
          description:
            'Determines if the window should appear below or above the Dock/taskbar when always on top is enabled',
          keywords: ['pin', 'float', 'dock', 'taskbar'],
          configKeys: ['alwaysOnTopLevel'],
          input: (
            <RichChoiceList configKey="alwaysOnTopLevel" options={ALWAYS_ON_TOP_LEVEL_OPTIONS} />
          ),
        }),
        ...(cornersNote
          ? [
              switchRow('squarePlayerCorners', {
                id: 'square-player-corners',
                title: 'Square player window corners',
                description: `Gives player windows square corners, so players tiled next to each other meet without gaps. ${cornersNote}. Applies to player windows you open after changing this`,
                keywords: ['rounded', 'gaps', 'tiling', 'fullscreen'],
              }),
            ]
          : []),
      ]),
      subgroup('homepage', 'Home page', [
        switchRow('hideDisclaimer', {
          id: 'hide-legal-disclaimer',
          title: 'Hide legal disclaimer',
          description: 'Hides the legal disclaimer in the footer',
        }),
        switchRow('hideHomepageHero', {
          id: 'hide-homepage-banner',
          title: 'Hide homepage banner',
          description: 'Hides the welcome banner on the homepage',
          keywords: ['hero'],
        }),
        switchRow('homepageScheduleDefaultCollapsed', {
          id: 'collapse-schedule',
          title: 'Collapse the schedule on the homepage by default',
          description: 'If there is a schedule, turning this on shows it collapsed by default',
          keywords: ['calendar', 'sessions'],
        }),
        choiceRow('scheduleDefaultTab', SCHEDULE_TAB_LABELS, {
          id: 'default-schedule-tab',
          title: 'Default schedule tab',
          description: 'Open this tab of the schedule by default (if it exists)',
          keywords: ['calendar', 'sessions'],
        }),
      ]),
    ],
  }
}
