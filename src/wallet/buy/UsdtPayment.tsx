/*
 * Lets the buyer choose a network, then shows either its receiving address beside the proof
 * fields, a skeleton while loading, or a warning not to send money. An address wins over
 * isLoading, so a reload doesn't take away a form that is being filled in.
 */
import { Notice } from '@/ui/Badge'
import { SegmentedChoice } from '@/ui/fields/SegmentedChoice'
import { DialogColumns } from '@/ui/overlays/Dialog'
import { Skeleton } from '@/ui/Skeleton'
import { NETWORKS } from './networks'
import type { PaymentProps } from './paymentProps'
import { ReceivingWallet } from './ReceivingWallet'
import { UsdtProof } from './UsdtProof'

const NETWORK_OPTIONS = (['usdt_tron', 'usdt_bsc'] as const).map((value) => ({
  value,
  label: NETWORKS[value].name,
}))

/** USDT sent to the platform's wallet, which the back end finds on the chain by its hash. */
export function UsdtPayment({
  address,
  isLoading,
  ...props
}: PaymentProps & { address: string | null; isLoading: boolean }) {
  const { form, fiat, errors, change } = props
  const { name } = NETWORKS[form.network]
  return (
    <>
      <SegmentedChoice
        isLabelHidden
        label="Red"
        options={NETWORK_OPTIONS}
        value={form.network}
        onChange={(network) => {
          // A hash belongs to one chain, so it is emptied while the amount stays. That also lets
          // the UsdtProof which the new key mounts take a hash from the clipboard: it leaves a
          // filled field alone.
          change({ network, tx_hash: '' })
          errors.hideAll()
        }}
      />
      {address ? (
        <DialogColumns aside={<ReceivingWallet network={form.network} {...{ address, fiat }} />}>
          {' '}
          <UsdtProof key={form.network} {...props} address={address} />
        </DialogColumns>
      ) : isLoading ? (
        <Skeleton className="h-96" />
      ) : (
        <Notice tone="warning" title={`${name} no está disponible`}>
          La plataforma no recibe pagos por esta red en este momento. No envíes dinero por ella.
        </Notice>
      )}
    </>
  )
}
