/*
 * Edits a store's header size, logo and banner as fields of the shared settings form. A picture's
 * field holds either a typed address or, once a file or a camera shot is taken, the picture itself
 * as text. The text box, the preview and the later save all read that one form value, so taking a
 * picture changes the form and not yet the store.
 */
import { X } from 'lucide-react'
import { CameraCaptureButton } from '@/core/files/CameraCaptureButton'
import { readPhoto } from '@/core/files/photos'
import { mediaUrlVersioned } from '@/core/links/media'
import type { Store } from '@/store/records'
import { FilePicker } from '@/ui/fields/FilePicker'
import { SegmentedChoice } from '@/ui/fields/SegmentedChoice'
import { TextField } from '@/ui/fields/TextField'
import { IconButton } from '@/ui/IconButton'
import { toast } from '@/ui/overlays/toast'
import { TitledCard } from '@/ui/TitledCard'
import type { SettingsCardProps } from './useSettingsForm'

const HEADER_SIZES = [
  { value: 'compact', label: 'Compacto' },
  { value: 'normal', label: 'Normal' },
  { value: 'full', label: 'Completo' },
] as const

/**
 * Each key is also the name of a form field and, with "_url" added, of a field of the store, so a
 * key can't be renamed here alone.
 */
const PICTURES = {
  logo: { name: 'Logo', label: 'URL del logo (perfil)', shape: 'size-16 rounded-full' },
  cover: { name: 'Banner', label: 'URL del banner (header)', shape: 'h-28 w-full rounded-field' },
}

type Props = SettingsCardProps & { store: Store }

export const StoreHeaderCard = ({ store, form }: Props) => (
  <TitledCard title="Header, logo y banner">
    <SegmentedChoice
      label="Tamaño del header"
      options={HEADER_SIZES}
      {...form.field('headerLayout')}
    />
    <PictureField kind="logo" {...{ store, form }} />
    <PictureField kind="cover" {...{ store, form }} />
  </TitledCard>
)

function PictureField({ kind, store, form }: Props & { kind: keyof typeof PICTURES }) {
  const { name, label, shape } = PICTURES[kind]
  const { value, onChange } = form.field(kind)
  // Both ways to take a picture end here; they differ only in the word used in the success
  // message.
  const take = async (file: File, how: 'cargado' | 'capturado') => {
    const { base64, error } = await readPhoto(file, { maxSide: 1600, keepsTransparency: true })
    // A photo that can't be read leaves the field as it was, because onChange comes after this
    // return.
    if (error) return void toast.error(error)
    onChange(base64)
    toast.success(`${name} ${how} exitosamente`)
  }
  // A chosen file is megabytes of text, which would make the field and the whole form slow.
  const isFile = value.startsWith('data:')
  // Goes into the preview's URL as its version. Empty values are skipped: a store without
  // updated_at uses the stored address of this picture, and one without that its id.
  const version = store.updated_at || store[`${kind}_url`] || store.id
  return (
    <div className="grid gap-2">
      <div className="flex items-end gap-2">
        <TextField
          label={label}
          placeholder="https://..."
          inputMode="url"
          className="flex-1"
          value={isFile ? 'Imagen cargada' : value}
          readOnly={isFile}
          onChange={onChange}
          end={
            isFile && (
              <IconButton isPlain label="Quitar imagen" icon={<X />} onClick={() => onChange('')} />
            )
          }
        />
        <CameraCaptureButton size="sm" onPhotoTaken={(file) => void take(file, 'capturado')} />
      </div>
      <FilePicker
        label={`Subir ${name.toLowerCase()} desde archivo`}
        accept="image/*"
        onPick={([file]) => void take(file!, 'cargado')}
        preview={
          value ? (
            <img
              src={mediaUrlVersioned(value, version)}
              alt={store.name || `${name} de tienda`}
              className={`${shape} overflow-hidden object-cover`}
            />
          ) : undefined
        }
      />
    </div>
  )
}
