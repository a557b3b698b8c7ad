import type { ReactNode } from 'react'
import { Button, type ButtonProps } from '@/ui/Button'

interface ReadyAction<Input> {
  run: (input: Input) => Promise<boolean>
  isRunning: boolean
  isClosed: boolean
}

type ActionButtonProps<Input> = Omit<ButtonProps, 'form' | 'onClick' | 'type' | 'isBusy'> & {
  /** A `useAction`. */
  of: ReadyAction<Input>
  /** Whom or what it concerns, for who can't see the row: "a Gabriela". Null where its own text says it. */
  whom: string | null
  /** Its text while it runs: "Aprobando...". */
  busy?: ReactNode
} & (
    | (void extends Input
        ? { input?: undefined; form?: undefined }
        : { input: Input; form?: undefined })
    /** Sends a form whose `send` is the action's `run`. */
    | { form: { submitButton: ButtonProps }; input?: undefined }
  )

/** The control of an action: it says what it does, and takes a press only when its row does. */
export function ActionButton<Input>({
  of: { run, isRunning, isClosed },
  whom,
  busy,
  input,
  form,
  disabled,
  children,
  ...button
}: ActionButtonProps<Input>) {
  const submit = form?.submitButton
  return (
    <Button
      {...button}
      {...submit}
      onClick={() => !submit && run(input as Input)}
      isBusy={isRunning || submit?.isBusy}
      disabled={disabled || isClosed || submit?.disabled}
    >
      {isRunning && busy ? busy : children}
      {whom && <span className="sr-only"> {whom}</span>}
    </Button>
  )
}
