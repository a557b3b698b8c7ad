/*
 * Keeps users' CVs, draws them, sells them through store orders and puts one on an invoice.
 * Printing draws nothing yet: it stores the content under a new address, and the file route draws
 * that content on request. Selling records the order's id on the CV, and printing for a paid order
 * or releasing after a cancellation finds the CV by that id, so selling must come first. Edits
 * just move updated_at; lists and invoices compare it with the last print to decide whether an
 * unsold CV needs a new file.
 */
import { randomUUID } from 'node:crypto'
import type { Request } from 'express'
import { contentOf, type Cv, type CvContent, DEFAULT_CV_STYLE } from '@/documents/cvRecords'
import type { Invoice } from '@/store/orders/orderRecords'
import type { Family } from '../server/backend.ts'
import { PEOPLE } from '../server/people.ts'
import { refuse } from '../server/refusal.ts'
import type { World } from '../server/world.ts'
import type { StoredOrder } from '../store/storedOrder.ts'
import { drawCv } from './cvPages.ts'
import { CV_TEMPLATES, sampleCv } from './cvSeed.ts'

interface StoredCv extends Cv {
  user_id: string
  /**
   * At most one CV of a user has this set: choosing one clears it on the others, and deleting a
   * sold CV clears it too.
   */
  is_for_invoices: boolean
  /** The content of each of its PDFs, by address. A PDF never changes, whatever is edited later. */
  files?: Record<string, CvContent>
  /** The ids of all orders that sold it; `order_id` is only the last. */
  sold_in?: string[]
  /** Deleted by its owner. Orders that sold it keep their file. */
  is_deleted?: boolean
}

export interface CvsState {
  cvs: StoredCv[]
}

declare module '../server/world.ts' {
  interface World extends CvsState {}
}

export const cvsState = (): CvsState => ({
  cvs: [
    {
      id: 'cv-maria',
      user_id: PEOPLE.maria.id,
      is_for_invoices: false,
      name: 'Currículum de contadora',
      template_id: 'classic',
      status: 'draft',
      cv_data: sampleCv(),
      created_at: '2026-10-05T14:00:00Z',
      updated_at: '2026-10-05T14:00:00Z',
    },
  ],
})

/**
 * Takes an unknown value, as it may come straight from a request body.
 */
const templateOf = (wanted: unknown) =>
  CV_TEMPLATES.find(({ id }) => id === wanted) ?? refuse(404, 'Plantilla no encontrada')

const draw = (content: CvContent) => drawCv(content, templateOf(content.template_id))

/**
 * Private fields are dropped by name, so a new one in StoredCv must be added here too, or it is
 * sent to the browser.
 */
const toWire = ({ user_id, is_for_invoices, files, sold_in, is_deleted, ...cv }: StoredCv): Cv => ({
  ...cv,
  template_name: templateOf(cv.template_id).name,
})

/** Makes a new PDF. Its address is hard to guess, as it opens without a session, also in stores. */
function print(cv: StoredCv): void {
  // The address is also the key in `files`, so it has to be set before the content is stored.
  cv.pdf_url = `/api/cv-builder/files/${randomUUID()}.pdf`
  // Adds to the older entries, so links to earlier PDFs still open.
  cv.files = { ...cv.files, [cv.pdf_url]: contentOf(cv) }
  cv.last_generated_at = new Date().toISOString()
  cv.status = 'active'
}

/** Makes a new PDF if the CV has changed since the last one. One that was sold stays as it was. */
function printEdits(cv: StoredCv): void {
  // Both are ISO times in UTC, so comparing them as text compares the times. A CV without a PDF is
  // not printed here.
  const isEdited = cv.pdf_url && cv.updated_at! > cv.last_generated_at!
  if (isEdited && !cv.sold_in?.length) print(cv)
}

/**
 * Deleted CVs are included, because an order may be paid after its buyer has deleted the CV.
 */
const buyersCvs = (world: World, order: StoredOrder) =>
  world.cvs.filter(({ user_id }) => user_id === order.customer_id)

/**
 * Keeps order_id and store_id in step with the last id in sold_in. The order must already be in
 * world.orders. An empty list matches no order, which clears both fields.
 */
function setOrders(world: World, cv: StoredCv, sold_in: string[]): void {
  const last = world.orders.find(({ id }) => id === sold_in.at(-1))
  Object.assign(cv, { sold_in, order_id: last?.id, store_id: last?.store_id })
}

/** Assigns the CVs in an order's lines to that order. */
export function sellCvs(world: World, order: StoredOrder): void {
  // Starts from the buyer's CVs, so a line that names another user's CV sells nothing, and a CV on
  // two lines is recorded once.
  for (const cv of buyersCvs(world, order)) {
    if (!order.items.some(({ cv_builder_id }) => cv_builder_id === cv.id)) continue
    setOrders(world, cv, [...(cv.sold_in ?? []), order.id])
  }
}

/** Releases the CVs of a cancelled order, so that they are only their owner's again. */
export function releaseCvs(world: World, { id: ended }: StoredOrder): void {
  for (const cv of world.cvs) {
    if (!cv.sold_in?.includes(ended)) continue
    // With sold_in ['a', 'b'], cancelling 'b' returns the CV to order 'a', while cancelling 'a'
    // leaves it with 'b'.
    setOrders(
      world,
      cv,
      cv.sold_in.filter((id) => id !== ended),
    )
  }
}

export const soldCvsOf = (world: World, order: StoredOrder) =>
  buyersCvs(world, order).filter(({ sold_in }) => sold_in?.includes(order.id))

/** Makes the PDFs for the CVs of a paid order. */
export const printCvs = (world: World, order: StoredOrder) =>
  soldCvsOf(world, order).forEach((cv) => print(cv))

/**
 * The CV on an invoice: the one that its order has paid for, else the one that the buyer uses for
 * all invoices.
 */
export function invoiceCvOf(world: World, order: StoredOrder): Invoice['customer_cv'] {
  const own = buyersCvs(world, order)
  const cv =
    own.find(({ sold_in }) => order.payment_status === 'paid' && sold_in?.includes(order.id)) ??
    own.find(({ is_for_invoices }) => is_for_invoices)
  if (cv) printEdits(cv)
  // Relies on an earlier print: by printCvs for a paid order, or by the route that selects a CV
  // for invoices.
  return cv && { pdf_url: cv.pdf_url!, last_generated_at: cv.last_generated_at! }
}

export const cvs: Family = {
  state: cvsState,
  routes(router, backend) {
    const { world } = backend
    const cvsOf = (req: Request) => {
      const { id } = backend.userOf(req)
      return world.cvs.filter(({ user_id, is_deleted }) => user_id === id && !is_deleted)
    }
    // Searches the caller's own CVs, so another user's id gives the same 404 as an unknown one.
    const cvOf = (req: Request, wanted: unknown = req.params.id) =>
      cvsOf(req).find(({ id }) => id === wanted) ?? refuse(404, 'Currículum no encontrado')
    // Takes only the named fields from the body, so the owner, the sales and the file addresses
    // can't be set this way. The template is checked before anything is assigned, so an unknown
    // one leaves the CV unchanged.
    const change = (req: Request, fields: string[]) => {
      const cv = cvOf(req)
      const given = Object.entries(req.body).filter(([field]) => fields.includes(field))
      const changes: Partial<Cv> = Object.fromEntries(given)
      templateOf(changes.template_id ?? cv.template_id)
      return Object.assign(cv, changes, { updated_at: new Date().toISOString() })
    }

    router.get('/cv-builder/templates', (req, res) => {
      const withPremium = req.query.include_premium !== 'false'
      res.json({ templates: CV_TEMPLATES.filter(({ is_premium }) => withPremium || !is_premium) })
    })
    router.get('/cv-builder/templates/:id/picture.svg', async (req, res) => {
      const sample = { cv_data: sampleCv(), style_config: DEFAULT_CV_STYLE }
      res.type('svg').send((await drawCv(sample, templateOf(req.params.id))).toSvgs()[0])
    })
    router.post('/cv-builder/preview-template', async (req, res) => {
      backend.userOf(req)
      res.json({ html: (await draw(contentOf(req.body))).toHtml() })
    })

    router.get(['/cv-builder/my-cvs', '/cv-builder/my-active-cvs'], (req, res) => {
      const own = cvsOf(req)
      // Must run before toWire copies pdf_url, or the list would carry the old address.
      own.forEach(printEdits)
      res.json({ cvs: own.map(toWire) })
    })
    router.post('/cv-builder/cv', (req, res) => {
      const now = new Date().toISOString()
      const cv: StoredCv = {
        id: randomUUID(),
        user_id: backend.userOf(req).id,
        is_for_invoices: false,
        name: req.body.name,
        template_id: templateOf(req.body.template_id).id,
        status: 'draft',
        cv_data: req.body.cv_data,
        created_at: now,
        updated_at: now,
      }
      world.cvs.unshift(cv)
      res.json({ cv: toWire(cv) })
    })
    router.get('/cv-builder/cv/:id', (req, res) => {
      res.json({ cv: toWire(cvOf(req)) })
    })
    router.put('/cv-builder/cv/:id', (req, res) => {
      res.json({ cv: toWire(change(req, ['cv_data', 'template_id', 'style_config', 'name'])) })
    })
    router.post('/cv-builder/cv/:id/autosave', (req, res) => {
      change(req, ['cv_data'])
      res.json({ success: true })
    })
    router.delete('/cv-builder/cv/:id', (req, res) => {
      const deleted = cvOf(req)
      // A sold CV is only marked, as printCvs and the file route still look for it in world.cvs.
      // An unsold one is removed, and its PDF addresses then give 404.
      if (deleted.sold_in?.length) {
        Object.assign(deleted, { is_deleted: true, is_for_invoices: false })
      } else world.cvs = world.cvs.filter((cv) => cv !== deleted)
      res.json({ success: true })
    })

    router.post('/cv-builder/cv/:id/generate-pdf', (req, res) => {
      const cv = cvOf(req)
      print(cv)
      res.json({ pdf_url: cv.pdf_url })
    })
    router.get('/cv-builder/files/:name', async (req, res) => {
      // Searches all users' CVs, deleted ones too, and draws the content stored under the address,
      // not the CV's current content.
      const address = `/api/cv-builder/files/${req.params.name}`
      const content =
        world.cvs.find(({ files }) => files?.[address])?.files?.[address] ??
        refuse(404, 'Currículum no encontrado')
      res.type('pdf').send((await draw(content)).toPdf())
    })

    router.get('/cv-builder/selected-for-invoice', (req, res) => {
      const cv = cvsOf(req).find(({ is_for_invoices }) => is_for_invoices)
      res.json({ cv: cv ? toWire(cv) : null })
    })
    router.post('/cv-builder/selected-for-invoice', (req, res) => {
      const chosen = cvOf(req, req.body.cv_id ?? null)
      // The choice is looked up before this loop, so an unknown id leaves the earlier selection as
      // it was.
      for (const cv of cvsOf(req)) cv.is_for_invoices = cv === chosen
      // Invoices link to the PDF.
      print(chosen)
      res.json({ cv: toWire(chosen) })
    })
  },
}
