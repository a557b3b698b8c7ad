/*
 * Serves the question templates that stores attach to their products, to shoppers and to the staff
 * who manage them. Shoppers get active templates only, while changes to an existing one go through
 * managedTemplate, which finds it and then checks the caller's right in its store. Questions can
 * be read from the variables in a source text, and a refresh merges them by field_key with those
 * already stored. Answers are filed under field_key too, so editing a question leaves that key
 * alone.
 */
import { randomUUID } from 'node:crypto'
import type { Request } from 'express'
import { sameId } from '@/core/wire'
import type { DocumentFieldBody, DocumentTemplate, DocumentTemplateBody } from '@/documents/records'
import { hasDocumentsManage } from '@/store/people/staffRights'
import type { Backend, Family } from '../server/backend.ts'
import { STORES } from '../server/people.ts'
import { refuse } from '../server/refusal.ts'
import { canRead, questionsAt, SAMPLE_LETTER_URL } from './documentPages.ts'

export interface StoredTemplate extends DocumentTemplate {
  store_id: string
  /** Undefined if all products of the store can ask for it. */
  product_id?: string
}

/**
 * Each call gives new objects, which the routes change in place, and new random ids for the
 * letter's questions. The gift card's questions have fixed numbers as ids.
 */
export const seededTemplates = (): StoredTemplate[] => [
  {
    id: 'tarjeta-de-regalo',
    store_id: STORES.brisa.id,
    product_id: 'brisa-regalo',
    is_active: true,
    name: 'Dedicatoria de la tarjeta',
    description: 'La imprimimos en la tarjeta tal como la escribas.',
    metadata: { trigger_keyword: 'Regalo' },
    fields: [
      { id: 1, field_key: 'para', label: 'Para quién es', is_required: true, max_length: 40 },
      {
        id: 2,
        field_key: 'dedicatoria',
        label: 'Dedicatoria',
        field_type: 'textarea',
        placeholder: 'Feliz cumpleaños...',
        is_required: true,
        max_length: 200,
      },
      {
        id: 3,
        field_key: 'motivo',
        label: 'Motivo',
        field_type: 'select',
        field_group: 'diseño',
        options: [
          { value: 'cumpleaños', label: 'Cumpleaños' },
          { value: 'aniversario', label: 'Aniversario' },
          { value: 'gracias', label: 'Agradecimiento' },
        ],
      },
      { id: 4, field_key: 'foto', label: 'Foto', field_group: 'diseño' },
    ],
  },
  {
    id: 'constancia-de-trabajo',
    store_id: STORES.pluma.id,
    is_active: true,
    name: 'Constancia de trabajo',
    description: 'Para el banco, el alquiler o una visa.',
    source_type: 'google_docs',
    source_url: SAMPLE_LETTER_URL,
    price_usdt: 0,
    metadata: { trigger_keyword: 'constancia' },
    fields: questionsAt(SAMPLE_LETTER_URL),
  },
]

/** A template. The caller must have the right to manage its store's documents. */
export function managedTemplate(backend: Backend, req: Request, wanted: unknown): StoredTemplate {
  // The store comes from the template found, not from the request, so the right is checked where
  // the template belongs. An unknown id therefore gives 404 before any right is checked.
  const template =
    backend.world.documentTemplates.find(({ id }) => id === wanted) ??
    refuse(404, 'Plantilla no encontrada')
  backend.staffOf(req, template.store_id, hasDocumentsManage)
  return template
}

/**
 * Leaves out id, store_id, product_id, is_active and fields, so a body can't change them. An
 * omitted setting comes back as undefined and overwrites the stored value in the PUT route, so a
 * body has to carry every setting that is to stay.
 */
function settingsIn(req: Request): DocumentTemplateBody {
  const { name, description, source_type, source_url, price_usdt, metadata } =
    req.body as DocumentTemplateBody
  if (!name?.trim()) refuse(400, 'El nombre es requerido')
  return { name, description, source_type, source_url, price_usdt, metadata }
}

export const documentTemplates: Family = {
  routes(router, backend) {
    const { world } = backend
    // A template without is_active counts as active; only an explicit false hides it.
    const active = () => world.documentTemplates.filter(({ is_active }) => is_active !== false)
    const managed = (req: Request) => managedTemplate(backend, req, req.params.id)

    router.get('/documents/product/:id/templates', (req, res) => {
      res.json({
        templates: active().filter(({ product_id }) => sameId(product_id, req.params.id)),
      })
    })
    router.get('/documents/storefront/store/:id/templates', (req, res) => {
      // Templates tied to a product are left out here, as the product route lists them.
      const templates = active().filter(
        ({ store_id, product_id }) => !product_id && sameId(store_id, req.params.id),
      )
      res.json({ templates })
    })
    // Open to all staff, as the till asks customers the same questions.
    router.get('/documents/store/:id/templates', (req, res) => {
      backend.staffOf(req, req.params.id)
      // Query values are text, so only the exact word 'false' changes the defaults. Fields are
      // removed from a copy, since the stored template must keep them.
      const { active_only, include_fields } = req.query
      const templates = (active_only === 'false' ? world.documentTemplates : active())
        .filter(({ store_id }) => sameId(store_id, req.params.id))
        .map((one) => (include_fields === 'false' ? { ...one, fields: undefined } : one))
      res.json({ templates })
    })

    router.post('/documents/store/:id/templates', (req, res) => {
      backend.staffOf(req, req.params.id, hasDocumentsManage)
      const settings = settingsIn(req)
      // An unreadable source gives an empty list of questions here, where questionsAt alone would
      // refuse the request with a 400.
      const template: StoredTemplate = {
        ...settings,
        id: randomUUID(),
        store_id: req.params.id,
        is_active: true,
        fields: canRead(settings.source_url) ? questionsAt(settings.source_url) : [],
      }
      world.documentTemplates.push(template)
      res.json({ template })
    })
    router.put('/documents/templates/:id', (req, res) => {
      // A new source_url does not change the questions; refresh-fields reads them again.
      res.json({ template: Object.assign(managed(req), settingsIn(req)) })
    })
    router.delete('/documents/templates/:id', (req, res) => {
      const template = managed(req)
      // Without hard=true the template stays in the world, and staff can still list it with
      // active_only=false.
      template.is_active = false
      if (req.query.hard === 'true') {
        world.documentTemplates = world.documentTemplates.filter((one) => one !== template)
      }
      res.json({ success: true })
    })

    router.post('/documents/extract-fields', (req, res) => {
      backend.staffSomewhere(req, hasDocumentsManage)
      res.json({ fields: questionsAt(req.body.source_url, req.body.source_content) })
    })
    router.post('/documents/templates/:id/refresh-fields', (req, res) => {
      // Stored questions nombre and cargo, against a text with nombre and fecha, become the stored
      // nombre and a new fecha, in the order of the text. An unreadable source is refused before
      // the stored questions are touched.
      const template = managed(req)
      // Questions that still exist keep the words that the store has given them.
      template.fields = questionsAt(template.source_url).map(
        (read) => template.fields?.find(({ field_key }) => field_key === read.field_key) ?? read,
      )
      res.json({ template })
    })
    router.put('/documents/fields/:id', (req, res) => {
      // The seeded ids include numbers, while the route gives text, so === would not match them.
      const fieldIn = ({ fields }: StoredTemplate) =>
        fields?.find(({ id }) => sameId(id, req.params.id))
      // If no template has the field, managedTemplate gets undefined and answers 404. Past that
      // call the field is sure to exist.
      const field = fieldIn(
        managedTemplate(backend, req, world.documentTemplates.find(fieldIn)?.id),
      )!
      // Both are assigned last, over whatever the body says. Another field_key would part the
      // question from its variable in the text and from the answers given under the old key.
      const { id, field_key } = field
      res.json({ field: Object.assign(field, req.body as DocumentFieldBody, { id, field_key }) })
    })
  },
}
