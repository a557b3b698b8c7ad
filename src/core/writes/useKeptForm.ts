import { useState } from 'react'
import { record, typedInto } from '@/core/kept'
import { fieldsWhere, type FormOptions, isSame, useForm } from './useForm'
import { useKeptWork, useWorkFromBefore } from './useKeptWork'

interface Kept<Values> {
  typed: Partial<Values>
  /** The stored values of the same fields when the text was typed. */
  over: Partial<Values>
}

export interface KeptFormOptions<Values> extends FormOptions<Values> {
  /** Names the work and its record. With null, nothing is kept. */
  keptAs: string | null
  lastsMs?: number
  /** False for a closed dialog, which has dropped its work. */
  isOpen?: boolean
  /** Keeps only these fields; by default all. */
  keepsOnly?: readonly (keyof Values)[]
}

/** Said above a stored record while its form `isRestored`: unsaved text looks like stored text. */
export const UNSAVED = 'Con los cambios que no guardaste'

const isPhoto = (value: unknown) => typeof value === 'string' && value.startsWith('data:')

/**
 * A `useForm` that takes minutes to fill: a cheap phone may close the page meanwhile. The next
 * opening begins with the typed text, except for fields that somebody else has saved since.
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
  // Only the read record tells whether somebody has changed it since.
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
