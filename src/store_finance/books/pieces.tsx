import { Plus } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { anyRecord } from '@/core/kept'
import { Form } from '@/core/writes/Form'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import type { useCheckedWrite } from '@/core/writes/useCheckedWrite'
import type { FormOf } from '@/core/writes/useForm'
import { forgetKeptWork, useWorkFromBefore } from '@/core/writes/useKeptWork'
import { Button, type ButtonProps } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { cx } from '@/ui/cx'
import { hasFailed, ReadFailure } from '@/ui/lists/Loaded'
import type { SectionProps } from './section'

export const Loading = ({ children }: { children: string }) => (
  <Card role="status" className="py-10 text-center text-soft">
    {children}
  </Card>
)

/** Says that the accounts can't be read: an empty choice would look like a store without any. */
export const AccountsFailure = ({ accounts }: Pick<SectionProps, 'accounts'>) =>
  hasFailed(accounts) && <ReadFailure read={accounts} failure="No pudimos cargar las cuentas" />

/** A button that unfolds a form. A folded form keeps what was typed; after saving it is empty. */
export function FoldedForm({
  opener,
  isAllowed,
  keptAs = null,
  note,
  children,
}: {
  opener: string
  isAllowed: boolean
  /** The name under which the form is kept. After a dropped page the form opens again by itself. */
  keptAs?: string | null
  /** Stands beside the button, also for staff who may not use it. */
  note?: ReactNode
  children: (onSaved: () => void) => ReactNode
}) {
  const isBegun = useWorkFromBefore(keptAs, anyRecord) !== undefined
  const [isOpen, setIsOpen] = useState(isBegun)
  const [round, setRound] = useState(0)
  const onSaved = () => {
    // The answer may come after the page was hidden: then the next form must not begin with the same fields.
    if (keptAs) forgetKeptWork(keptAs)
    setIsOpen(false)
    setRound((before) => before + 1)
  }
  if (!isAllowed) return note
  return (
    <>
      <div className="flex items-center justify-between gap-3">
        <Button
          look={isOpen ? 'quiet' : 'main'}
          icon={!isOpen && <Plus />}
          aria-expanded={isOpen}
          onClick={() => setIsOpen(!isOpen)}
        >
          {isOpen ? 'Cancelar' : opener}
        </Button>
        {note}
      </div>
      <div key={round} hidden={!isOpen}>
        {children(onSaved)}
      </div>
    </>
  )
}

/** A form with a title. Its fields stand in two columns where there is room. */
export function FormCard<Input>({
  title,
  form,
  creation,
  says,
  className,
  children,
}: {
  title: string
  form: Pick<FormOf<object>, 'id' | 'isUnsaved' | 'submit'>
  /** The form's write, if that empties the form: the form is closed until its outcome is known. */
  creation?: Pick<
    ReturnType<typeof useCheckedWrite<Input, unknown, unknown>>,
    'isClosed' | 'open' | 'settle'
  >
  /** Names what was sent while its outcome is unknown. */
  says?: (sent: Input) => string
  className?: string
  children: ReactNode
}) {
  return (
    <Card className={cx('min-w-0', className)}>
      <Form
        form={form}
        label={title}
        isClosed={creation?.isClosed}
        className="grid grid-cols-1 gap-4 @lg:grid-cols-2"
      >
        <h3 className="col-span-full text-section">{title}</h3>
        {children}
      </Form>
      {creation && says && (
        <div className="pt-4 empty:hidden">
          <OpenOutcome of={creation}>{says}</OpenOutcome>
        </div>
      )}
    </Card>
  )
}

/** A form's last line: other buttons, then the one that saves. */
export function SaveRow({
  label = 'Guardar',
  children,
  ...button
}: ButtonProps & { label?: string }) {
  return (
    <div className="col-span-full flex justify-end gap-2 @max-lg:*:flex-1">
      {children}
      <Button {...button}>{button.isBusy ? 'Guardando...' : label}</Button>
    </div>
  )
}
