import greenHeart from '@twemoji/svg/1f49a.svg'
import foldedHands from '@twemoji/svg/1f64f.svg'

// Pictures, because many Linux desktops have no emoji font. Artwork: Twemoji, CC-BY 4.0.

const IN_TEXT = { height: '1em', marginLeft: '0.15em', verticalAlign: '-0.125em' }

export function GreenHeart() {
  return <img src={greenHeart} alt="💚" style={IN_TEXT} />
}

export function FoldedHands() {
  return <img src={foldedHands} alt="🙏" style={IN_TEXT} />
}
