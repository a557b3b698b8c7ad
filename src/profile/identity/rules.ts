import { BYTES_PER_MB, type ImageResult, MAX_IMAGE_MB } from '@/core/files/imageFiles'
import { readPhoto } from '@/core/files/photos'
import { toNumber } from '@/core/numbers'
import type { KycStatus } from '../kycRecords'

const ACCEPTED_TYPES = ['image/jpeg', 'image/jpg', 'image/png', 'image/webp']
/** Enough for a card's small print, and sent within seconds on mobile data. */
const LONGER_SIDE = 2000

/** A picked picture, ready to be sent, or why it can't be used. */
export async function checkKycImage(file: File): Promise<ImageResult> {
  if (!ACCEPTED_TYPES.includes(file.type)) {
    return { base64: '', error: 'Formato no válido (usa JPG, PNG o WebP)' }
  }
  const photo = await readPhoto(file, { maxSide: LONGER_SIDE })
  const isTooLarge = photo.error && file.size > MAX_IMAGE_MB * BYTES_PER_MB
  return isTooLarge ? { base64: '', error: 'Máximo 5MB' } : photo
}

export function stageOf({ kyc_level, verification }: KycStatus) {
  const status = verification?.status
  if (status === 'verified' && toNumber(kyc_level) >= 1) return 'verified'
  if (status === 'pending' || status === 'in_review') return 'inProcess'
  return status === 'rejected' ? 'rejected' : 'start'
}

export const likenessOf = (score: number) => (score >= 70 ? 'high' : score >= 40 ? 'middle' : 'low')
