import { useId, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { agreesToDropWork } from '@/ui/overlays/unsavedWork'
import { useShownErrors } from './useShownErrors'

/** A field, or a place in a field that contains rows: "options.2.name". */
type Place<Values> = (keyof Values & string) | `${keyof Values & string}.${string}`
export type FormErrors<Values> = Partial<Record<Place<Values>, string | false | null>>

export interface FormOptions<Values> {
  /** The values of the fields until somebody edits them. They may come late: typed text stays. */
  initial: Values
  /** Text that was typed before the page was closed, and still counts. */
  typed?: Partial<NoInfer<Values>>
  /** The errors by field: `({ name }) => ({ name: !name.trim() && 'Escribe un nombre' })`. */
  check?: (values: NoInfer<Values>) => FormErrors<NoInfer<Values>>
  /** Gets all values, and the changed ones. `false` means that it failed, as with `useWrite`. */
  send: (values: NoInfer<Values>, changes: Partial<NoInfer<Values>>) => unknown
  /** False until the record is read: sending would replace it by the defaults. */
  isReady?: boolean
  /** Leaving the form doesn't ask, and drops typed text. */
  dropsWork?: boolean
}

export const isSame = (a: unknown, b: unknown): boolean => {
  if (Object.is(a, b)) return true
  if (!isData(a) || !isData(b)) return false
  return Object.keys({ ...a, ...b }).every((key) => isSame(a[key], b[key]))
}
/** Lists and plain records are compared by their content; a file only equals itself. */
export const isData = (value: unknown): value is Record<string, unknown> =>
  Array.isArray(value) || (value as object | null)?.constructor === Object

export const fieldsWhere = <Values extends object>(
  values: Partial<Values>,
  holds: (name: keyof Values) => boolean,
) =>
  Object.fromEntries(
    Object.entries(values).filter(([name]) => holds(name as keyof Values)),
  ) as Partial<Values>

/** The user's edits, laid over a record that may arrive or change meanwhile. */
function useEdits<Values extends object>(
  initial: Values,
  typed: Partial<Values> = {},
  isSettled: boolean,
) {
  const [state, setState] = useState<{
    edits: Partial<Values>
    /** The sent values replace the record's until it is read again. */
    saved?: { values: Partial<Values>; over: Values }
  }>({ edits: typed })
  const { edits, saved } = state
  if (saved && !isSame(saved.over, initial)) setState({ edits })

  const stored = { ...initial, ...saved?.values }
  const changes = fieldsWhere(edits, (name) => !isSame(edits[name], stored[name]))
  // An edit that equals the stored value is dropped: it would undo a colleague's later change.
  if (isSettled && Object.keys(changes).length < Object.keys(edits).length) {
    setState((now) => ({ ...now, edits: changes }))
  }
  return {
    values: { ...stored, ...edits },
    changes,
    edit: (next: Partial<Values>) =>
      setState((now) => ({ ...now, edits: { ...now.edits, ...next } })),
    amend: (change: (edits: Partial<Values>) => Partial<Values>) =>
      setState((now) => ({ ...now, edits: change(now.edits) })),
    /** Marks the sent values as saved. Text typed while they were being sent stays unsaved. */
    markSaved: (sent: Values) =>
      setState((now) => {
        const wasSent = (name: keyof Values) => now.edits[name] === sent[name]
        return {
          edits: fieldsWhere(now.edits, (name) => !wasSent(name)),
          saved: {
            values: {
              ...now.saved?.values,
              ...fieldsWhere<Values>(sent, (name) => name in now.edits),
            },
            over: initial,
          },
        }
      }),
    drop: () => setState({ edits: {} }),
  }
}

/**
 * A form's values, errors and sending: `<TextField label="Nombre" {...form.field('name')} />`,
 * `<Button {...form.submitButton}>`.
 */
export function useForm<Values extends object>(options: FormOptions<Values>) {
  type Name = keyof Values & string
  const { initial, typed, check, send, isReady = true, dropsWork = false } = options
  const id = useId()
  const [isSending, setIsSending] = useState(false)
  const isSettled = isReady && !isSending
  const { values, changes, edit, amend, markSaved, drop } = useEdits(initial, typed, isSettled)
  const [refusals, setRefusals] = useState<Record<string, string>>({})
  const errors = useShownErrors((check?.(values) ?? {}) as Record<string, string | null>)
  const isOnItsWay = useRef(false)
  const isChanged = Object.keys(changes).length > 0
  // A restored field that is empty looks unchanged until the record is read.
  const [isRestored, setIsRestored] = useState(Object.keys(typed ?? {}).length > 0)
  if (isRestored && isReady && !isChanged) setIsRestored(false)

  const errorOf = (place: Place<Values>) => refusals[place] || errors.errorOf(place) || null
  const set = (next: Partial<Values>) => {
    edit(next)
    errors.hide(...Object.keys(next))
    // An edited field also clears the refusals inside it.
    const isEdited = (place: string | number) =>
      Object.keys(next).some((name) => `${place}.`.startsWith(`${name}.`))
    setRefusals((now) => fieldsWhere(now, (place) => !isEdited(place)) as typeof now)
  }
  const setter =
    <N extends Name>(name: N) =>
    (value: Values[N]) =>
      set({ [name]: value } as unknown as Partial<Values>)

  const submit = async (element: HTMLFormElement) => {
    if (isOnItsWay.current || !isReady) return
    setRefusals({})
    if (!errors.check(element)) return
    isOnItsWay.current = true
    // Set at once: if `send` opens another page, nobody is asked about the work that it is saving.
    flushSync(() => setIsSending(true))
    const sending = async () => {
      if ((await send(values, changes)) !== false) markSaved(values)
    }
    await sending().finally(() => {
      isOnItsWay.current = false
      setIsSending(false)
    })
  }
  const reset = () => {
    drop()
    errors.hideAll()
    setRefusals({})
  }

  return {
    id,
    values,
    changes,
    isChanged,
    isSending,
    isUnsaved: isChanged && !isSending && !dropsWork,
    /** Whether it has text from before the phone closed the page. */
    isRestored,
    set,
    /** Changes the edits themselves, whatever the record's values. */
    amend,
    errorOf,
    submit,
    /** Returns to `initial`. */
    reset,
    field: <N extends Name>(name: N) => ({
      value: values[name],
      onChange: setter(name),
      error: errorOf(name),
    }),
    /** The props of a `Switch` or `Checkbox`. */
    toggle: <N extends Name>(name: N) => ({ checked: values[name], onChange: setter(name) }),
    /** The props of the `Button` that sends. It may stand outside the form. */
    submitButton: { type: 'submit', form: id, isBusy: isSending, disabled: !isReady } as const,
    /** Shows a refusal of the back end beside its field, until that is edited. */
    refuse: (place: Place<Values>, text: string) => {
      flushSync(() => setRefusals((now) => ({ ...now, [place]: text })))
      document.getElementById(id)?.querySelector<HTMLElement>('[aria-invalid="true"]')?.focus()
    },
    /**
     * For a way out of the screen's own, such as choosing another record: asks, then drops edits.
     */
    leave: (go: () => void) => {
      if (isChanged && !dropsWork && !agreesToDropWork()) return
      flushSync(reset)
      go()
    },
  }
}

/** The form as a prop, for the sections of a large one. */
export type FormOf<Values extends object> = ReturnType<typeof useForm<Values>>
