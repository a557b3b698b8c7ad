/** `await Promise.race([work, pause(3000)])` waits for some work, but at most so long. */
export const pause = (ms: number): Promise<void> =>
  new Promise((resolve) => setTimeout(resolve, ms))
