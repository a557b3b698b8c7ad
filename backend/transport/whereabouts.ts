/*
 * Answers requests about places: searching by text, reading a point and a name out of a pasted map
 * link, and keeping a user's saved places. Every handler identifies the caller through
 * backend.userOf. Saved places of all users share one list, world.savedLocations, so savedBy
 * narrows it to the caller, and savedOf picks one of those by id for the routes that change or
 * delete. Both routes that write check the body with savedFields.
 */
import { randomUUID } from 'node:crypto'
import type { Request } from 'express'
import { toNumber } from '@/core/numbers'
import { isWebLink, placeNameFromMapLink } from '@/transport/mapLinks'
import { pointInText, validPoint } from '@/transport/points'
import type { MapLinkAnswer, SavedLocation } from '@/transport/records'
import type { Family } from '../server/backend.ts'
import { refuse } from '../server/refusal.ts'
import { geocode } from './places.ts'

/** This back end opens no links: these two stand for the map service's short ones. */
const SHORT_LINKS: Partial<Record<string, string>> = {
  'https://maps.app.goo.gl/PlazaVenezuela':
    'https://www.google.com/maps/place/Plaza+Venezuela/@10.4969,-66.8851,17z',
  'https://maps.app.goo.gl/SinLugar': 'https://www.google.com/maps',
}

/**
 * Builds a new object from the accepted fields alone, so an id or user_id in the body never
 * reaches the stored record.
 */
function savedFields({ name, location }: Partial<SavedLocation>) {
  const coords = validPoint(location?.coords)
  // A name of spaces alone is refused, but the limit counts the untrimmed name, which is also what
  // gets stored.
  if (!name?.trim() || name.length > 80) return refuse(400, 'El nombre debe tener de 1 a 80 letras')
  if (!location || !coords) return refuse(400, 'Ubicación inválida')
  const { label, address } = location
  return { name, location: { label, address, coords }, updated_at: new Date().toISOString() }
}

/** Finds places by name or by a link, and keeps those that a user saves. */
export const whereabouts: Family = {
  routes(router, backend) {
    const { world } = backend

    router.get('/ubicacion/geocode', (req, res) => {
      backend.userOf(req)
      const { q = '', limit, near_lat, near_lng } = req.query as Partial<Record<string, string>>
      const found = geocode(q, validPoint({ lat: near_lat, lng: near_lng }))
      // A limit that comes out as 0 or NaN falls back to 8 results.
      res.json({ results: found.slice(0, toNumber(limit) || 8) })
    })

    router.post('/ubicacion/normalize-map-link', (req, res) => {
      backend.userOf(req)
      const link = String(req.body.url).trim()
      if (!isWebLink(link)) return refuse(400, 'Eso no es un enlace')
      const url = SHORT_LINKS[link] ?? link
      res.json({
        url,
        coords: pointInText(url),
        place_name: placeNameFromMapLink(url),
      } satisfies MapLinkAnswer)
    })

    const savedBy = (req: Request) => {
      const user = backend.userOf(req)
      return world.savedLocations.filter(({ user_id }) => user_id === user.id)
    }
    const savedOf = (req: Request<{ id: string }>) =>
      savedBy(req).find(({ id }) => id === req.params.id) ?? refuse(404, 'Dirección no encontrada')

    router.get('/transport/saved-locations', (req, res) => {
      res.json({ locations: savedBy(req) })
    })
    router.post('/transport/saved-locations', (req, res) => {
      const user_id = backend.userOf(req).id
      const fields = savedFields(req.body)
      const saved = { id: randomUUID(), user_id, ...fields, created_at: fields.updated_at }
      world.savedLocations.push(saved)
      res.json({ location: saved })
    })
    router.put('/transport/saved-locations/:id', (req, res) => {
      // The arguments run in order: an unknown id gives 404 even with a bad body, and nothing is
      // assigned until savedFields has accepted the new values. The id, user_id and created_at
      // stay as they were.
      res.json({ location: Object.assign(savedOf(req), savedFields(req.body)) })
    })
    router.delete('/transport/saved-locations/:id', (req, res) => {
      const saved = savedOf(req)
      world.savedLocations = world.savedLocations.filter((other) => other !== saved)
      res.json({ success: true })
    })
  },
}
