import { SendHorizontal } from 'lucide-react'
import { type ClipboardEvent, useRef, useState } from 'react'
import { IconButton } from '@/ui/IconButton'
import { GrowingField } from './GrowingField'

/** From how many characters before the limit the counter is shown. */
const NEAR_LIMIT = 100

/**
 * Moves the focus to the field if the window itself has it: a key may have opened the chat
 * before the field was there. Not on a phone, where the keyboard waits for a press.
 */
function takeFocusOfWindow(field: HTMLTextAreaElement | null): void {
  const isOnWindow = field?.closest('[role=dialog]') === document.activeElement
  if (isOnWindow && matchMedia('(pointer: fine)').matches) field?.focus()
}

/** The field where a message is written, and sent with the button or Enter. */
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
  /** Gets the text without outer blanks, and never an empty one. */
  onSend: (message: string) => void
  isDisabled?: boolean
  /** Accepts no text for a moment, but keeps the cursor and the phone's keyboard. */
  isWaiting?: boolean
  /** Whether the text can be sent. It can be written before that. */
  canSend?: boolean
}) {
  const [wasCut, setWasCut] = useState(false)
  const isPasteTooLong = useRef(false)
  const notePaste = ({
    currentTarget: field,
    clipboardData,
  }: ClipboardEvent<HTMLTextAreaElement>) => {
    const replaced = (field.selectionEnd ?? 0) - (field.selectionStart ?? 0)
    const pasted = clipboardData.getData('text').length
    isPasteTooLong.current = field.value.length - replaced + pasted > limit
  }
  const change = (next: string) => {
    setWasCut(isPasteTooLong.current)
    isPasteTooLong.current = false
    onText(next)
  }
  const message = text.trim()
  const isReady = canSend && message !== '' && !isDisabled && !isWaiting
  const send = () => isReady && onSend(message)
  return (
    <form
      className="flex items-end gap-2 border-t border-line px-4 py-3"
      onSubmit={(event) => {
        event.preventDefault()
        send()
      }}
    >
      <GrowingField
        ref={takeFocusOfWindow}
        label={placeholder}
        isLabelHidden
        placeholder={placeholder}
        maxLength={limit}
        autoComplete="off"
        enterKeyHint="send"
        value={text}
        onChange={change}
        onEnter={send}
        onPaste={notePaste}
        hint={
          text.length > limit - NEAR_LIMIT && (
            <span className="flex justify-between gap-3">
              <span role="status" className="text-bad">
                {wasCut && text.length >= limit && 'No cabía todo: el texto quedó cortado.'}
              </span>
              {text.length}/{limit}
            </span>
          )
        }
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
        // Keeps the cursor in the text, so that a phone's keyboard stays open.
        onMouseDown={(event) => event.preventDefault()}
      />
    </form>
  )
}

/** An error of a conversation, below its field. */
export const ChatError = ({ children }: { children: string | null | undefined }) =>
  children ? (
    <p role="alert" className="px-4 pb-3 text-note text-bad">
      {children}
    </p>
  ) : null
