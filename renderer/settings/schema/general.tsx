/*
 * Declares the General settings section: units and time format, audio language order, update
 * channel and FIA document summaries. Simple settings use the switch and choice helpers, which
 * take the config key as first argument. Settings that need a richer editor use a plain row with
 * its own input and name their key in configKeys.
 */
import Tune from '@mui/icons-material/Tune'
import { FiaDocumentAnalysisEnabledSwitch } from '../../components/content/FiaDocumentAnalysisEnabledSwitch.tsx'
import { AudioLanguageOrder } from '../editors/AudioLanguageOrder.tsx'
import { RichChoiceList } from '../editors/choices.tsx'
import type { SettingsSection } from '../engine/nodes.ts'
import { choiceRow, row, subgroup, switchRow } from './rows.tsx'

/**
 * British is the mixed case: it shares mph with imperial, but meters and Celsius with metric. The
 * long labels spell this out, so keep them in step if what a unit system covers changes.
 */
const UNIT_OPTIONS = [
  { value: 'metric', label: 'Metric', longLabel: 'Metric (km/h, meters, Celsius)' },
  { value: 'imperial', label: 'Imperial', longLabel: 'Imperial (mph, feet, Fahrenheit)' },
  { value: 'british', label: 'British', longLabel: 'British (mph, meters, Celsius)' },
] as const

/**
 * The version line under the side navigation prints the stored value, so a user on the beta
 * channel sees "beta" there and not the label from this list.
 */
const UPDATE_CHANNEL_OPTIONS = [
  { value: 'stable', label: 'Stable channel' },
  { value: 'beta', label: 'Beta channel' },
] as const

/**
 * The audio language and FIA inputs take no props, so nothing in this section ties them to their
 * row's configKeys. If either component moves to another config key, change the entry here too.
 * The units row passes its key to both the row and the choice list, and the two must stay the
 * same.
 */
export const generalSection: SettingsSection = {
  id: 'general',
  title: 'General',
  description: 'Units, time, audio language, updates and FIA documents',
  icon: <Tune fontSize="small" />,
  settings: [
    subgroup('region', 'Region and language', [
      row({
        id: 'units',
        title: 'Units',
        description: 'Changes how speeds, distances and weights are shown',
        keywords: ['metric', 'imperial', 'km/h', 'mph'],
        configKeys: ['units'],
        input: <RichChoiceList configKey="units" options={UNIT_OPTIONS} />,
      }),
      switchRow('use12HourTime', {
        id: '12-hour-clock',
        title: 'Use 12-hour clock',
        description: 'If enabled, times will be shown in 12-hour format instead of 24-hour format',
        keywords: ['am pm', 'time format'],
      }),
      row({
        id: 'audio-language',
        title: 'Preferred audio language',
        description:
          'Drag the languages into the order you want. Each stream plays in the first language on this list that it has',
        keywords: ['commentary', 'sound', 'order', 'drag'],
        configKeys: ['audioTrackLanguagePriority'],
        input: <AudioLanguageOrder />,
      }),
    ]),
    subgroup('updates', 'Updates', [
      choiceRow('updateChannel', UPDATE_CHANNEL_OPTIONS, {
        id: 'update-channel',
        title: 'Update channel',
        description:
          "You can use this to switch between the stable and beta channels. The beta channel will receive updates more frequently, but may be less stable. If you update to a beta version, switching back won't automatically update you to the latest stable version",
        keywords: ['version', 'release'],
      }),
    ]),
    subgroup('fia-documents', 'FIA documents', [
      row({
        id: 'fia-document-analysis',
        title: 'AI FIA document analysis',
        description:
          'Enabled by default, shows AI-generated summaries of FIA documents, which may contain factual inaccuracies. You can disable this if you prefer to read the documents yourself',
        keywords: ['summary', 'decisions', 'stewards'],
        configKeys: ['fiaDocumentAnalysisEnabled'],
        input: <FiaDocumentAnalysisEnabledSwitch />,
      }),
    ]),
  ],
}
