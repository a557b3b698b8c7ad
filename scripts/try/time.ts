/**
 * Runs here and in each page: puts its time so many ms ahead. `performance.now()` and short timers stay
 * real, so that double taps do.
 */
export function moveTimeOn(ms: number): void {
  const scope = globalThis as typeof globalThis & { aheadBy?: number }
  if (scope.aheadBy === undefined) {
    const RealDate = Date
    const now = () => RealDate.now() + scope.aheadBy!
    scope.Date = new Proxy(RealDate, {
      construct: (_, values, made) =>
        Reflect.construct(RealDate, values.length > 0 ? values : [now()], made) as Date,
      get: (_, name) => (name === 'now' ? now : Reflect.get(RealDate, name)),
    })
  }
  scope.aheadBy = ms
}

/** Runs in a page, before its own scripts: what waits for minutes comes as soon as its hour has come. */
export function keepLongTimers(): void {
  const wait = window.setTimeout.bind(window)
  window.setTimeout = ((run: () => void, ms = 0, ...values: []) => {
    if (ms < 10_000) return wait(run, ms, ...values)
    const due = Date.now() + ms
    const timer = setInterval(() => {
      if (Date.now() < due) return
      clearInterval(timer)
      run(...values)
    }, 1000)
    return timer
  }) as typeof setTimeout
}
