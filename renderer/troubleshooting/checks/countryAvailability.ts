/** The tiers of F1 TV that can be bought in a country. */
export interface CountryAvailability {
  /** ISO 3166-1 alpha-2. */
  readonly isoCode: string
  readonly premium: boolean
  readonly pro: boolean
  readonly access: boolean
}

/** F1 TV isn't sold in a country that has no row. */
export const countryAvailability: readonly CountryAvailability[] = [
  ...toRows(
    { premium: true, pro: true, access: true },
    `AE AG AI AO AR AW AZ BA BB BD BE BG BH BL BQ BR BS BT BW CA CL CO CR CW CY CZ DK DO EC EE EG
    FI FR GD GH GP GR GT HN HR HT HU IL IN IS JM KE KN KR KY LA LB LC LT LU LV MC MF MQ MS
    MT MV MX MZ NA NG NI NL NO NP NZ PE PK PL PT PY QA RO RS SA SE SI SK SV SX TC TR TT UA
    UG UY VC VG ZA`,
  ),
  ...toRows(
    { premium: false, pro: false, access: true },
    'AT AU CH CN DE ES GB HK ID IE IT JP MY PH PR SG SM TH TW US VA VI',
  ),
  ...toRows({ premium: false, pro: true, access: true }, 'DJ JO KW MA MR OM TD TN ZM ZW'),
]

function toRows(tiers: Omit<CountryAvailability, 'isoCode'>, codes: string): CountryAvailability[] {
  return codes.split(/\s+/).map((isoCode) => ({ isoCode, ...tiers }))
}
