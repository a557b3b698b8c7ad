import sheet from './drawings.svg?raw'
import type { TowerKey } from './kinds'

const pictures = new Map<string, HTMLImageElement>()

const isLoaded = ({ complete, naturalWidth }: HTMLImageElement) => complete && naturalWidth > 0

/** How many of those that were asked for have come. */
export const loadedPictures = () => [...pictures.values()].filter(isLoaded).length

/** A drawing for the canvas. It is there a moment after it was first asked for. */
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
