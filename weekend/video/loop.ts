/** Every track of every feed is cut into segments of this length. */
export const SEGMENT_SECONDS = 2
/** The picture repeats after this time, so it shows the seconds of the session's clock only. */
export const LOOP_SECONDS = 60
export const FRAMES_PER_SECOND = 25
