/** The videos that belong to no meeting, by the row in which they stand. */
export interface Shelf {
  /**
   * The heading of the row. It also becomes part of the row's id, so two shelves on one page need
   * different labels.
   */
  readonly label: string
  /**
   * Given to each video on the shelf. 'SHOW' doesn't bring a video into the "Shows & Analysis"
   * rows, which draw only on videos of a grand prix.
   */
  readonly subtype: string
  /**
   * A title's place decides its id, so a new one belongs at the end if the others are to keep
   * theirs.
   */
  readonly titles: readonly (readonly [title: string, minutes: number])[]
}

/**
 * The order of the shelves counts towards the ids too: "Gambling on a Safety Car", second on the
 * second shelf, is 1_000_200_101. The first title of each shelf is also featured at the top of the
 * page.
 */
export const SHOW_SHELVES: readonly Shelf[] = [
  {
    label: 'Under the Engine Cover',
    subtype: 'SHOW',
    titles: [
      ['How a Floor Makes Downforce', 18],
      ['Brakes at a Thousand Degrees', 14],
      ['Why Tyres Fall off a Cliff', 16],
      ['Inside a Two-Second Pit Stop', 12],
    ],
  },
  {
    label: 'The Pit Wall',
    subtype: 'ANALYSIS',
    titles: [
      ['Undercut or Overcut?', 22],
      ['Gambling on a Safety Car', 19],
      ['When to Leave the Wet Tyres', 24],
    ],
  },
  {
    label: 'Paddock Stories',
    subtype: 'FEATURE',
    titles: [
      ['A Day with a Race Engineer', 11],
      ['Moving a Team Round the World', 15],
      ['The Marshals of Post 14', 9],
    ],
  },
]

/**
 * The home page shows the first shelf as its "Documentaries" row, so whatever is moved to the
 * front appears there. The other shelves are seen on the documentaries page.
 */
export const DOCUMENTARY_SHELVES: readonly Shelf[] = [
  {
    label: 'Feature Films',
    subtype: 'DOCUMENTARY',
    titles: [
      ['Half a Point: The Closest Championship', 92],
      ['The Garage That Beat the Factories', 84],
      ['Harrowmere: From Airfield to Grand Prix', 58],
    ],
  },
  {
    label: 'Rookies',
    subtype: 'DOCUMENTARY',
    titles: [
      ['Rookies, Episode 1: The Call', 41],
      ['Rookies, Episode 2: First Laps', 38],
      ['Rookies, Episode 3: Into the Wall', 44],
      ['Rookies, Episode 4: Points', 46],
    ],
  },
  {
    label: 'Machines',
    subtype: 'DOCUMENTARY',
    titles: [
      ['The Turbo Years', 52],
      ['Six Wheels and a Fan', 47],
    ],
  },
]

/** The application's playback checks ask for these ids. */
export const PROBED_VIDEOS: readonly [contentId: number, title: string, tier: 'Access' | 'Pro'][] =
  [
    [1000009233, '2025 Pre-Season Testing Day 1 Session 1', 'Access'],
    [1000009252, '2025 Pre-Season Testing Drivers Press Conference', 'Pro'],
    [1000007781, '2024 Bahrain GP', 'Access'],
    [1000008135, '2024 Bahrain Press Conference', 'Pro'],
    [1000006908, '2023 Bahrain GP', 'Access'],
    [1000006930, '2023 Bahrain Press Conference', 'Pro'],
    [1000005104, '2022 Bahrain GP', 'Access'],
    [1000005512, '2022 Bahrain Press Conference', 'Pro'],
    [1000003912, '2021 Bahrain GP', 'Access'],
    [1000004158, '2021 Bahrain Press Conference', 'Pro'],
  ]
