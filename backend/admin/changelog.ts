/*
 * Lets the console list, add and edit the changelog entries, drafts included. Both writing routes
 * pass the body through the same check before it reaches `world.changelog`, and they answer with
 * the entry as stored.
 */
import { randomUUID } from 'node:crypto'
import type { ChangelogPayload } from '@/admin/offerRecords'
import type { Family } from '../server/backend.ts'
import { refuse } from '../server/refusal.ts'

/**
 * Picks the five fields by name, so an id or a creation date in the body can't replace the stored
 * one.
 */
function checked({ title, category, version, content_html, is_published }: ChangelogPayload) {
  if (!title || !content_html) return refuse(400, 'Faltan el título o el contenido')
  return { title, category, version, content_html, is_published }
}

/** The public changelog for the console: with drafts, and for writing. */
export const adminChangelog: Family = {
  routes(router, { world }) {
    router.get('/admin/changelog', (_req, res) => {
      // Sorts a copy, newest first, and leaves the stored order alone. Entries without a date
      // count as "" and come last.
      const entries = world.changelog.toSorted((a, b) =>
        (b.created_at ?? '').localeCompare(a.created_at ?? ''),
      )
      res.json({ entries })
    })
    router.post('/admin/changelog', (req, res) => {
      const entry = {
        ...checked(req.body as ChangelogPayload),
        id: randomUUID(),
        created_at: new Date().toISOString(),
      }
      world.changelog.push(entry)
      res.status(201).json(entry)
    })
    router.put('/admin/changelog/:id', (req, res) => {
      const entry =
        world.changelog.find(({ id }) => id === req.params.id) ?? refuse(404, 'Ya no existe')
      // Changes the stored entry in place, which keeps its id, date and position.
      res.json(Object.assign(entry, checked(req.body as ChangelogPayload)))
    })
  },
}
