/**
 * Calls `step` once for each frame that the display shows, with the ms since the frame before. It is
 * not capped: after a hidden page the first one spans the whole pause.
 */
export function eachFrame(step: (ms: number, time: number) => void): () => void {
  let last: number | undefined
  const tick = (time: number) => {
    // Asked for before the step, which may end the loop.
    frame = requestAnimationFrame(tick)
    const ms = last === undefined ? undefined : time - last
    last = time
    if (ms !== undefined) step(ms, time)
  }
  let frame = requestAnimationFrame(tick)
  return () => cancelAnimationFrame(frame)
}
