import { useState } from 'react'
import { cx } from './cx'

/** A person's or store's picture; without one, the first letter of the name. */
export function Avatar({
  name,
  src,
  className,
}: {
  name: string
  src?: string | null
  className?: string
}) {
  const [failed, setFailed] = useState<string>()
  return (
    <span
      aria-hidden
      className={cx(
        'grid size-10 shrink-0 place-items-center overflow-hidden rounded-full bg-raised font-bold text-accent',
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
        (name.trim()[0] ?? '?').toUpperCase()
      )}
    </span>
  )
}
