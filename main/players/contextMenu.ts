/*
 * Builds and shows the context menu of a player window when its page asks for it. The page sends
 * what it can offer (streams, devices, tracks, qualities), and groups of items are left out where
 * there is nothing to choose. Clicks on window matters such as position or ratio are carried out
 * here, while those on playback, sound and size go back to the page as messages. The template is
 * built anew for each request, so its check marks show the state at opening.
 */
import { type BrowserWindow, Menu, type MenuItemConstructorOptions, screen } from 'electron'
import {
  AUTOMATIC_QUALITY,
  type MenuOption,
  PlayerContextMenuChannel,
  type PlayerContextMenuRequest,
} from '../../shared/ipc/playerContextMenu.ts'
import { encodePathSegment } from '../../shared/pathSegment.ts'
import {
  getSnappedPosition,
  type SnappingRegion,
  sizePresetsGrouped,
  snappingRegions,
} from '../../shared/players/windowGeometry.ts'
import type { Remover } from '../../shared/remover.ts'
import { services } from '../../shared/services.ts'
import { globalConfig } from '../config/store.ts'
import { sendToWindow } from '../ipc/events.ts'
import { handleRequest, requireCallerWindow } from '../ipc/requests.ts'
import { closeAllSetupWindows } from '../windows/setupRegistry.ts'
import { is16By9, setMaintains16By9 } from '../windows/windowShape.ts'
import { literalLabel, SEPARATOR } from './menuItems.ts'
import { closeAllPlayers } from './registry.ts'
import { getSwitchStreamItems } from './switchStream.ts'

type Items = MenuItemConstructorOptions[]

export function registerPlayerContextMenuIPCHandlers(): Remover {
  return handleRequest(PlayerContextMenuChannel.OPEN, (caller, request) => {
    const player = requireCallerWindow(caller, 'Failed to get main window from event sender')
    // Role items such as `close` and `minimize` act on the focused window, so the player takes the
    // focus before the menu opens.
    player.focus()
    Menu.buildFromTemplate(getMenuItems(player, request)).popup({ window: player })
  })
}

function getMenuItems(player: BrowserWindow, request: PlayerContextMenuRequest): Items {
  const { additionalStreams: streams = [], contentId } = request
  // With one stream or none, this gives an empty list, which the spread turns into no items at
  // all. It governs the items for closing players as well as the stream switch.
  const withOtherFeeds = (...items: Items) => (streams.length > 1 ? items : [])

  return [
    { role: 'close' },
    ...withOtherFeeds(
      { label: 'Close All Players', click: () => closeAllPlayers() },
      { label: 'Close Other Players', click: () => closeAllPlayers([player.id]) },
    ),
    { label: 'Close All Windows', click: closeAllSetupWindows },
    { role: 'minimize' },
    { role: 'togglefullscreen' },
    { role: 'reload' },
    SEPARATOR,
    ...getArrangementItems(player),
    ...withOtherFeeds({
      label: 'Switch Stream',
      submenu: getSwitchStreamItems(player, streams, contentId),
    }),
    SEPARATOR,
    ...getSoundItems(player, request),
    ...getTrackItems(player, request),
    ...getLinkItems(player, request),
  ]
}

function getArrangementItems(player: BrowserWindow): Items {
  // Both states are read once, while the menu is built. A click applies the opposite of what the
  // menu showed, even if the window has changed since.
  const isOnTop = player.isAlwaysOnTop()
  const isLocked = is16By9(player)
  return [
    {
      label: 'Always on &Top',
      type: 'checkbox',
      checked: isOnTop,
      // The level is read from the configuration at the click, so a change made while the menu is
      // open counts.
      click: () => player.setAlwaysOnTop(!isOnTop, globalConfig.alwaysOnTopLevel),
    },
    {
      label: 'Maintain Aspect &Ratio',
      type: 'checkbox',
      checked: isLocked,
      click: () => setMaintains16By9(player, !isLocked),
    },
    {
      label: 'Set &Size',
      submenu: Object.entries(sizePresetsGrouped).flatMap(([heading, presets]) => [
        ...(heading ? [SEPARATOR, { label: heading, enabled: false }] : []),
        ...presets.map((preset) => ({
          label: preset.label,
          // The whole preset goes to the page, for instance `{ label: '2/5th', value: 0.4, type:
          // 'relative' }`; the window isn't resized here.
          click: () => sendToWindow(player, PlayerContextMenuChannel.SET_SIZE, preset),
        })),
      ]),
    },
    {
      label: '&Position Window',
      submenu: Object.values(snappingRegions).map((region) => ({
        label: region.label,
        click: () => snapTo(region, player),
      })),
    },
  ]
}

function getSoundItems(player: BrowserWindow, request: PlayerContextMenuRequest): Items {
  const { audioDevices, radioGateEnabled } = request
  const items: Items = []
  // Missing and empty differ: without a list the item is left out, with an empty one it is shown
  // but disabled.
  if (audioDevices) {
    // Renames `deviceId` to `id`, the shape that `toRadioItems` takes.
    const options = audioDevices.map(({ deviceId, ...device }) => ({ ...device, id: deviceId }))
    items.push({
      label: 'Set &Audio Device',
      enabled: options.length > 0,
      submenu: toRadioItems(player, PlayerContextMenuChannel.SET_AUDIO_DEVICE, options),
    })
  }
  // Compared with `undefined` because `false` is a real state: the gate is off, and the item must
  // still be there to turn it on.
  if (radioGateEnabled !== undefined) {
    items.push(
      {
        label: '&Radio Gate',
        type: 'checkbox',
        checked: radioGateEnabled,
        // Only the wish is sent. The menu keeps no state of its own, and the next request brings
        // the page's current value.
        click: () =>
          sendToWindow(player, PlayerContextMenuChannel.SET_RADIO_GATE, !radioGateEnabled),
      },
      {
        label: 'Radio Gate Settings…',
        click: () => sendToWindow(player, PlayerContextMenuChannel.OPEN_RADIO_GATE_SENSITIVITY),
      },
    )
  }
  return items
}

function getTrackItems(player: BrowserWindow, request: PlayerContextMenuRequest): Items {
  const { audioTracks = [], videoQualities = [] } = request
  const items: Items = []
  if (audioTracks.length > 1) {
    items.push({
      label: 'Set Audio Track',
      submenu: toRadioItems(player, PlayerContextMenuChannel.SET_AUDIO_TRACK, audioTracks),
    })
  }
  // The length is taken before `Auto` is added, so a single quality offers no submenu.
  if (videoQualities.length > 1) {
    // With no active quality among them, `Auto` gets the mark: two inactive ones give `✓Auto, 1,
    // 2`. The group thus has a checked entry in either case.
    const isAutomatic = !videoQualities.some(({ active }) => active)
    items.push({
      label: 'Set Video Quality',
      submenu: toRadioItems(player, PlayerContextMenuChannel.SET_VIDEO_QUALITY, [
        { label: 'Auto', id: AUTOMATIC_QUALITY, active: isAutomatic },
        ...videoQualities,
      ]),
    })
  }
  return items
}

function getLinkItems(player: BrowserWindow, request: PlayerContextMenuRequest): Items {
  const { contentId, channelId } = request
  // Both links are built on the content id, so without one the group goes, together with its
  // separator.
  if (!contentId) return []
  const detailPath = `/detail/${encodePathSegment(contentId)}`
  // Content 7 on channel 1025 gives `/detail/7/1025`; without a channel the link ends after the
  // content. Both ids are encoded, since they become parts of a path.
  const channelPath = channelId ? `/${encodePathSegment(channelId)}` : ''
  // Runs while the menu is built and returns the click handler, so the link is fixed by then. The
  // page does the copying.
  const copy = (link: string) => () => sendToWindow(player, PlayerContextMenuChannel.COPY_URL, link)
  return [
    SEPARATOR,
    {
      label: 'Copy Ravelton URL',
      click: copy(`${services.makerShortLinks}/go/f1tv${detailPath}${channelPath}`),
    },
    { label: 'Copy F1TV URL', click: copy(`${services.streaming}${detailPath}/-`) },
  ]
}

/**
 * Limited to the channels whose payload is the id of the chosen option, so one click handler
 * serves them all.
 */
function toRadioItems(
  player: BrowserWindow,
  channel:
    | PlayerContextMenuChannel.SET_AUDIO_DEVICE
    | PlayerContextMenuChannel.SET_AUDIO_TRACK
    | PlayerContextMenuChannel.SET_VIDEO_QUALITY,
  options: readonly MenuOption[],
): Items {
  // Labels come from devices and streams and may contain `&`, which a menu would read as the mark
  // of an access key. `Sound & Vision` therefore becomes `Sound && Vision`.
  return options.map(({ label, id, active }) => ({
    label: literalLabel(label),
    type: 'radio',
    checked: active,
    click: () => sendToWindow(player, channel, id),
  }))
}

function snapTo(region: SnappingRegion, player: BrowserWindow): void {
  // Read at the click, as the window may have moved or changed its size since the menu was built.
  const bounds = player.getBounds()
  // The display that the window overlaps most counts, and its work area leaves out taskbars and
  // docks.
  const { workArea } = screen.getDisplayMatching(bounds)
  player.setPosition(...getSnappedPosition(region, bounds, workArea))
}
