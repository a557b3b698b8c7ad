import { ACCEPTED_TYPES, BYTES_PER_MB, type ImageResult, readImageAsDataUrl } from './imageFiles'

function hasTransparency(paper: CanvasRenderingContext2D): boolean {
  const { data } = paper.getImageData(0, 0, paper.canvas.width, paper.canvas.height)
  for (let alpha = 3; alpha < data.length; alpha += 4) if (data[alpha]! < 255) return true
  return false
}

/**
 * The picture with at most `maxSide` pixels a side; null when the browser can't read it. It is a
 * JPEG, unless `keepsTransparency` is set and parts of it are transparent.
 */
export async function shrinkImage(
  file: File,
  maxSide: number,
  keepsTransparency = false,
): Promise<File | null> {
  // The browser turns the picture upright by the camera's note in the file.
  const image = await createImageBitmap(file).catch(() => null)
  if (!image) return null
  const scale = Math.min(1, maxSide / Math.max(image.width, image.height))
  const canvas = document.createElement('canvas')
  canvas.width = Math.max(1, Math.round(image.width * scale))
  canvas.height = Math.max(1, Math.round(image.height * scale))
  const paper = canvas.getContext('2d', { willReadFrequently: keepsTransparency })
  if (!paper) return null
  paper.imageSmoothingQuality = 'high'
  paper.drawImage(image, 0, 0, canvas.width, canvas.height)
  image.close()
  const isTransparent = keepsTransparency && hasTransparency(paper)
  if (!isTransparent) {
    // In a JPEG, transparent parts would turn black.
    paper.globalCompositeOperation = 'destination-over'
    paper.fillStyle = 'white'
    paper.fillRect(0, 0, canvas.width, canvas.height)
  }
  // A browser that can't write WebP gives a PNG.
  const type = isTransparent ? 'image/webp' : 'image/jpeg'
  const redrawn = await new Promise<Blob | null>((done) => canvas.toBlob(done, type, 0.85))
  if (!redrawn) return null
  const ending = redrawn.type.replace('image/', '.').replace('jpeg', 'jpg')
  return new File([redrawn], file.name.replace(/(\.\w+)?$/, ending), { type: redrawn.type })
}

/**
 * A photo for a JSON body. A large one is made smaller first, and an iPhone's format converted: the
 * limits apply afterwards, so that every phone's camera will do. It never rejects.
 */
export async function readPhoto(
  file: File,
  {
    maxSide,
    redrawnFrom = BYTES_PER_MB,
    isAlwaysRedrawn = false,
    keepsTransparency = false,
  }: {
    maxSide: number
    /** The size in bytes from which it is redrawn. Lower for a photo that is sent many times. */
    redrawnFrom?: number
    /** Redraws small files too, and refuses one that can't be redrawn. */
    isAlwaysRedrawn?: boolean
    /** For a logo, which is shown on several colours. */
    keepsTransparency?: boolean
  },
): Promise<ImageResult> {
  const isRedrawn =
    isAlwaysRedrawn || file.size > redrawnFrom || !ACCEPTED_TYPES.includes(file.type)
  const redrawn = isRedrawn ? await shrinkImage(file, maxSide, keepsTransparency) : null
  const photo = await readImageAsDataUrl(redrawn ?? file)
  return isAlwaysRedrawn && !redrawn
    ? { base64: '', error: photo.error ?? 'Error al procesar la imagen' }
    : photo
}
