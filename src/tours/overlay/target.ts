/** The highlighted area: the target's box in the viewport, with a margin. */
export interface TargetRect {
  top: number
  left: number
  width: number
  height: number
  bottom: number
  right: number
  centerX: number
  centerY: number
}

const AIR = 8

/**
 * Escaping lets a name contain quotes or backslashes without breaking the selector.
 */
export const findMarkedElement = (name: string): HTMLElement | null =>
  document.querySelector(`[data-tutorial-target="${CSS.escape(name)}"]`)

/**
 * A marked element wins over one that has the name as its id. A missing or empty name gives null
 * without a search.
 */
export const findTargetElement = (name: string | undefined): HTMLElement | null =>
  name ? (findMarkedElement(name) ?? document.getElementById(name)) : null

/**
 * A box with left 100 and width 50 gives left 92, width 66 and right 158. The centre stays at 125,
 * as both sides get the same margin.
 */
export function measureTarget(name: string | undefined): TargetRect | null {
  const box = findTargetElement(name)?.getBoundingClientRect()
  return box
    ? {
        top: box.top - AIR,
        left: box.left - AIR,
        width: box.width + 2 * AIR,
        height: box.height + 2 * AIR,
        bottom: box.bottom + AIR,
        right: box.right + AIR,
        centerX: box.left + box.width / 2,
        centerY: box.top + box.height / 2,
      }
    : null
}

/**
 * The other four fields follow from these. Two nulls count as the same, and null differs from a
 * rect.
 */
export const isSameRect = (one: TargetRect | null, other: TargetRect | null): boolean =>
  one?.top === other?.top &&
  one?.left === other?.left &&
  one?.width === other?.width &&
  one?.height === other?.height
