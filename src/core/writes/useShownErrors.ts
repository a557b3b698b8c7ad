import { useState } from 'react'
import { flushSync } from 'react-dom'

/** A form's errors show when it is sent, and go when their field is edited. */
export function useShownErrors<Field extends string>(errors: Record<Field, string | null>) {
  const [shown, setShown] = useState<readonly Field[]>([])
  const fields = Object.keys(errors) as Field[]
  return {
    errorOf: (field: Field) => (shown.includes(field) ? errors[field] : null),
    hide: (...edited: Field[]) => setShown((now) => now.filter((field) => !edited.includes(field))),
    hideAll: () => setShown([]),
    /** Shows all errors and goes to the first; true when there is none. */
    check: (form: HTMLFormElement) => {
      flushSync(() => setShown(fields))
      form.querySelector<HTMLElement>('[aria-invalid="true"]')?.focus()
      // The value of a number field with "40 u" is "": only the browser knows that it isn't empty.
      const unread = Array.from(form.elements as HTMLCollectionOf<HTMLInputElement>).find(
        ({ validity }) => validity.badInput,
      )
      unread?.reportValidity()
      return !unread && fields.every((field) => !errors[field])
    },
  }
}
