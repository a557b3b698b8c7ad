/*
 * Shows a short selection of the user's raffles under three tabs, with a link to the full page.
 * Two queries, for hosted and for joined raffles, are read together, so changing the tab only
 * picks another list and filter from what is loaded. The table of states and empty texts steers
 * that choice.
 */
import { useQuery } from '@tanstack/react-query'
import { Ticket } from 'lucide-react'
import { useState } from 'react'
import { Link } from 'react-router'
import { paths } from '@/core/links/paths'
import { CompactRaffleCard } from '@/raffles/CompactRaffleCard'
import { raffleQueries } from '@/raffles/queries'
import type { Raffle, RaffleStatus } from '@/raffles/records'
import { buttonClass } from '@/ui/Button'
import { SegmentedChoice } from '@/ui/fields/SegmentedChoice'
import { bothReads } from '@/ui/lists/bothReads'
import { Loaded } from '@/ui/lists/Loaded'
import { ProfileSection, Sentence } from '../page/ProfileSection'

const TABS = [
  { value: 'active', label: 'Mis rifas' },
  { value: 'participated', label: 'Participando' },
  { value: 'finished', label: 'Finalizadas' },
] as const
/**
 * Derived from `TABS`, which needs `as const` for it: otherwise this would be plain `string`.
 */
type Tab = (typeof TABS)[number]['value']

/**
 * Being a `Record` over `Tab`, it fails to compile when a tab is added without its states and
 * text. Joined raffles count while 'pending', too; hosted ones in that state appear under no tab
 * here.
 */
const SHOWN: Record<Tab, { states: RaffleStatus[]; empty: string }> = {
  active: { states: ['active'], empty: 'No tienes rifas activas como organizador.' },
  participated: {
    states: ['active', 'pending'],
    empty: 'No estás participando en ninguna rifa activa.',
  },
  finished: { states: ['finished'], empty: 'Aún no tienes rifas finalizadas como organizador.' },
}

export function MyRaffles() {
  const [tab, setTab] = useState<Tab>('active')
  // The order matters: the render function below takes the pair apart as hosted, then joined.
  const read = bothReads(useQuery(raffleQueries.mine), useQuery(raffleQueries.participated))
  return (
    <ProfileSection icon={<Ticket />} title="Rifas">
      <SegmentedChoice
        label="Qué rifas ver"
        isLabelHidden
        options={TABS}
        value={tab}
        onChange={setTab}
      />
      <Loaded
        read={read}
        failure="Error al cargar tus rifas"
        skeleton={<Sentence>Cargando tus rifas...</Sentence>}
      >
        {([hosted, joined]) => (
          <>
            <FirstRaffles of={tab === 'participated' ? joined : hosted} {...SHOWN[tab]} />
            <Link to={paths.myRaffles} className={buttonClass({ look: 'plain' })}>
              Ver detalle de mis rifas
            </Link>
          </>
        )}
      </Loaded>
    </ProfileSection>
  )
}

function FirstRaffles({ of, states, empty }: { of: Raffle[] } & (typeof SHOWN)[Tab]) {
  // Filters before cutting to five: with six finished raffles ahead of one active, cutting first
  // would leave the active tab empty.
  const raffles = of.filter(({ status }) => states.includes(status)).slice(0, 5)
  if (raffles.length === 0) return <Sentence>{empty}</Sentence>
  return raffles.map((raffle) => <CompactRaffleCard key={raffle.id} raffle={raffle} />)
}
