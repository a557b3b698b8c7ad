import { useState } from 'react'
import { useKeepOnLeaving } from '@/core/screens/useKeepOnLeaving'
import type { WireId } from '@/core/wire'
import { useShownErrors } from '@/core/writes/useShownErrors'
import { toast } from '@/ui/overlays/toast'
import type { DocumentTemplate, FieldValues } from '../records'
import { answersTo, validateDocumentAnswers } from './answers'

export interface DocumentFormResult {
  /** As they were typed; a photo is a data URL. */
  fieldValues: FieldValues
  documentId?: WireId
  pdfUrl?: string | null
}

export interface SheetProps {
  template: DocumentTemplate
  /** Answers that were given before. */
  initialFieldValues?: FieldValues
  onComplete?: (result: DocumentFormResult) => void
  onClose: () => void
  /** The form goes, by whatever way, with these answers; or only the page, which may not come back. */
  onLeave?: (answers: FieldValues) => void
  /** Without `onLeave`: names what a phone that drops the page would lose. */
  keptAs?: string
}

/** The answers to a template's questions, and which of their errors show. */
export function useAnswers({ template, initialFieldValues = {}, onLeave }: SheetProps) {
  const fields = template.fields ?? []
  // Its store may ask something else meanwhile.
  const [given, setGiven] = useState(initialFieldValues)
  const values = answersTo(fields, given)
  /** By hand: samples are worth nothing. */
  const [isTyped, setIsTyped] = useState(false)
  const { errorOf, hide, hideAll, check } = useShownErrors(validateDocumentAnswers(fields, values))
  useKeepOnLeaving(() => onLeave?.(values))
  return {
    fields,
    values,
    isTyped,
    errorOf,
    answer: (key: string, text: string) => {
      setIsTyped(true)
      setGiven((now) => ({ ...now, [key]: text }))
      hide(key)
    },
    replace: (next: FieldValues) => {
      setGiven(next)
      hideAll()
    },
    /** Whether a step may be taken; if not, the first error comes into view. */
    allow: (step: 'continuar' | 'previsualizar' | 'generar', form: HTMLFormElement) => {
      const isValid = check(form)
      if (!isValid) toast.error(`Por favor corrige los errores antes de ${step}`)
      return isValid
    },
  }
}

export type Answers = ReturnType<typeof useAnswers>
