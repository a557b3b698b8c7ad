import { X } from 'lucide-react'
import { IconButton } from '@/ui/IconButton'
import type { PosCartLine } from '../tillRecords'
import type { Sale } from './sale'
import { type Traveller, withoutTraveller } from './travellers'

/** Who travels on a line of the invoice that is corrected; somebody may have fallen ill. */
export const TravellerList = ({
  line,
  travellers,
  onChange,
}: {
  line: PosCartLine
  travellers: readonly Traveller[]
  onChange: (edit: (sale: Sale) => Partial<Sale>) => void
}) => (
  <ul aria-label={`Pasajeros: ${line.name}`} className="basis-full text-note text-soft">
    {travellers.map((one, seat) => (
      <li key={seat} className="flex items-center justify-between gap-2">
        <span className="min-w-0 wrap-anywhere">{one.full_name || one.document_id}</span>
        <IconButton
          isPlain
          value={travellers.length}
          label={`No viaja: ${one.full_name || one.document_id}`}
          icon={<X />}
          onClick={() => onChange((sale) => withoutTraveller(sale, line, one))}
        />
      </li>
    ))}
  </ul>
)
