import { useState } from 'react'
import { digitsOf } from '@/core/typedNumbers'
import { Button } from '@/ui/Button'
import { TextField } from '@/ui/fields/TextField'
import { toast } from '@/ui/overlays/toast'

const CODE_LENGTH = 6

/** The field for a room's code, with its button. */
export function JoinByCode({
  placeholder,
  takesLetters = false,
  longest = CODE_LENGTH,
  isPressableEmpty = false,
  isBusy = false,
  onJoin,
}: {
  placeholder: string
  /** Takes any text, in capitals, and keeps it in the field. Otherwise exactly six digits. */
  takesLetters?: boolean
  longest?: number
  /** With an empty field the button can be pressed, and says what is missing. */
  isPressableEmpty?: boolean
  isBusy?: boolean
  onJoin: (code: string) => unknown
}) {
  const [code, setCode] = useState('')
  const isComplete = takesLetters ? code.trim() !== '' : code.length === CODE_LENGTH
  const type = (text: string) => {
    const next = takesLetters ? text.trim().toUpperCase() : digitsOf(text)
    if (next.length <= longest) setCode(next)
  }
  const join = () => {
    if (isBusy) return
    if (!isComplete) {
      return void toast.error(takesLetters ? 'Ingresa un código' : 'El código debe tener 6 dígitos')
    }
    onJoin(code.trim())
    if (!takesLetters) setCode('')
  }
  return (
    <div className="flex min-w-0 items-center gap-2">
      <TextField
        label={placeholder}
        isLabelHidden
        placeholder={placeholder}
        inputMode={takesLetters ? 'text' : 'numeric'}
        enterKeyHint="go"
        autoComplete="off"
        value={code}
        onChange={type}
        onKeyDown={({ key }) => key === 'Enter' && join()}
        className="min-w-0 flex-1 [&_input]:text-center [&_input]:font-semibold [&_input]:tracking-[0.3em] [&_input]:placeholder:font-normal [&_input]:placeholder:tracking-normal"
      />
      <Button
        look="quiet"
        disabled={!isComplete && !isPressableEmpty}
        isBusy={isBusy}
        onClick={join}
      >
        Unirse
      </Button>
    </div>
  )
}
