import { type ReactNode, use, useEffect, useState } from 'react'
import { SignInAgain } from '@/core/session/SignInAgain'
import { useFocusBack } from '@/ui/useFocusBack'
import { guardThePage } from './guardThePage'
import type { FormOf } from './useForm'

/** Whoever was refused types on where they were. */
export const ClosableFields = ({
  isClosed,
  children,
}: {
  isClosed: boolean
  children: ReactNode
}) => (
  <fieldset ref={useFocusBack(isClosed)} disabled={isClosed} className="contents">
    {children}
  </fieldset>
)

/**
 * The fields of a `useForm`. Enter sends and the first error gets the focus. While it holds unsent
 * changes, leaving the screen or closing the dialog around it asks first. Once something was typed,
 * an expired session no longer takes it away.
 */
export function Form({
  form: { id, isUnsaved, isRestored, submit },
  label,
  isClosed,
  className = 'grid gap-4',
  children,
}: {
  form: Pick<FormOf<object>, 'id' | 'isUnsaved' | 'submit'> & { isRestored?: boolean }
  /** Tells it from others on the same screen. */
  label?: string
  /** Lets nobody type meanwhile: for a form that is emptied or closed once it was sent. */
  isClosed?: boolean
  className?: string
  children: ReactNode
}) {
  useEffect(() => (isUnsaved ? guardThePage() : undefined), [isUnsaved])
  const signInAgain = use(SignInAgain)
  const [isEdited, setIsEdited] = useState(isUnsaved)
  if (isUnsaved && !isEdited) setIsEdited(true)
  return (
    <form
      id={id}
      noValidate
      aria-label={label}
      data-unsaved={isUnsaved || undefined}
      data-restored={isRestored || undefined}
      className={className}
      onInput={() => setIsEdited(true)}
      onSubmit={(event) => {
        event.preventDefault()
        // React lets the event of a dialog's form climb to the form that opened it.
        if (event.target === event.currentTarget) void submit(event.currentTarget)
      }}
    >
      {isClosed === undefined ? (
        children
      ) : (
        <ClosableFields isClosed={isClosed}>{children}</ClosableFields>
      )}
      {isEdited && signInAgain}
    </form>
  )
}
