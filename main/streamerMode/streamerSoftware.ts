import { ProcessType, type StreamerSoftware } from '../../shared/ipc/streamerMode.ts'

/** A process belongs to the first entry that fits it. */
export const STREAMER_SOFTWARE: readonly StreamerSoftware[] = [
  {
    executables: [
      { os: 'win32', name: 'obs/obs.exe' },
      { os: 'win32', name: 'obs32.exe' },
      { os: 'win32', name: 'obs64.exe' },
      { os: 'darwin', name: 'OBS.app' },
      { os: 'linux', name: 'obs' },
    ],
    name: 'OBS',
    type: ProcessType.STREAMER,
  },
  {
    executables: [
      { os: 'win32', name: 'XSplit.Gamecaster.exe' },
      { os: 'win32', name: 'XSplit.Core.exe' },
      { os: 'win32', name: 'Gamecaster.exe' },
    ],
    name: 'XSplit',
    type: ProcessType.STREAMER,
  },
  {
    executables: [{ os: 'win32', name: 'bebo.exe' }],
    name: 'Bebo',
    type: ProcessType.STREAMER,
  },
  {
    executables: [
      { os: 'win32', name: 'Streamlabs OBS.exe' },
      { os: 'win32', name: 'Streamlabs Desktop.exe' },
      { os: 'darwin', name: 'Streamlabs Desktop.app' },
    ],
    name: 'Streamlabs Desktop',
    type: ProcessType.STREAMER,
  },
  {
    executables: [
      { os: 'win32', name: 'TwitchStudio.exe' },
      { os: 'darwin', name: 'Twitch Studio.app' },
    ],
    name: 'Twitch Studio',
    type: ProcessType.STREAMER,
  },
  {
    executables: [
      { os: 'darwin', name: 'screencapture' },
      { os: 'darwin', name: 'screencaptureui' },
    ],
    name: 'Screen Capture',
    type: ProcessType.SCREEN_CAPTURE,
  },
  {
    executables: [{ os: 'darwin', name: 'AirPlayXPCHelper' }],
    name: 'AirPlay Screen Mirroring',
    type: ProcessType.SCREEN_CAPTURE,
    minCPUUsage: 5,
  },
]
