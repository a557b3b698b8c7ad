const clamp = (value: number, least: number, most: number) => Math.min(Math.max(value, least), most)

/**
 * The point of a page's text that is nearest to a given point. On an empty page, that point itself.
 */
export function nearestWriting(page: Document, x: number, y: number): { x: number; y: number } {
  const range = page.createRange()
  const texts = page.createTreeWalker(page.body, NodeFilter.SHOW_TEXT)
  let nearest = { x, y, distance: Infinity }
  while (texts.nextNode()) {
    if (!texts.currentNode.nodeValue?.trim()) continue
    range.selectNodeContents(texts.currentNode)
    for (const { left, right, top, bottom } of range.getClientRects()) {
      const point = { x: clamp(x, left, right), y: clamp(y, top, bottom) }
      const distance = Math.hypot(point.x - x, point.y - y)
      if (distance < nearest.distance) nearest = { ...point, distance }
    }
  }
  return nearest
}
