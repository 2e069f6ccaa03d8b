/*
 * Subscribes to the radio transcriptions of a session and holds their rows and the connection
 * status as React state. Each run of the effect has its own subscription id and buffer; events
 * change the buffer, whose rows are then copied to the state. The cleanup ends the subscription
 * and resets both values, so nothing of one session shows up in the next.
 */
import { useEffect, useState } from 'react'
import type { RadioFeedStatus } from '../../../shared/liveTiming/engineProtocol.ts'
import {
  DriverRadioTranscriptionBuffer,
  type TranscriptionRow,
} from '../../../shared/liveTiming/transcriptions.ts'
import { useAppVersion } from '../../main_window/kit/useAppVersion.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { nextLtSubscriptionId } from '../hooks/useLtEngine.ts'

/**
 * A shared constant, so that a reset to no rows gives the same array and doesn't cause a render
 * when there were none.
 */
const NO_ROWS: readonly TranscriptionRow[] = []
const NOT_CONNECTED: RadioFeedStatus = { connected: false }

/** All that the service has sent for a session, earliest first, however far the playhead is. */
export function useTranscriptions(sessionKey: string | undefined) {
  const { f1rvAPIEndpoint } = useConfig().config
  const appVersion = useAppVersion().data
  const [rows, setRows] = useState(NO_ROWS)
  const [status, setStatus] = useState(NOT_CONNECTED)

  useEffect(() => {
    // The version goes out with the subscription, so nothing starts until it is known.
    if (!sessionKey || !appVersion) return
    const { ltEngine } = window.f1rv
    const id = nextLtSubscriptionId()
    const buffer = new DriverRadioTranscriptionBuffer({ order: 'player-ts' })
    ltEngine.connect()
    // Listening starts before the subscription is sent, so that its first events aren't missed. A
    // snapshot replaces all the rows, while a single transcription is merged into them.
    const stopListening = ltEngine.on(id, (event) => {
      if (event.type === 'radio-status') setStatus(event.status)
      else if (event.type === 'radio-snapshot') buffer.replaceAll(event.transcriptions)
      else if ('transcription' in event) buffer.apply(event)
      setRows(buffer.rows)
    })
    ltEngine.radioSubscribe(id, sessionKey, { f1rvAPIEndpoint, appVersion })

    return () => {
      ltEngine.radioUnsubscribe(id)
      stopListening()
      setRows(NO_ROWS)
      setStatus(NOT_CONNECTED)
    }
  }, [sessionKey, f1rvAPIEndpoint, appVersion])

  return { rows, status }
}
