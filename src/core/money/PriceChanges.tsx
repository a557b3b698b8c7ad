import { formatUsd } from '@/core/format'
import { Notice } from '@/ui/Badge'

export interface PriceChange {
  name: string
  from: number
  to: number
}

/** Names the products whose price has changed since the buyer saw it, at most `atMost`. */
export function PriceChanges({
  changes,
  atMost = Infinity,
}: {
  changes: readonly PriceChange[]
  atMost?: number
}) {
  if (changes.length === 0) return null
  const unnamed = changes.length - atMost
  return (
    <div role="alert">
      <Notice tone="warning" title="Cambiaron los precios">
        {changes.slice(0, atMost).map(({ name, from, to }, index) => (
          <p key={index}>
            {name}: {formatUsd(from)} → <b>{formatUsd(to)}</b>
          </p>
        ))}
        {unnamed > 0 && <p>Y {unnamed} más.</p>}
      </Notice>
    </div>
  )
}
