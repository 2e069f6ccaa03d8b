/*
 * Loads the radio gate's audio node on demand, puts it into the panner's graph and turns its
 * reports into React state. Open and mono reports re-render the caller, while meter records go
 * through a small hub straight to their listeners. The hub also works back the other way: the
 * fastest rate a listener asks for becomes a setting of the node.
 */
import { useEffect, useEffectEvent, useState } from 'react'
import type { Remover } from '../../../shared/remover.ts'
import type { ChannelPannerGraph } from './ChannelPannerGraph.ts'
import type { RadioGateNode } from './RadioGateNode.ts'
import type {
  RadioGateMeter,
  RadioGateMeterListener,
  RadioGateOptions,
  RadioGateReport,
} from './radioGateProtocol.ts'

/** Keeps a radio gate in `graph` for as long as one is given. The gate's code loads on first use. */
export function useRadioGateNode(
  graph: ChannelPannerGraph | undefined,
  options: Omit<RadioGateOptions, 'inputVolume'>,
) {
  const [gate, setGate] = useState<RadioGateNode>()
  const [isOpen, setIsOpen] = useState(false)
  const [isMono, setIsMono] = useState(false)
  const [meterHz, setMeterHz] = useState(0)
  // The lazy initialiser keeps one hub for the component's lifetime, so listeners stay registered
  // when the graph changes.
  const [meters] = useState(() => createMeterHub(setMeterHz))

  const getSettings = useEffectEvent(() => ({
    ...options,
    meterHz,
    inputVolume: graph?.mediaElement.volume ?? 1,
  }))

  useEffect(() => {
    if (!graph) return
    // Loading waits twice, for the module and for the context. A cleanup in the meantime clears
    // this flag, and no node is built for a graph that is no longer used.
    let isWanted = true
    let installed: RadioGateNode | undefined

    function onReport(report: RadioGateReport): void {
      if (report.type === 'open') setIsOpen(report.open)
      else if (report.type === 'mono') setIsMono(true)
      else meters.publish(report)
    }

    async function install(into: ChannelPannerGraph): Promise<void> {
      const { loadRadioGate, RadioGateNode } = await import('./RadioGateNode.ts')
      if (isWanted) await loadRadioGate(into.context)
      if (!isWanted) return
      installed = new RadioGateNode(into.context, getSettings(), onReport)
      into.routeThrough(installed)
      setGate(installed)
    }
    install(graph).catch((error) => {
      if (isWanted) console.error('[player] Channel panner: failed to load the radio gate', error)
    })

    return () => {
      isWanted = false
      // With nothing installed there is nothing to undo. Otherwise the sound is led around the
      // node before the node is disposed of, and listeners get undefined so that they don't keep
      // showing the last record.
      if (!installed) return
      graph.routeThrough(undefined)
      installed.dispose()
      meters.publish(undefined)
      setGate(undefined)
      setIsOpen(false)
      setIsMono(false)
    }
  }, [graph, meters])

  // The node itself leaves out what hasn't changed, so this may run after every render.
  useEffect(() => gate?.update(getSettings()))
  useEffect(() => {
    const sendVolume = () => gate?.update(getSettings())
    graph?.mediaElement.addEventListener('volumechange', sendVolume)
    return () => graph?.mediaElement.removeEventListener('volumechange', sendVolume)
  }, [graph, gate])
  // Only reports and the cleanup change this flag otherwise, so a gate that was open when the
  // events stopped would go on looking open.
  useEffect(() => {
    if (!options.openEvents) setIsOpen(false)
  }, [options.openEvents])

  return { isOpen, isMono, getMeter: meters.getLatest, watchMeter: meters.watch }
}

/** Hands meter records to their listeners, and reports the highest rate that any of them wants. */
function createMeterHub(onRateChange: (hz: number) => void) {
  const watchers = new Set<{ readonly hz: number; readonly listener: RadioGateMeterListener }>()
  // The 0 covers an empty set: watchers at 10 and 30 Hz give 30, without the faster one 10, and
  // with none left 0.
  const reportRate = () => onRateChange(Math.max(0, ...[...watchers].map(({ hz }) => hz)))
  let latest: RadioGateMeter | undefined

  return {
    getLatest: () => latest,
    publish(meter: RadioGateMeter | undefined): void {
      latest = meter
      for (const { listener } of watchers) listener(meter)
    },
    watch(hz: number, listener: RadioGateMeterListener): Remover {
      // A new object for each call lets the same listener be registered twice, and each remover
      // takes out only its own entry.
      const watcher = { hz, listener }
      watchers.add(watcher)
      reportRate()
      return () => {
        watchers.delete(watcher)
        reportRate()
      }
    },
  }
}
