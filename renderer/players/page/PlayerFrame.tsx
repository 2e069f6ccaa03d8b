/*
 * Lays out a player window around whichever engine's video is passed in as children. Until the
 * content has a source it shows only the loading node or the dialog that gives the reason. After
 * that it adds the title bar, control bar, data reporter, on-board header, driver-of-the-day
 * prompt and shortcut help. Window settings such as the speedometer live in the page's window
 * state, which the control bar changes and the header reads. The reporter and the prompt have
 * error boundaries of their own, so a failure there leaves the video running.
 */
import { styled } from '@mui/material/styles'
import type { PropsWithChildren, ReactNode } from 'react'
import type { PlayerType } from '../../../shared/config/enumerations.ts'
import { AdditionalStreamType } from '../../../shared/f1tv/enumerations.ts'
import { getContentDetailContainerTitle, getStreamTitle } from '../../../shared/f1tv/titles.ts'
import { DriverHeaderMode } from '../../../shared/players/records.ts'
import { dotdPromptRoleForStream } from '../../components/driver-of-the-day/promptRole.ts'
import { codeGroup } from '../../main_window/kit/codeGroup.tsx'
import { ErrorBoundary } from '../../main_window/kit/ErrorBoundary.tsx'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { PlayerContainer } from '../PlayerContainer.tsx'
import { PlayerDataReporter } from '../PlayerDataReporter.tsx'
import { PlayerTitleBar } from '../PlayerTitleBar.tsx'
import { ShortcutsHelp } from '../shortcuts/ShortcutsHelp.tsx'
import type { SyncControls } from '../sync/LatencySyncDialog.tsx'
import { trackPlayerFeature } from './playerEvents.ts'
import type { PlayerContent } from './usePlayerContent.ts'
import type { PlayerPage } from './usePlayerPage.ts'

interface PlayerFrameProps extends PropsWithChildren {
  page: PlayerPage
  engine: PlayerType
  syncControls: SyncControls
  /** Shown until there is either a source or a reason why there is none. */
  loading?: ReactNode
  /**
   * Handed on to the driver-of-the-day prompt, so the owner of the frame learns when its dialog
   * opens and closes.
   */
  onDriverOfTheDayOpenChange?: (isOpen: boolean) => void
}

const DriverOfTheDayPrompt = codeGroup(
  () => import('../../components/driver-of-the-day/DriverOfTheDayPrompt.tsx'),
)('DriverOfTheDayPrompt')

/**
 * These parts come from dynamic imports, so their code isn't part of this module's own bundle
 * entry.
 */
const NoSourceDialog = codeGroup(() => import('./NoSourceDialog.tsx'))('NoSourceDialog')
const PlayerControlBar = codeGroup(() => import('../PlayerControlBar.tsx'))('PlayerControlBar')
const OnboardHeader = codeGroup(() => import('../onboard/OnboardHeader.tsx'))('OnboardHeader')

/**
 * Used when the content's metadata names no season.
 */
const FALLBACK_SEASON = '2022'

/** Here the system itself moves the window, which also works where an application may not. */
const DragCorner = styled('div')(({ theme }) => ({
  position: 'absolute',
  top: 0,
  right: 0,
  zIndex: theme.zIndex.fab,
  width: 5,
  height: 5,
  WebkitAppRegion: 'drag',
}))

/**
 * A player window on either engine. The children are the engine's video and whatever only that
 * engine offers; everything that lies over the video on both engines belongs here.
 */
export function PlayerFrame(props: PlayerFrameProps) {
  const { page, engine, syncControls, loading, children } = props
  const { config } = useConfig()
  const { content, idle, playerData } = page
  const { state, updateState } = page.playerWindow
  const { contentId, contentDetails, stream, streamData } = content

  // No hook may be added below this point, because the early return would then change the order of
  // hooks once a source arrives.
  if (!content.source) {
    // The container is the root in both cases, so React keeps it mounted when the source arrives,
    // and idle changes are reported while loading too.
    return (
      <PlayerContainer onIdleStateChange={page.setIdle}>
        {content.failure || content.isRefused ? <NoSourceDialog content={content} /> : loading}
      </PlayerContainer>
    )
  }

  // Without a role for this stream the prompt isn't rendered, even if the feature is turned on.
  const dotdRole = dotdPromptRoleForStream({
    streamTitle: stream?.title,
    contentSubtype: contentDetails?.metadata?.contentSubtype,
    onAnyVideo: config.dotdNudgeOnAnyVideo,
  })
  // Decides both whether the header is drawn and whether the control bar gets a speedometer
  // switch.
  const isOnBoard = stream?.type === AdditionalStreamType.Obc
  // A string because the headers take it that way; the telemetry header parses it back into a
  // number.
  const season = String(contentDetails?.metadata?.season ?? FALLBACK_SEASON)
  // Off until the user has turned it on in this window.
  const showSpeedometer = state.speedometerEnabled ?? false

  // Tracks the action, then stores the new value. The window state feeds both the control bar's
  // switch and the header, so the two stay in step.
  function onShowSpeedometerChange(speedometerEnabled: boolean): void {
    const action = speedometerEnabled ? 'enable' : 'disable'
    trackPlayerFeature(content, 'player.speedometer', { action })
    updateState({ speedometerEnabled })
  }

  // The header is left out only for the mode NONE, so an unset mode still shows it. The
  // speedometer is drawn inside that header, so NONE hides it as well, whatever its switch says.
  return (
    <PlayerContainer onIdleStateChange={page.setIdle}>
      <DragCorner />
      <PlayerTitleBar title={getTitle(content)} />
      {page.hasWoken && (
        <PlayerControlBar
          idle={idle}
          syncControls={syncControls}
          streamData={streamData}
          windowState={state}
          updateState={updateState}
          speedometer={isOnBoard ? { showSpeedometer, onShowSpeedometerChange } : undefined}
        />
      )}
      {stream && streamData && (
        <ErrorBoundary fallback={null}>
          <PlayerDataReporter
            contentId={contentId}
            stream={stream}
            playerData={playerData}
            meetingKey={streamData.meetingKey}
            sessionKey={streamData.sessionKey}
            manifestV2={streamData.manifestV2}
          />
        </ErrorBoundary>
      )}
      {isOnBoard && state.driverHeaderMode !== DriverHeaderMode.NONE && (
        <OnboardHeader
          stream={stream}
          season={season}
          driverHeaderMode={state.driverHeaderMode}
          speedometer={showSpeedometer}
        />
      )}
      {children}
      {config.experimentalDriverOfTheDayEnabled && dotdRole && (
        <ErrorBoundary fallback={null}>
          <DriverOfTheDayPrompt
            role={dotdRole}
            onDialogOpenChange={props.onDriverOfTheDayOpenChange}
          />
        </ErrorBoundary>
      )}
      <ShortcutsHelp player={engine} />
    </PlayerContainer>
  )
}

/**
 * An additional stream's own title goes before that of the content. The result is undefined when
 * there is neither a stream nor any details.
 */
function getTitle({ stream, contentDetails }: PlayerContent): string | undefined {
  if (stream) return getStreamTitle(stream)
  return contentDetails && getContentDetailContainerTitle(contentDetails)
}
