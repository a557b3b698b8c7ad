/*
 * Brings together the rules for gifts, their statistics and the dialogs that create or edit a
 * rule. Two queries feed two tabs: the events tab shows the figures above the list of cards, and
 * the analytics tab shows the distribution. Cards don't open dialogs themselves; they call back,
 * and the panel puts the dialog on its pile. The dialogs stand outside the tabs, so they don't
 * depend on which tab is rendered.
 */
import { useQuery } from '@tanstack/react-query'
import { Plus } from 'lucide-react'
import { useState } from 'react'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { Button } from '@/ui/Button'
import { EmptyState } from '@/ui/EmptyState'
import { Loaded, NoRows } from '@/ui/lists/Loaded'
import { PageSpinner } from '@/ui/Spinner'
import { Tabs } from '@/ui/Tabs'
import type { WelcomeEvent } from '../giftRecords'
import { SectionHead } from '../shared/SectionHead'
import { CreateEventDialog, EditEventDialog } from './EventDialogs'
import { GiftDistribution, GiftFigures } from './GiftAnalytics'
import { giftAnalyticsQuery, welcomeEventsQuery } from './queries'
import { WelcomeEventCard } from './WelcomeEventCard'

/**
 * The values double as the type of the tab state, so a tab added here also needs its own branch
 * below: anything but 'events' shows the analytics.
 */
const TABS = [
  { value: 'events', label: '📋 Eventos' },
  { value: 'analytics', label: '📊 Analíticas' },
] as const

/** The rules for gifts, and their results. */
export function WelcomeEventsPanel() {
  const events = useQuery(welcomeEventsQuery)
  // Read at once, not just when its tab opens, because the events tab shows figures from it too.
  // There the figures simply stay away until data arrives, so a failure doesn't hold up the list;
  // the analytics tab is where the failure is told.
  const analytics = useQuery(giftAnalyticsQuery)
  const [tab, setTab] = useState<(typeof TABS)[number]['value']>('events')
  // Names each dialog and what it is opened with: creating needs nothing, editing gets the event
  // of the pressed card.
  const dialogs = useDialogPile<{ create: void; edit: WelcomeEvent }>()
  // Shared by the button in the head and the one in the empty list.
  const create = () => dialogs.open('create')
  return (
    <>
      <SectionHead title="🎁 Sistema de Fidelización">
        <Button icon={<Plus />} onClick={create}>
          Crear Evento
        </Button>
      </SectionHead>
      <Tabs isEven label="Fidelización" tabs={TABS} value={tab} onChange={setTab}>
        {tab === 'events' ? (
          <div className="grid gap-4">
            {analytics.data && <GiftFigures of={analytics.data} />}
            <Loaded
              read={events}
              failure="No pudimos cargar los eventos"
              skeleton={<PageSpinner />}
            >
              {(rules) =>
                rules.length === 0 ? (
                  <NoRows>
                    <EmptyState
                      title="No hay eventos creados aún"
                      action={<Button onClick={create}>Crear Primer Evento</Button>}
                    />
                  </NoRows>
                ) : (
                  <ul aria-label="Eventos" className="grid gap-3 xl:grid-cols-2">
                    {rules.map((event) => (
                      <WelcomeEventCard
                        key={event.id}
                        event={event}
                        onEdit={() => dialogs.open('edit', event)}
                      />
                    ))}
                  </ul>
                )
              }
            </Loaded>
          </div>
        ) : (
          <Loaded read={analytics} failure="No pudimos cargar las analíticas">
            {(answer) => <GiftDistribution of={answer} />}
          </Loaded>
        )}
      </Tabs>
      <PiledDialog of={dialogs} name="create">
        {(control) => <CreateEventDialog {...control} />}
      </PiledDialog>
      <PiledDialog of={dialogs} name="edit">
        {(control, event) => <EditEventDialog {...control} event={event} />}
      </PiledDialog>
    </>
  )
}
