/*
 * Draws the winner of a poll as a card with name, team, share of the votes, race and picture, on a
 * gradient in the team's colour. The colour follows the user's customizations from the config, and
 * the picture prefers the built-in tables to the address that came with the poll. On screen the
 * card also carries a button to share it, whose spec holds the card's own props.
 */
import { darken, styled } from '@mui/material/styles'
import { DISPLAY_FONT } from '../../main_window/kit/theme.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { CountryFlag } from '../countries/CountryFlag.tsx'
import { findMeetingCountry } from '../countries/meetingCountries.ts'
import { getDriverHeadshot, getDriverPortrait } from '../drivers/headshots.ts'
import { ShareCardButton } from '../share-cards/ShareCardButton.tsx'
import { resolveTeamColor } from '../timing/teamColor.ts'
import type { Poll } from './pollService.ts'

export interface WinnerCardProps extends Pick<Poll, 'title' | 'season' | 'countryKey'> {
  /**
   * Required here though optional in a poll, so the caller has to check for a winner first.
   */
  readonly winner: NonNullable<Poll['winner']>
  readonly forScreenshot?: boolean
}

// The text scales with the card, which is shown from a small player up to a whole window.
const Card = styled('article')({
  position: 'relative',
  containerType: 'inline-size',
  flex: 'none',
  aspectRatio: '2 / 1',
  marginBlock: 'auto',
  overflow: 'hidden',
  color: 'white',
  fontFamily: DISPLAY_FONT,
  '& > img': { position: 'absolute', right: '3%', bottom: 0, height: '86%' },
  '& > div': { position: 'absolute', inset: '0 46% 0 6%', display: 'grid', alignContent: 'center' },
  '& p': { display: 'flex', alignItems: 'center', gap: '0.5em', margin: 0, fontSize: '2.8cqw' },
  '& h2': { margin: '0.3em 0 0.1em', fontSize: '7cqw', fontWeight: 800, lineHeight: 1.05 },
  '& .kicker': { fontWeight: 700, letterSpacing: '0.12em', textTransform: 'uppercase' },
  '& .race': { marginTop: '4cqw' },
  '& button': {
    position: 'absolute',
    top: 8,
    right: 8,
    color: 'inherit',
    backgroundColor: 'rgba(0, 0, 0, 0.3)',
  },
})

/**
 * `forScreenshot` is split off so that `card` holds just the content, which then serves as the
 * props of the share spec.
 */
export function WinnerCard({ forScreenshot, ...card }: WinnerCardProps) {
  const { colorCustomizations } = useConfig().config
  // A share that is absent or 0 is left out of the line below the name, and so is an absent team.
  // With both, the line reads like "McLaren · 31% of the vote".
  const { option, percent } = card.winner
  const { tla, teamName } = option
  const color = resolveTeamColor({ teamName, colorCustomizations })
  // A portrait of another season or team still comes before a headshot, because the portrait
  // lookup has its own fallbacks. If all three sources are empty, no image is rendered.
  const picture =
    getDriverPortrait(tla, card.season, teamName) ??
    getDriverHeadshot(tla, card.season) ??
    option.pictureUrl
  const country = findMeetingCountry(card.countryKey)

  return (
    <Card style={{ background: `linear-gradient(110deg, ${darken(color, 0.85)} 35%, ${color})` }}>
      {picture && <img src={picture} alt="" draggable={false} />}
      <div>
        <p className="kicker">Driver of the Day</p>
        <h2>{option.name}</h2>
        <p>{[teamName, percent && `${percent}% of the vote`].filter(Boolean).join(' · ')}</p>
        <p className="race">
          {country && <CountryFlag countryCode={country.code} style={{ height: '1.3em' }} />}
          {card.title}
        </p>
      </div>
      {!forScreenshot && (
        <ShareCardButton
          spec={{ type: 'driver-of-the-day', props: card }}
          title="Copy as image"
          analytics="driver-of-the-day"
        />
      )}
    </Card>
  )
}
