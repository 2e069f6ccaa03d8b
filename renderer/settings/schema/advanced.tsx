/*
 * Declares the Advanced settings section as data: performance switches, access to the local API,
 * troubleshooting and resets. The switch rows name the config key they edit as their first
 * argument, while the other rows bring an input component of their own and list no config keys.
 * The subgroups give the section its inner headings, and their ids are what the side navigation
 * reports when one is clicked. Reading and writing the config is left to the row helpers and the
 * input components.
 */
import BuildOutlined from '@mui/icons-material/BuildOutlined'
import { ResetWidevineButton, RestoreDefaultsButton } from '../editors/buttons.tsx'
import { ApiBaseUrlField } from '../editors/textFields.tsx'
import type { SettingsSection } from '../engine/nodes.ts'
import { row, subgroup, switchRow } from './rows.tsx'

/**
 * The group places this section with the debug section, which also uses "system". The side
 * navigation draws a divider where the group changes, so the two share one block as long as they
 * stay next to each other. A row's id and its config key are separate names:
 * "high-performance-gpu" edits forceHighPerformanceGPU, so changing one doesn't change the other.
 * The need to restart is told only in the description texts, so keep it there when rewording them.
 * Resetting Widevine and restoring defaults are actions, not stored values, which is why their
 * inputs are buttons.
 */
export const advancedSection: SettingsSection = {
  id: 'advanced',
  group: 'system',
  title: 'Advanced',
  description: 'Performance, the local API, troubleshooting and resets',
  icon: <BuildOutlined fontSize="small" />,
  settings: [
    subgroup('performance', 'Performance', [
      switchRow('hardwareAcceleration', {
        id: 'hardware-acceleration',
        title: 'Use hardware acceleration',
        description:
          'Toggle on or off hardware acceleration and GPU rendering (requires restart). When disabled, player windows will have content protection turned on so they cannot be captured or streamed, to avoid abuse. Depending on your setup, disabling this may improve or worsen performance. This may break DRM',
        keywords: ['gpu', 'graphics', 'lag'],
      }),
      switchRow('hardwareAcceleratedVideoDecode', {
        id: 'hardware-video-decoding',
        title: 'Use hardware-accelerated video decoding',
        description:
          'Toggle on or off hardware-accelerated video decoding (requires restart). Depending on your setup, disabling this may improve or worsen performance',
        keywords: ['gpu', 'decoder', 'lag'],
      }),
      switchRow('forceHighPerformanceGPU', {
        id: 'high-performance-gpu',
        title: 'Force high-performance GPU',
        description:
          'Forces the app to use the high-performance GPU on multi-GPU systems (requires restart, works only on macOS). When left off, your OS will decide which GPU to use',
        keywords: ['graphics', 'discrete', 'mac'],
      }),
    ]),
    subgroup('api', 'API', [
      row({
        id: 'api-base-url',
        title: 'API base URL',
        description:
          'This is the URL you can use to access the experimental API. Join the #technical channel on Discord to learn more',
        keywords: ['localhost', 'developer', 'port', 'graphql'],
        input: <ApiBaseUrlField />,
      }),
      switchRow('f1rvAPIAllowAllOrigins', {
        id: 'api-allow-all-websites',
        title: 'Allow all websites to access the API',
        description:
          'When enabled, the API will return wildcard CORS headers to allow (untrusted) websites to control and get data from Ravelton on your behalf',
        keywords: ['cors', 'origins', 'developer'],
      }),
    ]),
    subgroup('troubleshooting', 'Troubleshooting', [
      switchRow('experimentalRendererConsoleLogging', {
        id: 'window-console-logging',
        title: "Log every window's console output",
        description:
          "Writes everything the app's windows log to a separate renderer log file, on top of the normal log. It's noisy and the files get large, so only turn it on if we've asked you to while we look into something. Find both files with 'Show log files' on the Troubleshooting page",
        keywords: ['logs', 'support', 'debug'],
      }),
      row({
        id: 'reset-widevine',
        title: 'Reset Widevine CDM and related components',
        description:
          "This will attempt to reset Widevine. If you're having issues with license acquisition, try this",
        keywords: ['drm', 'license', 'black screen', 'playback error'],
        input: <ResetWidevineButton />,
      }),
    ]),
    subgroup('reset', 'Reset', [
      row({
        id: 'restore-defaults',
        title: 'Restore default settings',
        description:
          'Puts every setting back to its default, except your analytics choice and where your sign-in is stored. You can undo it straight away',
        keywords: ['factory', 'reset all'],
        input: <RestoreDefaultsButton />,
      }),
    ]),
  ],
}
