import { useState } from 'react'
import { record, typedInto } from '@/core/kept'
import { fieldsWhere, type FormOptions, isSame, useForm } from './useForm'
import { useKeptWork, useWorkFromBefore } from './useKeptWork'

interface Kept<Values> {
  typed: Partial<Values>
  /** What the same fields had held. */
  over: Partial<Values>
}

export interface KeptFormOptions<Values> extends FormOptions<Values> {
  /** Names what is written, and whose it is. Null keeps nothing. */
  keptAs: string | null
  lastsMs?: number
  /** A dialog that was closed has dropped its work. */
  isOpen?: boolean
  /** All fields without it. */
  keepsOnly?: readonly (keyof Values)[]
}

/** Said over a stored record whose form `isRestored`: what was half typed would pass for what is stored. */
export const UNSAVED = 'Con los cambios que no guardaste'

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
  const { initial, isReady = true } = options
  const fields = typedInto(initial)
  const kept = useWorkFromBefore(
    keptAs,
    record<Kept<Values>>({ typed: fields, over: fields }),
    lastsMs,
  )
  const typed: Partial<Values> = kept?.typed ?? {}
  const isStillOver = (name: keyof Values) => isSame(kept?.over[name], initial[name])
  const standing = (edits: Partial<Values>) =>
    fieldsWhere<Values>(edits, (name) => edits[name] !== typed[name] || isStillOver(name))
  // Until the record is read, nothing tells whether somebody has changed it.
  const [isCompared, setIsCompared] = useState(isReady)
  const form = useForm<Values>({
    ...options,
    typed: { ...(isReady ? standing(typed) : typed), ...options.typed },
  })
  if (isReady && !isCompared) {
    setIsCompared(true)
    form.amend(standing)
  }
  const texts = fieldsWhere(
    form.changes,
    (name) => !isPhoto(form.changes[name]) && (keepsOnly?.includes(name) ?? true),
  )
  const hasWork = isOpen && Object.keys(texts).length > 0
  useKeptWork<Kept<Values>>(
    keptAs,
    hasWork
      ? {
          typed: texts,
          over: fieldsWhere(
            { ...initial, ...(!isCompared && kept?.over) },
            (name) => name in texts,
          ),
        }
      : null,
  )
  return form
}
