import { ArrowRight, X } from 'lucide-react'
import { IconButton } from '@/ui/IconButton'
import type { PosCartLine } from '../tillRecords'
import type { Sale } from './sale'
import { type Traveller, withoutTraveller } from './travellers'

/**
 * The passengers on a line of the corrected invoice. Each can be taken off, as somebody may have fallen ill.
 */
export const TravellerList = ({
  line,
  travellers,
  otherTrip,
  onChange,
}: {
  line: PosCartLine
  travellers: readonly Traveller[]
  /** Another trip in the sale that has a free seat. */
  otherTrip: PosCartLine | undefined
  onChange: (edit: (sale: Sale) => Partial<Sale>) => void
}) => (
  <ul aria-label={`Pasajeros: ${line.name}`} className="basis-full text-note text-soft">
    {travellers.map((one, seat) => {
      const name = one.full_name || one.document_id
      return (
        <li key={seat} className="flex items-center justify-between gap-2">
          <span className="min-w-0 wrap-anywhere">{name}</span>
          <IconButton
            isPlain
            value={travellers.length}
            label={otherTrip ? `${name} pasa a ${otherTrip.name}` : `No viaja: ${name}`}
            icon={otherTrip ? <ArrowRight /> : <X />}
            onClick={() => onChange((sale) => withoutTraveller(sale, line, one))}
          />
        </li>
      )
    })}
  </ul>
)
