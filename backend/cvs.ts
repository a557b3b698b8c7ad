/*
 * Lets signed-in users list and delete their CVs and choose the one that goes with invoices. Each
 * route takes the user from the request and looks only among that user's records, so another
 * person's CV id counts as not found.
 */
import type { Cv } from '@/documents/records'
import type { Family } from './backend.ts'
import { PEOPLE } from './people.ts'
import { refuse } from './refusal.ts'

export interface CvsState {
  cvs: (Cv & { user_id: string; is_for_invoices: boolean })[]
}

export const cvsState = (): CvsState => ({
  cvs: [
    {
      id: 'cv-maria',
      user_id: PEOPLE.maria.id,
      is_for_invoices: false,
      name: 'Currículum de contadora',
      template_name: 'Clásica',
      status: 'draft',
      created_at: '2026-10-05T14:00:00Z',
    },
  ],
})

export const cvs: Family = {
  routes(router, backend) {
    const { world } = backend
    const cvsOf = (userId: string) => world.cvs.filter(({ user_id }) => user_id === userId)
    // The callers go on as if a CV was found, so they count on refuse not returning.
    const cvOf = (userId: string, cvId: unknown) =>
      cvsOf(userId).find(({ id }) => id === cvId) ?? refuse(404, 'Currículum no encontrado')

    router.get('/cv-builder/my-active-cvs', (req, res) => {
      res.json({ cvs: cvsOf(backend.userOf(req).id) })
    })
    router.get('/cv-builder/selected-for-invoice', (req, res) => {
      res.json({ cv: cvsOf(backend.userOf(req).id).find((cv) => cv.is_for_invoices) ?? null })
    })
    router.post('/cv-builder/selected-for-invoice', (req, res) => {
      const { id } = backend.userOf(req)
      const chosen = cvOf(id, req.body.cv_id)
      // The filtered list holds the stored objects themselves, so this changes world.cvs. Clearing
      // the flag on the others keeps at most one choice per user.
      for (const cv of cvsOf(id)) cv.is_for_invoices = cv === chosen
      res.json({ cv: chosen })
    })
    router.delete('/cv-builder/cv/:id', (req, res) => {
      const deleted = cvOf(backend.userOf(req).id, req.params.id)
      // Replaces the array, so code must read world.cvs afresh and not hold on to the old list.
      world.cvs = world.cvs.filter((cv) => cv !== deleted)
      res.json({ success: true })
    })
  },
}
