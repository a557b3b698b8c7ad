import { ImagePlus } from 'lucide-react'
import { useRef } from 'react'
import { Button } from '@/ui/Button'

/** Opens the chooser of pictures, where a whole drop area has no room. */
export function ImageButton({
  isBusy,
  onPick,
  children,
}: {
  isBusy?: boolean
  onPick: (file: File) => void
  children: string
}) {
  const chooser = useRef<HTMLInputElement>(null)
  return (
    <>
      <Button
        look="quiet"
        size="small"
        icon={<ImagePlus />}
        isBusy={isBusy}
        onClick={() => chooser.current?.click()}
      >
        {children}
      </Button>
      <input
        ref={chooser}
        type="file"
        accept="image/*"
        hidden
        onChange={({ target }) => {
          const file = target.files?.[0]
          if (file) onPick(file)
          // The same file can be picked again after it was removed.
          target.value = ''
        }}
      />
    </>
  )
}
