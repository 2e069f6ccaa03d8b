import { fireEvent, screen, waitFor } from '@testing-library/react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { F1TVAuthChannel } from '../../../shared/ipc/f1tvAuth.ts'
import { type PageOptions, queuedEvents, renderPage } from '../../../test/support/pages.tsx'
import { HomePage } from './HomePage.tsx'

function openHome(options: PageOptions) {
  vi.stubGlobal('fetch', () => Promise.reject(new Error('offline')))
  // Registered before rendering, so the real fetch comes back even when the test fails.
  onTestFinished(() => void vi.unstubAllGlobals())
  return renderPage(<HomePage />, options)
}

/** Where each service's card leads, and the chips that it carries. */
function readCards(): string[] {
  return ['F1 TV', 'IndyCar Live', 'NASCAR', 'FIAWEC+'].map((name) => {
    // Found through the label of its logo, because that exists in every form of a card, whereas
    // the link exists only in a card that is ready.
    const card = document.querySelector(`svg[aria-label="${name}"]`)?.closest('.MuiCard-root')
    // Read from the card's parent: the setup label lies beside the card and not in it.
    const chips = card?.parentElement?.textContent.match(/Beta|Coming soon|Requires setup/g)
    // A card without a link has no hash, so only its chips are left, as in Requires setup.
    return [card?.querySelector('a')?.hash, chips].filter(Boolean).join(' ')
  })
}

test('the cards follow accounts and settings, and ask for no setup before they know', async () => {
  const { main } = await openHome({
    answers: {
      // This never settles and so keeps the F1 TV tokens unknown. The card must then be a plain
      // link, with no flash of a setup request.
      [F1TVAuthChannel.GET_TOKENS]: () => new Promise(() => {}),
      'indycar:auth:get-tokens': () => null,
      'fiawecplus:auth:get-tokens': () => ({ body: { access_token: 'token' }, expiresAt: 0 }),
    },
  })
  expect(readCards()).toEqual(['#/page/395', 'Requires setup', 'Coming soon', '#/fiawec/plus Beta'])

  // IndyCar still has no tokens here, yet turns from Requires setup to Coming soon: being switched
  // off outranks the missing account.
  main.changeConfig({ experimentalIndycarEnabled: false, experimentalNascarEnabled: true })
  expect(readCards().slice(1, 3)).toEqual(['Coming soon', '#/nascar/live-timing Beta'])
})

test('announcements count an impression even when hidden, and a dismissal is a setting', async () => {
  const { main } = await openHome({ config: { showRaceTraceAnnouncementHero: false } })
  // getByLabelText throws unless exactly one element matches, so this also checks that only one
  // announcement can be dismissed.
  fireEvent.click(screen.getByLabelText('Dismiss'))

  await waitFor(() => expect(screen.queryByText('Welcome to Ravelton')).toBeNull())
  expect(main.config.hideHomepageHero).toBe(true)
  // The order counts: the impressions come in the order of the page, and the dismissal last.
  expect(queuedEvents('feature_interaction')).toEqual(
    [
      'homepage_alert.impression',
      'homepage_hero.impression',
      'season_end_hero.impression',
      'race_trace_announcement_hero.impression',
      'homepage_hero.dismiss',
    ].map((name) => ({ feature: `homepage.${name}` })),
  )
})

test("the maker's alert leads to routes in this window and to pages in new ones", async () => {
  const actions = [
    { label: 'Check', href: '/troubleshooting' },
    { label: 'Status', href: 'https://ravelton.example/status', newTab: true },
  ]
  await openHome({ config: { homepageAlert: { title: 'Outage', actions } } })

  // An anchor without a target attribute reports an empty string, which means this window.
  expect(screen.getByText('Check')).toMatchObject({ hash: '#/troubleshooting', target: '' })
  expect(screen.getByText('Status')).toMatchObject({ href: actions[1]?.href, target: '_blank' })
})
