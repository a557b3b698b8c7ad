import { type ReactNode, useState } from 'react'
import { cx } from './cx'

/** The picture of a person, a store or a thing; without one, a sign or the name's initial. */
export function Avatar({
  name,
  src,
  fallback = (name?.trim()[0] ?? '?').toUpperCase(),
  isSquare = false,
  className,
}: {
  /** Old records may have no name. */
  name: string | null | undefined
  src?: string | null
  fallback?: ReactNode
  /** For things rather than people. */
  isSquare?: boolean
  className?: string
}) {
  const [failed, setFailed] = useState<string>()
  return (
    <span
      aria-hidden
      className={cx(
        'grid size-10 shrink-0 place-items-center overflow-hidden bg-raised font-bold text-accent',
        isSquare ? 'rounded-field' : 'rounded-full',
        className,
      )}
    >
      {src && src !== failed ? (
        <img
          src={src}
          alt=""
          loading="lazy"
          className="size-full object-cover"
          onError={() => setFailed(src)}
        />
      ) : (
        fallback
      )}
    </span>
  )
}
