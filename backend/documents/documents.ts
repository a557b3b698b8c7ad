import { randomUUID } from 'node:crypto'
import { sameId } from '@/core/wire'
import {
  type DocumentTemplate,
  type FieldValues,
  type GeneratedDocument,
  writtenIn,
} from '@/documents/records'
import type { OrderCreateItem, OrderItem } from '@/store/orders/orderRecords'
import { isCancelled } from '@/store/orders/orderStatus'
import { hasDocumentsManage, hasDocumentsView } from '@/store/people/staffRights'
import type { Family } from '../server/backend.ts'
import { pageOf } from '../server/pages.ts'
import { keepPicture } from '../server/pictures.ts'
import { refuse } from '../server/refusal.ts'
import type { World } from '../server/world.ts'
import { linesBefore, ownFormsOf } from '../store/enteredLines.ts'
import { calledBy, checkReader, orderIn } from '../store/sales.ts'
import { drawDocument, wordsOf } from './documentPages.ts'
import { managedTemplate, seededTemplates, type StoredTemplate } from './documentTemplates.ts'

interface StoredDocument {
  id: string
  /**
   * A copy of the template at that time: the document stays as it was when the template is edited
   * or deleted.
   */
  template: DocumentTemplate
  answers: FieldValues
  /** The address of the buyer's photo, which the person who prints it needs before the payment. */
  photo_url?: string
  created_at: string
  /** Both are undefined for a store's test of its template. */
  order_id?: string
  order_item_id?: OrderItem['id']
}

export interface DocumentsState {
  documentTemplates: StoredTemplate[]
  /** Newest first. */
  documents: StoredDocument[]
}

declare module '../server/world.ts' {
  interface World extends DocumentsState {}
}

export const documentsState = (): DocumentsState => ({
  documentTemplates: seededTemplates(),
  documents: [],
})

function keep(world: World, made: Omit<StoredDocument, 'id' | 'created_at'>): StoredDocument {
  const document = {
    ...structuredClone(made),
    id: randomUUID(),
    created_at: new Date().toISOString(),
  }
  world.documents.unshift(document)
  return document
}

/** Prepares the documents that an order's lines ask for. They are made once the order is paid. */
export function makeDocuments(
  world: World,
  orderId: string,
  items: readonly OrderItem[],
  wanted: readonly OrderCreateItem[],
): void {
  // One picture for all sizes of a shirt is stored once.
  const photos = new Map<string, string>()
  for (const [index, { doc_forms }] of wanted.entries()) {
    for (const { template_id, template_name, field_values } of doc_forms) {
      const template = world.documentTemplates.find(({ id }) => sameId(id, template_id))
      const { foto = '' } = field_values ?? {}
      if (foto.startsWith('data:image') && !photos.has(foto)) {
        photos.set(foto, keepPicture(world, foto))
      }
      keep(world, {
        template: template ?? { id: template_id, name: template_name },
        answers: field_values ?? {},
        photo_url: photos.get(foto),
        order_id: orderId,
        order_item_id: items[index]!.id,
      })
    }
  }
}

const fileOf = ({ id }: StoredDocument) => `/api/documents/files/${id}.pdf`

/** The documents of a paid order, with names that tell them apart. */
export const documentFilesOf = ({ documents: made }: World, orderId: string) =>
  made
    .filter(({ order_id }) => order_id === orderId)
    .map((one) => {
      const { name } = one.template
      const written = writtenIn({ answers: wordsOf(one.template, one.answers) })
      return { name: written ? `${name} (${written})` : name, pdf_url: fileOf(one) }
    })

/**
 * Whether a voided order's document was made anew in a correction. It is no longer listed, as its
 * buyer might hand in the one with the mistake.
 */
function isReplaced(
  world: World,
  {
    template,
    order_id,
    order_item_id,
  }: Pick<StoredDocument, 'template' | 'order_id' | 'order_item_id'>,
): boolean {
  const order = world.orders.find(({ id }) => id === order_id)
  if (!order || !isCancelled(order.status)) return false
  const corrections = world.orders.filter(({ corrects }) => corrects === order_id)
  return corrections.some((next) => {
    const heir = next.items.find(
      (item) =>
        ownFormsOf(world, item).length === 0 &&
        linesBefore(world, order, next, item).some(({ id }) => sameId(id, order_item_id)),
    )
    // A later correction may have made it anew.
    if (heir) return isReplaced(world, { template, order_id: next.id, order_item_id: heir.id })
    return (
      next.payment_status === 'paid' &&
      world.documents.some(
        (one) => one.order_id === next.id && sameId(one.template.id, template.id),
      )
    )
  })
}

export const documents: Family = {
  state: documentsState,
  routes(router, backend) {
    const { world } = backend
    const orderOf = ({ order_id }: StoredDocument) => world.orders.find(({ id }) => id === order_id)
    const storeIdOf = (made: StoredDocument) => orderOf(made)?.store_id ?? made.template.store_id
    const isDone = (made: StoredDocument) =>
      !made.order_id || orderOf(made)?.payment_status === 'paid'
    /** Documents of cancelled, unpaid orders aren't listed, unless a correction has taken them over. */
    const listed = () =>
      world.documents.filter((one) =>
        isDone(one) ? !isReplaced(world, one) : !isCancelled(orderOf(one)?.status),
      )

    const toWire = (made: StoredDocument): GeneratedDocument => {
      const { id, order_item_id, created_at } = made
      const order = orderOf(made)
      const store = backend.storeOf(storeIdOf(made)!)
      return {
        id,
        order_item_id,
        created_at,
        template_name: made.template.name,
        store_name: store.name,
        store_slug: store.slug,
        customer_name: order && calledBy(order),
        customer_email: order?.invoice.customer?.email,
        order_invoice_number: order?.invoice_number,
        ...(isDone(made)
          ? {
              status: 'completed',
              pdf_url: fileOf(made),
              completed_at: order?.paid_at ?? created_at,
            }
          : { status: 'pending', pdf_url: null }),
      }
    }

    /** With the answers, for the buyer and the store's staff alone: anybody may have the invoice's link. */
    const withWords = (made: StoredDocument): GeneratedDocument => ({
      ...toWire(made),
      answers: wordsOf(made.template, made.answers),
    })

    router.post('/documents/preview', async (req, res) => {
      const template = managedTemplate(backend, req, req.body.template_id)
      res.json({ html: (await drawDocument(template, req.body.field_values)).toHtml() })
    })
    router.post('/documents/generate', (req, res) => {
      const template = managedTemplate(backend, req, req.body.template_id)
      const document = toWire(keep(world, { template, answers: req.body.field_values }))
      res.json({ document, pdf_url: document.pdf_url })
    })

    router.get('/documents/store/:id/generated', (req, res) => {
      backend.staffOf(
        req,
        req.params.id,
        (staff) => hasDocumentsView(staff) || hasDocumentsManage(staff),
      )
      const made = listed()
        .filter((one) => sameId(storeIdOf(one), req.params.id))
        .map(withWords)
        .filter(({ status }) => !req.query.status || status === req.query.status)
      res.json({ documents: pageOf(made, req.query) })
    })
    router.get('/documents/my-generated', (req, res) => {
      const { id } = backend.userOf(req)
      const mine = listed().filter((one) => orderOf(one)?.customer_id === id)
      res.json({ documents: pageOf(mine, req.query).map(withWords) })
    })
    router.get('/documents/order/:id', (req, res) => {
      const order = orderIn(world, req.params.id)
      checkReader(backend, req, order)
      const made = listed().filter(({ order_id }) => order_id === order.id)
      res.json({ documents: made.toReversed().map(toWire) })
    })
    router.get('/documents/files/:name', async (req, res) => {
      const { template, answers } =
        world.documents.find((one) => `${one.id}.pdf` === req.params.name && isDone(one)) ??
        refuse(404, 'Documento no encontrado')
      res.type('pdf').send((await drawDocument(template, answers)).toPdf())
    })
  },
}
