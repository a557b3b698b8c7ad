/*
 * Shows the wallet's movements in one currency at a time, beside a head that receives the
 * callbacks for the other wallet actions. The outer component draws the frame, and the inner one
 * owns the chosen tab, which sets the currency of both the head and the list.
 */
import { Wallet } from 'lucide-react'
import { useState } from 'react'
import { Dialog, DialogColumns } from '@/ui/overlays/Dialog'
import { Tabs } from '@/ui/Tabs'
import { Movements } from './history/Movements'
import { WalletHead } from './history/WalletHead'
import { WithdrawalGoals } from './history/WithdrawalGoals'
import type { WalletTab } from './records'

export interface WalletHistoryModalProps {
  isOpen: boolean
  onClose: () => void
  initialTab: WalletTab
  onBack: () => void
  onOpenSend: () => void
  onOpenBuy: () => void
  onOpenReceive: () => void
  onOpenWithdraw: () => void
  onOpenQrPay: () => void
}

const TABS = [
  { value: 'coins', label: 'Monedas' },
  { value: 'fires', label: 'Fuegos' },
] as const

export function WalletHistoryModal(props: WalletHistoryModalProps) {
  const { isOpen, onClose, onBack, initialTab } = props
  const title = (
    <span className="flex items-center gap-2">
      <Wallet className="size-5 shrink-0 text-accent" />
      Historial de Wallet
    </span>
  )
  // State ignores later changes of its initial value, so the key remounts the content when another
  // `initialTab` is asked for.
  return (
    <Dialog {...{ isOpen, title, onClose, onBack }} width="columns">
      <Wallets key={initialTab} {...props} />
    </Dialog>
  )
}

/** Mounted only while the dialog shows, so that each opening begins on the requested tab. */
function Wallets({ initialTab, ...actions }: WalletHistoryModalProps) {
  // The tab is free to differ from `initialTab` from here on. The list below is keyed by it and so
  // starts afresh on each switch, while the head stays mounted.
  const [tab, setTab] = useState(initialTab)
  return (
    <Tabs isEven label="Moneda" tabs={TABS} value={tab} onChange={setTab}>
      <DialogColumns
        aside={
          <>
            <WalletHead currency={tab} {...actions} />
            {tab === 'fires' && <WithdrawalGoals />}
          </>
        }
      >
        <Movements key={tab} currency={tab} />
      </DialogColumns>
    </Tabs>
  )
}
