/*
 * Shared parts for the steps of the creation wizard. `StepProps` gives a step the one form that
 * holds the whole draft, `FieldGroup` sets related fields under a title, and `PictureField` takes
 * a photo by either of two ways and hands it on as text.
 */
import type { ReactNode } from 'react'
import { CameraCaptureButton } from '@/core/files/CameraCaptureButton'
import type { FormOf } from '@/core/writes/useForm'
import { FilePicker } from '@/ui/fields/FilePicker'
import { toast } from '@/ui/overlays/toast'
import { readRafflePhoto } from '../cards/pictures'
import type { Draft } from './draft'

export interface StepProps {
  form: FormOf<Draft>
  /** What creating this raffle costs, in Fires. */
  cost: number
}

/** Fields that belong together, below a rule. */
export const FieldGroup = ({
  title,
  note,
  children,
}: {
  title: string
  note?: string
  children: ReactNode
}) => (
  <section className="grid grid-cols-2 gap-x-3 gap-y-4 border-t border-line pt-4">
    <div className="col-span-full">
      <h4 className="font-bold">{title}</h4>
      {note && <p className="text-note text-soft">{note}</p>}
    </div>
    {children}
  </section>
)

/**
 * `empty` and `filled` label the picker before and after there is a picture; `chosen` and
 * `captured` are the success messages for a file and for the camera.
 */
export interface PictureTexts {
  label: string
  hint: string
  empty: string
  filled: string
  chosen: string
  captured: string
}

/** A picture from a file or the camera. A refused one doesn't replace the last. */
export function PictureField({
  texts,
  value,
  onChange,
}: {
  texts: PictureTexts
  /**
   * Used directly as the source of the preview; an empty text means there is no picture.
   */
  value: string
  onChange: (dataUrl: string) => void
}) {
  // Both ways of adding a picture end here and differ only in the success message.
  const take = async (file: File, success: string) => {
    const { base64, error } = await readRafflePhoto(file)
    // Leaves before `onChange`, which is what keeps the last picture in place.
    if (error) return void toast.error(error)
    onChange(base64)
    toast.success(success)
  }
  return (
    <fieldset className="col-span-full min-w-0">
      <legend className="mb-1.5 text-note font-medium text-soft">{texts.label}</legend>
      <div className="flex items-center gap-3 *:first:flex-1">
        <FilePicker
          accept="image/*"
          label={value ? texts.filled : texts.empty}
          hint={texts.hint}
          preview={value ? <img src={value} alt="" className="max-h-24 rounded-lg" /> : undefined}
          onPick={([file]) => void take(file!, texts.chosen)}
        />
        <CameraCaptureButton size="md" onPhotoTaken={(photo) => void take(photo, texts.captured)} />
      </div>
    </fieldset>
  )
}
