const LONGEST_FRAME_MS = 250

/** How much of a frame was played. What a page that slept has missed doesn't happen. */
export const playedIn = (frameMs: number): number => Math.min(frameMs, LONGEST_FRAME_MS)
