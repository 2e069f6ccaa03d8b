import { AudioLanguage } from '../config/enumerations.ts'

const CODES: Readonly<Record<AudioLanguage, readonly string[]>> = {
  [AudioLanguage.FX]: ['fx', 'cfx', 'und', 'zxx'],
  // Engines shorten the service's "teamradio" and have been seen to take it for Turkish.
  [AudioLanguage.TEAM_RADIO]: ['tea', 'teamradio', 'tur', 'tr', 'obc'],
  [AudioLanguage.EN]: ['eng', 'en'],
  [AudioLanguage.DE]: ['deu', 'ger', 'de', 'deutsche'],
  [AudioLanguage.FR]: ['fra', 'fre', 'fr', 'french'],
  [AudioLanguage.ES]: ['spa', 'es', 'spanish'],
  [AudioLanguage.PT]: ['por', 'pt', 'portuguese'],
  [AudioLanguage.NL]: ['nld', 'dut', 'nl', 'dutch'],
  [AudioLanguage.JP]: ['jpn', 'ja', 'jp', 'japanese'],
}

/** By the codes, in lower case, that streams give their audio tracks. */
export const audioLanguageByCode: ReadonlyMap<string, AudioLanguage> = new Map(
  Object.values(AudioLanguage).flatMap((language) =>
    CODES[language].map((code) => [code, language] as const),
  ),
)

/** The English names; a player's own menus show the native ones. */
export const audioLanguageLabels: Readonly<Record<AudioLanguage, string>> = {
  [AudioLanguage.FX]: 'FX',
  [AudioLanguage.TEAM_RADIO]: 'Team Radio',
  [AudioLanguage.EN]: 'English',
  [AudioLanguage.DE]: 'German',
  [AudioLanguage.FR]: 'French',
  [AudioLanguage.ES]: 'Spanish',
  [AudioLanguage.PT]: 'Portuguese',
  [AudioLanguage.NL]: 'Dutch',
  [AudioLanguage.JP]: 'Japanese',
}

export function pickOpenPlayerAudioTrack<Track extends { readonly language?: string | null }>(
  tracks: readonly Track[],
  priority: readonly AudioLanguage[],
): Track | undefined {
  return pickAudioTrackByPriority(tracks, priority, ({ language }) => language)
}

export function pickSdkAudioTrack<Track extends { readonly lang?: string | null }>(
  tracks: readonly Track[],
  priority: readonly AudioLanguage[],
): Track | undefined {
  return pickAudioTrackByPriority(tracks, priority, ({ lang }) => lang)
}

/** The first track in the most wanted language; the very first when none is wanted. */
function pickAudioTrackByPriority<Track>(
  tracks: readonly Track[],
  priority: readonly AudioLanguage[],
  codeOf: (track: Track) => string | null | undefined,
): Track | undefined {
  const languages = tracks.map((track) =>
    audioLanguageByCode.get(codeOf(track)?.toLowerCase() ?? ''),
  )
  const wanted = priority.find((language) => languages.includes(language))
  return tracks[wanted ? languages.indexOf(wanted) : 0]
}
