import { readPhoto } from '@/core/files/photos'
import { mediaUrl } from '@/core/links/media'
import type { Raffle } from '../records'

/** A prize, a logo or a payment's proof, small enough to travel in a JSON body. */
export const readRafflePhoto = (file: File) => readPhoto(file, { maxSide: 1600 })

/** Pictures come as data URLs, or as the bare base64 of a PNG. */
export const asDataUrl = (base64: string): string =>
  base64.startsWith('data:image') ? base64 : `data:image/png;base64,${base64}`

export const prizeImageOf = ({
  prizeImageBase64,
  prizeMeta,
}: Pick<Raffle, 'prizeImageBase64' | 'prizeMeta'>): string | undefined =>
  prizeImageBase64 ? asDataUrl(prizeImageBase64) : mediaUrl(prizeMeta?.prizeImages?.[0])
