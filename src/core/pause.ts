/** Waits. `await Promise.race([work, pause(3000)])` gives some work at most that long. */
export const pause = (ms: number): Promise<void> =>
  new Promise((resolve) => setTimeout(resolve, ms))
