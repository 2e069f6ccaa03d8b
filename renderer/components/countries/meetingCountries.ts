/**
 * Holds a fixed table of the countries that host meetings, with two lookups, one by key and one by
 * name. Both scan the table from the top and return the shared record itself, or undefined if
 * there is no match. Keys and names are unique in the table, so the order of the rows doesn't
 * affect the result. The keys have gaps: 19 is followed by 21, and 20 finds nothing.
 */
export interface MeetingCountry {
  /** The sport's key of the country, as decimal text. */
  readonly key: string
  /** As the streaming service and the maker's service write it. */
  readonly name: string
  /**
   * Equals `name` except for Brazil, which has "São Paulo", and the United Arab Emirates, which
   * has "Yas Marina".
   */
  readonly location: string
  /** The two letters of its flag. */
  readonly code: string
}

/** Not derived from `countries`: the services name some countries differently for a meeting. */
export const meetingCountries: readonly MeetingCountry[] = [
  { key: '1', name: 'Spain', location: 'Spain', code: 'ES' },
  { key: '2', name: 'Great Britain', location: 'Great Britain', code: 'GB' },
  { key: '3', name: 'Germany', location: 'Germany', code: 'DE' },
  { key: '4', name: 'Japan', location: 'Japan', code: 'JP' },
  { key: '5', name: 'Australia', location: 'Australia', code: 'AU' },
  { key: '6', name: 'Finland', location: 'Finland', code: 'FI' },
  { key: '7', name: 'France', location: 'France', code: 'FR' },
  { key: '8', name: 'Mexico', location: 'Mexico', code: 'MX' },
  { key: '9', name: 'Venezuela', location: 'Venezuela', code: 'VE' },
  { key: '10', name: 'Brazil', location: 'São Paulo', code: 'BR' },
  { key: '11', name: 'India', location: 'India', code: 'IN' },
  { key: '12', name: 'Russia', location: 'Russia', code: 'RU' },
  { key: '13', name: 'Italy', location: 'Italy', code: 'IT' },
  { key: '14', name: 'Hungary', location: 'Hungary', code: 'HU' },
  { key: '15', name: 'South Africa', location: 'South Africa', code: 'ZA' },
  { key: '16', name: 'Belgium', location: 'Belgium', code: 'BE' },
  { key: '17', name: 'Austria', location: 'Austria', code: 'AT' },
  { key: '18', name: 'Sweden', location: 'Sweden', code: 'SE' },
  { key: '19', name: 'United States', location: 'United States', code: 'US' },
  { key: '21', name: 'United Arab Emirates', location: 'Yas Marina', code: 'AE' },
  { key: '30', name: 'Azerbaijan', location: 'Azerbaijan', code: 'AZ' },
  { key: '36', name: 'Bahrain', location: 'Bahrain', code: 'BH' },
  { key: '46', name: 'Canada', location: 'Canada', code: 'CA' },
  { key: '53', name: 'China', location: 'China', code: 'CN' },
  { key: '114', name: 'Monaco', location: 'Monaco', code: 'MC' },
  { key: '133', name: 'Netherlands', location: 'Netherlands', code: 'NL' },
  { key: '146', name: 'Portugal', location: 'Portugal', code: 'PT' },
  { key: '149', name: 'Qatar', location: 'Qatar', code: 'QA' },
  { key: '153', name: 'Saudi Arabia', location: 'Saudi Arabia', code: 'SA' },
  { key: '157', name: 'Singapore', location: 'Singapore', code: 'SG' },
  { key: '175', name: 'Turkey', location: 'Turkey', code: 'TR' },
]

/**
 * Accepts both forms of a key, as `String` turns 21 into '21'. The text must match exactly, so
 * '021' is not found, and undefined becomes the text 'undefined', which is no key.
 */
export function findMeetingCountry(key: number | string | undefined): MeetingCountry | undefined {
  return meetingCountries.find((country) => country.key === String(key))
}

/**
 * The comparison is exact, including capitals and spaces. `location` isn't searched, so "Yas
 * Marina" finds nothing here, and neither does undefined, as every row has a name.
 */
export function findMeetingCountryByName(name: string | undefined): MeetingCountry | undefined {
  return meetingCountries.find((country) => country.name === name)
}
