import { logFailure } from '@/core/net/failures'

export const MAX_IMAGE_MB = 5
export const BYTES_PER_MB = 1_048_576
export const ACCEPTED_TYPES = ['image/jpeg', 'image/jpg', 'image/png', 'image/webp', 'image/gif']

export interface ImageResult {
  /** The whole image as a data URL; empty when it was refused. */
  base64: string
  error?: string
}

/** A whole file as a data URL, unchecked. */
export const readAsDataUrl = (file: File) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.addEventListener('load', () => resolve(reader.result as string))
    reader.addEventListener('error', () => reject(reader.error ?? new Error('unreadable file')))
    reader.readAsDataURL(file)
  })

/** Checks a chosen picture and reads it for a JSON body. It never rejects. */
export async function readImageAsDataUrl(
  file: File,
  limitMb: number = MAX_IMAGE_MB,
): Promise<ImageResult> {
  if (!ACCEPTED_TYPES.includes(file.type)) {
    return {
      base64: '',
      error: 'Tipo de archivo no válido. Solo se permiten: JPG, PNG, WEBP, GIF',
    }
  }
  if (file.size > limitMb * BYTES_PER_MB) {
    return { base64: '', error: `El archivo excede el tamaño máximo de ${limitMb}MB` }
  }
  try {
    return { base64: await readAsDataUrl(file) }
  } catch (error) {
    logFailure('Imagen:', error)
    return { base64: '', error: 'Error al procesar la imagen' }
  }
}
