import type { ReactNode } from 'react'
import { rarityLook } from '../itemRecords'
import { ItemPicture } from './ItemPicture'

/** An item, in a frame with the colour of its rarity. */
export function ItemCard({
  item: { item_key, item_name, category, rarity },
  head,
  headEnd,
  children,
}: {
  item: { item_key: string; item_name?: string; category: string; rarity: string }
  /** Shown above the rarity and, `headEnd`, to its right. */
  head?: ReactNode
  headEnd?: ReactNode
  children: ReactNode
}) {
  const { border, label } = rarityLook(rarity)
  return (
    <li
      className="flex min-w-0 flex-col gap-1 rounded-card border bg-panel p-3.5"
      style={{
        borderColor: border,
        backgroundImage: `radial-gradient(closest-side at 50% 42%, ${border}40, transparent)`,
      }}
    >
      {head}
      <span className="flex items-center justify-between gap-2">
        {/* On a light card, pale colours are mixed with the text's own. */}
        <span
          className="text-note font-bold"
          style={
            label ? { color: `color-mix(in oklab, ${label} 62%, var(--color-ink))` } : undefined
          }
        >
          {rarity?.toUpperCase()}
        </span>
        {headEnd}
      </span>
      <ItemPicture itemKey={item_key} category={category} className="mx-auto h-24 w-full" />
      <h2 className="min-w-0 font-bold wrap-anywhere">{item_name || item_key}</h2>
      {children}
    </li>
  )
}

export const ItemGrid = ({ children }: { children: ReactNode }) => (
  <ul className="grid grid-cols-2 gap-3 sm:grid-cols-[repeat(auto-fill,minmax(180px,1fr))]">
    {children}
  </ul>
)
