/*
 * Runs the practice purchase as a chain of screens, with one shown at a time. The phase picks the
 * screen, the screen moves on through onGo, and the order is kept here so that it outlives each of
 * them.
 */
import { type ComponentType, useEffect, useEffectEvent, useState } from 'react'
import type { MarketPhase } from '../records'
import { DeliveryScreen, PaymentScreen, SuccessScreen } from './MarketCheckout'
import { orderFrom, TUTORIAL_DEMO_STORES } from './marketPractice'
import { BrowseScreen, CartScreen, type MarketScreenProps, ProductScreen } from './MarketShopping'

/**
 * The Record type makes a new MarketPhase fail to compile until it has a screen.
 */
const SCREENS: Record<MarketPhase, ComponentType<MarketScreenProps>> = {
  browse: BrowseScreen,
  product: ProductScreen,
  cart: CartScreen,
  delivery: DeliveryScreen,
  payment: PaymentScreen,
  success: SuccessScreen,
}

/** Practises a whole purchase, from the search to the courier on the way. */
export function SimulatedMarketPurchase({
  onComplete,
  onPhaseChange,
}: {
  onComplete: () => void
  onPhaseChange: (phase: MarketPhase) => void
}) {
  const [phase, setPhase] = useState<MarketPhase>('browse')
  const [order, setOrder] = useState(() => orderFrom(TUTORIAL_DEMO_STORES[0]!))
  // Lets the effect call the newest onPhaseChange without depending on it. The caller hears of the
  // first phase too, on mount.
  const report = useEffectEvent(onPhaseChange)
  useEffect(() => report(phase), [phase])
  const Screen = SCREENS[phase]
  return (
    <Screen
      order={order}
      onChange={(changes) => setOrder({ ...order, ...changes })}
      onGo={setPhase}
      onComplete={onComplete}
    />
  )
}
