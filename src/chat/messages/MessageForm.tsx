import { SendHorizontal } from 'lucide-react'
import { TextField } from '@/ui/fields/TextField'
import { IconButton } from '@/ui/IconButton'

/** Where a message is written and sent, with the button or Enter. */
export function MessageForm({
  placeholder,
  limit,
  text,
  onText,
  onSend,
  isDisabled = false,
  isWaiting = false,
  canSend = true,
}: {
  placeholder: string
  limit: number
  text: string
  onText: (text: string) => void
  /** Gets the text without the blanks around it, never an empty one. */
  onSend: (message: string) => void
  isDisabled?: boolean
  /** Takes nothing for a moment, but keeps the cursor and the phone's keyboard where they are. */
  isWaiting?: boolean
  /** Text may be written already, but not sent yet. */
  canSend?: boolean
}) {
  const message = text.trim()
  const isReady = canSend && message !== '' && !isDisabled && !isWaiting
  return (
    <form
      className="flex items-center gap-2 border-t border-line px-4 py-3"
      onSubmit={(event) => {
        event.preventDefault()
        if (isReady) onSend(message)
      }}
    >
      <TextField
        label={placeholder}
        isLabelHidden
        placeholder={placeholder}
        maxLength={limit}
        autoComplete="off"
        enterKeyHint="send"
        value={text}
        onChange={onText}
        disabled={isDisabled}
        readOnly={isWaiting}
        aria-disabled={isWaiting || undefined}
        className="flex-1"
      />
      <IconButton
        type="submit"
        isMain
        label="Enviar"
        icon={<SendHorizontal />}
        disabled={!isReady}
        // Pressing it leaves the cursor in the text, so that a phone's keyboard stays open.
        onMouseDown={(event) => event.preventDefault()}
      />
    </form>
  )
}

/** What went wrong in a conversation, below the place where it is written. */
export const ChatError = ({ children }: { children: string | null | undefined }) =>
  children ? (
    <p role="alert" className="px-4 pb-3 text-note text-bad">
      {children}
    </p>
  ) : null
