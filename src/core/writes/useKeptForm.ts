import { fieldsWhere, type FormOptions, useForm } from './useForm'
import { useKeptWork, useWorkFromBefore } from './useKeptWork'

const isPhoto = (value: unknown) => typeof value === 'string' && value.startsWith('data:')

/**
 * A `useForm` that takes minutes to fill. People look up an account or a price meanwhile, and a cheap
 * phone drops the page then: the next opening begins with what was typed.
 */
export function useKeptForm<Values extends object>({
  keptAs,
  lastsMs,
  isOpen = true,
  ...options
}: Omit<FormOptions<Values>, 'typed'> & {
  /** Names what is written, and whose it is. Null keeps nothing. */
  keptAs: string | null
  lastsMs?: number
  /** A dialog that was closed has dropped its work. */
  isOpen?: boolean
}) {
  const typed = useWorkFromBefore<Partial<Values>>(keptAs, lastsMs)
  const form = useForm<Values>({ ...options, typed })
  const texts = fieldsWhere(form.changes, (name) => !isPhoto(form.changes[name]))
  useKeptWork(keptAs, isOpen && form.isChanged ? texts : null)
  return form
}
