import { useState } from 'react'
import { flushSync } from 'react-dom'

/**
 * Which errors of a form show. They are known all the time, but appear when the form is sent and
 * leave as soon as their field is edited.
 */
export function useShownErrors<Field extends string>(errors: Record<Field, string | null>) {
  const [shown, setShown] = useState<readonly Field[]>([])
  const fields = Object.keys(errors) as Field[]
  return {
    errorOf: (field: Field) => (shown.includes(field) ? errors[field] : null),
    hide: (...edited: Field[]) => setShown((now) => now.filter((field) => !edited.includes(field))),
    hideAll: () => setShown([]),
    /** Shows every error and goes to the first; true when there is none. */
    check: (form: HTMLFormElement) => {
      flushSync(() => setShown(fields))
      form.querySelector<HTMLElement>('[aria-invalid="true"]')?.focus()
      // "40 u" in a number field shows, but its value is "": only the browser can tell them apart.
      const unread = Array.from(form.elements as HTMLCollectionOf<HTMLInputElement>).find(
        ({ validity }) => validity.badInput,
      )
      unread?.reportValidity()
      return !unread && fields.every((field) => !errors[field])
    },
  }
}
