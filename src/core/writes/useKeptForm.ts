import { fieldsWhere, type FormOptions, isSame, useForm } from './useForm'
import { useKeptWork, useWorkFromBefore } from './useKeptWork'

interface Kept<Values> {
  typed: Partial<Values>
  /** What the same fields had held. */
  over: Partial<Values>
}

export interface KeptFormOptions<Values> extends Omit<FormOptions<Values>, 'typed'> {
  /** Names what is written, and whose it is. Null keeps nothing. */
  keptAs: string | null
  lastsMs?: number
  /** A dialog that was closed has dropped its work. */
  isOpen?: boolean
  /** All fields without it. */
  keepsOnly?: readonly (keyof Values)[]
}

const isPhoto = (value: unknown) => typeof value === 'string' && value.startsWith('data:')

/**
 * A `useForm` that takes minutes to fill. People look up an account or a price meanwhile, and a cheap
 * phone drops the page then: the next opening begins with what was typed, but for what somebody has
 * saved meanwhile, which it would undo.
 */
export function useKeptForm<Values extends object>({
  keptAs,
  lastsMs,
  isOpen = true,
  keepsOnly,
  ...options
}: KeptFormOptions<Values>) {
  const { initial } = options
  const { typed = {}, over } = useWorkFromBefore<Kept<Values>>(keptAs, lastsMs) ?? {}
  const form = useForm<Values>({
    ...options,
    typed: fieldsWhere<Values>(typed, (name) => isSame(over?.[name], initial[name])),
  })
  const texts = fieldsWhere(
    form.changes,
    (name) => !isPhoto(form.changes[name]) && (keepsOnly?.includes(name) ?? true),
  )
  const hasWork = isOpen && Object.keys(texts).length > 0
  useKeptWork<Kept<Values>>(
    keptAs,
    hasWork ? { typed: texts, over: fieldsWhere(initial, (name) => name in texts) } : null,
  )
  return form
}
