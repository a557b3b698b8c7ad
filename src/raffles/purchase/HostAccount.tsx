import { useState } from 'react'
import { capitalized } from '@/core/format'
import { CopyButton } from '@/core/links/CopyButton'
import { useKeepOnLeaving } from '@/core/screens/useKeepOnLeaving'
import { Notice } from '@/ui/Badge'
import type { RaffleBankingInfo } from '../records'
import { openPurchaseOf } from './openPurchase'

const NOT_COPIED = 'No se pudo copiar'

/** What stood here as its buyer left for their bank: they may have paid there. */
function useShownBefore(code: string, text: string): string {
  const { readLast, write } = openPurchaseOf(code)
  const [leftFor, setLeftFor] = useState(() => readLast()?.leftFor)
  useKeepOnLeaving(() => {
    const open = readLast()
    // The first time counts: whoever goes to ask about the new account comes back to both.
    if (!document.hidden || !open || open.leftFor) return
    write({ ...open, leftFor: text })
    setLeftFor(text)
  })
  return leftFor ?? text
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
  const text = lines.map(([label, line]) => `${label}: ${line}`).join('\n')
  const before = useShownBefore(code, text)
  return (
    <section className="grid grid-cols-1 gap-2 rounded-field border border-line p-3">
      <h4 className="font-semibold">Datos bancarios del organizador</h4>
      {before !== text && (
        <Notice tone="warning" title="El organizador cambió estos datos">
          <p>¿Ya enviaste el dinero a los de antes? Escríbele antes de pedir los números. Eran:</p>
          <p className="whitespace-pre-line">{before}</p>
        </Notice>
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
