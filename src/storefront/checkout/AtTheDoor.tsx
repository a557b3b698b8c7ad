import { isAbroad } from '@/core/dates/venezuela'
import { useAuth } from '@/core/session/session'
import { missingAtTheDoor } from './deliveryPlace'

/** What a driver will miss there. Whoever orders from abroad isn't who opens. */
export function AtTheDoor({
  address,
  visitorsPhone = '',
}: {
  address: string
  /** Empty until it is typed. */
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
