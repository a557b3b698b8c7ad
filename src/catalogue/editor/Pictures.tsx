/*
 * Manages the product's pictures as an ordered list of strings in which the first is the main one.
 * Files from the picker and photos from the camera take the same path: they are cut to the room
 * left, resized one by one inside whileReading, and put at the front of the list in a single
 * onChange. Making a picture the main one or removing it only rearranges the list. The parent owns
 * both the list and the isReading flag that locks the controls meanwhile.
 */
import { ImageOff, X } from 'lucide-react'
import { CameraCaptureButton } from '@/core/files/CameraCaptureButton'
import { readPhoto } from '@/core/files/photos'
import { mediaUrlVersioned } from '@/core/links/media'
import { BROKEN_IMAGE_PLACEHOLDER_URL } from '@/core/settings'
import type { WireId } from '@/core/wire'
import { cx } from '@/ui/cx'
import { FilePicker } from '@/ui/fields/FilePicker'
import { toast } from '@/ui/overlays/toast'
import { Photo } from '@/ui/Photo'
import { Spinner } from '@/ui/Spinner'
import { MOST_PICTURES } from './productDraft'

const LONGEST_SIDE = 1600

/**
 * Compares the strings themselves, so equal copies of a picture all go.
 */
const without = (pictures: string[], picture: string) => pictures.filter((one) => one !== picture)
/**
 * Taking the picture out before putting it first keeps the list free of a second copy, which would
 * repeat a React key.
 */
const ledBy = (pictures: string[], picture: string) => [picture, ...without(pictures, picture)]

function pickerLabel(count: number): string {
  if (count >= MOST_PICTURES) return 'Límite de imágenes alcanzado (10)'
  return count > 0 ? 'Agregar más imágenes' : 'Seleccionar imágenes del producto'
}

export function Pictures({
  value: pictures,
  onChange,
  version,
  isReading,
  whileReading,
}: {
  value: string[]
  onChange: (pictures: string[]) => void
  version: WireId | undefined
  isReading: boolean
  /** Keeps the product from being saved until the pictures have been resized. */
  whileReading: (work: () => Promise<void>) => void
}) {
  // Can be negative if the list is already over the limit, hence the check for 0 or less.
  const room = MOST_PICTURES - pictures.length
  const add = (files: File[], success: string) => {
    if (room <= 0) return void toast.error('Máximo 10 imágenes por producto')
    whileReading(async () => {
      const read: string[] = []
      // The cut comes before reading, so a file that fails still uses up its place: with room for
      // 2 and 4 files chosen, one failure adds 1 picture and the third file isn't tried. Awaiting
      // each in turn keeps the order, and a failure doesn't stop the rest.
      for (const file of files.slice(0, room)) {
        const { base64, error } = await readPhoto(file, { maxSide: LONGEST_SIDE })
        if (error) toast.error(error)
        else read.push(base64)
      }
      // Each failure has already shown its own message, so there is no success to announce.
      if (read.length === 0) return
      // Each picture goes before the last: [a] with b and c read gives [c, b, a], so the last one
      // read becomes the main picture. The starting list is the one from when add was called, so
      // an edit made during the reading would be lost.
      onChange(read.reduce(ledBy, pictures))
      toast.success(
        files.length > room ? `Se cargaron ${read.length} imagen(es). (Límite: 10)` : success,
      )
    })
  }

  // Disabling the fieldset also disables the buttons inside it, including those of the thumbnails,
  // so the list can't be changed from here while pictures are read.
  return (
    <fieldset disabled={isReading} className="min-w-0">
      <legend className="mb-2 flex w-full justify-between gap-3 text-note font-medium text-soft">
        Imágenes del producto (hasta 10)
        {pictures.length > 0 && <span className="text-faint">{pictures.length}/10 imágenes</span>}
      </legend>
      <div className="flex flex-wrap items-center gap-3">
        {pictures.map((picture, place) => (
          <Thumbnail
            key={picture}
            src={mediaUrlVersioned(picture, version)}
            number={place + 1}
            onLead={() => onChange(ledBy(pictures, picture))}
            onRemove={() => onChange(without(pictures, picture))}
          />
        ))}
        <div className="flex-1 basis-32 text-note text-soft *:min-h-20 *:p-2">
          <FilePicker
            label={pickerLabel(pictures.length)}
            accept="image/*"
            isMultiple
            disabled={isReading}
            preview={isReading ? <Spinner label="Preparando imágenes" /> : undefined}
            onPick={(files) => add(files, 'Imágenes cargadas exitosamente')}
          />
        </div>
        <CameraCaptureButton
          size="sm"
          onPhotoTaken={(photo) => add([photo], 'Imagen capturada exitosamente')}
        />
      </div>
    </fieldset>
  )
}

/**
 * The number is the place counted from 1, and 1 alone brings the ring and the "Principal" label.
 * The remove button stands beside the picture's button, not inside it, as HTML doesn't allow one
 * button within another.
 */
function Thumbnail({
  src,
  number,
  onLead,
  onRemove,
}: {
  src: string
  number: number
  onLead: () => void
  onRemove: () => void
}) {
  return (
    <div className="relative flex">
      <button
        type="button"
        aria-label={`Hacer principal imagen ${number}`}
        onClick={onLead}
        className={cx(
          'relative overflow-hidden rounded-field',
          number === 1 && 'ring-2 ring-accent',
        )}
      >
        <Photo
          sources={[src, BROKEN_IMAGE_PLACEHOLDER_URL]}
          sign={<ImageOff />}
          className="size-20"
        />
        {number === 1 && (
          <span className="absolute inset-x-0 bottom-0 bg-veil/75 py-0.5 text-note font-semibold text-white">
            Principal
          </span>
        )}
      </button>
      <button
        type="button"
        aria-label={`Eliminar imagen ${number}`}
        onClick={onRemove}
        className="absolute -top-1.5 -right-1.5 grid size-6.5 place-items-center rounded-full border border-line bg-panel text-soft after:absolute after:-inset-1.5 hover:text-bad"
      >
        <X className="size-4" />
      </button>
    </div>
  )
}
