import { type ImageResult, readImageAsDataUrl } from '@/core/imageFiles'

/** Enough for a passport photo in print. */
const MAX_SIDE = 900
/** What phones take today; it is made smaller at once. */
const MAX_MB = 25

/**
 * A photo for a document, small enough to travel with the cart: the browser keeps only a few
 * megabytes for it, and would drop the whole cart at the next reload.
 */
export async function readPhoto(file: File): Promise<ImageResult> {
  const { base64, error } = await readImageAsDataUrl(file, MAX_MB)
  if (error) return { base64, error }
  try {
    const image = new Image()
    image.src = base64
    await image.decode()
    const scale = Math.min(1, MAX_SIDE / Math.max(image.naturalWidth, image.naturalHeight))
    const canvas = document.createElement('canvas')
    canvas.width = Math.round(image.naturalWidth * scale)
    canvas.height = Math.round(image.naturalHeight * scale)
    const paper = canvas.getContext('2d')!
    paper.fillStyle = 'white'
    paper.fillRect(0, 0, canvas.width, canvas.height)
    paper.drawImage(image, 0, 0, canvas.width, canvas.height)
    return { base64: canvas.toDataURL('image/jpeg', 0.85) }
  } catch {
    return { base64: '', error: 'Error al procesar la imagen' }
  }
}
