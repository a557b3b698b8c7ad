/*
 * Stacks a store's appointments overview above the calendar editor for its staff; both get only
 * the store's id, and this component holds no state and reads nothing itself.
 */
import type { DashboardTabProps } from '@/store/dashboard'
import { TabTitle } from '@/ui/TabTitle'
import { AppointmentsOverviewPanel } from './appointments/AppointmentsOverviewPanel'
import { StaffCalendarEditor } from './appointments/StaffCalendarEditor'

export const AppointmentsTab = ({ dashboard: { store } }: DashboardTabProps) => (
  <div className="@container grid grid-cols-1 gap-4">
    <TabTitle
      title="Mis citas"
      note="Vista rápida de citas próximas y configuración básica de calendario por staff."
    />
    <AppointmentsOverviewPanel storeId={store.id} />
    <StaffCalendarEditor storeId={store.id} />
  </div>
)
