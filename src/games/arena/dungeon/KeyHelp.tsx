/*
 * Lists the controls as a row of short hints that wraps on narrow screens.
 */
import { cx } from '@/ui/cx'

/**
 * Each text is also its React key, so no two may be equal.
 */
const LINES = [
  'WASD / Flechas para mover',
  'Joystick izquierdo: movimiento + apuntar bomba',
  'SPACE o clic para atacar',
  'SHIFT para dash',
  'Q / Botón B para bomba',
]

export const KeyHelp = ({ className }: { className?: string }) => (
  <ul
    className={cx(
      'flex max-w-3xl flex-wrap justify-center gap-x-5 gap-y-1 text-note text-soft',
      className,
    )}
  >
    {LINES.map((line) => (
      <li key={line}>{line}</li>
    ))}
  </ul>
)
