import { randomUUID } from 'node:crypto'
import type { Family } from './backend.ts'
import { refuse } from './refusal.ts'
import type { World } from './world.ts'

export interface PicturesState {
  /** What people sent as data URLs, by file name. */
  pictures: Map<string, Buffer>
}

export const picturesState = (): PicturesState => ({ pictures: new Map() })

/** Gives a data URL an address; a picture that has one keeps it. */
export function keepPicture(world: World, picture: string): string {
  if (!picture.startsWith('data:')) return picture
  const [head, type] =
    /^data:image\/(jpe?g|png|webp|gif);base64,/.exec(picture) ?? refuse(400, 'Imagen no válida')
  const name = `${randomUUID()}.${type}`
  world.pictures.set(name, Buffer.from(picture.slice(head.length), 'base64'))
  return `/uploads/pictures/${name}`
}

export const pictures: Family = {
  routes(_router, { app, world }) {
    app.get('/uploads/pictures/:name', ({ params: { name } }, res, next) => {
      const picture = world.pictures.get(name)
      if (picture) res.type(name).send(picture)
      else next()
    })
  },
}
