/*
 * Checks what the renderer reports and draws, without a real canvas. A fake context notes the
 * functions called on it, and a stubbed `document` supplies contexts for pictures painted in
 * advance, whose calls go to lists of their own.
 */
import { expect, test, vi } from 'vitest'
import type { ArenaSnapshot } from '../matchRecords'
import { ArenaRenderer } from './ArenaRenderer'

/** A canvas that records the names of the functions called on it. */
function fakeContext(calls: string[] = []) {
  const canvas = {
    width: 800,
    height: 400,
    getBoundingClientRect: () => ({ left: 10, top: 20, width: 800, height: 400 }),
  }
  const context = new Proxy<Record<string, unknown>>(
    { canvas },
    {
      // Values that were set, such as `fillStyle`, are read back. Other names give a function that
      // notes its call and returns an object that can pass for a gradient.
      get: (own, name: string) =>
        name in own ? own[name] : () => (calls.push(name), { addColorStop() {} }),
    },
  )
  return context as unknown as CanvasRenderingContext2D
}
vi.stubGlobal('document', { createElement: () => ({ getContext: () => fakeContext() }) })

const snapshot = (more: Partial<ArenaSnapshot> = {}) =>
  ({
    grid: [['wall', '', 'pillar']],
    players: [{ id: 'ana', team: 1, x: 5, y: 5, facing: { x: 1, y: 0 }, hp: 10, maxHp: 10 }],
    bullets: [],
    particles: [],
    floatingTexts: [],
    powerups: [],
    bombs: [],
    ...more,
  }) as unknown as ArenaSnapshot

test('a bomb explodes once, when it lands', () => {
  const bursts: [number, number][] = []
  const renderer = new ArenaRenderer('ana', (x, y) => bursts.push([x, y]))
  const bombAt = (x: number, targetX = 6) =>
    snapshot({ bombs: [{ x, y: 5, targetX, targetY: 5, progress: 0.5 }] })
  // Two frames with the bomb on its way, one without it, which reports the landing, and one more
  // that must stay silent.
  for (const state of [bombAt(5), bombAt(5.5), snapshot(), snapshot()]) {
    renderer.draw(fakeContext(), state)
  }
  // One tile to the right of the middle, where the player's own fighter is.
  expect(bursts).toEqual([[10 + 400 + 48, 20 + 200]])
})

test("without a fighter of the player's own the canvas stays empty", () => {
  const calls: string[] = []
  new ArenaRenderer('beto', () => undefined).draw(fakeContext(calls), snapshot())
  expect(calls).toEqual(['clearRect'])
})
