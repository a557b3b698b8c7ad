/*
 * Collects the answers to one template, shows the filled document on request and has the final one
 * made. Typed answers live in `useAnswers`; on each render they are turned into one request body,
 * which both the preview and the generation send. `html` decides what is on screen: null shows the
 * questions, a string shows the preview in their place. Unfinished answers are kept under the
 * template's own name and offered again when the sheet is next opened, until a document has been
 * made from them.
 */
import { useRef, useState } from 'react'
import { like } from '@/core/kept'
import { AskBeforeLeaving } from '@/core/writes/AskBeforeLeaving'
import { A_VISIT_MS, useKeptWork, useWorkFromBefore } from '@/core/writes/useKeptWork'
import { Button } from '@/ui/Button'
import { Section } from '@/ui/Card'
import { DialogFooter } from '@/ui/overlays/Dialog'
import { WhitePage } from '../paper/WhitePage'
import type { FieldValues } from '../records'
import { useGenerateDocument, usePreviewDocument } from '../templates/queries'
import { fillDemoAnswers, prepareDocumentAnswers } from './directAnswers'
import { Questions } from './Questions'
import { type SheetProps, useAnswers } from './useAnswers'

/** The questions, a preview of the filled document, and its PDF, made at once. */
export function DirectSheet(props: SheetProps) {
  const { template, onComplete, onClose } = props
  const workName = `paper:${template.id}`
  const before = useWorkFromBefore(workName, like<FieldValues>({}), A_VISIT_MS)
  // Answers from before replace the initial ones as a whole; the two are not merged.
  const answers = useAnswers({ ...props, initialFieldValues: before ?? props.initialFieldValues })
  const [isMade, setIsMade] = useState(false)
  // Restored answers count as work even if nothing is typed this time, otherwise they would be
  // dropped on the first render. Samples from the demo button alone don't count, as `replace`
  // leaves `isTyped` alone.
  const isWork = !isMade && (answers.isTyped || before !== undefined)
  const { foto: _tooLarge, ...texts } = answers.values
  useKeptWork(workName, isWork ? texts : null)
  const form = useRef<HTMLFormElement>(null)
  const [html, setHtml] = useState<string | null>(null)
  const preview = usePreviewDocument(setHtml)
  const generate = useGenerateDocument(({ document, pdf_url }) => {
    // The document is made, so its answers are no unsaved work any more: the next one is somebody else's.
    setIsMade(true)
    onComplete?.({ documentId: document?.id, pdfUrl: pdf_url, fieldValues: answers.values })
    onClose()
  })
  // Only this copy has the photo wrapped as a picture. `onComplete` gets `answers.values`, where
  // it is still the plain data URL.
  const filled = { template_id: template.id, field_values: prepareDocumentAnswers(answers.values) }

  return (
    <form
      ref={form}
      noValidate
      onSubmit={(event) => {
        // Otherwise the browser would submit the form itself and load a new page.
        event.preventDefault()
        if (answers.allow('generar', event.currentTarget)) void generate.run(filled)
      }}
    >
      {isWork && <AskBeforeLeaving />}
      {template.description && <p className="pb-4">{template.description}</p>}
      {html === null ? (
        <fieldset disabled={generate.isRunning} className="min-w-0">
          <Questions answers={answers} />
        </fieldset>
      ) : (
        <Section
          title="Vista previa"
          action={
            <Button autoFocus look="plain" size="small" onClick={() => setHtml(null)}>
              Volver al formulario
            </Button>
          }
        >
          <WhitePage
            title="Vista previa del documento"
            html={html}
            format={template.metadata?.pdf_layout?.page_format}
          />
        </Section>
      )}
      <DialogFooter className="flex flex-wrap justify-end gap-3 max-sm:*:grow">
        <Button
          look="quiet"
          disabled={generate.isRunning}
          onClick={() => {
            answers.replace(fillDemoAnswers(answers.fields, answers.values))
            // Pressed during a preview, this returns to the questions, since that preview was made
            // from the earlier answers.
            setHtml(null)
          }}
        >
          Demo
        </Button>
        {html === null && (
          <Button
            look="quiet"
            isBusy={preview.isRunning}
            onClick={() => answers.allow('previsualizar', form.current!) && preview.run(filled)}
          >
            Vista previa
          </Button>
        )}
        <Button type="submit" isBusy={generate.isRunning}>
          Generar documento
        </Button>
      </DialogFooter>
    </form>
  )
}
