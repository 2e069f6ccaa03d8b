/** The local-storage entry in which the Classic engine keeps its subtitle settings. */
export const CLASSIC_PLAYER_SETTINGS_KEY = 'classicPlayerSettings'
