/** The local-storage entry in which the commercial engine keeps its subtitle settings. */
export const CLASSIC_PLAYER_SETTINGS_KEY = 'classicPlayerSettings'
