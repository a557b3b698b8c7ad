import { readPhoto } from '@/core/files/photos'
import { mediaUrl } from '@/core/links/media'
import type { Raffle } from '../records'

/** The photo of a prize or a logo, small enough for a JSON body. */
export const readRafflePhoto = (file: File) => readPhoto(file, { maxSide: 1600 })

/** A payment's photo, kept small: it is sent again with each number of a purchase. */
export const readProof = (file: File) => readPhoto(file, { maxSide: 1200, redrawnFrom: 100_000 })

/** A picture's address. It comes as an address, as a data URL, or as the bare base64 of a PNG. */
export const sourceOf = (picture: string): string =>
  /^(data:image|https?:|\/uploads\/)/.test(picture)
    ? mediaUrl(picture)
    : `data:image/png;base64,${picture}`

export const prizeImageOf = ({
  prizeImageBase64,
  prizeMeta,
}: Pick<Raffle, 'prizeImageBase64' | 'prizeMeta'>): string | undefined =>
  prizeImageBase64 ? sourceOf(prizeImageBase64) : mediaUrl(prizeMeta?.prizeImages?.[0])
