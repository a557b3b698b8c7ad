import type { ReactNode } from 'react'

/** A list with names on the left and values on the right. */
export const Facts = ({ rows }: { rows: Record<string, ReactNode> }) => (
  <dl className="grid gap-1.5">
    {Object.entries(rows).map(([name, value]) => (
      <div key={name} className="flex justify-between gap-4">
        <dt className="text-soft">{name}: </dt>
        <dd className="truncate font-semibold">{value}</dd>
      </div>
    ))}
  </dl>
)
