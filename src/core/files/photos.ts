import { BYTES_PER_MB, type ImageResult, readImageAsDataUrl } from './imageFiles'

/** The picture as a JPEG of at most `maxSide` pixels; null when the browser can't read it. */
export async function shrinkImage(file: File, maxSide: number): Promise<File | null> {
  // Upright, as the camera's note in the file says.
  const image = await createImageBitmap(file).catch(() => null)
  if (!image) return null
  const scale = Math.min(1, maxSide / Math.max(image.width, image.height))
  const canvas = document.createElement('canvas')
  canvas.width = Math.max(1, Math.round(image.width * scale))
  canvas.height = Math.max(1, Math.round(image.height * scale))
  const paper = canvas.getContext('2d')
  if (paper) {
    // What is transparent would turn black.
    paper.fillStyle = 'white'
    paper.fillRect(0, 0, canvas.width, canvas.height)
    paper.imageSmoothingQuality = 'high'
    paper.drawImage(image, 0, 0, canvas.width, canvas.height)
  }
  image.close()
  const jpeg =
    paper && (await new Promise<Blob | null>((done) => canvas.toBlob(done, 'image/jpeg', 0.85)))
  return jpeg && new File([jpeg], file.name.replace(/(\.\w+)?$/, '.jpg'), { type: jpeg.type })
}

/**
 * A photo for a JSON body. Above 1 MB it is redrawn first, and the limit of size counts
 * afterwards: a phone's own camera must not shut its owner out. It never rejects.
 */
export async function readPhoto(
  file: File,
  {
    maxSide,
    isAlwaysRedrawn = false,
  }: {
    maxSide: number
    /** Small files too, and one that can't be redrawn is refused instead of taken as it is. */
    isAlwaysRedrawn?: boolean
  },
): Promise<ImageResult> {
  const isRedrawn = isAlwaysRedrawn || file.size > BYTES_PER_MB
  const redrawn = isRedrawn ? await shrinkImage(file, maxSide) : null
  const photo = await readImageAsDataUrl(redrawn ?? file)
  return isAlwaysRedrawn && !redrawn
    ? { base64: '', error: photo.error ?? 'Error al procesar la imagen' }
    : photo
}
