import { use } from 'react'
import { Link } from 'react-router'
import { formatFires } from '@/core/format'
import { paths } from '@/core/links/paths'
import { OverThePage } from '@/core/screens/overThePage'
import { Button, buttonClass } from '@/ui/Button'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'

/** Says how many Fires are missing and leads to buying them. */
export function InsufficientFiresModal({
  isOpen,
  onClose,
  missingFires,
  buysInPlace = false,
}: {
  isOpen: boolean
  onClose: () => void
  /** 0 when the back end doesn't say. */
  missingFires: number
  /** Buys in a dialog over this page, which keeps what was typed there. */
  buysInPlace?: boolean
}) {
  const { buyFires } = use(OverThePage)
  return (
    <Dialog isOpen={isOpen} title="Fuegos insuficientes" onClose={onClose}>
      <div className="grid gap-2 pt-2 pb-6 text-center">
        {missingFires > 0 && (
          <p>
            <span className="block text-soft">Te faltan</span>
            <span className="block text-figure">{formatFires(missingFires)}</span>
          </p>
        )}
        <p className="text-soft">Compra Fuegos y vuelve a intentarlo.</p>
      </div>
      <DialogActions>
        <Button look="quiet" onClick={onClose}>
          Ahora no
        </Button>
        {buysInPlace ? (
          <Button
            onClick={() => {
              onClose()
              buyFires()
            }}
          >
            Comprar Fuegos
          </Button>
        ) : (
          <Link
            to={paths.wallet({ tab: 'fires', open: 'buy' })}
            onClick={onClose}
            className={buttonClass()}
          >
            Comprar Fuegos
          </Link>
        )}
      </DialogActions>
    </Dialog>
  )
}
