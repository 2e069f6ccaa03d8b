import { useEffect, useState } from 'react'
import { PanDirection } from '../channelPanner.ts'
import type { OpenPlayerInstance } from '../engine/playerInstance.ts'
import { type ChannelPannerGraph, captureMediaElement } from './ChannelPannerGraph.ts'
import {
  RADIO_GATE_DEFAULT_CLOSED_GAIN,
  RADIO_GATE_DEFAULT_THRESHOLD,
} from './radioGateProtocol.ts'
import { useRadioGateNode } from './useRadioGateNode.ts'

interface ChannelPannerOptions {
  /** Allows panning and the radio gate. Boost and output device work without it. */
  readonly enabled: boolean
  readonly initialMediaSinkId?: string
  readonly defaultPanDirection?: PanDirection
  readonly radioGate?: boolean
  readonly radioGateThreshold?: number
  readonly radioGateClosedVolume?: number
  /** Runs the gate's meter even while the gate is off. */
  readonly radioGatePreview?: boolean
  /** Keeps `radioGateOpen` up to date, at the cost of a render for each change. */
  readonly radioGateTrackOpen?: boolean
  readonly boostGain?: number
}

export type ChannelPanner = ReturnType<typeof useChannelPanner>

/** Pans, boosts and gates a player's sound, and plays it on the chosen output device. */
export function useChannelPanner({
  enabled,
  initialMediaSinkId,
  defaultPanDirection = PanDirection.CENTER,
  radioGate = false,
  radioGateThreshold = RADIO_GATE_DEFAULT_THRESHOLD,
  radioGateClosedVolume = RADIO_GATE_DEFAULT_CLOSED_GAIN,
  radioGatePreview = false,
  radioGateTrackOpen = false,
  boostGain = 1,
}: ChannelPannerOptions) {
  const [mediaElement, setMediaElement] = useState<HTMLMediaElement>()
  const [chosenDirection, setPanDirection] = useState(defaultPanDirection)
  const [sinkId, setSinkId] = useState(initialMediaSinkId)
  const panDirection = enabled ? chosenDirection : PanDirection.CENTER

  // An element's sound can't leave a graph again, so one that was boosted once keeps its graph.
  const [boostedElement, setBoostedElement] = useState<HTMLMediaElement>()
  if (boostGain > 1 && boostedElement !== mediaElement) setBoostedElement(mediaElement)
  const wantsGraph = enabled || boostedElement === mediaElement

  const graph = useGraph(wantsGraph ? mediaElement : undefined)
  useEffect(() => graph?.setPanDirection(panDirection), [graph, panDirection])
  useEffect(() => graph?.applyBoost(boostGain), [graph, boostGain])
  const output = wantsGraph ? graph?.audioOutput : mediaElement
  useOutputDevice(output, sinkId)

  const gate = useRadioGateNode(enabled && (radioGate || radioGatePreview) ? graph : undefined, {
    openRho: radioGateThreshold,
    closedGain: radioGateClosedVolume,
    bypass: !radioGate,
    openEvents: radioGateTrackOpen,
  })

  return {
    panDirection,
    setPanDirection,
    sinkId,
    /** Rejects when the device is refused, and the sound then stays where it was. */
    async setSinkId(chosenId: string): Promise<void> {
      await output?.setSinkId(chosenId)
      setSinkId(chosenId)
    },
    radioGate,
    radioGateOpen: radioGate && radioGateTrackOpen && gate.isOpen,
    radioGateMono: gate.isMono,
    getRadioGateMeter: gate.getMeter,
    watchRadioGateMeter: gate.watchMeter,
    onPlayerLoad: ({ video }: OpenPlayerInstance) => setMediaElement(video),
  }
}

function useGraph(mediaElement: HTMLMediaElement | undefined): ChannelPannerGraph | undefined {
  const [graph, setGraph] = useState<ChannelPannerGraph>()
  useEffect(() => {
    const built = mediaElement && captureMediaElement(mediaElement)
    if (!built) return
    built.start()
    setGraph(built)
    return () => {
      setGraph(undefined)
      void built.teardown()
    }
  }, [mediaElement])
  return graph
}

/** A device that has been unplugged since it was chosen leaves the sound on the default output. */
function useOutputDevice(output: HTMLMediaElement | undefined, sinkId: string | undefined): void {
  useEffect(() => {
    if (!output || !sinkId || output.sinkId === sinkId) return
    let isLatest = true
    output.setSinkId(sinkId).catch((error) => {
      if (isLatest) console.warn('[player] Channel panner: failed to set output device', error)
    })
    return () => {
      isLatest = false
    }
  }, [output, sinkId])
}
