/*
 * Draws two list rows, one for ordering a ride and one for paying by QR code, whose handlers both
 * come from the OverThePage context, so the list itself holds no state and knows no route.
 */
import { Car, ScanLine } from 'lucide-react'
import { use } from 'react'
import { OverThePage } from '@/core/screens/overThePage'
import { List, ListRow } from '@/ui/lists/List'

/** The two things that most users come for, in plain sight. */
export function DailyWays() {
  const { orderRide, payByQr } = use(OverThePage)
  return (
    <List>
      <ListRow
        icon={<Car className="text-accent" />}
        title="Pedir un viaje"
        note="Un transportista te busca y te lleva"
        onPress={orderRide}
      />
      <ListRow
        icon={<ScanLine className="text-accent" />}
        title="Pagar con QR"
        note="Escanea el código de la caja y paga con Fuegos"
        onPress={payByQr}
      />
    </List>
  )
}
