/*
 * Shows a wallet address as text and, on request, as a QR code, and announces Fires that arrive
 * while the dialog is open. `WalletAddress` uses the address it is given and queries for one only
 * if that is missing. Below it, `Arrival` compares each new balance with the last one it saw and
 * turns a rise into a message. That message mounts `LastPayments`, which fetches the history and
 * lists the newest incoming payments.
 */
import { useQuery } from '@tanstack/react-query'
import { QrCode } from 'lucide-react'
import { useState } from 'react'
import { useNavigate } from 'react-router'
import { formatDateTime, formatFires } from '@/core/format'
import { CopyButton } from '@/core/links/CopyButton'
import { paths } from '@/core/links/paths'
import { QrImage } from '@/core/links/QrImage'
import { balanceQuery } from '@/core/money/balance'
import { useNameAmongOpen } from '@/core/money/WhoseBalance'
import { useAuth } from '@/core/session/session'
import { Button } from '@/ui/Button'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { Spinner } from '@/ui/Spinner'
import { isDebit, signedAmount } from './history/movements'
import { payoutQueries } from './payoutQueries'
import { walletQueries } from './queries'
import type { WalletTransaction } from './records'

export interface ReceiveFiresModalProps {
  isOpen: boolean
  onClose: () => void
  /**
   * Null or empty makes `WalletAddress` look the address up.
   */
  walletAddress: string | null
  onBack?: () => void
}

/** Shows the user's wallet address, so that others can send them Fires. */
export function ReceiveFiresModal({
  isOpen,
  onClose,
  walletAddress,
  onBack,
}: ReceiveFiresModalProps) {
  const navigate = useNavigate()
  // Stands in for a missing `onBack`, so that the dialog's way back leads to the Fires tab of the
  // wallet.
  const backToWallet = () => {
    onClose()
    void navigate(paths.wallet({ tab: 'fires' }))
  }
  return (
    <Dialog
      isOpen={isOpen}
      title="Recibir Fuegos"
      onClose={onClose}
      onBack={onBack ?? backToWallet}
    >
      <WalletAddress known={walletAddress} />
    </Dialog>
  )
}

/** Mounted only while the dialog shows, so that each opening asks again for a missing address. */
function WalletAddress({ known }: { known: string | null }) {
  const { user } = useAuth()
  const name = useNameAmongOpen()
  const ownAddress = payoutQueries.ownAddress(user?.id ?? '')
  // `enabled` comes after the spread and replaces the query's own condition, so that condition is
  // repeated in it. With a known address no request goes out.
  const { data: found, isFetching } = useQuery({
    ...ownAddress,
    enabled: !known && ownAddress.enabled,
  })
  const address = known || found
  // Based on `isFetching`, because a disabled query without data stays pending and would show the
  // spinner forever. Once fetching ends without an address, the "not found" text appears; an
  // address already shown stays during a refetch.
  const isLoading = !address && isFetching
  const [isQrShown, setIsQrShown] = useState(false)

  return (
    <div className="grid gap-4">
      <p className="text-soft">
        Comparte tu dirección de billetera para recibir fuegos de otros usuarios.
      </p>
      <div className="grid gap-1.5">
        <h3 className="text-note font-medium text-soft">
          {name ? `Dirección de Billetera de ${name}` : 'Tu Dirección de Billetera'}
        </h3>
        <div className="grid min-h-20 place-items-center rounded-field border border-line bg-raised p-4 text-center">
          {isLoading ? (
            <span className="flex items-center gap-2 text-soft">
              <Spinner />
              Cargando dirección…
            </span>
          ) : address ? (
            <div className="grid justify-items-center gap-3">
              {isQrShown && <QrImage text={address} label="Código QR de tu dirección" />}
              <code className="text-section wrap-anywhere select-all">{address}</code>
              <Button
                look="plain"
                size="small"
                icon={<QrCode />}
                onClick={() => setIsQrShown(!isQrShown)}
              >
                {isQrShown ? 'Ocultar QR' : 'Mostrar QR'}
              </Button>
            </div>
          ) : (
            <span className="text-soft">No se encontró dirección de billetera</span>
          )}
        </div>
      </div>
      <Arrival />
      <p className="text-note text-soft">
        💡 <strong>Nota:</strong> Otros usuarios necesitarán esta dirección para enviarte fuegos.
        Las transferencias incluyen una comisión del 5%.
      </p>
      <DialogActions>
        <CopyButton
          text={address ?? ''}
          look="main"
          success="Dirección copiada al portapapeles"
          failure="Error al copiar"
          disabled={!address}
        >
          Copiar Dirección
        </CopyButton>
      </DialogActions>
    </div>
  )
}

/** Says when a payment has arrived: sellers show this code to a customer, and wait until they are paid. */
function Arrival() {
  const { user } = useAuth()
  const { data: balance } = useQuery(balanceQuery(user?.id))
  // Starts with the cached balance, or undefined if none has been read yet.
  const [known, setKnown] = useState(balance)
  // Also the key of `LastPayments`. The total in the text tells equal payments apart: going from
  // 40 to 55 and then to 70 announces 15 twice, but with totals of 55 and 70.
  const [news, setNews] = useState('')
  // Setting state during rendering makes React render again at once. `setKnown` makes this
  // condition false the second time; without it the rendering would never settle.
  if (balance && balance !== known) {
    setKnown(balance)
    // The first balance to load is no arrival, so it counts as 0. From 40 to 55 gives 15 and a
    // message. From 55 to 50 gives -5 and no message, but 50 becomes the new base, so a later 60
    // is announced as 10.
    const more = known ? balance.fires - known.fires : 0
    if (more > 0) setNews(`Llegaron ${formatFires(more)}. Ya tienes ${formatFires(balance.fires)}.`)
  }
  return (
    <div role="status" className="text-center font-semibold text-good empty:contents">
      {news}
      {news && <LastPayments key={news} />}
    </div>
  )
}

/**
 * Measured back from the newest payment, not from now. With payments at 12:00, 11:55 and 11:50,
 * the second is 5 minutes older and stays, while the third is exactly 10 minutes older and drops
 * out.
 */
const IN_A_QUEUE_MS = 10 * 60_000

/**
 * The latest payments, with their senders and times: the next customer may be there already, and
 * pay the same price. Each arrival mounts the list anew, as the old one names the customer before.
 */
function LastPayments() {
  const history = walletQueries.history(useAuth().user?.id, 'fires', 0)
  // `'always'` fetches even if the cached history still counts as fresh, since that copy may
  // predate the payment just announced.
  const read = useQuery({ ...history, refetchOnMount: 'always' })
  // Both tests are needed: cached data is a success before the new fetch ends, and a failed fetch
  // also counts as fetched after mount. Until both hold, the list is empty.
  const isRead = read.isSuccess && read.isFetchedAfterMount
  const payments = (isRead && read.data.transactions?.filter((one) => !isDebit(one))) || []
  // An unreadable time gives NaN, which fails the comparison below, so that payment is left out.
  const timeOf = ({ created_at }: WalletTransaction) => Date.parse(created_at)
  // Relies on the history being ordered newest first, as `payments[0]` is the reference. The `!`
  // holds because the callback runs only if there is at least one payment.
  return payments
    .filter((one) => timeOf(payments[0]!) - timeOf(one) < IN_A_QUEUE_MS)
    .slice(0, 3)
    .map((one) => (
      <span key={one.id} className="block text-note text-soft">
        {[signedAmount(one, 'fires'), one.description, formatDateTime(one.created_at)]
          .filter(Boolean)
          .join(' · ')}
      </span>
    ))
}
