/*
 * Renders the receiving side of a USDT payment: four numbered steps, then the address as
 * selectable text, as a copy button and as a QR code. The network picks every name and waiting
 * time from NETWORKS, while the address is taken as given. The caller must therefore pass an
 * address that belongs to that network, since nothing here compares the two.
 */
import { formatCount } from '@/core/format'
import { CopyButton } from '@/core/links/CopyButton'
import { QrImage } from '@/core/links/QrImage'
import type { FiatContext } from '@/core/money/fiat'
import { positive } from '@/core/numbers'
import { Steps } from '@/ui/Steps'
import type { UsdtNetwork } from '../records'
import { NETWORKS } from './networks'

/** The address to send the USDT to, and what happens then. */
export function ReceivingWallet({
  network,
  address,
  fiat,
}: {
  network: UsdtNetwork
  address: string
  fiat: FiatContext | undefined
}) {
  const { name, short, tag, time, blocks } = NETWORKS[network]
  // Only the text of the last step uses this number; no payment is approved by it here. Without a
  // configured maximum, for instance while fiat is undefined, the step names 10 USDT.
  const ceiling = formatCount(positive(fiat?.config?.usdt_auto_approve_max) ?? 10)
  return (
    <>
      <Steps
        steps={[
          `Envía USDT ${tag} a la billetera oficial`,
          'Ingresa el monto en USDT y el hash de la transacción',
          'El sistema verifica automáticamente en la blockchain',
          `Si coinciden los datos, recibes tus fuegos al instante (≤${ceiling} USDT)`,
        ]}
      />
      <section className="grid justify-items-center gap-3">
        <h3 className="text-section">Billetera oficial {name}</h3>
        <code className="text-center wrap-anywhere select-all">{address}</code>
        <CopyButton
          isWide
          text={address}
          success="Billetera copiada"
          failure="No se pudo copiar la billetera"
        >
          Copiar Billetera {short}
        </CopyButton>
        {/* A phone can't scan its own screen, so copying comes first there. */}
        <div className="sm:row-start-2">
          <QrImage text={address} label={`Código QR de la billetera ${name}`} size={140} />
        </div>
        <p className="text-note text-soft">
          Tiempo estimado de confirmación: {time} ({blocks})
        </p>
      </section>
    </>
  )
}
