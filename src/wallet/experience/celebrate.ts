const DURATION_MS = 3000
const between = (low: number, high: number) => low + Math.random() * (high - low)

/** Confetti over the whole page, thinning out over three seconds. */
export async function celebrate(): Promise<void> {
  const endsAt = Date.now() + DURATION_MS
  // If its code can't be loaded, there is no confetti.
  const loaded = await import('canvas-confetti').catch(() => null)
  if (!loaded) return
  const timer = setInterval(() => {
    const timeLeft = endsAt - Date.now()
    if (timeLeft <= 0) return clearInterval(timer)
    for (const [low, high] of [
      [0.1, 0.3],
      [0.7, 0.9],
    ] as const) {
      void loaded.default({
        particleCount: 50 * (timeLeft / DURATION_MS),
        startVelocity: 30,
        spread: 360,
        ticks: 60,
        zIndex: 9999,
        origin: { x: between(low, high), y: between(-0.2, 0.8) },
        disableForReducedMotion: true,
      })
    }
  }, 250)
}
