import { useState } from 'react'
import { like } from '@/core/kept'
import { AskBeforeLeaving } from '@/core/writes/AskBeforeLeaving'
import { isSame } from '@/core/writes/useForm'
import { useKeptWork, useWorkFromBefore } from '@/core/writes/useKeptWork'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { DialogActions } from '@/ui/overlays/Dialog'
import { agreesToDropWork } from '@/ui/overlays/unsavedWork'
import { answerText } from '../answerText'
import type { FieldValues } from '../records'
import { Groups, Questions } from './Questions'
import { type SheetProps, useAnswers } from './useAnswers'

/** The questions, then a page to confirm the answers. */
export function StorefrontSheet(props: SheetProps) {
  const { template, onComplete, onClose, keptAs = null } = props
  const { foto: _stays, ...given } = props.initialFieldValues ?? {}
  const kept = useWorkFromBefore(
    keptAs,
    like<{ typed: FieldValues; over: FieldValues }>({ typed: {}, over: {} }),
  )
  // Kept answers return only to the line that they were typed for: in the cart, another line may
  // have taken its place.
  const before = isSame(kept?.over, given) ? kept?.typed : undefined
  const answers = useAnswers({
    ...props,
    initialFieldValues: { ...props.initialFieldValues, ...before },
  })
  const isWork = answers.isTyped || before !== undefined
  const { foto: _tooLarge, ...texts } = answers.values
  useKeptWork(keptAs, isWork ? { typed: texts, over: given } : null)
  /**
   * The questions whose answers are being confirmed. If the store adds one meanwhile, it is asked
   * first.
   */
  const [reviewed, setReviewed] = useState<typeof template.fields | false>(false)
  // Without `onLeave`, leaving loses the changes, and the earlier answers are printed.
  const ask = !props.onLeave && isWork && <AskBeforeLeaving />

  if (reviewed === template.fields) {
    return (
      <>
        {ask}
        <p ref={beginHere} tabIndex={-1} className="pb-4 text-soft outline-none">
          Estas son las respuestas que usarán para tu documento. ¿Estás de acuerdo con los datos?
        </p>
        <Groups fields={answers.fields}>
          {(field) => (
            <div key={field.field_key}>
              <div className="text-note text-soft">{field.label}</div>
              <Answer text={answerText(field, answers.values[field.field_key] ?? '')} />
            </div>
          )}
        </Groups>
        <DialogActions>
          <Button look="quiet" onClick={() => setReviewed(false)}>
            No, corregir datos
          </Button>
          <Button
            onClick={() => {
              // Closed first: the answer may open the next form, which this would close.
              onClose()
              onComplete?.({ fieldValues: answers.values })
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
        if (answers.allow('continuar', event.currentTarget)) setReviewed(template.fields)
      }}
    >
      {ask}
      <div className="grid gap-4 pb-5">
        {template.description && <p>{template.description}</p>}
        <Notice>
          Este formulario quedará adjunto al artículo, podrás editarlo antes de pagar y el documento
          se procesará cuando la tienda confirme el pago.
        </Notice>
      </div>
      <Questions answers={answers} />
      <DialogActions>
        <Button look="quiet" onClick={() => (!ask || agreesToDropWork()) && onClose()}>
          Cancelar
        </Button>
        <Button type="submit">Continuar</Button>
      </DialogActions>
    </form>
  )
}

/** The review begins at its top, for the keyboard too: the long form was left at its end. */
const beginHere = (element: HTMLElement | null) => element?.focus()

function Answer({ text }: { text: string }) {
  if (text.startsWith('data:image')) {
    return <img src={text} alt="Foto seleccionada" className="mt-1 h-[4cm] w-[3cm] object-cover" />
  }
  return (
    <div className="font-semibold wrap-anywhere whitespace-pre-line">
      {text || '(sin respuesta)'}
    </div>
  )
}
