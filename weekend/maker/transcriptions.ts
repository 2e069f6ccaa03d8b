/*
 * Plays the radio calls of the running session's plan to websocket clients as transcription
 * events. `onUpgrade` checks the request, prepares the plan and hands the socket to `accept`,
 * which gives each peer its own timer. On each tick `listPushes` works out the pushes afresh from
 * the plan, and those that fell due since the last tick are sent. The set of listeners is shared:
 * join and leave messages change it, the timers consult it and `sendTranscription` broadcasts to
 * it.
 */
import { type WebSocket, WebSocketServer } from 'ws'
import { type ListenOptions, refuseUpgrade } from '../frame/listen.ts'
import type { Plan } from '../session/plan.ts'
import { preparePlan } from '../session/plans.ts'
import type { Stage } from '../session/stage.ts'

type EventName = 'transcription' | 'transcription_update' | 'transcription_delete'

interface Push {
  /** In session time. */
  readonly dueMs: number
  readonly name: EventName
  readonly payload: object
}

/** What is said, and for some what the machine hears at first. */
const PHRASES: readonly [words: string, misheard?: string][] = [
  ['Tyres feel good. I can push if you need me to.'],
  ['Box this lap, box this lap. Pit confirm.', 'Fox this lap, fox this lap. Bit confirm.'],
  ["He's moving under braking. That's not on."],
  ['Gap behind is two point four. Keep doing what you are doing.'],
  ['The rears are going. I have no traction out of the slow corners.'],
  ['We need some lift and coast into turn one.', 'We need some lift and toast into turn one.'],
  ['Is it raining? I have a few drops on my visor.'],
  ['Plan B, we are thinking plan B. How is the balance?'],
]

const TICK_MS = 250
const TRANSCRIBING_MS = 2000
/**
 * Counted from the call itself, like the transcribing time, so a correction comes 4 s after the
 * first text.
 */
const AMENDING_MS = 6000
/** Every so many messages, engine noise is taken for words and withdrawn again. */
const NOISE_EVERY = 4

/**
 * The channel socket of the radio transcriptions. Like the real one, it sends no history. A message
 * is the list [join reference, reference, topic, event, payload].
 */
export function createTranscriptions({ calendar, clock, seed }: Stage) {
  const topic = `driver_radio_transcriptions:session:${calendar.running.key}`
  const sockets = new WebSocketServer({ noServer: true })
  // Peers that have joined the running session's topic. A peer that is merely connected gets
  // replies but no pushes.
  const listeners = new Set<WebSocket>()

  function send(peer: WebSocket, name: EventName, payload: object): void {
    peer.send(JSON.stringify([null, null, topic, name, payload]))
  }

  function accept(peer: WebSocket, plan: Plan): void {
    peer.on('message', (data) => {
      const [joinReference, reference, asked, event] = JSON.parse(String(data))
      // The topic of another session is answered with "ok" too, but only the running one's topic
      // makes the peer a listener.
      const isKnown = asked === 'phoenix' || /^driver_radio_transcriptions:session:\d+$/.test(asked)
      const answer = isKnown
        ? { status: 'ok', response: {} }
        : { status: 'error', response: { reason: 'unmatched topic' } }
      peer.send(JSON.stringify([joinReference, reference, asked, 'phx_reply', answer]))
      // The reply is sent before the peer is added, so no push can overtake the answer to its
      // join.
      if (asked === topic && event === 'phx_join') listeners.add(peer)
      if (asked === topic && event === 'phx_leave') listeners.delete(peer)
    })

    let sentMs = clock.now()
    // When the clock is moved, the window starts again at the new time. Otherwise a jump ahead
    // would send everything skipped in one burst.
    const stopFollowingMoves = clock.onMove(() => {
      sentMs = clock.now()
    })
    const timer = setInterval(() => {
      const nowMs = clock.now()
      // The window leaves out its start and includes its end, so a push due at 10,250 goes out
      // once with ticks at 10,000, 10,250 and 10,500. For a peer that hasn't joined the window
      // still advances, so joining later brings no backlog.
      for (const { dueMs, name, payload } of listeners.has(peer) ? listPushes(plan) : []) {
        if (sentMs < dueMs && dueMs <= nowMs) send(peer, name, payload)
      }
      sentMs = nowMs
    }, TICK_MS)
    // Terminating leads to the close event, where the timer and the clock's listener are released.
    peer.on('error', () => peer.terminate())
    peer.on('close', () => {
      clearInterval(timer)
      stopFollowingMoves()
      listeners.delete(peer)
    })
  }

  // The result depends on the plan alone, so ids and texts are the same on every tick and for
  // every peer.
  function listPushes({ events }: Plan): Push[] {
    const calls = events.flatMap((event) => (event.type === 'radio' ? event : []))
    return calls.flatMap(({ atMs, driver }, index): Push[] => {
      const [words = '', misheard] = PHRASES[index % PHRASES.length] ?? []
      // Calls get odd ids and leave the even one after them for noise: call 0 has id 1, call 1 has
      // id 3 and its noise id 4.
      const record = {
        id: 2 * index + 1,
        external_id: `${driver.tla}-${atMs}`,
        driver_number: Number(driver.number),
        transcription: words,
        player_ts: new Date(clock.wallTsAt(atMs)).toISOString(),
        duration_ms: 60 * words.length,
      }
      const noise = { ...record, id: record.id + 1, external_id: null }
      const first = (payload: object): Push => ({
        dueMs: atMs + TRANSCRIBING_MS,
        name: 'transcription',
        payload,
      })
      const later = (name: EventName, payload: object) => ({
        dueMs: atMs + AMENDING_MS,
        name,
        payload,
      })

      // For call 1 at 60,000 ms, the misheard text (id 3) and the noise (id 4) are due at 62,000;
      // the update of 3 and the deletion of 4 at 66,000.
      const pushes = [first({ ...record, transcription: misheard ?? words })]
      if (misheard) pushes.push(later('transcription_update', record))
      if (index % NOISE_EVERY === 1) {
        const payload = { ...noise, transcription: 'Room room.', duration_ms: 400 }
        pushes.push(first(payload), later('transcription_delete', payload))
      }
      return pushes
    })
  }

  const onUpgrade: ListenOptions['onUpgrade'] = async (request, socket, head) => {
    const { pathname, searchParams } = new URL(request.url ?? '/', 'http://localhost')
    if (pathname !== '/socket/websocket') return refuseUpgrade(socket, 404)
    if (!searchParams.get('appVersion')) return refuseUpgrade(socket, 403)
    // The plan is awaited before the handshake, so `accept` can attach its message listener as
    // soon as the socket opens.
    const plan = await preparePlan(calendar.running.kind, seed)
    sockets.handleUpgrade(request, socket, head, (peer) => accept(peer, plan))
  }

  return {
    onUpgrade,
    calls: {
      /** Sends an event of one's own to those who have joined the running session's channel. */
      sendTranscription(name: EventName, payload: object) {
        for (const peer of listeners) send(peer, name, payload)
      },
      countTranscriptionListeners: () => listeners.size,
    },
  }
}
