// The streaming service's own page numbers; ours show them at "/page/" and the number.
export const PAGE_HOMEPAGE = 395
export const PAGE_ARCHIVE = 493
export const PAGE_SHOWS = 410
export const PAGE_DOCUMENTARIES = 413
export const PAGE_SEASON_2025 = 10295
export const PAGE_SEASON_2026 = 12343

/** The page whose answer carries search results. */
export const PAGE_SEARCH = 5234
