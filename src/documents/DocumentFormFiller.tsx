import { type ReactNode, useState } from 'react'
import { toast } from '@/ui/toast'
import { useShownErrors } from '@/core/useShownErrors'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Dialog, DialogActions } from '@/ui/Dialog'
import { answerError, groupQuestions, startingAnswers } from './form/answers'
import { Question } from './form/Question'
import type { DocumentTemplate, DocumentTemplateField, FieldValues } from './records'

export interface DocumentFormFillerProps {
  isOpen: boolean
  onClose: () => void
  template: DocumentTemplate
  onComplete: (result: { fieldValues: FieldValues }) => void
  /** Answers that were given before. */
  initialFieldValues?: FieldValues
  productName?: string
  /** The answers go back to the caller; the store makes the document once it was paid. */
  mode: 'storefront'
}

/** Asks the questions of a document, and whether the answers are right. */
export function DocumentFormFiller({
  isOpen,
  onClose,
  productName,
  ...form
}: DocumentFormFillerProps) {
  return (
    <Dialog
      isOpen={isOpen}
      title={form.template.name || 'Documento'}
      note={productName && `Para: ${productName}`}
      onClose={onClose}
    >
      <AnswerSheet {...form} onClose={onClose} />
    </Dialog>
  )
}

/** Lives as long as the dialog is open, so each opening begins with the answers given before. */
function AnswerSheet({
  template,
  initialFieldValues = {},
  onComplete,
  onClose,
}: Omit<DocumentFormFillerProps, 'isOpen' | 'productName'>) {
  const fields = template.fields ?? []
  const [answers, setAnswers] = useState(() => startingAnswers(fields, initialFieldValues))
  const [isReview, setIsReview] = useState(false)
  const { errorOf, hide, check } = useShownErrors(
    Object.fromEntries(
      fields.map((field) => [field.field_key, answerError(field, answers[field.field_key])]),
    ),
  )

  if (isReview) {
    return (
      <>
        <p className="pb-4 text-soft">
          Estas son las respuestas que usarán para tu documento. ¿Estás de acuerdo con los datos?
        </p>
        <Groups fields={fields}>
          {({ field_key, label }) => (
            <div key={field_key}>
              <div className="text-note text-soft">{label}</div>
              <Answer text={answers[field_key]} />
            </div>
          )}
        </Groups>
        <DialogActions>
          <Button look="quiet" onClick={() => setIsReview(false)}>
            No, corregir datos
          </Button>
          <Button
            onClick={() => {
              onComplete({ fieldValues: answers })
              onClose()
            }}
          >
            Sí, están correctos
          </Button>
        </DialogActions>
      </>
    )
  }
  return (
    <form
      noValidate
      onSubmit={(event) => {
        event.preventDefault()
        if (check(event.currentTarget)) setIsReview(true)
        else toast.error('Por favor corrige los errores antes de continuar')
      }}
    >
      {template.description && <p className="pb-4">{template.description}</p>}
      <Groups fields={fields}>
        {(field) => (
          <Question
            key={field.field_key}
            field={field}
            answer={answers[field.field_key] ?? ''}
            error={errorOf(field.field_key) ?? null}
            onAnswer={(answer) => {
              setAnswers((current) => ({ ...current, [field.field_key]: answer }))
              hide(field.field_key)
            }}
          />
        )}
      </Groups>
      <div className="pt-5">
        <Notice>
          Este formulario quedará adjunto al artículo, podrás editarlo antes de pagar y el documento
          se procesará cuando la tienda confirme el pago.
        </Notice>
      </div>
      <DialogActions>
        <Button look="quiet" onClick={onClose}>
          Cancelar
        </Button>
        <Button type="submit">Continuar</Button>
      </DialogActions>
    </form>
  )
}

const Groups = ({
  fields,
  children,
}: {
  fields: readonly DocumentTemplateField[]
  children: (field: DocumentTemplateField) => ReactNode
}) => (
  <div className="grid gap-6">
    {groupQuestions(fields).map(({ title, fields: questions }) => (
      <section key={title ?? ''} className="grid gap-4">
        {title && <h3 className="text-note font-bold text-soft uppercase">{title}</h3>}
        {questions.map(children)}
      </section>
    ))}
  </div>
)

function Answer({ text = '' }: { text?: string }) {
  if (text.startsWith('data:image')) {
    return <img src={text} alt="Foto seleccionada" className="mt-1 h-[4cm] w-[3cm] object-cover" />
  }
  return (
    <div className="font-semibold wrap-anywhere whitespace-pre-line">
      {text || '(sin respuesta)'}
    </div>
  )
}
