/*
 * Shows payment details line by line, each with its own copy button, plus one that copies the
 * whole text. Every way of copying is reported through `onCopy`, so the caller knows that the
 * buyer has taken the details. If they differ from those seen earlier, the older ones are shown in
 * a warning.
 */
import { Check, Copy } from 'lucide-react'
import { useCopy } from '@/core/links/clipboard'
import { CopyButton } from '@/core/links/CopyButton'
import { Notice } from '@/ui/Badge'
import { IconButton } from '@/ui/IconButton'

/** The account that the money goes to, to be copied into the bank's application. */
export function PaymentInstructions({
  text,
  leftWith = [],
  onCopy,
}: {
  text: string
  /** The accounts that stood here each time the buyer left for their bank. */
  leftWith?: readonly string[]
  onCopy: () => void
}) {
  const { copied, copy } = useCopy()
  // Empty entries and those equal to the current text are no change. With "B" shown now, `['',
  // 'A', 'B']` leaves only "A".
  const others = leftWith.filter((one) => one && one !== text)
  const lines = text.split('\n').filter((line) => line.trim())
  return (
    <section
      // Also notices text that is copied by selecting it.
      onCopy={onCopy}
      className="grid gap-1 rounded-field border border-line bg-raised py-2 pr-2 pl-4"
    >
      <div className="flex items-center justify-between gap-3">
        <h3 className="font-semibold">Datos de pago</h3>
        <CopyButton
          text={text}
          look="plain"
          size="small"
          copiedLabel="Copiado"
          success="Datos copiados al portapapeles"
          onPress={onCopy}
        >
          Copiar todo
        </CopyButton>
      </div>
      {others.length > 0 && (
        <Notice tone="warning" title="La tienda cambió estos datos">
          ¿Ya enviaste el dinero a los de antes? Escríbele antes de confirmar. Eran:{' '}
          {others.join(' · ')}
        </Notice>
      )}
      <ul>
        {lines.map((line, index) => (
          <li key={index} className="flex items-center gap-2">
            <span className="min-w-0 flex-1 wrap-anywhere select-all">{line}</span>
            <IconButton
              isPlain
              label="Copiar línea"
              aria-label={copied === line ? 'Copiado' : `Copiar: ${line}`}
              icon={copied === line ? <Check className="text-good" /> : <Copy />}
              onClick={() => {
                // Reported before the copy is tried and without waiting for it, so it counts even
                // if the clipboard refuses.
                onCopy()
                void copy(line)
              }}
            />
          </li>
        ))}
      </ul>
    </section>
  )
}
