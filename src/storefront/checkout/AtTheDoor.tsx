import { isAbroad } from '@/core/dates/venezuela'
import { useAuth } from '@/core/session/session'
import { missingAtTheDoor } from './deliveryPlace'

/**
 * What a driver will miss at the door. From abroad the buyer's own phone doesn't count: somebody else opens.
 */
export function AtTheDoor({
  address,
  visitorsPhone = '',
}: {
  address: string
  /** The phone that a visitor has typed; empty until then. */
  visitorsPhone?: string
}) {
  const { user } = useAuth()
  const phone = isAbroad() ? null : user ? user.phone || null : visitorsPhone
  return (
    address.trim() !== '' &&
    missingAtTheDoor(address, phone).map((advice) => (
      <p key={advice} className="text-note text-coin">
        {advice}
      </p>
    ))
  )
}
