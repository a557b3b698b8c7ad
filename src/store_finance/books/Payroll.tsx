/*
 * Shows a store's payroll periods with their totals and, for open ones, lets those who manage the
 * accounting add employees or close the period. `Payroll` reads the list and owns the counter that
 * remounts `Periods`; `Periods` owns the employee form, the closing and its dialog. A saved
 * employee travels back through `onAdded`, which raises the counter. Closing takes two steps: the
 * button opens the dialog with the period, and the confirmation runs the write by the period's id.
 */
import { useQuery } from '@tanstack/react-query'
import { type ReactNode, useState } from 'react'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { LateConfirmDialog } from '@/core/screens/lateDialogs'
import { Badge, type Tone } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { Loaded, NoRows } from '@/ui/lists/Loaded'
import type { PayrollPeriod } from '../bookRecords'
import { EmployeeForm, PeriodForm, useEmployeeForm } from './payrollForms'
import { useClosePeriod } from './payrollWrites'
import { FoldedForm, Loading } from './pieces'
import { bookQueries } from './queries'
import type { SectionProps } from './section'
import { usd } from './texts'

/**
 * Other status words get the tone "warning" where this is looked up.
 */
const TONES: Record<string, Tone> = { closed: 'good', open: 'accent' }

/**
 * Names a period in the same way on its card and in the question before closing. The dates are
 * shown as they were received, without formatting.
 */
const titleOf = (period: PayrollPeriod) => `Periodo ${period.period_start} a ${period.period_end}`

export function Payroll({ storeId, canManageAccounting }: SectionProps) {
  // The read stays in this component, above the key, so remounting `Periods` doesn't take the
  // query's observer with it.
  const payroll = useQuery(bookQueries.payroll(storeId))
  // The key changes with each saved employee, which closes and empties the form.
  const [added, setAdded] = useState(0)
  return (
    <>
      <FoldedForm opener="Nuevo Periodo" isAllowed={canManageAccounting}>
        {(onSaved) => <PeriodForm {...{ storeId, onSaved }} />}
      </FoldedForm>
      <Loaded
        read={payroll}
        failure="No pudimos cargar la nómina"
        skeleton={<Loading>Cargando nómina...</Loading>}
      >
        {(periods) =>
          periods.length === 0 ? (
            <NoRows>No hay periodos de nómina registrados.</NoRows>
          ) : (
            <Periods
              key={added}
              {...{ storeId, canManageAccounting, periods }}
              onAdded={() => setAdded((before) => before + 1)}
            />
          )
        }
      </Loaded>
    </>
  )
}

/**
 * Everything that should vanish after a saved employee lives in here, as state above the key would
 * survive the remount.
 */
function Periods({
  storeId,
  canManageAccounting,
  periods,
  onAdded,
}: Pick<SectionProps, 'storeId' | 'canManageAccounting'> & {
  periods: PayrollPeriod[]
  onAdded: () => void
}) {
  // The id of the one period whose employee form is open, or `null` for none. Pressing the button
  // on another period moves the form there, so two are never open together.
  const [addingTo, setAddingTo] = useState<string | null>(null)
  // Called once for the whole list and not in each period, with the id of the period that is open.
  // The hook belongs to this component and not to the drawn form, so cancelling hides the form
  // without unmounting the hook.
  const employee = useEmployeeForm(storeId, addingTo, onAdded)
  // One write serves the whole list; the buttons and the dialog ask `isRunningFor` with a period's
  // id to learn whether that period is being closed.
  const closing = useClosePeriod(storeId)
  const dialogs = useDialogPile<{ close: PayrollPeriod }>()
  return (
    <>
      <ul aria-label="Periodos de nómina" className="grid grid-cols-1 gap-3">
        {periods.map((period) => {
          // Both buttons and the employee form depend on this. Once a period is read as closed,
          // its form disappears as well, even if `addingTo` still holds its id.
          const canChange = canManageAccounting && period.status === 'open'
          return (
            <li key={period.id} className="grid grid-cols-1 gap-2">
              <PeriodCard period={period}>
                {canChange && (
                  <div className="flex gap-2">
                    <Button look="quiet" size="small" onClick={() => setAddingTo(period.id)}>
                      + Empleado
                    </Button>
                    <Button
                      look="quiet"
                      size="small"
                      isBusy={closing.isRunningFor(period.id)}
                      onClick={() => dialogs.open('close', period)}
                    >
                      Cerrar
                    </Button>
                  </div>
                )}
              </PeriodCard>
              {canChange && addingTo === period.id && (
                <EmployeeForm {...employee} onCancel={() => setAddingTo(null)} />
              )}
            </li>
          )
        })}
      </ul>
      <PiledDialog of={dialogs} name="close">
        {(control, period) => (
          <LateConfirmDialog
            {...control}
            title="¿Cerrar periodo? Se generará asiento contable."
            confirmLabel="Cerrar periodo"
            isBusy={closing.isRunningFor(period.id)}
            onConfirm={() => void closing.run(period.id).then(control.onClose)}
          >
            <p>{titleOf(period)}</p>
            <p>Neto: {usd(period.total_net_usdt)}</p>
          </LateConfirmDialog>
        )}
      </PiledDialog>
    </>
  )
}

/**
 * The children are the buttons beside the title; for a period that can't be changed they are
 * `false`, which React renders as nothing.
 */
function PeriodCard({ period, children }: { period: PayrollPeriod; children: ReactNode }) {
  // The minus is text before the formatted amount and not a change of sign, so a deduction of 50
  // arrives as 50 and is shown with the minus in front.
  const figures = [
    { label: 'Bruto', value: usd(period.total_gross_usdt), colour: '' },
    { label: 'Deducciones', value: `-${usd(period.total_deductions_usdt)}`, colour: 'text-bad' },
    { label: 'Neto', value: usd(period.total_net_usdt), colour: 'text-good' },
  ]
  return (
    <Card className="grid gap-3">
      <div className="flex flex-wrap items-center justify-between gap-3">
        <div className="flex items-center gap-3">
          <h3 className="font-bold">{titleOf(period)}</h3>
          <Badge tone={TONES[period.status] ?? 'warning'}>{period.status}</Badge>
        </div>
        {children}
      </div>
      <dl className="grid grid-cols-3 gap-3">
        {figures.map(({ label, value, colour }) => (
          <div key={label} className={colour}>
            <dt className="text-note font-medium text-soft">{label}</dt>
            <dd className="text-section wrap-anywhere @xl:text-title">{value}</dd>
          </div>
        ))}
      </dl>
    </Card>
  )
}
