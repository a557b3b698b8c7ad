/*
 * Stacks a store's marketing cards under one title. The cards take the store or just its id and
 * look after themselves; the tab's only link between them and the rest of the dashboard is the
 * opening of a conversation.
 */
import type { DashboardTabProps } from '@/store/dashboard'
import { TabTitle } from '@/ui/TabTitle'
import { CustomerTicketsCard } from './marketing/CustomerTicketsCard'
import { LoyaltyConfigCard } from './marketing/LoyaltyConfigCard'
import { MarketingPlanCard } from './marketing/MarketingPlanCard'
import { OffersCard } from './marketing/OffersCard'

/** A store's marketing: its plan, offers, loyalty programme and open tickets. */
export function MarketingTab({ dashboard }: DashboardTabProps) {
  // `dialogs` belongs to the dashboard, so a ticket's conversation opens there, not inside this
  // tab.
  const { store, dialogs } = dashboard
  return (
    <>
      <TabTitle
        title="Marketing & comunidad"
        note="Aquí podrás ver y configurar campañas, combos especiales, códigos promocionales y acciones de comunidad conectadas con el ecosistema de Tarvo QOR."
      />
      <MarketingPlanCard store={store} />
      <OffersCard store={store} />
      <LoyaltyConfigCard storeId={store.id} />
      <CustomerTicketsCard
        storeId={store.id}
        onOpenConversation={(conversation) => dialogs.open('conversation', conversation)}
      />
    </>
  )
}
