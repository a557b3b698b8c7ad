/*
 * Reads and writes document templates, their questions and the documents generated from them, as
 * hooks over the HTTP API. Writes go through `useWrite`, which is told which cached queries to
 * refresh and what to say afterwards. The back end replaces whole records, so the two update hooks
 * first read the stored row, put the changes on top with the draft functions and send the result.
 * Saving a template can take a second request that reads the questions from its source document,
 * and its failure is reported apart from the save.
 */
import { keepPreviousData, useQuery } from '@tanstack/react-query'
import { countOf } from '@/core/format'
import { logFailure } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import { sharedKey } from '@/core/net/queryClient'
import { sameId, type WireId } from '@/core/wire'
import { orFoundAsNew } from '@/core/writes/orFoundAsNew'
import { orFoundInPlace, orSentAgain } from '@/core/writes/orFoundInPlace'
import { rowNow, storedNow } from '@/core/writes/storedNow'
import { isSame } from '@/core/writes/useForm'
import { useWrite } from '@/core/writes/useWrite'
import { toast } from '@/ui/overlays/toast'
import { storeTemplatesQuery, TEMPLATES } from '../queries'
import type {
  DocumentTemplate,
  DocumentTemplateBody,
  DocumentTemplateField,
  FieldValues,
  GeneratedDocument,
} from '../records'
import {
  fieldBody,
  type FieldDraft,
  fieldDraft,
  templateBody,
  type TemplateDraft,
  templateDraft,
} from './drafts'

const GENERATED = sharedKey('doc-generated')
/**
 * Given as `refreshes` by the writes that change nothing stored, in place of a list of query keys.
 */
const ONLY_ASKS = { nothingBecause: 'it stores nothing' }
const templatePath = (id: WireId) => apiPath`/api/documents/templates/${id}`

/**
 * The page is part of the query key, so each page is cached by itself. The previous page stays on
 * screen while the next one loads.
 */
export const useStoreGeneratedDocuments = (storeId: WireId, { limit = 50, offset = 0 } = {}) =>
  useQuery({
    queryKey: [...GENERATED, storeId, { limit, offset }],
    queryFn: async ({ signal }) => {
      const answer = await http.get<{ documents?: GeneratedDocument[] }>(
        apiPath`/api/documents/store/${storeId}/generated`,
        { params: { limit, offset }, signal },
      )
      return answer.documents ?? []
    },
    placeholderData: keepPreviousData,
  })

const readQuestions = (id: WireId) => http.post(`${templatePath(id)}/refresh-fields`)

/**
 * Reads the questions of a template that is already saved, so a failure here isn't one of the save.
 * Resolves to whether it worked.
 */
const triesQuestions = (id: WireId) =>
  readQuestions(id).then(
    () => true,
    (error: unknown) => {
      logFailure('Questions of a saved template:', error)
      return false
    },
  )

/**
 * Takes the success text first and the result of `send` later. That result is false when the
 * template was saved but its questions couldn't be read, so the user is told to refresh them and
 * not to save again.
 */
const saySaved = (text: string) => (hasQuestions: boolean) =>
  hasQuestions
    ? toast.success(text)
    : toast.error('Plantilla guardada, pero no leímos sus preguntas. Pulsa «Refrescar campos».')

export const useCreateDocumentTemplate = (storeId: WireId) =>
  useWrite({
    send: async (body: DocumentTemplateBody) => {
      const answer = await orFoundAsNew(
        http.post<{ template?: DocumentTemplate } | undefined>(
          apiPath`/api/documents/store/${storeId}/templates`,
          body,
        ),
        body.name,
        storeTemplatesQuery(storeId),
      )
      // The answer may be the template itself, recognised by its `id`, a wrapper with `template`
      // inside, or nothing.
      const made = answer && 'id' in answer ? answer : answer?.template
      // Questions are read separately just when the new template has a source address and came
      // back without fields. If no template came back, there is no id to read them with, and the
      // save still counts as complete.
      const isUnread = made && body.source_url?.trim() && !made.fields?.length
      return isUnread ? triesQuestions(made.id) : true
    },
    refreshes: [TEMPLATES],
    failure: 'Error al guardar plantilla',
    onSuccess: saySaved('Plantilla creada'),
  })

/**
 * `template` serves to find the stored row, and `changes` holds the edited values, still as form
 * text.
 */
interface TemplateChange {
  template: DocumentTemplate
  changes: Partial<TemplateDraft>
}

export const useUpdateDocumentTemplate = (storeId: WireId) =>
  useWrite({
    // The back end replaces the whole template, so it is read first: another device may have
    // changed it, also its price.
    send: async ({ template, changes }: TemplateChange) => {
      const readRow = () => rowNow(storeTemplatesQuery(storeId), template)
      const today = await readRow()
      // With changes of `{ name: 'B' }`, a price that another device has just set is sent back as
      // it is stored now, not as this screen showed it.
      const body = templateBody({ ...templateDraft(today), ...changes }, today)
      await orFoundInPlace<unknown>(http.put(templatePath(template.id), body), async () => {
        const now = await readRow()
        // The stored row takes the same way through draft and body as what was sent. A default
        // filled in for a missing font or margin therefore doesn't count as a difference.
        return isSame(templateBody(templateDraft(now), now), body)
      })
      // Reading the questions again is needed just when the source address changed, so renaming a
      // template or changing its price leaves them alone.
      const isMoved = body.source_url?.trim() && body.source_url !== today.source_url
      return isMoved ? triesQuestions(template.id) : true
    },
    refreshes: [TEMPLATES],
    failure: 'Error al guardar plantilla',
    onSuccess: saySaved('Plantilla actualizada'),
  })

/** Removes a template from the list. The documents made from it stay. */
export const useDeleteDocumentTemplate = () =>
  useWrite({
    // The check after the request takes the template as removed once no stored template of its
    // store has this id.
    send: ({ id, store_id }: DocumentTemplate) =>
      orFoundInPlace<unknown>(
        http.delete(templatePath(id), undefined, { params: { hard: false } }),
        async () =>
          (await storedNow(storeTemplatesQuery(store_id))).every((one) => !sameId(one.id, id)),
      ),
    refreshes: [TEMPLATES],
    success: 'Plantilla eliminada',
    failure: null,
    onFailure: () => toast.error('Error al eliminar plantilla'),
  })

/**
 * Unlike `triesQuestions`, this lets a failure through, because reading the questions is the whole
 * request here.
 */
export const useRefreshDocumentTemplateFields = () =>
  useWrite({
    send: readQuestions,
    refreshes: [TEMPLATES],
    success: 'Campos actualizados desde el documento',
    failure: 'Error al refrescar campos',
  })

export const useUpdateDocumentField = (storeId: WireId, shown: DocumentTemplateField) =>
  useWrite({
    // The read belongs to the step that may be repeated, so a second try merges the changes into
    // the question as it is stored by then.
    send: (changes: Partial<FieldDraft>) =>
      orSentAgain(async () => {
        // The back end replaces the whole question, so it is read first: another device may have
        // added options.
        const templates = await storedNow(storeTemplatesQuery(storeId))
        // The shown question carries no template here, so it is looked up by id among the
        // questions of all the store's templates.
        const today = templates
          .flatMap(({ fields }) => fields ?? [])
          .find(({ id }) => sameId(id, shown.id))
        // If the stored list no longer has the question, the one on screen is the base for the
        // changes.
        const body = fieldBody({ ...fieldDraft(today ?? shown), ...changes })
        return http.put(apiPath`/api/documents/fields/${shown.id}`, body)
      }),
    refreshes: [TEMPLATES],
    success: 'Campo actualizado',
    failure: 'Error al actualizar campo',
  })

export const useExtractDocumentFields = (onSuccess: (fields: DocumentTemplateField[]) => void) =>
  useWrite({
    // Takes an address and a type rather than a template id, so a document can be examined before
    // its template is saved.
    send: async (source: { source_url: string; source_type: string }) => {
      const path = '/api/documents/extract-fields'
      return (await http.post<{ fields?: DocumentTemplateField[] }>(path, source)).fields ?? []
    },
    refreshes: ONLY_ASKS,
    success: ({ length }) => countOf(length, 'campo detectado', 'campos detectados'),
    failure: 'Error al extraer campos',
    onSuccess,
  })

/**
 * The preview and the final document take the same input, so what was previewed can be generated
 * unchanged.
 */
interface FilledTemplate {
  template_id: WireId
  field_values: FieldValues
}

export const usePreviewDocument = (onSuccess: (html: string) => void) =>
  useWrite({
    send: async (filled: FilledTemplate) =>
      (await http.post<{ html?: string }>('/api/documents/preview', filled)).html ?? '',
    refreshes: ONLY_ASKS,
    failure: 'Error al generar vista previa',
    onSuccess,
  })

interface Generated {
  document?: GeneratedDocument
  pdf_url?: string | null
}

/**
 * `GENERATED` is the beginning of the key of `useStoreGeneratedDocuments`, so it covers the lists
 * of documents whatever their store or page.
 */
export const useGenerateDocument = (onSuccess: (answer: Generated) => void) =>
  useWrite({
    send: (filled: FilledTemplate) => http.post<Generated>('/api/documents/generate', filled),
    refreshes: [GENERATED],
    success: 'Documento generado exitosamente',
    failure: 'Error al generar documento',
    onSuccess,
  })
