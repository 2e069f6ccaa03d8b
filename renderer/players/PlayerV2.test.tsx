/*
 * Mounts the player page under its route and checks it from the outside: what it sends to the main
 * process, how it answers commands, and what it shows when a stream is refused. `openPlayerWindow`
 * renders the page with canned answers from the main process. `openPlayer` also waits for the
 * engine's overlay and adds helpers for commands and window state, so tests whose playback is
 * refused before that use the former.
 */
import { act, fireEvent, screen } from '@testing-library/react'
import { Route, Routes } from 'react-router'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import type { F1TVAuthTokens } from '../../shared/f1tv/tokens.ts'
import { invariant } from '../../shared/invariant.ts'
import { F1TVAuthChannel } from '../../shared/ipc/f1tvAuth.ts'
import { PlayerChannel } from '../../shared/ipc/player.ts'
import { PlayerCommand, type PlayerCommandMessage } from '../../shared/ipc/playerCommand.ts'
import {
  RendererIpcChannel,
  RendererIpcMethod,
  rendererIpcSendChannel,
} from '../../shared/ipc/rendererIpc.ts'
import { SetupManagerChannel } from '../../shared/ipc/setupManager.ts'
import { SyncManagerChannel } from '../../shared/ipc/syncManager.ts'
import { WindowChannel } from '../../shared/ipc/window.ts'
import { queuedEvents, renderPage } from '../../test/support/pages.tsx'
import { shaka } from './engine/shaka.ts'
import { PlayerV2 } from './PlayerV2.tsx'

const { Category, Code, Severity } = shaka.util.Error

/**
 * One on-board camera and one main feed. In the tests below, the path '7/1001' selects VAR, '7'
 * without a channel falls to INTERNATIONAL, and '7/9' matches neither.
 */
const DETAILS = {
  resultCode: 'OK',
  resultObj: {
    containers: [
      {
        metadata: {
          title: 'Race',
          contentSubtype: 'LIVE',
          additionalStreams: [
            { title: 'VAR', channelId: 1001, type: 'obc', racingNumber: 8 },
            { title: 'INTERNATIONAL', channelId: 1025, type: 'additional' },
          ],
        },
      },
    ],
  },
}
const PLAY = { message: '200', resultObj: { url: 'https://video.test/1', streamType: 'HLS' } }

// The engine and its overlay are real; only media can't be played here.
beforeEach(() => {
  // Both resolve without doing anything, so a test has to emit the engine's events itself.
  vi.spyOn(shaka.Player.prototype, 'attach').mockResolvedValue(undefined)
  vi.spyOn(shaka.Player.prototype, 'load').mockResolvedValue(undefined)
  // The two kinds of request are told apart by the URL alone: play requests get `PLAY`, all others
  // the content's details.
  vi.stubGlobal('fetch', async (url: string) =>
    Response.json(url.includes('/PLAY') ? PLAY : DETAILS),
  )
  vi.stubGlobal('navigator', Object.assign(navigator, { mediaDevices: noMediaDevices() }))
  onTestFinished(() => void vi.restoreAllMocks())
})

/**
 * It is an event target too, so that code can listen for device changes on it.
 */
function noMediaDevices() {
  return Object.assign(new EventTarget(), { enumerateDevices: async () => [] })
}

async function openPlayerWindow(path: string, query: Record<string, string> = {}) {
  const { main } = await renderPage(
    <Routes>
      <Route path="/player/:contentId/:channelId?" element={<PlayerV2 />} />
    </Routes>,
    {
      route: `/player/${path}?${new URLSearchParams(query)}`,
      answers: {
        [F1TVAuthChannel.GET_TOKENS]: () => ({ subscriptionToken: 'token' }) as F1TVAuthTokens,
        [PlayerChannel.SET_DATA]: () => {},
        [PlayerChannel.SET_PLAYBACK_DATA]: () => {},
        // The page answers a command on one of these two channels, where `command` below looks for
        // the answer.
        [RendererIpcChannel.REJECT]: () => true,
        [RendererIpcChannel.RESOLVE]: () => true,
        [SetupManagerChannel.REGISTER_WINDOW]: () => {},
        [SetupManagerChannel.UPDATE_STATE]: () => {},
        [SyncManagerChannel.SUBSCRIBE]: () => {},
        [WindowChannel.IS_FULL_SCREEN]: () => false,
      },
    },
  )
  return main
}

async function openPlayer(...args: Parameters<typeof openPlayerWindow>) {
  const main = await openPlayerWindow(...args)
  await vi.waitUntil(() => document.querySelector('.shaka-controls-container'))
  const video = document.querySelector('video')
  invariant(video, 'The page has no video')

  /** The page's answer, or the text of its failure. */
  async function command(message: PlayerCommandMessage): Promise<unknown> {
    // Earlier answers stay in the list of requests, so each call needs an id of its own to find
    // the one meant for it.
    const id = Math.random()
    const send = main.emit as (channel: string, ...args: unknown[]) => void
    await act(async () =>
      send(rendererIpcSendChannel(RendererIpcMethod.PLAYER_COMMAND), id, message),
    )
    const answers = [RendererIpcChannel.RESOLVE, RendererIpcChannel.REJECT].flatMap(main.requests)
    // A missing answer and an answer of `undefined` look the same here.
    const [, answer] = answers.find(([answered]) => answered === id) ?? []
    return answer instanceof Error ? answer.message : answer
  }
  // The latest state that the page has reported, or `undefined` before the first report.
  const windowState = () => main.requests(SetupManagerChannel.UPDATE_STATE).at(-1)?.[1]
  return { main, video, command, windowState }
}

function getEngine(): shaka.Player {
  // The page exposes its current engine as a global, so after a restart this returns the new one.
  return Reflect.get(window, 'player')
}

function emitError(type: 'error' | 'downloadfailed', error: shaka.util.Error): void {
  // The two events carry the error under different names: `detail` for 'error', and `error` for
  // 'downloadfailed'.
  const fields = new Map([[type === 'error' ? 'detail' : 'error', error]])
  act(() => void getEngine().dispatchEvent(new shaka.util.FakeEvent(type, fields)))
}

test('a window switched to the main feed drops the last driver and keeps its preferences', async () => {
  const playerState = { volume: 40, muted: false }
  const { windowState } = await openPlayer('7', {
    playerData: JSON.stringify({ volume: 70, audioLanguage: 'de' }),
    setupWindowState: JSON.stringify({
      streamData: { title: 'VAR' },
      driverData: { tla: 'VAR' },
      playerState,
    }),
  })
  // The saved window's volume of 40 wins over the 70 from `playerData`, which only fills in the
  // language that the window lacks. An exact match also proves that `driverData` is gone.
  expect(windowState()).toEqual({
    streamData: expect.objectContaining({ title: 'INTERNATIONAL', sessionType: 'race' }),
    live: true,
    playerState: { ...playerState, audioLanguage: 'de' },
  })
  expect(queuedEvents('video_playback')).toEqual([
    expect.objectContaining({ channel_id: 1025, content_id: '7', play_from_start: 'false' }),
  ])
})

// The first isn't JSON at all. The others parse, but not to a plain object, and so the defaults
// apply.
test.each(['{broken', 'null', '[1]', '"text"'])(
  'the playerData %s counts as absent',
  async (playerData) => {
    const { main } = await openPlayer('7/1001', { playerData })
    expect(main.requests(PlayerChannel.SET_DATA).at(-1)).toEqual([
      expect.objectContaining({ playerData: { volume: 100, muted: true } }),
    ])
  },
)

test('a channel that the content lacks plays without an identity', async () => {
  const { main, windowState } = await openPlayer('7/9')
  // Without an identity nothing is reported at all, not even an incomplete record.
  expect(main.requests(PlayerChannel.SET_DATA)).toEqual([])
  expect(windowState()).not.toHaveProperty('streamData')
})

test('the main process steers the player', async () => {
  const { video, command, windowState } = await openPlayer('7/1001')
  const { SEEK, SET_MUTED, SET_PAUSED, SET_VOLUME, TOGGLE_SPEEDOMETER, GET_VOLUME } = PlayerCommand
  // The steps share one player and build on each other. The relative seek wins over the absolute
  // one next to it, so 100 - 10 gives the 90 that is still expected at the end. A volume of 150 is
  // capped at 100. Without a value, SET_PAUSED and SET_MUTED toggle, which unmutes a player that
  // starts out muted.
  const steps: [PlayerCommandMessage, answer: unknown][] = [
    [{ command: SEEK, data: { absolute: 100 } }, 100],
    [{ command: SEEK, data: { relative: -10, absolute: 5 } }, 90],
    [{ command: SEEK, data: {} }, 'Seek requires either relative or absolute time'],
    [{ command: SET_PAUSED, data: { paused: false } }, false],
    [{ command: SET_PAUSED, data: {} }, true],
    [{ command: SET_VOLUME, data: { volume: 150 } }, true],
    [{ command: SET_MUTED, data: {} }, true],
    [{ command: TOGGLE_SPEEDOMETER, data: {} }, true],
    [{ command: GET_VOLUME }, undefined],
  ]
  for (const [message, answer] of steps) expect(await command(message)).toBe(answer)
  fireEvent.volumeChange(video)
  // Nothing has loaded here, and a source that then loads mustn't start by itself.
  expect(video).toMatchObject({ currentTime: 90, paused: true, autoplay: false })
  expect(windowState()).toMatchObject({
    speedometerEnabled: true,
    playerState: { volume: 100, muted: false },
  })

  // An absolute seek, accepted above, is refused once the engine reports a live stream.
  vi.spyOn(shaka.Player.prototype, 'isDynamic').mockReturnValue(true)
  expect(await command({ command: SEEK, data: { absolute: 1 } })).toBe('Cannot seek in live mode')
})

test('a refusal is told at once, also when its usage event fails, and "Dismiss" tries again', async () => {
  await openPlayer('7')
  const refusal = new shaka.util.Error(
    Severity.CRITICAL,
    Category.NETWORK,
    Code.BAD_HTTP_STATUS,
    '',
    429,
  )
  // Three failures in a row must give a single dialog, since one click on "Dismiss" has to leave
  // none behind.
  emitError('downloadfailed', refusal)
  emitError('error', refusal)
  emitError('error', new shaka.util.Error(Severity.CRITICAL, Category.NETWORK, Code.TIMEOUT))
  const refused = getEngine()
  fireEvent.click(await screen.findByText('Dismiss'))
  expect(screen.queryByRole('dialog')).toBeNull()

  // Trying again builds a new engine, and the next refusal has to be emitted on that one.
  await vi.waitFor(() => expect(getEngine() === refused).toBe(false))
  // This time the failed download comes alone, and must be enough to show the message.
  emitError('downloadfailed', refusal)
  await screen.findByText('Too many open streams')
})

test('a blocked play request is counted once, and as a retry only the one that goes through', async () => {
  // Used up one per play request. The fourth finds the list empty and goes through.
  const refusals = [451, 500, 451]
  vi.stubGlobal('fetch', async (url: string) => {
    if (!url.includes('/PLAY')) return Response.json(DETAILS)
    const status = refusals.shift()
    return status ? new Response('Refused', { status }) : Response.json(PLAY)
  })
  const blocked = { feature: 'vpn-detected.error' }

  await openPlayerWindow('7')
  for (const title of [/^VPN detection/, 'Error loading video source', /^VPN detection/]) {
    await screen.findByText(title)
    // Still one event in all three rounds: neither the second 451 nor a retry that is refused
    // again adds another.
    expect(queuedEvents('feature_interaction')).toEqual([blocked])
    fireEvent.click(screen.getByText('Try again'))
  }
  await vi.waitUntil(() => document.querySelector('.shaka-controls-container'))
  expect(queuedEvents('feature_interaction')).toEqual([blocked, { feature: 'vpn-detected.retry' }])
})

test('the sizing button fills the window with the video', async () => {
  const { video, windowState } = await openPlayer('7')
  // The buttons aren't in the page while it is idle, so the mouse has to wake it first.
  fireEvent.mouseMove(video)
  fireEvent.click(await screen.findByLabelText('Scale video to fill frame'))
  expect([video.style.objectFit, windowState()]).toMatchObject(['cover', { videoSizing: 'cover' }])
  expect(queuedEvents('feature_interaction')).toEqual([
    expect.objectContaining({ value: 'cover', stream_title: 'INTERNATIONAL' }),
  ])
})
