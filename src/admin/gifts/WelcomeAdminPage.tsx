/*
 * Switches between the two ways of giving: rules that hand out gifts, and a gift sent directly by
 * staff. The notice about unanswered gifts also stands above the rules, so it is seen without
 * opening the tab for direct gifts.
 */
import { Gift, Send } from 'lucide-react'
import { useState } from 'react'
import { Tabs } from '@/ui/Tabs'
import { DirectGiftPanel } from './DirectGiftPanel'
import { UntoldGifts } from './UntoldGifts'
import { WelcomeEventsPanel } from './WelcomeEventsPanel'

/**
 * The type of the tab state is derived from these values, which needs `as const`; without it they
 * would widen to string.
 */
const TABS = [
  { value: 'events', label: 'Eventos', icon: <Gift className="size-5" /> },
  { value: 'direct', label: 'Envío Directo', icon: <Send className="size-5" /> },
] as const

/** The platform's gifts: those given by rules, and those sent by staff. */
export function WelcomeAdminPage() {
  const [tab, setTab] = useState<(typeof TABS)[number]['value']>('events')
  return (
    <Tabs label="Bienvenida" tabs={TABS} value={tab} onChange={setTab}>
      {tab === 'events' ? (
        <>
          <UntoldGifts className="mb-4" />
          <WelcomeEventsPanel />
        </>
      ) : (
        <DirectGiftPanel />
      )}
    </Tabs>
  )
}
