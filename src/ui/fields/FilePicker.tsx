import { Upload } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { cx } from '@/ui/cx'
import { photosInstead } from './photosInstead'
import { unseenFieldBesideWords } from './unseenField'

/** Takes files by press or by drop. The caller checks their content. */
export function FilePicker({
  label,
  hint,
  accept,
  camera,
  isMultiple = false,
  disabled = false,
  isInvalid = false,
  preview,
  onPick,
}: {
  label: string
  hint?: ReactNode
  accept?: string
  /** The camera that a phone opens: the rear one, or the one that faces its user. */
  camera?: 'environment' | 'user'
  isMultiple?: boolean
  disabled?: boolean
  isInvalid?: boolean
  /** The files picked so far, shown in place of the icon. */
  preview?: ReactNode
  onPick: (files: File[]) => void
}) {
  const [isOver, setIsOver] = useState(false)
  const pick = (files: FileList | null) => {
    if (files && files.length > 0) onPick(isMultiple ? [...files] : [...files].slice(0, 1))
  }
  return (
    <label
      onDragOver={(event) => {
        event.preventDefault()
        setIsOver(true)
      }}
      onDragLeave={() => setIsOver(false)}
      onDrop={(event) => {
        event.preventDefault()
        setIsOver(false)
        if (!disabled) pick(event.dataTransfer.files)
      }}
      className={cx(
        'relative grid min-h-28 place-items-center gap-1 rounded-field border border-dashed p-4 text-center transition-colors duration-150',
        'has-focus-visible:outline-2 has-focus-visible:outline-accent has-disabled:opacity-60 has-aria-invalid:border-bad',
        isOver ? 'border-accent bg-accent/10' : 'border-line bg-raised',
      )}
    >
      <input
        className={unseenFieldBesideWords}
        ref={photosInstead}
        type="file"
        accept={accept}
        capture={camera}
        multiple={isMultiple}
        disabled={disabled}
        aria-invalid={isInvalid || undefined}
        onChange={(event) => {
          pick(event.target.files)
          // Emptied, so that a refused file can be picked again.
          event.target.value = ''
        }}
      />
      {preview ?? <Upload className="size-6 text-faint" />}
      <span className="font-semibold">{label}</span>
      {hint && <span className="text-note text-faint">{hint}</span>}
    </label>
  )
}
