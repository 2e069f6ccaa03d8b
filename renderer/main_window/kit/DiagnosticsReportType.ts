/** The `type` of the JSON that error dialogs and troubleshooting screens copy or send. */
export enum DiagnosticsReportType {
  PlayerDRMError = 'player-drm-error',
  PlayerV2DRMError = 'player-v2-drm-error',
  PlayerV2PlaybackError = 'player-v2-playback-error',
  LiveTimingConnection = 'live-timing-connection',
  TroubleshootingReport = 'troubleshooting-report',
}
