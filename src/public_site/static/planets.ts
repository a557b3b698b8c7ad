/*
 * Runs the planets as a loop of animation frames. Each frame moves the bodies with `drift` and
 * then writes them to the elements as transforms. Between frames the pointer's events change only
 * the shared state: `pointer`, which the planets flee from, and `held`, whose body follows the
 * pointer and is left out of the drift. The speed-up comes from the wheel's impulse on `window`,
 * which is only read here.
 */
import { type Body, boostOf, drift, placeInside, type Point, seed } from './planetMotion'

const LONGEST_FRAME = 0.035

const room = () => ({ w: window.innerWidth, h: window.innerHeight })
const measure = ({ offsetWidth, offsetHeight }: HTMLElement) => ({
  w: Math.max(1, offsetWidth),
  h: Math.max(1, offsetHeight),
})
const transform = (x: number, y: number, turn: number) =>
  `translate(${x}px, ${y}px) rotate(${turn}deg)`

/** Lets the planets drift, flee from the pointer and be dragged. The first one has the ring. */
export function startPlanets(elements: HTMLElement[], ring: HTMLElement): void {
  const planets = elements.map((element, index) => ({
    element,
    body: seed(measure(element), index === 0, room()),
  }))
  let pointer: Point = { x: room().w / 2, y: room().h / 2 }
  let held: { element: HTMLElement; body: Body; grab: Point } | undefined
  let lastTime: number | undefined

  const setTransforms = () => {
    for (const { element, body } of planets) {
      const { x, y, w, h, rot, isMain } = body
      element.style.transform = transform(x, y, rot)
      // The ring follows the main planet but keeps its own tilt of -16 degrees. For a planet of
      // 100 × 100 px it sits 18 px to the left and 44 px down.
      if (isMain) ring.style.transform = transform(x - 0.18 * w, y + 0.44 * h, -16)
    }
  }
  const tick = (time: number) => {
    // The first frame has no earlier time, so its `dt` is 0. After a pause of two seconds a frame
    // still counts as 0.035, and no planet leaps.
    const dt = Math.min(LONGEST_FRAME, (time - (lastTime ?? time)) / 1000)
    const boost = boostOf(window.__tqHomeWarp?.impulse ?? 0)
    // A held planet keeps the speed it had and goes on with it once released.
    for (const { body } of planets) if (body !== held?.body) drift(body, room(), pointer, boost, dt)
    setTransforms()
    lastTime = time
    requestAnimationFrame(tick)
  }
  const onPointerUp = () => {
    held?.element.classList.remove('held')
    held = undefined
  }
  const onPointerDown = (element: HTMLElement, body: Body, event: PointerEvent) => {
    event.preventDefault()
    // A second finger takes over from the first.
    onPointerUp()
    // `grab` is where in the planet it was taken, so that its corner doesn't jump to the pointer.
    // Pressed at 130 with the planet at 100, it is 30, and a move to 150 puts the planet at 120.
    held = { element, body, grab: { x: event.clientX - body.x, y: event.clientY - body.y } }
    element.classList.add('held')
    element.setPointerCapture(event.pointerId)
  }
  const onPointerMove = ({ clientX: x, clientY: y }: PointerEvent) => {
    pointer = { x, y }
    if (held) placeInside(held.body, { x: x - held.grab.x, y: y - held.grab.y }, room())
  }

  for (const { element, body } of planets) {
    element.addEventListener('pointerdown', (event) => onPointerDown(element, body, event))
  }
  window.addEventListener('pointermove', onPointerMove)
  window.addEventListener('pointerup', onPointerUp)
  window.addEventListener('pointercancel', onPointerUp)
  // Only the sizes are taken anew. A drifting planet is brought back inside the window by its next
  // `drift`.
  window.addEventListener('resize', () => {
    for (const { element, body } of planets) Object.assign(body, measure(element))
  })
  // From now on the planets are placed by transforms. The style sheet's places are for a sky
  // without motion.
  for (const element of [ring, ...elements]) element.style.inset = '0 auto auto 0'
  setTransforms()
  requestAnimationFrame(tick)
}
