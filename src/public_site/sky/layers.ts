/**
 * Builds the stacked backgrounds of the sky and shifts them at different rates to give depth.
 * `addLayers` creates the layers with their depth in `data-depth`, puts the canvas into one of
 * them and hands back the clouds and a function that removes them all. `moveLayers` keeps no list:
 * it finds its elements by that attribute and multiplies one common shift by each depth.
 */
type Spot = [x: number, y: number, size: string, colour: string]

/**
 * Each spot fades to transparent, so those listed after it show through. `join()` puts in the
 * commas that CSS wants between backgrounds.
 */
const spots = (...list: Spot[]) =>
  list
    .map(([x, y, size, colour]) => `radial-gradient(${size} at ${x}% ${y}%, ${colour}, #0000)`)
    .join()

const GLOWS = spots(
  [12, 0, '70vmax 45vmax', '#00e5ff0d'],
  [92, 4, '55vmax 40vmax', '#ffd50008'],
  [50, 108, '70vmax 40vmax', '#ff6a000a'],
)
const STARS = spots(
  [17, 22, '1px', '#fff'],
  [31, 68, '2px', '#fff'],
  [44, 15, '1px', '#fff'],
  [58, 47, '1px', '#fff'],
  [69, 79, '2px', '#fff'],
  [78, 26, '2px', '#fff'],
  [86, 58, '1px', '#fff'],
)
const CLOUDS = spots(
  [28, 34, '42vmax 30vmax', '#b197ff0f'],
  [76, 44, '38vmax 28vmax', '#00e5ff0a'],
  [48, 82, '36vmax 22vmax', '#ff6a0008'],
)
const DUST = spots(
  [24, 48, '2px', '#00e5ff'],
  [52, 29, '2px', '#ffd500'],
  [66, 63, '2px', '#b197ff'],
  [82, 38, '2px', '#ff6a00'],
)

/** A layer is larger than the window, so that its edges stay out of sight when it shifts. */
function layer(depth: number, opacity: number, background = 'none'): HTMLElement {
  const element = document.createElement('div')
  element.dataset.depth = String(depth)
  element.style.cssText = 'position:absolute;inset:-12%;pointer-events:none;will-change:transform'
  Object.assign(element.style, { opacity, background })
  return element
}

export function addLayers(host: HTMLElement, canvas: HTMLCanvasElement) {
  const nebula = layer(0.16, 0.8, CLOUDS)
  const tech = layer(0.18, 0.95)
  const layers = [layer(0.08, 0.72, STARS), nebula, layer(0.22, 0.55, DUST), tech]
  canvas.id = 'tech-net'
  canvas.style.cssText = 'display:block;width:100%;height:100%'
  tech.append(canvas)
  host.style.background = `${GLOWS}, #0b0e14`
  host.prepend(...layers)
  return { nebula, removeLayers: () => layers.forEach((one) => one.remove()) }
}

/**
 * Shifts the layers. `pointer` runs from -1 to 1 across the window, `scrolled` from 0 to 1 down the
 * page.
 */
export function moveLayers(host: HTMLElement, pointer: { x: number; y: number }, scrolled: number) {
  // With the pointer in the middle, y runs from -15 at the top of the page to 15 at its end, so
  // scrolling swings evenly around 0. A pointer at the right edge moves a layer of depth 0.22 by
  // 26 × 0.22 = 5.72 px.
  const [x, y] = [26 * pointer.x, 18 * pointer.y + 30 * scrolled - 15]
  for (const element of host.querySelectorAll<HTMLElement>('[data-depth]')) {
    const depth = Number(element.dataset.depth)
    element.style.transform = `translate(${x * depth}px, ${y * depth}px)`
  }
}
