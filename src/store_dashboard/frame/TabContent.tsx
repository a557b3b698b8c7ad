import { Suspense } from 'react'
import type { Dashboard, DashboardTabId } from '@/store/dashboard'
import { Boundary, Broken } from '@/ui/Boundary'
import { Card } from '@/ui/Card'
import { TAB_CONTENTS } from '../tabContents'

/** The content of a tab. If it breaks, the other tabs still work. */
export function TabContent({ tab, dashboard }: { tab: DashboardTabId; dashboard: Dashboard }) {
  const Content = TAB_CONTENTS[tab]
  return (
    <Boundary fallback={() => <Broken />}>
      <Suspense fallback={<Card className="py-10 text-center text-soft">Cargando…</Card>}>
        <Content dashboard={dashboard} />
      </Suspense>
    </Boundary>
  )
}
