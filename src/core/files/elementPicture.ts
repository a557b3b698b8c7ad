import { downloadFile } from '@/core/net/downloadFile'
import { loadCode } from '@/core/screens/loadCode'

export interface PictureOptions {
  /** Painted behind the element; without it, its own. */
  backgroundColor?: string
  /** Pixels of the picture for each one of the element. */
  scale?: number
  /** Whether pictures from other origins are fetched, so that they show. */
  useCORS?: boolean
}

/**
 * Where the renderer reads a browser's own styles, to copy only what differs. It wouldn't wait for
 * a page of its own, and Firefox gives an unready one other margins: the copy would lose ours.
 */
function plainPage(): Promise<HTMLIFrameElement> {
  const frame = document.createElement('iframe')
  frame.style.cssText = 'position: fixed; visibility: hidden; width: 0; height: 0'
  frame.srcdoc = '<!doctype html><title></title>'
  return new Promise((resolve) => {
    frame.addEventListener('load', () => resolve(frame))
    document.body.append(frame)
  })
}

/** What an element shows, as a PNG data URL. The renderer loads with the first one. */
export async function pictureOf(
  element: HTMLElement,
  { backgroundColor, scale = 0, useCORS = true }: PictureOptions = {},
): Promise<string> {
  const { createContext, domToCanvas } = await loadCode(() => import('modern-screenshot'))
  const context = await createContext(element, {
    // Its end takes the plain page away too.
    autoDestruct: true,
    ...sizeOf(element),
    scale: Number.isFinite(scale) && scale > 0 ? scale : devicePixelRatio > 1 ? 2 : 1.5,
    fetch: { requestInit: { mode: useCORS ? 'cors' : 'same-origin', cache: 'force-cache' } },
  })
  context.sandbox = await plainPage()
  const canvas = await domToCanvas(context)
  // The renderer would put the colour in place of the element's own: dark text on dark.
  const paper = canvas.getContext('2d')!
  paper.globalCompositeOperation = 'destination-over'
  paper.fillStyle = backgroundColor ?? getComputedStyle(element).backgroundColor
  paper.fillRect(0, 0, canvas.width, canvas.height)
  return canvas.toDataURL()
}

function sizeOf(element: HTMLElement) {
  const { width, height } = element.getBoundingClientRect()
  return { width: Math.max(1, Math.round(width)), height: Math.max(1, Math.round(height)) }
}

/** Saves what an element shows, such as a chart's card, as an SVG file around its picture. */
export async function exportElementAsSvg(
  element: HTMLElement | null | undefined,
  { fileName = 'export.svg', ...options }: PictureOptions & { fileName?: string } = {},
): Promise<void> {
  if (!element) throw new Error('Elemento no encontrado para exportar')
  const { width, height } = sizeOf(element)
  // Numbers and base64 hold nothing that an attribute would have to escape.
  const size = `width="${width}" height="${height}"`
  const image = `<image href="${await pictureOf(element, options)}" ${size} preserveAspectRatio="none"/>`
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" ${size} viewBox="0 0 ${width} ${height}">${image}</svg>`
  const file = `<?xml version="1.0" encoding="UTF-8"?>\n${svg}`
  downloadFile(new Blob([file], { type: 'image/svg+xml;charset=utf-8' }), fileName)
}
