/*
 * Holds the content of the tutorial as an ordered list, which the tutorial page turns into its
 * steps. That page takes the number of steps from the length of the list and shows each caveat
 * between the text and the picture. Texts are plain strings or, where they need keys and links,
 * elements.
 */
import Alert from '@mui/material/Alert'
import AlertTitle from '@mui/material/AlertTitle'
import type { ComponentType, ReactNode } from 'react'
import { ExternalLink } from '../main_window/kit/ExternalLink.tsx'
import { KeyboardKey } from '../main_window/kit/KeyboardKey.tsx'
import { shortLink, websiteLink } from '../main_window/kit/makerLinks.ts'
import contextMenu from './pictures/contextMenu.webp'
import layouts from './pictures/layouts.webp'
import openLiveTiming from './pictures/openLiveTiming.webp'
import playerButtons from './pictures/playerButtons.webp'
import timingHeader from './pictures/timingHeader.webp'
import unmute from './pictures/unmute.webp'

interface TutorialStep {
  /**
   * Also serves as the React key of the step, so no two steps may share a title.
   */
  readonly title: string
  readonly text: ReactNode
  /**
   * A component instead of an element, so that it can decide when rendered whether there is
   * anything to show.
   */
  readonly Caveat?: ComponentType
  /**
   * The address of the image, as the picture imports above provide it.
   */
  readonly picture: string
  readonly alt: string
}

/**
 * The order matters beyond the display. The text on understanding live timing announces the
 * speedometer for "the next step", so those two must stay neighbours. The first entry gets a lower
 * picture than the others, as it shares the window with the heading. `DisplayScalingWarning` can
 * be used here before its definition because function declarations are hoisted.
 */
export const TUTORIAL_STEPS: readonly TutorialStep[] = [
  {
    title: 'Players start out muted',
    text: (
      <>
        You will often have many players open, so every one starts muted. To hear a player, press{' '}
        <KeyboardKey>M</KeyboardKey> or use the unmute button in its control bar.
      </>
    ),
    picture: unmute,
    alt: 'Unmute player',
  },
  {
    title: 'Opening live timing',
    text: 'Live sessions and most replays come with live timing that runs in step with the video. It is available once you have opened the live timing window.',
    picture: openLiveTiming,
    alt: 'Open live timing',
  },
  {
    title: 'Understanding live timing',
    text: 'While live timing is open, onboard players show a detailed overlay, which the picture explains. The next step shows how to add a speedometer.',
    picture: timingHeader,
    alt: 'Player live timing header',
  },
  {
    title: 'Syncing players and toggling driver speedometer',
    text: (
      <>
        Ravelton can bring your players in step, though not always perfectly: focus one and press{' '}
        <KeyboardKey>S</KeyboardKey>. The sync data is prepared by hand and may not be ready right
        after a session. Join{' '}
        <ExternalLink href={shortLink('/discord')}>our Discord server</ExternalLink> to be notified,
        or read in the{' '}
        <ExternalLink
          href={websiteLink('/docs/usage/syncing-streams', { utm_campaign: 'onboarding' })}
        >
          documentation
        </ExternalLink>{' '}
        how to perfect a sync. Depending on its type, a player also has two buttons: one syncs the
        other players to it, and one toggles the driver speedometer.
      </>
    ),
    picture: playerButtons,
    alt: 'Player buttons',
  },
  {
    title: 'Positioning and resizing players',
    text: 'Drag a player to move it, and its edges to resize it. For exact places, right-click the player and use the "Set Size" and "Position Window" menus.',
    picture: contextMenu,
    alt: 'Player context menu',
  },
  {
    title: 'Layouts',
    text: 'Once your players are arranged, go back to the main window and choose "Save setup". Next time, "Open setup" puts every window back in its place. With setups switched off, the buttons read "Save Layout" and "Open Saved Layout".',
    Caveat: DisplayScalingWarning,
    picture: layouts,
    alt: 'Player layouts',
  },
]

/**
 * Belongs to the layouts step, whose promise that every window returns to its place may not hold
 * with differently scaled displays.
 */
function DisplayScalingWarning() {
  // The value 'win32' covers 64-bit Windows too. On other platforms the step simply has no caveat.
  if (window.f1rv.platform !== 'win32') return null
  return (
    <Alert variant="outlined" severity="warning" sx={{ my: 2 }}>
      <AlertTitle>
        Bug on Windows when using multiple displays with different display scaling factors
      </AlertTitle>
      If you're using Windows and have multiple displays with different display scaling factors,
      your layout may not re-open correctly. This is a known issue and can be solved by making sure
      all your displays use the same display scaling factors.
    </Alert>
  )
}
