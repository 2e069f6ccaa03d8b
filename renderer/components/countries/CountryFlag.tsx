import type { ComponentProps } from 'react'

// Artwork: Twemoji, CC-BY 4.0. Files of their own, so that a page loads only the flags it shows.
const PICTURES = import.meta.glob<string>('./1f1??-1f1??.svg', {
  base: '../../../node_modules/@twemoji/svg',
  query: '?no-inline',
  import: 'default',
  eager: true,
  exhaustive: true,
})

const CODES = `
  AE AG AI AO AR AT AU AW AZ BA BB BE BG BH BL BQ BR BS BW CA CH CL CN CO CR CW CY CZ DE DK
  DM DO EC EE EG ES FI FR GB GD GH GP GR GT HK HN HR HT HU ID IE IL IN IS IT JM JP KE KN KR
  KY LA LB LC LT LU LV MC MQ MS MT MX MY MZ NA NG NI NL NO NZ OM PE PH PK PL PT PY QA RO RS
  RU SA SE SF SG SI SK SM SV SX TC TH TR TT TW UA UG US UY VA VC VE VG VI ZA ZM ZW
`
  .trim()
  .split(/\s+/)

const BORROWED_FLAGS: Readonly<Record<string, string>> = { SF: 'FR', VI: 'VG' }

const FLAGS = new Map(CODES.map((code) => [code, findPicture(BORROWED_FLAGS[code] ?? code)]))

interface CountryFlagProps extends ComponentProps<'img'> {
  /** Two capitals; any other code draws nothing. */
  countryCode?: string
}

/** A square picture whose middle band is the flag. It keeps its place while it loads. */
export function CountryFlag({ countryCode = '', style, ...props }: CountryFlagProps) {
  const picture = FLAGS.get(countryCode)
  if (!picture) return null
  return (
    <img
      src={picture}
      alt=""
      draggable={false}
      style={{ aspectRatio: '1', flex: 'none', ...style }}
      {...props}
    />
  )
}

/** The files are named after the emoji: one regional indicator symbol for each letter. */
function findPicture(code: string): string | undefined {
  const symbols = [...code].map((letter) => 0x1f1e6 + letter.charCodeAt(0) - 'A'.charCodeAt(0))
  return PICTURES[`./${symbols.map((symbol) => symbol.toString(16)).join('-')}.svg`]
}
