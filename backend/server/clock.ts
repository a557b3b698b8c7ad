interface Timer {
  at: number
  run: () => void
}

/** The games' time, with named timers. A test can stop it and move it on by hand. */
export class Clock {
  private readonly timers = new Map<string, Timer>()
  private heldAt?: number
  private alarm?: NodeJS.Timeout

  now(): number {
    return this.heldAt ?? Date.now()
  }

  /** Sets a timer. It replaces an earlier one of the same name. */
  after(name: string, ms: number, run: () => void): void {
    this.timers.set(name, { at: this.now() + ms, run })
    this.setAlarm()
  }

  cancel(name: string): void {
    this.timers.delete(name)
  }

  cancelAll(nameStart = ''): void {
    for (const name of this.timers.keys()) if (name.startsWith(nameStart)) this.cancel(name)
  }

  /** In ms; undefined if there is no such timer. */
  timeLeft(name: string): number | undefined {
    const timer = this.timers.get(name)
    return timer && Math.max(0, timer.at - this.now())
  }

  /** Stops the clock: from now on, only `pass` moves it. */
  hold(): void {
    this.heldAt = this.now()
    clearTimeout(this.alarm)
  }

  /** Stops the clock and moves it on. Each timer that is due on the way runs at its own time. */
  pass(ms: number): void {
    this.hold()
    const end = this.now() + ms
    this.runUntil(end)
    this.heldAt = end
  }

  private next(): [name: string, timer: Timer] | undefined {
    let first: [string, Timer] | undefined
    for (const entry of this.timers) if (!first || entry[1].at < first[1].at) first = entry
    return first
  }

  private runUntil(end: number): void {
    for (let next = this.next(); next && next[1].at <= end; next = this.next()) {
      const [name, { at, run }] = next
      this.timers.delete(name)
      if (this.heldAt !== undefined) this.heldAt = Math.max(this.heldAt, at)
      run()
    }
  }

  private setAlarm(): void {
    if (this.heldAt !== undefined) return
    clearTimeout(this.alarm)
    const next = this.next()
    if (!next) return
    const ring = () => {
      try {
        this.runUntil(Date.now())
      } catch (error) {
        // One broken game must not stop the others.
        console.error(error)
      }
      this.setAlarm()
    }
    this.alarm = setTimeout(ring, next[1].at - Date.now()).unref()
  }
}
