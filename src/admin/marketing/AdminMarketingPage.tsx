/*
 * Shows one of three marketing views at a time: a summary, the planner, or the offers with their
 * form and list. Only the chosen view is mounted, so the local state of the others is lost on a
 * change of tab. The offer form is the exception, as its hook runs in the page and its result is
 * spread into the form.
 */
import { useState } from 'react'
import { MarketingPlanner } from '@/public_site/MarketingPlanner'
import { Card } from '@/ui/Card'
import { mayLeave } from '@/ui/overlays/unsavedWork'
import { Tabs } from '@/ui/Tabs'
import { SectionHead } from '../shared/SectionHead'
import { CommandCenter } from './CommandCenter'
import { OfferForm } from './OfferForm'
import { PublishedOffers } from './PublishedOffers'
import { useOfferForm } from './useOfferForm'

/**
 * The literal types kept by "as const" make up the type of the tab state, so a new tab needs an
 * entry here and a branch below.
 */
const TABS = [
  { value: 'summary', label: 'Marketing' },
  { value: 'plan', label: 'Plan de marketing' },
  { value: 'offers', label: 'Ofertas Gran Tarvo' },
] as const

/** The platform's own marketing: its plan, and offers for products of any store. */
export function AdminMarketingPage() {
  const [tab, setTab] = useState<(typeof TABS)[number]['value']>('summary')
  // Kept here, so that a change of tab doesn't lose the typed offer.
  const offer = useOfferForm()
  // Only leaving the planner calls mayLeave; if that answers no, the tab stays as it is.
  const choose = (next: typeof tab) => {
    if (tab !== 'plan' || mayLeave()) setTab(next)
  }
  return (
    <>
      <SectionHead
        title="Marketing Command Center"
        note="Panel de marketing integrado dentro de TarvoQOR. Usa este panel para planificar, lanzar y hacer seguimiento de campañas sin salir de la plataforma."
      />
      <Tabs label="Marketing" tabs={TABS} value={tab} onChange={choose}>
        {tab === 'summary' && <CommandCenter />}
        {tab === 'plan' && <MarketingPlanner />}
        {tab === 'offers' && (
          <div className="grid gap-4">
            <Card>
              <h2 className="text-section">Ofertas Gran Tarvo (Mavo)</h2>
              <p className="text-note text-soft">
                Publica ofertas globales. Requiere <code>product_id</code> (UUID) y puedes cargar
                imagen popup y lobby.
              </p>
            </Card>
            <OfferForm {...offer} />
            <PublishedOffers />
          </div>
        )}
      </Tabs>
    </>
  )
}
