export type Tier = 'PREMIUM' | 'PRO' | 'ACCESS' | 'REG'

export interface Account {
  readonly subscriberId: string
  readonly login: string
  readonly password: string
  readonly firstName: string
  readonly lastName: string
  /** Three letters. */
  readonly country: string
  readonly tier: Tier
  /** Empty without a subscription. */
  readonly product: string
  /** The code of the partner through which the subscription was bought. */
  readonly partner?: string
  readonly status: 'active' | 'inactive'
  /** What a developer would use it for. */
  readonly description: string
}

const COMMON = { password: 'lights-out', country: 'NLD', status: 'active' } as const

/** The people who can sign in. They exist on the weekend only, so their passwords are no secret. */
export const ACCOUNTS = {
  premium: {
    ...COMMON,
    subscriberId: '100001',
    login: 'premium@weekend.example',
    firstName: 'Noor',
    lastName: 'Vermeulen',
    tier: 'PREMIUM',
    product: 'F1 TV Premium Annual',
    description: 'sees everything',
  },
  pro: {
    ...COMMON,
    subscriberId: '100002',
    login: 'pro@weekend.example',
    firstName: 'Sam',
    lastName: 'Okafor',
    tier: 'PRO',
    product: 'F1 TV Pro Annual',
    description: 'live sessions and replays',
  },
  access: {
    ...COMMON,
    subscriberId: '100003',
    login: 'access@weekend.example',
    firstName: 'Inês',
    lastName: 'Carvalho',
    tier: 'ACCESS',
    product: 'F1 TV Access Monthly',
    description: 'replays and live timing, no live video',
  },
  inactive: {
    ...COMMON,
    subscriberId: '100004',
    login: 'inactive@weekend.example',
    firstName: 'Tomas',
    lastName: 'Lindqvist',
    tier: 'REG',
    product: '',
    status: 'inactive',
    description: 'the subscription has run out',
  },
  partner: {
    ...COMMON,
    subscriberId: '100005',
    login: 'partner@weekend.example',
    firstName: 'Femke',
    lastName: 'de Wit',
    tier: 'PRO',
    product: 'F1 TV Pro Monthly',
    partner: 'viaplay_nl',
    description: 'subscribed through a partner',
  },
} as const satisfies Record<string, Account>

export type AccountName = keyof typeof ACCOUNTS
