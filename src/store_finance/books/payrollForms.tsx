/*
 * Holds the two payroll forms: one creates a period, the other adds an employee to one. Each is
 * tied to a checked write, and neither is ready to send while an earlier write still has an open
 * outcome. The period form keeps its own state. The employee form is split: a hook holds the
 * fields and the write for its caller, and the component only draws them.
 */
import { withCentury } from '@/core/dates/dayRange'
import { toNumber } from '@/core/numbers'
import type { WireId } from '@/core/wire'
import { useForm } from '@/core/writes/useForm'
import { useKeptForm } from '@/core/writes/useKeptForm'
import { AN_HOUR_MS, forgetKeptWork } from '@/core/writes/useKeptWork'
import { Button } from '@/ui/Button'
import { MoneyField } from '@/ui/fields/MoneyField'
import { TextField } from '@/ui/fields/TextField'
import { useAddEmployee, useCreatePeriod } from './payrollWrites'
import { FormCard, SaveRow } from './pieces'

export function PeriodForm({ storeId, onSaved }: { storeId: WireId; onSaved: () => void }) {
  const creation = useCreatePeriod(storeId, onSaved)
  const form = useForm({
    initial: { period_start: '', period_end: '', notes: '' },
    // The computed key puts the message on the first missing date. With both empty, only
    // `period_start` is marked; once that is filled, the message moves to `period_end`. With both
    // filled the value is `false`, which means no objection.
    check: ({ period_start, period_end }) => ({
      [period_start ? 'period_end' : 'period_start']:
        !(period_start && period_end) && 'Fechas requeridas',
    }),
    // The dates pass through `withCentury` before they are sent, and `useCreatePeriod` later looks
    // for a period whose start begins with exactly this text. An empty note becomes `undefined`,
    // not an empty text.
    send: ({ period_start, period_end, notes }) =>
      creation.run({
        period_start: withCentury(period_start),
        period_end: withCentury(period_end),
        notes: notes || undefined,
      }),
    isReady: creation.open === undefined,
  })
  return (
    <FormCard
      title="Nuevo Periodo de Nómina"
      {...{ form, creation }}
      says={({ period_start, period_end }) =>
        `Estamos comprobando si el periodo ${period_start} a ${period_end} ya existe.`
      }
    >
      <TextField label="Inicio" type="date" max="9999-12-31" {...form.field('period_start')} />
      <TextField label="Fin" type="date" max="9999-12-31" {...form.field('period_end')} />
      <TextField label="Notas" className="col-span-full" {...form.field('notes')} />
      <SaveRow {...form.submitButton} />
    </FormCard>
  )
}

/** The form for a period's employees. It is the same for all periods, and keeps its fields between them. */
export function useEmployeeForm(storeId: WireId, periodId: string | null, onSaved: () => void) {
  // The name holds the store but not the period, which is why the typed fields outlast a switch to
  // another period. Another store gets its own kept fields. The form and the cleanup after saving
  // must use the same name, or a saved employee would come back in the next form.
  const workName = `employee:${storeId}`
  const adding = useAddEmployee(storeId, () => {
    // The answer may come after the page was hidden: then the next form must not begin with this employee.
    forgetKeptWork(workName)
    onSaved()
  })
  const form = useKeptForm({
    keptAs: workName,
    lastsMs: AN_HOUR_MS,
    initial: { name: '', idDoc: '', salary: '', notes: '' },
    // Only the name is required. A name of nothing but spaces is refused too, in line with the
    // trimming in `send`.
    check: ({ name }) => ({ name: !name.trim() && 'Nombre requerido' }),
    // With no period chosen this yields `false` and nothing is sent. The period is read when the
    // form is sent, so an employee typed under one period goes to the one chosen by then.
    send: ({ name, idDoc, salary, notes }) =>
      periodId !== null &&
      adding.run({
        periodId,
        entry: {
          employee_name: name.trim(),
          employee_id_doc: idDoc || undefined,
          gross_salary_usdt: toNumber(salary),
          notes: notes || undefined,
        },
      }),
    isReady: adding.open === undefined,
  })
  return { form, adding }
}

/**
 * Has no state of its own: the fields live with the caller of `useEmployeeForm`, so this card can
 * be removed and shown again without losing them.
 */
export function EmployeeForm({
  form,
  adding,
  onCancel,
}: ReturnType<typeof useEmployeeForm> & { onCancel: () => void }) {
  return (
    <FormCard
      title="Agregar Empleado"
      form={form}
      creation={adding}
      says={({ entry }) => `Estamos comprobando si ${entry.employee_name} ya está en la nómina.`}
      className="border-accent!"
    >
      <TextField label="Nombre" autoComplete="off" {...form.field('name')} />
      <TextField label="Cédula" autoComplete="off" {...form.field('idDoc')} />
      <MoneyField isCompact label="Salario bruto USD" sign="$" {...form.field('salary')} />
      <TextField label="Notas" {...form.field('notes')} />
      <p className="col-span-full text-note text-soft">
        Escribe solo el sueldo: las comisiones de ventas ya cuentan como gasto. Revisa el monto:
        después no se puede cambiar. Si te equivocas, crea otro periodo y no cierres este.
      </p>
      <SaveRow {...form.submitButton}>
        <Button look="quiet" onClick={onCancel}>
          Cancelar
        </Button>
      </SaveRow>
    </FormCard>
  )
}
