/*
 * Draws the currency calculator with the user's two balances below it. It keeps no state of its
 * own: mode and amount come from the parent, each edit goes back through onChange, and the result
 * is worked out again on every render. The buttons only call the parent's callbacks, to close, to
 * buy or to open the history of one of the balances.
 */
import { X } from 'lucide-react'
import type { ReactNode } from 'react'
import { formatAmount } from '@/core/format'
import { useBalance } from '@/core/money/balance'
import { convertAtRate, type RateMode } from '@/core/money/convertAtRate'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { MoneyField } from '@/ui/fields/MoneyField'
import { SegmentedChoice } from '@/ui/fields/SegmentedChoice'
import { IconButton } from '@/ui/IconButton'
import type { RateMusicOverlayProps } from './RateMusicOverlay'

/** The calculator's typed values, which stay when its panel closes. */
export interface Calculation {
  mode: RateMode
  /**
   * The text as typed, not a number, so an empty or half-typed amount can be kept as it is.
   */
  amount: string
}

/**
 * Label, placeholder and currency sign for each mode, spread into the amount field. The sign names
 * the currency that is typed in, not that of the result: USD when multiplying, Bs when dividing.
 */
const FIELDS = {
  multiply: { label: 'Monto base (ej. USD)', placeholder: 'Ej: 10', sign: 'USD' },
  divide: { label: 'Monto base (ej. Bs)', placeholder: 'Ej: 1000', sign: 'Bs' },
}

/** Converts between dollars and Bs at today's rate, and leads to the wallet. */
export function CalculatorPanel({
  rate,
  calculation: { mode, amount },
  onChange,
  onClose,
  onBuy,
  onHistory,
}: Pick<RateMusicOverlayProps, 'onClose' | 'onBuy' | 'onHistory'> & {
  rate: number
  calculation: Calculation
  /**
   * Receives a complete calculation, never a part. Changing the mode sends an empty amount along,
   * since the typed number belonged to the other currency: 10 entered as dollars would otherwise
   * stand there as 10 Bs.
   */
  onChange: (calculation: Calculation) => void
}) {
  const { fires, coins } = useBalance()
  return (
    <Card className="grid gap-3">
      <div className="flex items-center gap-3">
        <div className="min-w-0 flex-1">
          <h2 className="text-section">Calculadora rápida Bs</h2>
          <p className="text-note text-soft">Convierte usando la tasa BCV actual.</p>
        </div>
        <IconButton label="Cerrar ambos" icon={<X />} onClick={onClose} />
      </div>
      <SegmentedChoice
        label="Operación"
        isLabelHidden
        value={mode}
        onChange={(next) => onChange({ mode: next, amount: '' })}
        options={[
          { value: 'multiply', label: 'Multiplicar' },
          { value: 'divide', label: 'Dividir' },
        ]}
      />
      <MoneyField
        {...FIELDS[mode]}
        value={amount}
        onChange={(next) => onChange({ mode, amount: next })}
      />
      <div className="rounded-field bg-raised p-4">
        <div className="text-note text-soft">Resultado</div>
        <output className="block text-title wrap-anywhere">
          {convertAtRate(mode, amount, rate)}
        </output>
        <div className="text-note text-faint">Tasa BCV: {formatAmount(rate)} Bs</div>
      </div>
      <div className="divide-y divide-line rounded-field bg-raised px-4">
        <Balance label="Fuegos" amount={`🔥 ${formatAmount(fires)}`}>
          <Button size="small" onClick={onBuy}>
            Comprar
          </Button>
          <Button size="small" look="quiet" onClick={() => onHistory('fires')}>
            Historial
          </Button>
        </Balance>
        <Balance label="DataCoins" amount={`💰 ${formatAmount(coins)}`}>
          <Button size="small" look="quiet" onClick={() => onHistory('coins')}>
            Historial
          </Button>
        </Balance>
      </div>
    </Card>
  )
}

/**
 * Declared below the panel that uses it, which works because the panel reads it only while
 * rendering, after the whole module has run.
 */
const Balance = ({
  label,
  amount,
  children,
}: {
  label: string
  amount: string
  /**
   * Buttons for this balance, placed after the text; the text column shrinks and wraps so that a
   * long amount does not push them out.
   */
  children: ReactNode
}) => (
  <div className="flex min-h-14 items-center gap-2 py-2">
    <div className="min-w-0 flex-1">
      <div className="text-note text-soft">{label}</div>
      <div className="font-bold wrap-anywhere">{amount}</div>
    </div>
    {children}
  </div>
)
