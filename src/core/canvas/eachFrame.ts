/**
 * Calls `step` in each frame that the display shows, with the ms since the frame before. These
 * aren't capped: after a hidden page the first step spans the whole pause.
 */
export function eachFrame(step: (ms: number, time: number) => void): () => void {
  let last: number | undefined
  const tick = (time: number) => {
    // The next frame is asked for before the step, because the step may end the loop.
    frame = requestAnimationFrame(tick)
    const ms = last === undefined ? undefined : time - last
    last = time
    if (ms !== undefined) step(ms, time)
  }
  let frame = requestAnimationFrame(tick)
  return () => cancelAnimationFrame(frame)
}
