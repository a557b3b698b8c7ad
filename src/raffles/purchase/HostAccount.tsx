import { capitalized } from '@/core/format'
import { CopyButton } from '@/core/links/CopyButton'
import type { RaffleBankingInfo } from '../records'

const NOT_COPIED = 'No se pudo copiar'

/** Where to pay, ready to be pasted into a bank's application. */
export function HostAccount({ account }: { account: RaffleBankingInfo }) {
  const lines = [
    ['Titular', account.accountHolder, 'Titular copiado'],
    ['Banco', account.bankName, 'Banco copiado'],
    ['Cuenta', account.accountNumber, 'Cuenta copiada'],
    ['Tipo', capitalized(account.accountType), 'Tipo copiado'],
    ['Teléfono', account.phone, 'Teléfono copiado'],
  ] as const
  return (
    <section className="grid grid-cols-1 gap-2 rounded-field border border-line p-3">
      <h4 className="font-semibold">Datos bancarios del organizador</h4>
      {lines.map(([label, text, copied]) => (
        <div key={label} className="flex items-center justify-between gap-2">
          <p className="min-w-0 text-note text-soft">
            {label}: <b className="block text-body font-semibold wrap-anywhere text-ink">{text}</b>
          </p>
          <CopyButton
            size="small"
            className="shrink-0"
            aria-label={`Copiar ${label}`}
            text={text}
            success={copied}
            failure={NOT_COPIED}
          >
            Copiar
          </CopyButton>
        </div>
      ))}
      <CopyButton
        size="small"
        text={lines.map(([label, text]) => `${label}: ${text}`).join('\n')}
        success="Datos bancarios copiados"
        failure={NOT_COPIED}
      >
        Copiar todo
      </CopyButton>
    </section>
  )
}
