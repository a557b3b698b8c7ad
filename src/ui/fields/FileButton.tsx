import { useRef } from 'react'
import { Button, type ButtonProps } from '@/ui/Button'
import { photosInstead } from './photosInstead'

/** A button that opens the device's files, where there is no room for a `FilePicker`. */
export function FileButton({
  accept,
  capture,
  onPick,
  ...button
}: ButtonProps & {
  accept: string
  /** Asks a phone for its rear camera. */
  capture?: 'environment'
  onPick: (file: File) => void
}) {
  const chooser = useRef<HTMLInputElement>(null)
  return (
    <>
      <Button look="quiet" size="small" {...button} onClick={() => chooser.current?.click()} />
      <input
        ref={(input) => {
          chooser.current = input
          return photosInstead(input)
        }}
        type="file"
        accept={accept}
        capture={capture}
        hidden
        onChange={({ target }) => {
          const file = target.files?.[0]
          if (file) onPick(file)
          // Emptied, so that the same file can be picked again.
          target.value = ''
        }}
      />
    </>
  )
}
