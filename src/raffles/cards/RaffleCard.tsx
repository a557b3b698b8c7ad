import type { ReactNode } from 'react'
import { CompactRaffleCard } from '../CompactRaffleCard'
import type { Raffle } from '../records'
import { DefaultCard } from './DefaultCard'
import { FeaturedCard } from './FeaturedCard'

const VARIANTS = { default: DefaultCard, featured: FeaturedCard, compact: CompactRaffleCard }

/** One raffle at a glance; a press anywhere on it opens its room. */
export function RaffleCard({
  variant = 'default',
  ...card
}: {
  raffle: Raffle
  variant?: keyof typeof VARIANTS
  /** A small button in the bottom corner of the default card. */
  action?: ReactNode
}) {
  const Variant = VARIANTS[variant]
  return <Variant {...card} />
}
