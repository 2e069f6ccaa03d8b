/** The upper bound of the setting `circleOfDoomLookaheadSeconds`. */
export const COD_MAX_LOOKAHEAD_SECONDS = 8
