/**
 * The keys and buttons that are held down, by name: " ", "a", "shoot". The next frame reads them,
 * and nothing is rendered. A tap that ends before the next frame still counts in it.
 */
export class Held {
  private readonly names = new Set<string>()
  /** Pressed since the last frame, with whether it was released again. */
  private readonly unseen = new Map<string, boolean>()

  has(name: string): boolean {
    return this.names.has(name)
  }

  press(name: string): void {
    this.names.add(name)
    this.unseen.set(name, false)
    // The game has requested its frame before, so it runs before this.
    requestAnimationFrame(() => {
      if (this.unseen.get(name)) this.names.delete(name)
      this.unseen.delete(name)
    })
  }

  release(name: string): void {
    if (this.unseen.has(name)) this.unseen.set(name, true)
    else this.names.delete(name)
  }

  releaseAll(): void {
    this.names.clear()
    this.unseen.clear()
  }

  /** The direction as -1, 0 or 1 for each axis. Down wins over up, and right over left. */
  direction(): { dx: number; dy: number } {
    const first = (after: string[], before: string[]) =>
      after.some((key) => this.has(key)) ? 1 : before.some((key) => this.has(key)) ? -1 : 0
    return {
      dx: first(['d', 'arrowright'], ['a', 'arrowleft']),
      dy: first(['s', 'arrowdown'], ['w', 'arrowup']),
    }
  }
}
