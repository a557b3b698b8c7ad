const LONGEST_FRAME_MS = 250

/** How much of a frame counts in the game. A page that slept doesn't catch up. */
export const playedIn = (frameMs: number): number => Math.min(frameMs, LONGEST_FRAME_MS)
