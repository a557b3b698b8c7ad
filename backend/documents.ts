/*
 * Keeps the forms that go with a store's products and turns buyers' answers into PDF files.
 * makeDocuments stores a record for each filled form, tied to an order and to one of its items.
 * The order route lists those records once the order is paid, and the files route draws the PDF
 * from the stored answers. The template routes read the same world, by store or by product.
 */
import { randomUUID } from 'node:crypto'
import { sameId } from '@/core/wire'
import type { DocumentTemplate, GeneratedDocument } from '@/documents/records'
import type { OrderCreateItem, OrderItem } from '@/store/orderRecords'
import type { DocFormEntry } from '@/store/cartRecords'
import type { Family } from './backend.ts'
import { STORES } from './people.ts'
import { refuse } from './refusal.ts'
import type { World } from './world.ts'

interface StoredTemplate extends DocumentTemplate {
  store_id: string
  /** Absent when any product of the store may ask for it. */
  product_id?: string
}

/**
 * The two extra fields stay on the server: the order route picks out the id, item and url before
 * it answers.
 */
interface StoredDocument extends GeneratedDocument {
  order_id: string
  answers: DocFormEntry
}

export interface DocumentsState {
  documentTemplates: StoredTemplate[]
  documents: StoredDocument[]
}

export const documentsState = (): DocumentsState => ({
  documentTemplates: [
    {
      id: 'tarjeta-de-regalo',
      store_id: STORES.brisa.id,
      product_id: 'brisa-regalo',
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
  ],
  documents: [],
})

/** Prepares the documents that the items of an order ask for; they show once it is paid. */
export function makeDocuments(
  world: World,
  orderId: string,
  items: readonly OrderItem[],
  wanted: readonly OrderCreateItem[],
): void {
  // Both lists must have the same order and length, as they are paired by position: the forms of
  // wanted[0] go to items[0]. A missing item would throw here once its entry has a form.
  for (const [index, { doc_forms }] of wanted.entries()) {
    for (const answers of doc_forms) {
      const id = randomUUID()
      // The files route finds the document by comparing the id plus .pdf with the last part of
      // this url, so both must change together.
      const pdf_url = `/api/documents/files/${id}.pdf`
      world.documents.push({
        id,
        order_id: orderId,
        order_item_id: items[index]!.id,
        pdf_url,
        answers,
      })
    }
  }
}

/** The smallest page that holds a title and the answers. */
function toPdf({ template_name, field_values }: DocFormEntry): Buffer {
  // The empty text leaves a blank line under the title. Answers that are data URLs, such as
  // pictures, are dropped. Line breaks are split because Tj doesn't break lines itself, and
  // brackets and backslashes are escaped because brackets delimit a PDF string: Hola (Ana) becomes
  // (Hola \(Ana\)) Tj T*.
  const texts = [template_name, '', ...Object.values(field_values)]
    .filter((text) => !text.startsWith('data:'))
    .flatMap((text) => text.split('\n'))
    .map((text) => `(${text.replaceAll(/[\\()]/g, String.raw`\$&`)}) Tj T*`)
  // Sets 14 point type with 22 points between lines, starting 60 from the left and 720 from the
  // bottom, which is 72 below the top of the 792 point page.
  const page = `BT /F1 14 Tf 22 TL 60 720 Td ${texts.join('\n')} ET`
  // The place in this list is the object's number, counted from 1, and references such as 4 0 R
  // rely on it. Inserting an object shifts those after it, and the trailer's Size must stay one
  // above the count: 6 for these five.
  const objects = [
    '<</Type/Catalog/Pages 2 0 R>>',
    '<</Type/Pages/Kids[3 0 R]/Count 1>>',
    '<</Type/Page/Parent 2 0 R/MediaBox[0 0 612 792]/Contents 4 0 R/Resources<</Font<</F1 5 0 R>>>>>>',
    `<</Length ${page.length}>>stream\n${page}\nendstream`,
    '<</Type/Font/Subtype/Type1/BaseFont/Helvetica/Encoding/WinAnsiEncoding>>',
  ]
  const body = objects.map((object, index) => `${index + 1} 0 obj${object}endobj\n`).join('')
  // Latin-1 writes one byte per character, so page.length, counted in characters, is also the
  // length of the stream in bytes. UTF-8 would make an ñ two bytes and the length wrong.
  return Buffer.from(`%PDF-1.4\n${body}trailer<</Root 1 0 R/Size 6>>\n%%EOF`, 'latin1')
}

export const documents: Family = {
  routes(router, backend) {
    const { world } = backend
    router.get('/documents/store/:id/templates', (req, res) => {
      backend.staffOf(req, req.params.id)
      res.json({
        templates: world.documentTemplates.filter(({ store_id }) =>
          sameId(store_id, req.params.id),
        ),
      })
    })
    router.get('/documents/product/:id/templates', (req, res) => {
      const templates = world.documentTemplates.filter(({ product_id }) =>
        sameId(product_id, req.params.id),
      )
      res.json({ templates })
    })
    router.get('/documents/storefront/store/:id/templates', (req, res) => {
      // Leaves out templates tied to a product; the sample gift card form therefore comes from the
      // product route and not from here.
      const templates = world.documentTemplates.filter(
        ({ store_id, product_id }) => !product_id && sameId(store_id, req.params.id),
      )
      res.json({ templates })
    })
    router.get('/documents/order/:id', (req, res) => {
      // An unpaid order and an unknown one both give an empty list, not an error.
      const isPaid = world.orders.some(
        ({ id, payment_status }) => id === req.params.id && payment_status === 'paid',
      )
      res.json({
        documents: world.documents
          .filter(({ order_id }) => isPaid && order_id === req.params.id)
          .map(({ id, order_item_id, pdf_url }) => ({ id, order_item_id, pdf_url })),
      } satisfies { documents: GeneratedDocument[] })
    })
    router.get('/documents/files/:name', (req, res) => {
      const document =
        world.documents.find(({ id }) => `${id}.pdf` === req.params.name) ??
        refuse(404, 'Documento no encontrado')
      // Drawn anew for each request; no file is stored.
      res.type('pdf').send(toPdf(document.answers))
    })
  },
}
