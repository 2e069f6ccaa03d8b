/*
 * Merges a player's stored volume and radio gate settings with what the user is changing right
 * now, and feeds the result to the channel panner. The panner's answers go the other way, into an
 * outline that lights up when the gate opens and a dialog with the gate's sliders. Gate settings
 * live in the player window's state, the volume and audio device in the player data. The gate's
 * overlays, its dialog toggle and its menu entries exist only for on-board streams.
 */
import { useEffect, useState } from 'react'
import { AdditionalStreamType } from '../../../shared/f1tv/enumerations.ts'
import {
  maxVolumePercent,
  NORMAL_MAX_VOLUME_PERCENT,
  volumePercentToOutput,
} from '../../../shared/players/volume.ts'
import { codeGroup } from '../../main_window/kit/codeGroup.tsx'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import type { PlayerPage } from '../page/usePlayerPage.ts'
import { clampClosedGain, clampThreshold } from './radioGateProtocol.ts'
import { useChannelPanner } from './useChannelPanner.ts'

const RadioGateDialog = codeGroup(() => import('./RadioGateDialog.tsx'))('RadioGateDialog')
const RadioGateOutline = codeGroup(() => import('./RadioGateOutline.tsx'))('RadioGateOutline')

export type PlayerAudio = ReturnType<typeof usePlayerAudio>

/** Drives the channel panner from a player page's state, and renders the radio gate's controls. */
export function usePlayerAudio({
  content,
  playerData,
  changePlayerData,
  playerWindow,
}: PlayerPage) {
  const { state, updateState } = playerWindow
  const volumeBoost = useConfig().config.playerVolumeBoostEnabled
  const isOnBoard = content.stream?.type === AdditionalStreamType.Obc
  const [isDialogOpen, setIsDialogOpen] = useState(false)
  // A slider that is being dragged drives the gate at once, and is stored when it is let go.
  const [dragged, setDragged] = useState<{ threshold?: number; closedVolume?: number }>({})

  const { volume = NORMAL_MAX_VOLUME_PERCENT } = playerData
  // A volume above the normal maximum can outlast the boost being switched off, so it is then
  // written back at that maximum. The effect depends on this flag and not on the volume, so
  // ordinary volume changes don't run it again.
  const exceedsMaximum = !volumeBoost && volume > NORMAL_MAX_VOLUME_PERCENT
  useEffect(() => {
    if (exceedsMaximum) changePlayerData({ volume: NORMAL_MAX_VOLUME_PERCENT })
  }, [exceedsMaximum, changePlayerData])

  const { radioGateEnabled = false, radioGateOutlineEnabled = true } = state
  // A dragged value wins over the stored one. The ?? keeps a dragged 0, which || would throw away.
  const threshold = clampThreshold(dragged.threshold ?? state.radioGateThreshold)
  const closedVolume = clampClosedGain(dragged.closedVolume ?? state.radioGateClosedVolume)
  // The outline is the only thing here that reads whether the gate is open, so tracking follows
  // the outline's switch.
  const channelPanner = useChannelPanner({
    enabled: isOnBoard,
    initialMediaSinkId: playerData.mediaSinkId,
    radioGate: radioGateEnabled,
    radioGateThreshold: threshold,
    radioGateClosedVolume: closedVolume,
    radioGatePreview: isDialogOpen,
    radioGateTrackOpen: radioGateOutlineEnabled,
    boostGain: volumePercentToOutput(volume, maxVolumePercent(volumeBoost)).gain,
  })

  const setEnabled = (isEnabled: boolean) => updateState({ radioGateEnabled: isEnabled })
  // Ends a drag. Clearing the dragged value without storing it would make the slider jump back to
  // the last stored one.
  function commit(change: typeof state): void {
    updateState(change)
    setDragged({})
  }

  // This is false for other kinds of stream, which React renders as nothing.
  const overlays = isOnBoard && (
    <>
      {radioGateEnabled && radioGateOutlineEnabled && (
        <RadioGateOutline active={channelPanner.radioGateOpen} />
      )}
      {isDialogOpen && (
        <RadioGateDialog
          open
          onClose={() => setIsDialogOpen(false)}
          enabled={radioGateEnabled}
          onEnabledChange={setEnabled}
          outlineEnabled={radioGateOutlineEnabled}
          onOutlineEnabledChange={(isOn) => updateState({ radioGateOutlineEnabled: isOn })}
          threshold={threshold}
          onThresholdChange={(value) => setDragged({ threshold: value })}
          onThresholdCommit={(value) => commit({ radioGateThreshold: value })}
          closedVolume={closedVolume}
          onClosedVolumeChange={(value) => setDragged({ closedVolume: value })}
          onClosedVolumeCommit={(value) => commit({ radioGateClosedVolume: value })}
          watchMeter={channelPanner.watchRadioGateMeter}
          mono={channelPanner.radioGateMono}
        />
      )}
    </>
  )

  return {
    channelPanner,
    volumeBoost,
    overlays,
    toggleRadioGateDialog: isOnBoard ? () => setIsDialogOpen((isOpen) => !isOpen) : undefined,
    /** The radio gate's props for the context menu. */
    menuProps: isOnBoard
      ? {
          radioGateEnabled,
          onRadioGateChange: setEnabled,
          onOpenRadioGateSensitivity: () => setIsDialogOpen(true),
        }
      : undefined,
  }
}
