/*
 * Shows the balance of one currency and, where there is one, the wallet's address. The fires
 * wallet adds its worth in dollars and bolívares and the buttons that open sending, buying,
 * withdrawing, receiving and paying by QR. The balance comes from shared hooks and the dialogs
 * belong to the parent, which passes a callback for each. Every button first calls `onClose` and
 * then its own opener.
 */
import { useQuery } from '@tanstack/react-query'
import { ArrowDownLeft, ArrowUpRight, Landmark, Plus, ScanLine } from 'lucide-react'
import { formatAmount, formatBs, formatUsd } from '@/core/format'
import { CopyButton } from '@/core/links/CopyButton'
import { useBalance, useBalancePoll } from '@/core/money/balance'
import { bcvRateOf, fiatQuery, firesPerUsdOf } from '@/core/money/fiat'
import { useAuth } from '@/core/session/session'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { HISTORY_MS } from '../queries'
import type { WalletTab } from '../records'

/**
 * The parent owns what these open and close; nothing here keeps track of which dialog is showing.
 */
interface WalletActions {
  onClose: () => void
  onOpenSend: () => void
  onOpenBuy: () => void
  onOpenReceive: () => void
  onOpenWithdraw: () => void
  onOpenQrPay: () => void
}

/** A wallet's balance, its address, and what can be done with it. */
export function WalletHead({ currency, ...actions }: WalletActions & { currency: WalletTab }) {
  const { user } = useAuth()
  const balance = useBalance()
  // Read as often as the movements beside it, so that both agree.
  useBalancePoll(HISTORY_MS)
  // Decides more than the wording: coins get no fiat worth and no action buttons, whereas the
  // address appears for either currency.
  const isFires = currency === 'fires'
  return (
    <div className="grid gap-4 rounded-card border border-line bg-linear-to-b from-accent/15 to-transparent p-4">
      <div>
        <div className="text-note text-soft">{isFires ? 'Fuegos' : 'Monedas'}</div>
        <div className="text-figure wrap-anywhere">
          {formatAmount(balance[currency])}{' '}
          <span className="text-title">{isFires ? '🔥' : '🪙'}</span>
        </div>
        {isFires && <FiresWorth fires={balance.fires} />}
      </div>
      {user?.wallet_address && <WalletAddress address={user.wallet_address} />}
      {isFires && (
        <>
          <Actions {...actions} />
          <Button
            look="quiet"
            icon={<ScanLine />}
            onClick={() => {
              // Close before open, as in `Actions`. If both callbacks set the same state in the
              // parent, the later call wins, so the reverse order could close what was just
              // opened.
              actions.onClose()
              actions.onOpenQrPay()
            }}
          >
            Pagar con QR
          </Button>
        </>
      )}
    </div>
  )
}

/**
 * Converts in two steps, fires to dollars and dollars to bolívares. At 100 fires per dollar and a
 * rate of 40, a balance of 1,000 gives 10 dollars and 400 bolívares.
 */
function FiresWorth({ fires }: { fires: number }) {
  // `fiat` is undefined until the query answers, and both helpers are called with it all the same.
  const { data: fiat } = useQuery(fiatQuery)
  const dollars = fires / firesPerUsdOf(fiat)
  // A null rate drops the bolívar part alone; the dollar estimate stays.
  const rate = bcvRateOf(fiat)
  return (
    <div className="mt-1 text-soft">
      ≈ {formatUsd(dollars)}
      {rate !== null && ` · ${formatBs(dollars * rate)}`}
    </div>
  )
}

const WalletAddress = ({ address }: { address: string }) => (
  <div className="flex items-center gap-3 border-t border-line pt-3">
    <div className="min-w-0 flex-1 text-note">
      <div className="text-soft">Dirección de Billetera</div>
      <div className="wrap-anywhere">{address}</div>
    </div>
    <CopyButton text={address} title="Copiar Dirección" copiedLabel="Copiado">
      Copiar
    </CopyButton>
  </div>
)

/**
 * Takes `onClose` out by name because every button calls it, and leaves the openers together in
 * `open`.
 */
function Actions({ onClose, ...open }: WalletActions) {
  // Order matters: the first entry gets the accent colour. Labels double as React keys, so they
  // must differ from each other.
  const actions = [
    { label: 'Enviar', icon: <ArrowUpRight />, onOpen: open.onOpenSend },
    { label: 'Comprar', icon: <Plus />, onOpen: open.onOpenBuy },
    { label: 'Retirar', icon: <Landmark />, onOpen: open.onOpenWithdraw },
    { label: 'Recibir', icon: <ArrowDownLeft />, onOpen: open.onOpenReceive },
  ]
  // The four columns match the four entries above; a fifth action would wrap onto a second row.
  return (
    <div className="grid grid-cols-4">
      {actions.map(({ label, icon, onOpen }, index) => (
        <button
          key={label}
          type="button"
          onClick={() => {
            onClose()
            onOpen()
          }}
          className="group grid justify-items-center gap-2 text-note font-semibold"
        >
          <span
            className={cx(
              'grid size-12 place-items-center rounded-card transition-[filter,border-color] duration-150 [&>svg]:size-5',
              index === 0
                ? 'bg-accent text-on-accent group-hover:brightness-110'
                : 'border border-line bg-raised group-hover:border-faint',
            )}
          >
            {icon}
          </span>
          {label}
        </button>
      ))}
    </div>
  )
}
