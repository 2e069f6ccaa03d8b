/** A stream that the playback checks try. */
export interface TroubleshootingContentItem {
  /**
   * Season and tier in one text, as in "2024 season, F1TV Pro". No field holds either of them
   * alone, so code that needs one would have to read it out of this text.
   */
  readonly label: string
  /**
   * All digits, yet kept as text, the form that ids have in routes. The service's answers carry
   * ids as numbers, so a strict comparison with one of those needs a conversion first.
   */
  readonly contentId: string
  /**
   * The recording behind the id, which the digits alone don't tell. Change the two together.
   */
  readonly comment: string
}

/** One for each season and subscription tier. */
export const TROUBLESHOOTING_CONTENT_ITEMS: readonly TroubleshootingContentItem[] = [
  {
    label: '2025 season, F1TV Access',
    contentId: '1000009233',
    comment: '2025 Pre-Season Testing Day 1 Session 1',
  },
  {
    label: '2025 season, F1TV Pro',
    contentId: '1000009252',
    comment: '2025 Pre-Season Testing Drivers Press Conference',
  },
  { label: '2024 season, F1TV Access', contentId: '1000007781', comment: '2024 Bahrain GP' },
  {
    label: '2024 season, F1TV Pro',
    contentId: '1000008135',
    comment: '2024 Bahrain Press Conference',
  },
  { label: '2023 season, F1TV Access', contentId: '1000006908', comment: '2023 Bahrain GP' },
  {
    label: '2023 season, F1TV Pro',
    contentId: '1000006930',
    comment: '2023 Bahrain Press Conference',
  },
  { label: '2022 season, F1TV Access', contentId: '1000005104', comment: '2022 Bahrain GP' },
  {
    label: '2022 season, F1TV Pro',
    contentId: '1000005512',
    comment: '2022 Bahrain Press Conference',
  },
  { label: '2021 season, F1TV Access', contentId: '1000003912', comment: '2021 Bahrain GP' },
  {
    label: '2021 season, F1TV Pro',
    contentId: '1000004158',
    comment: '2021 Bahrain Press conference',
  },
]
