/*
 * Shows a cover and a logo that are each a file picker. A chosen file goes through `readPhoto`,
 * and the result goes to the field's `onChange`. The form owns the value: picture and caption are
 * drawn from the `value` that it passes back, and only the reading state is kept here.
 */
import { Camera, ImageIcon } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { readPhoto } from '@/core/files/photos'
import { mediaUrl } from '@/core/links/media'
import { cx } from '@/ui/cx'
import { unseenFieldBesideWords } from '@/ui/fields/unseenField'
import { toast } from '@/ui/overlays/toast'
import { Photo } from '@/ui/Photo'
import { Spinner } from '@/ui/Spinner'

interface PictureField {
  value: string
  onChange: (value: string) => void
}

const LONGER_SIDE = 1600

/**
 * The prefix is tested first, as a data URL is a non-empty string too: 'data:image/png…' is ready
 * to save, other text counts as an address, and '' asks for a picture.
 */
const stateOf = (value: string) =>
  value.startsWith('data:')
    ? 'Imagen lista para guardar'
    : value
      ? 'URL externa'
      : 'Haz clic para seleccionar imagen'

/** A picture that can be replaced by a press. The form holds the new one as a data URL. */
function PicturePicker({
  name,
  value,
  onChange,
  className,
  signClass,
}: PictureField & { name: string; className: string; signClass: string }) {
  // Disables the input during a read, so that a second file can't be chosen and finish out of
  // turn.
  const [isReading, setIsReading] = useState(false)
  const read = async (file: File) => {
    setIsReading(true)
    const { base64, error } = await readPhoto(file, {
      maxSide: LONGER_SIDE,
      keepsTransparency: true,
    })
    setIsReading(false)
    // On failure the old value stays, and the toast relies on `readPhoto` giving an error whenever
    // it gives no base64.
    if (base64) onChange(base64)
    else toast.error(error!)
  }
  // The label wraps the input, so a press on the picture opens the file chooser. `Photo` has to
  // stay the first child, because the logo's `*:first:` classes size and frame it.
  return (
    <label
      className={cx(
        'has-focus-visible:outline-2 has-focus-visible:outline-offset-2 has-focus-visible:outline-accent',
        className,
      )}
    >
      <Photo sources={[mediaUrl(value)]} sign={<ImageIcon />} className="size-full" />
      <input
        className={unseenFieldBesideWords}
        type="file"
        accept="image/*"
        disabled={isReading}
        onChange={({ target }) => {
          const file = target.files?.[0]
          if (file) void read(file)
          // Emptied, so that the same file can be chosen again.
          target.value = ''
        }}
      />
      <span className={cx('flex items-center gap-1.5 text-note', signClass)}>
        {isReading ? <Spinner className="size-4" /> : <Camera className="size-4 shrink-0" />}
        <b className="font-semibold">
          {value ? 'Cambiar' : 'Subir'} {name}
        </b>
        <span>· {stateOf(value)}</span>
      </span>
    </label>
  )
}

/** The pictures of a store or place as visitors see them: a wide one with the logo on it. */
export const FacePictures = ({
  cover,
  coverName,
  logo,
  children,
}: {
  cover: PictureField
  /** "banner" or "cover". */
  coverName: string
  /**
   * Its label overlaps the cover but only the label's children take presses, so those in the gaps
   * reach the cover.
   */
  logo: PictureField
  /** Stands beside the logo, such as the name. */
  children?: ReactNode
}) => (
  <div className="relative grid min-w-0">
    <PicturePicker
      {...cover}
      name={coverName}
      className="relative block h-31 overflow-hidden rounded-card"
      signClass="absolute top-2.5 right-2.5 rounded-full bg-veil/80 px-3 py-1.5 text-white"
    />
    <div className="flex items-end gap-3 pl-4">
      <PicturePicker
        {...logo}
        name="logo"
        className="pointer-events-none relative -mt-9 flex min-w-0 *:pointer-events-auto flex-1 items-end gap-3 *:first:size-20 *:first:shrink-0 *:first:rounded-field *:first:border-4 *:first:border-panel"
        signClass="min-w-0 flex-1 flex-wrap justify-end pb-1 text-soft [&>b]:text-accent [&>svg]:text-accent"
      />
    </div>
    {children && (
      <div className="pointer-events-none min-w-0 sm:-mt-11 sm:mr-70 sm:ml-27">{children}</div>
    )}
  </div>
)
