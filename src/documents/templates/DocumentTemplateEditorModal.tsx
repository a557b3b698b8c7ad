/*
 * Creates a document template or edits an existing one, depending on whether a template was passed
 * in. templateDraft turns the template into flat form entries, and the inputs of the dialog,
 * PdfSettings and Source all bind to that one form. On submit, send checks the name first, then
 * compares a changed keyword with a fresh read of the store's templates, and only then writes.
 * Source can also ask which questions a document holds, but that answer is for display and isn't
 * part of what is saved.
 */
import { ScanSearch } from 'lucide-react'
import { useState } from 'react'
import type { DialogControl } from '@/core/screens/dialogPile'
import { sameId, type WireId } from '@/core/wire'
import { Form } from '@/core/writes/Form'
import { readFirst } from '@/core/writes/readFirst'
import { readNow } from '@/core/writes/storedNow'
import type { FormOf } from '@/core/writes/useForm'
import { UNSAVED, useKeptForm } from '@/core/writes/useKeptForm'
import { AN_HOUR_MS } from '@/core/writes/useKeptWork'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { MoneyField } from '@/ui/fields/MoneyField'
import { SelectField } from '@/ui/fields/SelectField'
import { TextArea, TextField } from '@/ui/fields/TextField'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'
import { storeTemplatesQuery } from '../queries'
import type { DocumentTemplate } from '../records'
import { keywordError, templateBody, type TemplateDraft, templateDraft } from './drafts'
import {
  useCreateDocumentTemplate,
  useExtractDocumentFields,
  useUpdateDocumentTemplate,
} from './queries'

const FONTS = [
  { value: 'arial', label: 'Arial / Sans-serif' },
  { value: 'times_new_roman', label: 'Times New Roman / Serif' },
  { value: 'courier_new', label: 'Courier New / Monoespaciada' },
  { value: 'roboto', label: 'Roboto / Moderna' },
] as const
const FORMATS = [
  { value: 'letter', label: 'Carta (Letter)' },
  { value: 'a4', label: 'A4' },
] as const
/**
 * Each pair is a key of the draft and its label. With as const the keys stay literal types and
 * don't widen to string, so PdfSettings can pass them to form.field as names of entries.
 */
const MARGINS = [
  ['margin_top_mm', 'Superior'],
  ['margin_bottom_mm', 'Inferior'],
  ['margin_left_mm', 'Izquierdo'],
  ['margin_right_mm', 'Derecho'],
] as const

export function DocumentTemplateEditorModal({
  isOpen,
  onClose,
  storeId,
  template,
}: DialogControl & { storeId: WireId; template: DocumentTemplate | undefined }) {
  const create = useCreateDocumentTemplate(storeId)
  const update = useUpdateDocumentTemplate(storeId)
  // The entries are kept: the document's address is copied from another application.
  const form = useKeptForm({
    keptAs: `document:${storeId}:${template?.id ?? 'new'}`,
    lastsMs: template && AN_HOUR_MS,
    isOpen,
    initial: templateDraft(template),
    // Without a list of other templates, keywordError can judge just the spelling here:
    // "carta-de-residencia" gets the advice to use "carta_de_residencia". Whether the keyword is
    // taken is settled in send.
    check: ({ keyword }) => ({ keyword: keywordError(keyword) }),
    send: async (draft, changes) => {
      // A name of nothing but spaces counts as empty. Returning false ends the send before any
      // read or write.
      if (!draft.name.trim()) {
        toast.error('El nombre es requerido')
        form.refuse('name', 'Escribe un nombre')
        return false
      }
      // Read at the moment of saving: somebody else may have used the keyword meanwhile.
      const all = changes.keyword
        ? await readFirst(() => readNow(storeTemplatesQuery(storeId))).catch(() => [])
        : []
      // The template being edited is in the list too and has to be left out, or its own keyword
      // would count as taken. A failed read leaves the list empty, so the save goes on without
      // this comparison.
      const others = all.filter(({ id }) => !sameId(id, template?.id))
      // Case doesn't tell keywords apart: if "Carta de trabajo" already has "constancia", then
      // "Constancia" is refused and "Constancia_2" is proposed.
      const taken = keywordError(draft.keyword, others)
      if (taken) {
        form.refuse('keyword', taken)
        return false
      }
      // An edit passes the stored template along with the changes, since its metadata may hold
      // keys that this form doesn't know. A new template has nothing stored, so its body comes
      // from the draft alone.
      const isSaved = await (template
        ? update.run({ template, changes })
        : create.run(templateBody(draft, template)))
      // After a failed write the dialog stays open, and the form gets the same answer.
      if (isSaved) onClose()
      return isSaved
    },
  })
  return (
    <Dialog
      {...{ isOpen, onClose }}
      title={template ? 'Editar plantilla' : 'Nueva plantilla'}
      note={template && form.isRestored && UNSAVED}
      width="wide"
      ignoresBackdrop
    >
      <Form form={form}>
        <TextField
          label="Nombre de la plantilla *"
          placeholder="Ej: Carta de trabajo"
          {...form.field('name')}
        />
        <TextArea
          label="Descripción"
          rows={2}
          placeholder="Describe para qué sirve este documento..."
          {...form.field('description')}
        />
        <TextField
          label="Palabra clave / hashtag (opcional)"
          placeholder="Ej: reffam"
          autoCapitalize="none"
          hint="Usa esta palabra en el nombre de un modificador de producto como #reffam para abrir el formulario de este documento."
          {...form.field('keyword')}
        />
        <PdfSettings form={form} />
        <Source form={form} template={template} />
        <MoneyField
          label="Precio adicional (USD)"
          sign="$"
          hint="Costo extra por usar esta plantilla (0 = gratis). Tus clientes pagan el precio del modificador: súmalo allí."
          {...form.field('price')}
        />
        <DialogActions>
          <Button look="quiet" onClick={() => form.leave(onClose)}>
            Cancelar
          </Button>
          <Button {...form.submitButton}>{template ? 'Guardar cambios' : 'Crear plantilla'}</Button>
        </DialogActions>
      </Form>
    </Dialog>
  )
}

/**
 * The margins are text while they are edited, and min={0} doesn't rewrite what is typed.
 * templateBody turns them into numbers: an empty top margin becomes 0, and -5 at the bottom
 * becomes 20.
 */
const PdfSettings = ({ form }: { form: FormOf<TemplateDraft> }) => (
  <>
    <div className="grid gap-4 sm:grid-cols-2">
      <SelectField
        label="Fuente del documento (PDF)"
        options={FONTS}
        hint="Esta fuente se aplicará al PDF generado, sin modificar el documento original en Google Docs."
        {...form.field('font_family')}
      />
      <SelectField label="Formato de página" options={FORMATS} {...form.field('page_format')} />
    </div>
    <fieldset className="grid grid-cols-2 gap-x-3 gap-y-1.5 sm:grid-cols-4">
      <legend className="mb-1.5 font-semibold">Márgenes del PDF (mm)</legend>
      {MARGINS.map(([margin, label]) => (
        <TextField key={margin} label={label} type="number" min={0} {...form.field(margin)} />
      ))}
      <p className="col-span-full text-note text-faint">
        Estos márgenes se aplican al PDF final de esta plantilla y te permiten ajustar exactamente
        cómo se distribuye el contenido en la hoja.
      </p>
    </fieldset>
  </>
)

/** Where the document is, and which questions it asks. */
function Source({ form, template }: { form: FormOf<TemplateDraft>; template?: DocumentTemplate }) {
  // The stored questions are taken from the prop on the first render only. After that a detection
  // replaces the list, through the setter that the hook receives.
  const [detected, setDetected] = useState(template?.fields ?? [])
  const extract = useExtractDocumentFields(setDetected)
  // Detection works on the entries as they stand, so an address can be tried before the template
  // is saved.
  const { source_url, source_type } = form.values
  return (
    <>
      <div className="flex items-start gap-2">
        <TextField
          label="URL de Google Docs"
          type="url"
          hint="Usa variables como {{nombre}}, {{cedula}}, {{fecha}} en tu documento"
          className="flex-1"
          {...form.field('source_url')}
        />
        <Button
          look="quiet"
          icon={<ScanSearch />}
          className="mt-5.75"
          disabled={!source_url.trim()}
          isBusy={extract.isRunning}
          onClick={() => extract.run({ source_url, source_type })}
        >
          Detectar
        </Button>
      </div>
      {detected.length > 0 && (
        <div className="flex flex-wrap gap-1.5 *:whitespace-normal">
          <h3 className="w-full font-semibold">Campos detectados ({detected.length})</h3>
          {detected.map(({ field_key, label }) => (
            <Badge key={field_key} tone="accent">
              {label}
            </Badge>
          ))}
        </div>
      )}
    </>
  )
}
