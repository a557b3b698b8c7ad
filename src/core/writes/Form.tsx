import { type ReactNode, use, useEffect, useState } from 'react'
import { SignInAgain } from '@/core/session/SignInAgain'
import { useFocusBack } from '@/ui/useFocusBack'
import { guardThePage } from './guardThePage'
import type { FormOf } from './useForm'

/** Fields that are disabled while `isClosed`, and get their focus back afterwards. */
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
 * The fields of a `useForm`. Enter sends them, and the first error gets the focus. With unsent
 * changes, leaving asks first. Typed text stays when the session expires.
 */
export function Form({
  form: { id, isUnsaved, isRestored, submit },
  label,
  isClosed,
  className = 'grid gap-4',
  children,
}: {
  form: Pick<FormOf<object>, 'id' | 'isUnsaved' | 'submit'> & { isRestored?: boolean }
  /** Names the form, where a screen has several. */
  label?: string
  /** Disables the fields, for a form that empties or closes once it was sent. */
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
        // React also passes on the submit event of a form inside a dialog that this one has opened.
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
