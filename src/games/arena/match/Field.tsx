import {
  type PointerEvent,
  type RefObject,
  useEffect,
  useEffectEvent,
  useRef,
  useState,
} from 'react'
import { fitCanvas } from '@/core/canvas/fitCanvas'
import { useAnimationFrame } from '@/core/canvas/useAnimationFrame'
import { useSocket } from '@/core/net/socket'
import { sameId } from '@/core/wire'
import type { ArenaInput, ArenaSnapshot, Spot } from '../matchRecords'
import type { Held } from '../play/Held'
import { onFocusLost } from '../play/onFocusLost'
import { pointOn } from '../play/points'
import { Stick } from '../play/TouchPad'
import { ArenaRenderer } from './ArenaRenderer'
import { explodeAt } from './explosion'
import { bombFrom, inputOf } from './playerInput'
import { TouchControls } from './TouchControls'

const STILL: ArenaInput = {
  dx: 0,
  dy: 0,
  shooting: false,
  aiming: { x: 0, y: 0 },
  dash: false,
}

interface FieldProps {
  code: string
  userId: string | undefined
  snapshot: RefObject<ArenaSnapshot | null>
  /** Created before the match shows, as a key may be down since then. */
  held: Held
  hasTouch: boolean
}

/** The field of a match. Each frame sends what the player holds, and draws the newest snapshot. */
export function Field({ code, userId, snapshot, held, hasTouch }: FieldProps) {
  const { socket } = useSocket()
  const canvas = useRef<HTMLCanvasElement>(null)
  const [stick] = useState(() => new Stick())
  const [renderer] = useState(() => new ArenaRenderer(userId, explodeAt))
  const mouse = useRef<{ clientX: number; clientY: number }>(null)
  const bomb = useRef<Spot>(null)
  const findOwn = () => snapshot.current?.players.find(({ id }) => sameId(id, userId))

  useEffect(() => fitCanvas(canvas.current!, () => undefined, 1), [])

  // A hidden page has no frames, and its fighter would run on with the last input.
  const standStill = useEffectEvent(() => {
    if (socket?.connected) socket.emit('moba:player-input', { roomCode: code, input: STILL })
  })
  useEffect(() => onFocusLost(() => standStill()), [])

  /** From the middle of the canvas. */
  const pointer = (): Spot | null => {
    if (!mouse.current || !canvas.current) return null
    const { x, y } = pointOn(canvas.current, mouse.current)
    return { x: x - canvas.current.width / 2, y: y - canvas.current.height / 2 }
  }
  useAnimationFrame(() => {
    const context = canvas.current?.getContext('2d')
    if (!context || !snapshot.current) return
    // Without a connection the socket keeps all input, and sends it after a reconnection.
    if (socket?.connected) {
      const input = inputOf({ held, stick, pointer: pointer() }, findOwn())
      socket.volatile.emit('moba:player-input', { roomCode: code, input })
      if (bomb.current) {
        socket.emit('moba:player-input', { roomCode: code, input: { bomb: bomb.current } })
      }
    }
    bomb.current = null
    renderer.draw(context, snapshot.current)
  })

  const throwBomb = () => {
    const own = findOwn()
    if (own) bomb.current = bombFrom(own)
  }
  const followMouse = ({ pointerType, clientX, clientY }: PointerEvent) => {
    // Only a mouse aims: a finger on the field would aim for ever.
    if (pointerType === 'mouse') mouse.current = { clientX, clientY }
  }
  return (
    <div
      className="absolute inset-0 cursor-crosshair touch-none"
      onContextMenu={(event) => event.preventDefault()}
      onPointerMove={followMouse}
      onPointerDown={(event) => {
        if (event.pointerType !== 'mouse') return
        followMouse(event)
        event.currentTarget.setPointerCapture(event.pointerId)
        held.press('mouse')
      }}
      onLostPointerCapture={({ pointerType }) => {
        if (pointerType === 'mouse') held.release('mouse')
      }}
    >
      <canvas ref={canvas} className="size-full" />
      {hasTouch && <TouchControls {...{ held, stick }} onBomb={throwBomb} />}
    </div>
  )
}
