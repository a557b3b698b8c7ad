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
  /** The earlier answers. */
  initialFieldValues?: FieldValues
  onComplete?: (result: DocumentFormResult) => void
  onClose: () => void
  /**
   * Called with the answers when the form closes in any way, and when the page is hidden, as it may
   * not come back.
   */
  onLeave?: (answers: FieldValues) => void
  /**
   * Needed without `onLeave`: the name under which the answers are kept if the phone drops the
   * page.
   */
  keptAs?: string
}

/** The answers to a template's questions, and which of their errors are shown. */
export function useAnswers({ template, initialFieldValues = {}, onLeave }: SheetProps) {
  const fields = template.fields ?? []
  // Only given answers are held: the store may change its questions meanwhile.
  const [given, setGiven] = useState(initialFieldValues)
  const values = answersTo(fields, given)
  /** Whether anything was typed by hand; samples don't count. */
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
    /** Whether a step may be taken. If not, it scrolls to the first error. */
    allow: (step: 'continuar' | 'previsualizar' | 'generar', form: HTMLFormElement) => {
      const isValid = check(form)
      if (!isValid) toast.error(`Por favor corrige los errores antes de ${step}`)
      return isValid
    },
  }
}

export type Answers = ReturnType<typeof useAnswers>
