/*
 * Shows a store's accounting as a row of tabs, one section at a time. The address decides which
 * section is open, while the period and the list of accounts live here and go to every section
 * through the same props. Changing tab therefore keeps the chosen period, and sections don't each
 * need their own copy of the accounts.
 */
import { useQuery } from '@tanstack/react-query'
import { Activity, useState } from 'react'
import { useListAddress } from '@/core/links/useListAddress'
import type { DashboardTabProps } from '@/store/dashboard'
import { Tabs } from '@/ui/Tabs'
import { TabTitle } from '@/ui/TabTitle'
import { BankAccounts } from './books/BankAccounts'
import { Journal } from './books/Journal'
import { Ledger } from './books/Ledger'
import { Payroll } from './books/Payroll'
import { presetRange } from './books/period'
import { PeriodBar } from './books/PeriodBar'
import { bookQueries } from './books/queries'
import type { SectionProps } from './books/section'
import { BalanceSheetView, IncomeStatementView } from './books/Statements'
import { TaxBooks } from './books/TaxBooks'
import { TaxSettingsCard } from './books/TaxSettingsCard'

/**
 * The one list behind the tabs, the contents and the period bar, so a new section needs only a row
 * here. `hasPeriodBar` governs the bar alone: the period is passed to the other sections too.
 */
const SECTIONS = [
  { value: 'journal', label: 'Libro Diario', Content: Journal, hasPeriodBar: true },
  { value: 'balance', label: 'Balance General', Content: BalanceSheetView, hasPeriodBar: false },
  { value: 'income', label: 'Estado Resultados', Content: IncomeStatementView, hasPeriodBar: true },
  { value: 'ledger', label: 'Mayor', Content: Ledger, hasPeriodBar: true },
  { value: 'banks', label: 'Bancos', Content: BankAccounts, hasPeriodBar: false },
  { value: 'payroll', label: 'Nómina', Content: Payroll, hasPeriodBar: false },
  { value: 'tax', label: 'Config. Fiscal', Content: TaxSettingsCard, hasPeriodBar: false },
  { value: 'seniat', label: 'Reportes SENIAT', Content: TaxBooks, hasPeriodBar: true },
] as const

/** The store's double-entry books. The back end keeps them, and works out every figure. */
export function AccountingTab({ dashboard: { store, access } }: DashboardTabProps) {
  // Changing tab goes through this address entry, not through local state. The journal is its
  // default.
  const address = useListAddress('books', { filters: { section: 'journal' } }).filter('section')
  // The address is free text, so a value that matches no section, such as "foo", opens the journal
  // instead of leaving every section hidden.
  const section = SECTIONS.find(({ value }) => value === address.value)?.value ?? 'journal'
  // Given as a function, so the range of this month is worked out on the first render only.
  const [period, setPeriod] = useState(() => presetRange('this_month'))
  // The whole query is handed down, not just its data, so each section can tell loading from
  // failure.
  const accounts = useQuery(bookQueries.accounts(store.id))
  // Without this right the title says "Solo lectura"; the sections get the same flag and have to
  // apply it themselves.
  const { canManageAccounting } = access
  const books: SectionProps = { storeId: store.id, period, accounts, canManageAccounting }

  return (
    <div className="grid gap-4">
      <TabTitle title="Contabilidad" note={!canManageAccounting && 'Solo lectura'} />
      <Tabs
        isDense
        label="Secciones de contabilidad"
        tabs={SECTIONS}
        value={section}
        onChange={address.onChange}
      >
        <div className="@container grid grid-cols-1 gap-4">
          {SECTIONS.some(({ value, hasPeriodBar }) => value === section && hasPeriodBar) && (
            <PeriodBar value={period} onChange={setPeriod} />
          )}
          {SECTIONS.map(({ value, Content }) => (
            // A hidden section reads nothing, and keeps what was typed, chosen or opened in it.
            <Activity key={value} mode={value === section ? 'visible' : 'hidden'}>
              <div className="grid grid-cols-1 gap-4">
                <Content {...books} />
              </div>
            </Activity>
          ))}
        </div>
      </Tabs>
    </div>
  )
}
