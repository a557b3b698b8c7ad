/**
 * Runs here and in each page: moves the time ahead by `ms`. `performance.now()` and short timers
 * stay real, as double taps need.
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

/** Runs in a page before its scripts: long timers end once the moved clock reaches their time. */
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
