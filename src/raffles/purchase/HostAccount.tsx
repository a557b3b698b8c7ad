import { useEffect, useState } from 'react'
import { capitalized } from '@/core/format'
import { CopyButton } from '@/core/links/CopyButton'
import { Notice } from '@/ui/Badge'
import type { RaffleBankingInfo } from '../records'
import { bringIntoSight } from './billParts'
import { openPurchaseOf } from './openPurchase'

const NOT_COPIED = 'No se pudo copiar'

/**
 * The accounts that this purchase has shown before. The buyer may have paid to one of them, also
 * with another phone.
 */
function useShownBefore(code: string, text: string): string[] {
  // The stored list is read once, on the first render. Without one, the current text starts the
  // list, so a first visit gives no warning.
  const [shown, setShown] = useState(() => openPurchaseOf(code).readLast()?.accounts ?? [text])
  // Setting state while rendering makes React render again at once, and the includes check ends
  // that loop. If the host goes from A to B and back to A, the list stays [A, B] and the warning
  // shows B.
  if (!shown.includes(text)) setShown([...shown, text])
  useEffect(() => {
    const { readLast, write } = openPurchaseOf(code)
    // Read again just before writing, so that the purchase's other fields are kept as they are
    // now. With no open purchase nothing is written.
    const open = readLast()
    if (open) write({ ...open, accounts: shown })
  }, [code, shown])
  return shown.filter((one) => one !== text)
}

/** Where to pay, ready to be pasted into a bank's application. */
export function HostAccount({ code, account }: { code: string; account: RaffleBankingInfo }) {
  const lines = [
    ['Titular', account.accountHolder, 'Titular copiado'],
    ['Banco', account.bankName, 'Banco copiado'],
    ['Cuenta', account.accountNumber, 'Cuenta copiada'],
    ['Tipo', capitalized(account.accountType), 'Tipo copiado'],
    ['Teléfono', account.phone, 'Teléfono copiado'],
  ] as const
  // A change in any of the five lines makes a new text and so counts as another account.
  const text = lines.map(([label, line]) => `${label}: ${line}`).join('\n')
  const before = useShownBefore(code, text)
  return (
    <section className="grid grid-cols-1 gap-2 rounded-field border border-line p-3">
      <h4 className="font-semibold">Datos bancarios del organizador</h4>
      {before.length > 0 && (
        <div key={text} ref={bringIntoSight} className="scroll-mt-20">
          <Notice tone="warning" title="El organizador cambió estos datos">
            <p>
              ¿Ya enviaste el dinero a los de antes? Escríbele antes de pedir los números. Eran:
            </p>
            <p className="whitespace-pre-line">{before.join('\n\n')}</p>
          </Notice>
        </div>
      )}
      {lines.map(([label, line, copied]) => (
        <div key={label} className="flex items-center justify-between gap-2">
          <p className="min-w-0 text-note text-soft">
            {label}: <b className="block text-body font-semibold wrap-anywhere text-ink">{line}</b>
          </p>
          <CopyButton
            size="small"
            className="shrink-0"
            aria-label={`Copiar ${label}`}
            text={line}
            success={copied}
            failure={NOT_COPIED}
          >
            Copiar
          </CopyButton>
        </div>
      ))}
      <CopyButton size="small" text={text} success="Datos bancarios copiados" failure={NOT_COPIED}>
        Copiar todo
      </CopyButton>
    </section>
  )
}
