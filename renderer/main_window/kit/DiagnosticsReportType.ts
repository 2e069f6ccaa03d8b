/** The `type` of the JSON that error dialogs and troubleshooting screens copy or send. */
export enum DiagnosticsReportType {
  PlayerDRMError = 'player-drm-error',
  OpenPlayerDRMError = 'open-player-drm-error',
  OpenPlayerError = 'open-player-error',
  LiveTimingConnection = 'live-timing-connection',
  TroubleshootingReport = 'troubleshooting-report',
}
