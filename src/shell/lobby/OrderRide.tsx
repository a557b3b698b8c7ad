import { Car } from 'lucide-react'
import { use } from 'react'
import { OverThePage } from '@/core/screens/overThePage'
import { List, ListRow } from '@/ui/lists/List'

/** The way to a ride, for whoever looks for one. */
export function OrderRide() {
  const { orderRide } = use(OverThePage)
  return (
    <List>
      <ListRow
        icon={<Car className="text-accent" />}
        title="Pedir un viaje"
        note="Un transportista te busca y te lleva"
        onPress={orderRide}
      />
    </List>
  )
}
