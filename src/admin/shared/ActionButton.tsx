import type { ReactNode } from 'react'
import { Button, type ButtonProps } from '@/ui/Button'

interface ReadyAction<Input> {
  run: (input: Input) => Promise<boolean>
  isRunning: boolean
  isClosed: boolean
}

type ActionButtonProps<Input> = Omit<ButtonProps, 'form' | 'onClick' | 'type' | 'isBusy'> & {
  /** The result of `useAction`. */
  of: ReadyAction<Input>
  /** The person or thing it concerns, for screen readers: "a Gabriela". Null if the button's text says it. */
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

/** The button of an action. It can be pressed only while its row takes actions. */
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
