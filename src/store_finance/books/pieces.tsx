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

/** Stands where accounts are chosen: an empty choice would look like a store without any. */
export const AccountsFailure = ({ accounts }: Pick<SectionProps, 'accounts'>) =>
  hasFailed(accounts) && <ReadFailure read={accounts} failure="No pudimos cargar las cuentas" />

/** A button that unfolds a form. Folded, the form keeps what was typed; saved, it begins anew. */
export function FoldedForm({
  opener,
  isAllowed,
  keptAs = null,
  note,
  children,
}: {
  opener: string
  isAllowed: boolean
  /** What the form is kept as: it stands open again where the phone has dropped it. */
  keptAs?: string | null
  /** Stands beside the button, for all who look. */
  note?: ReactNode
  children: (onSaved: () => void) => ReactNode
}) {
  const isBegun = useWorkFromBefore(keptAs, anyRecord) !== undefined
  const [isOpen, setIsOpen] = useState(isBegun)
  const [round, setRound] = useState(0)
  const onSaved = () => {
    // It may have arrived with the page hidden: the next form would begin with the same.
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

/** A form under its title; its fields stand in two columns where there is room. */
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
  /** What it sends, for a form that begins anew after it: the next one typed before would go with it. */
  creation?: Pick<
    ReturnType<typeof useCheckedWrite<Input, unknown, unknown>>,
    'isClosed' | 'open' | 'settle'
  >
  /** Names what was sent, for as long as nobody knows whether it arrived. */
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

/** A form's last line: its other buttons, then the one that saves. */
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
