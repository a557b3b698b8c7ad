import { randomUUID } from 'node:crypto'
import { fileURLToPath } from 'node:url'
import express, { type Request } from 'express'
import type { Family } from './backend.ts'
import { refuse } from './refusal.ts'
import type { World } from './world.ts'

/** The pictures and documents that the seed uses. */
const uploads = fileURLToPath(new URL('../uploads', import.meta.url))

export interface PicturesState {
  /** Pictures that users have sent, by file name. */
  pictures: Map<string, Buffer>
}

declare module './world.ts' {
  interface World extends PicturesState {}
}

export const picturesState = (): PicturesState => ({ pictures: new Map() })

/** Stores a picture sent as a data URL, and gives its address. An address is given back as it is. */
export function keepPicture(world: World, picture: string): string {
  if (!picture.startsWith('data:')) return picture
  const [head, type] =
    /^data:image\/(jpe?g|png|webp|gif);base64,/.exec(picture) ?? refuse(400, 'Imagen no válida')
  const name = `${randomUUID()}.${type}`
  world.pictures.set(name, Buffer.from(picture.slice(head.length), 'base64'))
  return `/uploads/pictures/${name}`
}

export const takesForm = express.raw({ type: 'multipart/*', limit: '6mb' })

/** Stores the picture in a form's field, and gives its address. */
export async function keepSentPicture(world: World, req: Request, field: string): Promise<string> {
  const headers = { 'content-type': req.headers['content-type'] ?? '' }
  const form = await new Response(req.body, { headers }).formData().catch(() => null)
  const image = form?.get(field)
  if (!(image instanceof Blob)) return refuse(400, 'Falta la imagen')
  const content = Buffer.from(await image.arrayBuffer()).toString('base64')
  return keepPicture(world, `data:${image.type};base64,${content}`)
}

export const pictures: Family = {
  state: picturesState,
  routes(router, backend) {
    const { app, world } = backend

    router.post('/upload', takesForm, async (req, res) => {
      backend.userOf(req)
      res.json({ url: await keepSentPicture(world, req, 'image') })
    })

    app.use('/uploads', express.static(uploads))
    app.get('/uploads/pictures/:name', ({ params: { name } }, res, next) => {
      const picture = world.pictures.get(name)
      if (picture) res.type(name).send(picture)
      else next()
    })
  },
}
