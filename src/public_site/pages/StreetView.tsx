import type { ReactNode } from 'react'
import { cx } from '@/ui/cx'

const STREET = { width: 1600, height: 760 }

/** Details of the street's drawing: their centre, and the width that is shown. */
const PLACES = {
  bakery: { x: 938, y: 520, width: 290 },
  players: { x: 1181, y: 575, width: 290 },
  bingo: { x: 1181, y: 520, width: 340 },
  ride: { x: 950, y: 665, width: 340 },
  barber: { x: 1400, y: 540, width: 300 },
  cart: { x: 640, y: 560, width: 340 },
  hill: { x: 380, y: 480, width: 760 },
  shops: { x: 1160, y: 530, width: 860 },
  roofs: { x: 1130, y: 260, width: 900 },
}
export type StreetPlace = keyof typeof PLACES

/** A detail of the landing's street. All of them use one drawing, which loads once. */
export function StreetView({
  place,
  className,
  children,
}: {
  place: StreetPlace
  /** Sets its shape. */
  className: string
  children?: ReactNode
}) {
  const { x, y, width } = PLACES[place]
  return (
    <div className={cx('relative overflow-clip bg-veil', className)}>
      <img
        src="/pictures/street.svg"
        alt=""
        loading="lazy"
        {...STREET}
        className="absolute top-1/2 left-1/2 max-w-none"
        style={{
          width: `${(100 * STREET.width) / width}%`,
          translate: `${(-100 * x) / STREET.width}% ${(-100 * y) / STREET.height}%`,
        }}
      />
      {children}
    </div>
  )
}
