/*
 * Lays out the descriptive part of a trip as a run of titled sections in a fixed order. Everything
 * goes through Topic, which leaves out a section whose content is falsy; lists go through Entries
 * first, which adds a sign before each line. A new section should therefore pass a falsy value,
 * not an empty element, when it has nothing to say.
 */
import {
  BriefcaseMedical,
  Bus,
  Camera,
  Compass,
  Fish,
  MapPin,
  Sparkles,
  Trophy,
} from 'lucide-react'
import type { ReactNode } from 'react'
import { listOf } from '@/core/wire'
import { Badge } from '@/ui/Badge'
import type { PublicTrip } from '../records'
import { Fact } from './TripCard'
import { includeKindOf, planOf } from './tripFacts'

/**
 * The keys are the kinds that includeKindOf can return, with "other" for an entry that matches no
 * keyword. A kind added there needs an icon here.
 */
const INCLUDE_ICONS = {
  vehicle: <Bus />,
  outing: <Fish />,
  camera: <Camera />,
  firstAid: <BriefcaseMedical />,
  prize: <Trophy />,
  activity: <Sparkles />,
  other: <Compass />,
}

/** Everything that the store says about a trip. Empty sections aren't shown. */
export function TripSections({ trip }: { trip: PublicTrip }) {
  const plan = planOf(trip)
  const highlights = listOf(plan.highlights)
  return (
    <>
      <Topic title="Sobre este viaje">{trip.description}</Topic>
      <Topic title="Punto de encuentro">
        {plan.meeting_point && <Fact icon={<MapPin />} text={plan.meeting_point} />}
      </Topic>
      <Topic title="Destacados">
        {highlights.length > 0 && (
          <div className="flex flex-wrap gap-2">
            {highlights.map((highlight) => (
              <Badge key={highlight} tone="accent">
                {highlight}
              </Badge>
            ))}
          </div>
        )}
      </Topic>
      <Entries
        title="Incluye"
        entries={plan.includes}
        signOf={(entry) => INCLUDE_ICONS[includeKindOf(entry)]}
      />
      <Entries title="No incluye" entries={plan.excludes} signOf={() => '•'} />
      <Entries title="Itinerario" entries={plan.itinerary} signOf={(_, index) => index + 1} />
      <Topic title="Transporte">
        {plan.transport_type && <Fact icon={<Bus />} text={plan.transport_type} />}
      </Topic>
      <Topic title="Política de cancelación">{plan.cancellation_policy}</Topic>
    </>
  )
}

/**
 * The title disappears together with the content. That is why callers write "value && <Fact />":
 * an element counts as content even if it renders nothing, and would leave a lone heading. Line
 * breaks in the store's text are kept.
 */
const Topic = ({ title, children }: { title: string; children: ReactNode }) =>
  children && (
    <section className="grid gap-1.5">
      <h3 className="text-section">{title}</h3>
      <div className="whitespace-pre-line text-soft">{children}</div>
    </section>
  )

const Entries = ({
  title,
  entries,
  signOf,
}: {
  title: string
  entries: string[] | undefined
  /**
   * The index counts from 0, so the itinerary adds 1 to number its first entry 1.
   */
  signOf: (entry: string, index: number) => ReactNode
}) => (
  <Topic title={title}>
    {listOf(entries).length > 0 && (
      <ul className="grid gap-1.5">
        {listOf(entries).map((entry, index) => (
          <li key={index} className="flex gap-2.5">
            <span className="grid h-lh w-5 shrink-0 place-items-center font-bold text-accent [&>svg]:size-4.5">
              {signOf(entry, index)}
            </span>
            {entry}
          </li>
        ))}
      </ul>
    )}
  </Topic>
)
