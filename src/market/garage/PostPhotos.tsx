/*
 * Lets a seller pick or take pictures for a post, shrinks them and shows them as thumbnails that
 * can be removed. The list belongs to the parent: files from both buttons go through `add`, which
 * reads them inside `whileReading` and hands each new list to `onChange`. While `isReading` is
 * true the whole fieldset is disabled, so no removal or second batch starts from a list that is
 * about to change.
 */
import { X } from 'lucide-react'
import { CameraCaptureButton } from '@/core/files/CameraCaptureButton'
import { readPhoto } from '@/core/files/photos'
import { mediaUrl } from '@/core/links/media'
import { FilePicker } from '@/ui/fields/FilePicker'
import { IconButton } from '@/ui/IconButton'
import { toast } from '@/ui/overlays/toast'
import { Spinner } from '@/ui/Spinner'
import { MOST_PHOTOS, withPhoto } from './postDraft'

const LONGEST_SIDE = 1600

/** A post's photos, the main one first. */
export function PostPhotos({
  photos,
  onChange,
  isReading,
  whileReading,
}: {
  /**
   * Each entry is its own list key and is also what a removal filters by, so two equal entries
   * would vanish together.
   */
  photos: string[]
  onChange: (photos: string[]) => void
  isReading: boolean
  /**
   * Marks the form as busy: a cheap phone needs seconds to shrink photos, and the post must not be
   * sent without them.
   */
  whileReading: (work: () => Promise<void>) => void
}) {
  // With two photos held, one place is left, and of four picked files only the first is read. At 0
  // both buttons are off.
  const room = MOST_PHOTOS - photos.length
  const add = (files: File[]) =>
    whileReading(async () => {
      // `photos` stays as it was when `add` was made, even after `onChange`, so `held` carries the
      // result from file to file. Without it the second file would replace the first: x and then y
      // over ['a'] must give ['y', 'x', 'a'], not ['y', 'a'].
      let held = photos
      // One after the other: a small phone can't hold three decoded photos at once.
      for (const file of files.slice(0, room)) {
        const { base64, error } = await readPhoto(file, { maxSide: LONGEST_SIDE })
        // An unreadable file gives a message and the loop goes on, so the remaining files still
        // get in.
        if (error) toast.error(error)
        else onChange((held = withPhoto(held, base64)))
      }
    })

  return (
    <fieldset disabled={isReading} className="grid min-w-0 gap-3">
      <legend className="mb-2 text-note font-semibold text-soft">
        Fotos del producto (hasta 3)
      </legend>
      <div className="flex items-center gap-3 *:first:flex-1">
        <FilePicker
          label="Subir Foto"
          hint={room === 0 && 'Quita una foto para subir otra'}
          accept="image/*"
          isMultiple
          disabled={isReading || room === 0}
          preview={isReading ? <Spinner label="Preparando fotos" /> : undefined}
          onPick={add}
        />
        <CameraCaptureButton disabled={room === 0} onPhotoTaken={(photo) => add([photo])} />
      </div>
      {photos.length > 0 && (
        <ul className="grid grid-cols-3 gap-2">
          {photos.map((photo, place) => (
            <li key={photo} className="relative">
              <img
                src={mediaUrl(photo)}
                alt={`Foto ${place + 1}`}
                className="aspect-square w-full rounded-field bg-raised object-cover"
              />
              {place === 0 && (
                <span className="absolute bottom-1.5 left-1.5 rounded-full bg-accent px-2 text-note font-semibold text-on-accent">
                  Principal
                </span>
              )}
              <span className="absolute -top-1 -right-1">
                <IconButton
                  label={`Quitar foto ${place + 1}`}
                  icon={<X />}
                  className="scale-80"
                  onClick={() => onChange(photos.filter((held) => held !== photo))}
                />
              </span>
            </li>
          ))}
        </ul>
      )}
    </fieldset>
  )
}
