import { Gem, Shield, Swords } from 'lucide-react'

/** The icon of the game that an item comes from. */
export function GameIcon({ game }: { game: string }) {
  const Icon = game === 'td' ? Shield : game === 'moba' ? Swords : Gem
  return <Icon aria-hidden className="size-4.5 shrink-0 text-soft" />
}
