/** Gives every digit one width, so that changing numbers don't move their neighbours. */
export const tabularNumbersStyle = { fontVariantNumeric: 'tabular-nums' } as const
