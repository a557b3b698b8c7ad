import { downloadFile } from '@/core/net/downloadFile'
import { loadCode } from '@/core/screens/loadCode'

export interface PictureOptions {
  /** Painted behind the element; by default its own background. */
  backgroundColor?: string
  /** How many pixels of the picture each pixel of the element gets. */
  scale?: number
  /** Whether pictures from other origins are fetched, so that they are in the picture too. */
  useCORS?: boolean
}

/**
 * An empty page for the renderer, which reads a browser's own styles there to copy only what
 * differs. The renderer makes one itself, but doesn't wait until it is ready: in Firefox it then
 * has other margins, and the copy would lose ours.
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

/** An element as a PNG data URL. The renderer loads with the first call. */
export async function pictureOf(
  element: HTMLElement,
  { backgroundColor, scale = 0, useCORS = true }: PictureOptions = {},
): Promise<string> {
  const { createContext, domToCanvas } = await loadCode(() => import('modern-screenshot'))
  const context = await createContext(element, {
    // This also removes the plain page at the end.
    autoDestruct: true,
    ...sizeOf(element),
    scale: Number.isFinite(scale) && scale > 0 ? scale : devicePixelRatio > 1 ? 2 : 1.5,
    fetch: { requestInit: { mode: useCORS ? 'cors' : 'same-origin', cache: 'force-cache' } },
  })
  context.sandbox = await plainPage()
  const canvas = await domToCanvas(context)
  // Painted behind the finished picture: the renderer would replace the element's own colour.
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

/** Saves an element, such as a chart's card, as an SVG file that contains its picture. */
export async function exportElementAsSvg(
  element: HTMLElement | null | undefined,
  { fileName = 'export.svg', ...options }: PictureOptions & { fileName?: string } = {},
): Promise<void> {
  if (!element) throw new Error('Elemento no encontrado para exportar')
  const { width, height } = sizeOf(element)
  // Numbers and base64 need no escaping.
  const size = `width="${width}" height="${height}"`
  const image = `<image href="${await pictureOf(element, options)}" ${size} preserveAspectRatio="none"/>`
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" ${size} viewBox="0 0 ${width} ${height}">${image}</svg>`
  const file = `<?xml version="1.0" encoding="UTF-8"?>\n${svg}`
  downloadFile(new Blob([file], { type: 'image/svg+xml;charset=utf-8' }), fileName)
}
