import { SendHorizontal } from 'lucide-react'
import { type ClipboardEvent, useRef, useState } from 'react'
import { IconButton } from '@/ui/IconButton'
import { GrowingField } from './GrowingField'

/** How many characters before the limit the counter appears. */
const NEAR_LIMIT = 100

/**
 * Opened by key before there was a field, the window has the focus itself, and what is typed would be lost. On
 * a phone the keyboard waits for a press.
 */
function takeFocusOfWindow(field: HTMLTextAreaElement | null): void {
  const isOnWindow = field?.closest('[role=dialog]') === document.activeElement
  if (isOnWindow && matchMedia('(pointer: fine)').matches) field?.focus()
}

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
