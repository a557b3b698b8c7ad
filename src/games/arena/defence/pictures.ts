import sheet from './drawings.svg?raw'
import type { TowerKey } from './kinds'

const pictures = new Map<string, HTMLImageElement>()

const isLoaded = ({ complete, naturalWidth }: HTMLImageElement) => complete && naturalWidth > 0

/** How many of the requested drawings have loaded. */
export const loadedPictures = () => [...pictures.values()].filter(isLoaded).length

/** A drawing for the canvas; null until it has loaded, which begins with the first request. */
export function pictureOf(name: TowerKey | 'core'): HTMLImageElement | null {
  let picture = pictures.get(name)
  if (!picture) {
    const drawing = sheet.replace(
      '</svg>',
      `<use href="#td-${name}" width="80" height="80"/></svg>`,
    )
    picture = new Image()
    picture.src = `data:image/svg+xml,${encodeURIComponent(drawing)}`
    pictures.set(name, picture)
  }
  return isLoaded(picture) ? picture : null
}
