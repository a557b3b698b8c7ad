/**
 * What the hands hold at this moment, keys and buttons alike: " ", "a", "shoot". The next frame
 * reads it; nothing is rendered for it. A tap that is over before that frame still shows in it.
 */
export class Held {
  private readonly names = new Set<string>()
  /** Pressed since the last frame, and whether let go again. */
  private readonly unseen = new Map<string, boolean>()

  has(name: string): boolean {
    return this.names.has(name)
  }

  press(name: string): void {
    this.names.add(name)
    this.unseen.set(name, false)
    // The game's own frame was asked for earlier, so it runs before this.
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

  /** One of the pairs of -1, 0 and 1; down wins over up, and right over left. */
  direction(): { dx: number; dy: number } {
    const first = (after: string[], before: string[]) =>
      after.some((key) => this.has(key)) ? 1 : before.some((key) => this.has(key)) ? -1 : 0
    return {
      dx: first(['d', 'arrowright'], ['a', 'arrowleft']),
      dy: first(['s', 'arrowdown'], ['w', 'arrowup']),
    }
  }
}
