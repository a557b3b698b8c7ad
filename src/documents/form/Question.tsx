import { readPhoto } from '@/core/files/photos'
import { Button } from '@/ui/Button'
import { FilePicker } from '@/ui/fields/FilePicker'
import { SelectField } from '@/ui/fields/SelectField'
import { TextArea, TextField } from '@/ui/fields/TextField'
import { toast } from '@/ui/overlays/toast'
import type { DocumentTemplateField } from '../records'

/**
 * Enough for a printed passport photo, and small enough for the cart: the browser keeps only a few
 * megabytes, and a cart beyond that is lost at the next reload.
 */
const PHOTO = { maxSide: 900, isAlwaysRedrawn: true }

/** The input for each kind of answer. Any other kind is a line of text. */
const INPUT_TYPES = {
  // Not a number field: some browsers read "1.250,50" as 1.25050 there, others as nothing.
  number: { inputMode: 'decimal' },
  date: { type: 'date' },
  email: { type: 'email' },
  phone: { type: 'tel' },
} as const

const RED_STAR = "[&_label]:after:text-bad [&_label]:after:content-['_*']"

interface QuestionProps {
  field: DocumentTemplateField
  answer: string
  error: string | null
  /** One function for all questions, so that a typed letter redraws only its own. */
  onAnswer: (key: string, answer: string) => void
}

export function Question({ field, answer, error, onAnswer }: QuestionProps) {
  const { field_key, field_type = 'text', options } = field
  const shared = {
    label: field.label,
    className: field.is_required ? RED_STAR : undefined,
    'aria-required': field.is_required,
    error,
    value: answer,
    onChange: (text: string) =>
      onAnswer(field_key, field_type === 'number' ? text.replace(/[^\d.,-]/g, '') : text),
  }
  if (field_key === 'foto') return <PhotoQuestion {...{ field, answer, error, onAnswer }} />
  if (field_type === 'select') {
    return <SelectField {...shared} placeholder="Seleccionar..." options={options ?? []} />
  }
  const placeholder = field.placeholder ?? undefined
  if (field_type === 'textarea') return <TextArea {...shared} placeholder={placeholder} />
  const input = Object.hasOwn(INPUT_TYPES, field_type)
    ? INPUT_TYPES[field_type as keyof typeof INPUT_TYPES]
    : {}
  return <TextField {...shared} {...input} placeholder={placeholder} />
}

function PhotoQuestion({ field, answer, error, onAnswer }: QuestionProps) {
  const pick = async ([file]: File[]) => {
    const photo = await readPhoto(file!, PHOTO)
    if (photo.error) toast.error(photo.error)
    else onAnswer(field.field_key, photo.base64)
  }
  return (
    <div>
      <FilePicker
        label={field.is_required ? `${field.label} *` : field.label}
        hint={field.placeholder}
        accept="image/*"
        isInvalid={Boolean(error)}
        onPick={(files) => void pick(files)}
        preview={
          answer.startsWith('data:image') ? (
            <img
              src={answer}
              alt="Foto seleccionada"
              className="h-[4cm] w-[3cm] rounded-lg object-cover"
            />
          ) : undefined
        }
      />
      {answer && (
        <Button look="plain" size="small" onClick={() => onAnswer(field.field_key, '')}>
          Quitar foto
        </Button>
      )}
      {error && (
        <p role="alert" className="mt-1.5 text-note text-bad">
          {error}
        </p>
      )}
    </div>
  )
}
