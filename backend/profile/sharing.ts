/*
 * Keeps a list of shared resources, seeded with three for one person, and lets callers list their
 * own and switch each between public and private. Both routes go through the same filter by owner.
 */
import type { SharedResource } from '@/profile/records'
import type { Family } from '../server/backend.ts'
import { PEOPLE } from '../server/people.ts'
import { refuse } from '../server/refusal.ts'

export interface SharingState {
  sharedResources: (SharedResource & { owner_id: string })[]
}

declare module '../server/world.ts' {
  interface World extends SharingState {}
}

const ROSAS = [
  ['Material de campaña', 'folder', '/mercadeo'],
  ['Guía para nuevos promotores', 'file', '/ruvo/info'],
  ['Directorio de tiendas', 'link', '/stores'],
] as const

/**
 * The index numbers the ids and tokens from 1 and moves the creation day on by one per row. The
 * second row, index 1, is the private one.
 */
export const sharingState = (): SharingState => ({
  sharedResources: ROSAS.map(([title, resource_type, resource_path], index) => ({
    id: `resource-${index + 1}`,
    owner_id: PEOPLE.rosa.id,
    title,
    resource_type,
    resource_path,
    is_public: index !== 1,
    share_token: `rosa-${index + 1}`,
    created_at: `2026-11-1${index}T15:00:00Z`,
  })),
})

export const sharing: Family = {
  state: sharingState,
  routes(router, backend) {
    const resourcesOf = (userId: string) =>
      backend.world.sharedResources.filter(({ owner_id }) => owner_id === userId)

    router.get('/sharing/my-resources', (req, res) => {
      res.json(resourcesOf(backend.userOf(req).id))
    })
    router.patch('/sharing/resource/:id', (req, res) => {
      // Searches only the caller's resources, so somebody else's id gets the same 404 as an
      // unknown one.
      const resource =
        resourcesOf(backend.userOf(req).id).find(({ id }) => id === req.params.id) ??
        refuse(404, 'Recurso no encontrado')
      // Only the boolean true publishes; a missing value or the text "true" makes the resource
      // private.
      resource.is_public = req.body.is_public === true
      res.json({ success: true })
    })
  },
}
