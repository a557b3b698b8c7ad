/*
 * Holds the second half of the market practice: delivery, payment and the final confirmation. The
 * screens keep no state of their own; they read the order from their props, send edits up through
 * `onChange` and ask for another screen through `onGo`. The final screen ends the practice by a
 * timer. No payment or order leaves this code.
 */
import { Check } from 'lucide-react'
import { formatFires, formatUsd } from '@/core/format'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { TextField } from '@/ui/fields/TextField'
import { Figures } from '@/ui/Figures'
import { List, ListRow } from '@/ui/lists/List'
import { useTimeout } from '@/ui/useTimeout'
import { totalsOf, TUTORIAL_PAYMENT_OPTIONS } from './marketPractice'
import { BackButton, type MarketScreenProps } from './MarketShopping'
import { PanelTitle, PracticePanel } from './PracticePanel'

/**
 * Each field sends just its own key, so the owner has to merge the change into the order for the
 * other field to survive. Both may stay empty: the button to the payment doesn't depend on them.
 */
export function DeliveryScreen({ order, onChange, onGo }: MarketScreenProps) {
  return (
    <PracticePanel
      label="Entrega"
      header={
        <>
          <BackButton onClick={() => onGo('cart')}>Carrito</BackButton>
          <Badge tone="accent">Entrega</Badge>
        </>
      }
    >
      <TextField
        label="Dirección de entrega"
        autoComplete="off"
        value={order.address}
        onChange={(address) => onChange({ address })}
      />
      <TextField
        label="Referencia para el repartidor"
        autoComplete="off"
        value={order.reference}
        onChange={(reference) => onChange({ reference })}
      />
      <List>
        <ListRow
          icon="🛵"
          title="Delivery confirmado"
          note={`${order.store.eta} · seguimiento en tiempo real`}
          end={formatUsd(order.store.deliveryFee)}
        />
      </List>
      <Button onClick={() => onGo('payment')}>Ir al pago</Button>
    </PracticePanel>
  )
}

/**
 * Picking a method puts the whole option into the order, not only its id, as the success screen
 * later reads its label from there.
 */
export function PaymentScreen({ order, onChange, onGo }: MarketScreenProps) {
  // Computed from the order at each render and not stored, so the sums can't lag behind it. Of the
  // three figures only the total changes its format when fires are chosen; the order and delivery
  // lines stay in dollars.
  const { subtotal, total } = totalsOf(order)
  return (
    <PracticePanel
      label="Pago"
      header={
        <>
          <BackButton onClick={() => onGo('delivery')}>Delivery</BackButton>
          <Badge tone="accent">Pago seguro</Badge>
        </>
      }
    >
      <List label="Forma de pago">
        {TUTORIAL_PAYMENT_OPTIONS.map((payment) => {
          // Compares ids and not objects, so a payment that was copied on its way through the
          // order still shows as chosen.
          const isChosen = payment.id === order.payment.id
          return (
            <ListRow
              key={payment.id}
              icon={payment.icon}
              title={payment.label}
              note={payment.note}
              end={isChosen && <Check className="size-5 text-accent" />}
              isSelected={isChosen}
              onPress={() => onChange({ payment })}
            />
          )
        })}
      </List>
      <Figures
        figures={[
          { label: 'Pedido', value: formatUsd(subtotal) },
          { label: 'Delivery', value: formatUsd(order.store.deliveryFee) },
          {
            label: 'Total a pagar',
            value: order.payment.id === 'fires' ? formatFires(total) : formatUsd(total),
            isTotal: true,
          },
        ]}
      />
      <Button onClick={() => onGo('success')}>Confirmar pedido</Button>
    </PracticePanel>
  )
}

/**
 * Sums up the order with the payment and the store that were chosen. The order number in the text
 * is fixed and doesn't come from the order.
 */
export function SuccessScreen({ order, onComplete }: MarketScreenProps) {
  // The only way out of this screen, as it has neither a back nor a close button. The last line of
  // the panel announces it.
  useTimeout(2200, onComplete)
  return (
    <PracticePanel label="¡Compra completada!" header={<Badge tone="good">Pedido generado</Badge>}>
      <div>
        <PanelTitle>¡Compra completada!</PanelTitle>
        <p className="mt-1 text-soft">
          Tu orden #TQ-4821 quedó en preparación y el delivery ya fue solicitado.
        </p>
      </div>
      <ul className="grid gap-2">
        {[
          `Pago confirmado con ${order.payment.label}`,
          `Pedido enviado a ${order.store.name}`,
          'Repartidor asignado y ruta en camino',
        ].map((line) => (
          <li key={line} className="flex items-center gap-2">
            <Check aria-hidden className="size-5 shrink-0 text-good" />
            {line}
          </li>
        ))}
      </ul>
      <p className="text-note text-faint">Cerrando simulación para continuar con tu tutorial...</p>
    </PracticePanel>
  )
}
