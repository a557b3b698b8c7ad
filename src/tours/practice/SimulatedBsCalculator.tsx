/*
 * Shows a small currency calculator in a practice panel and works out its results anew on every
 * render. The mode and the typed amount are the only state; the label, sign, placeholder and
 * result all follow from them. No button here opens another screen: closing, opening the Fires,
 * the history and buying all call onComplete, so whichever the learner presses ends the practice.
 */
import { X } from 'lucide-react'
import { useState } from 'react'
import { formatAmount } from '@/core/format'
import { convertAtRate, type RateMode } from '@/core/money/convertAtRate'
import { Button } from '@/ui/Button'
import { MoneyField } from '@/ui/fields/MoneyField'
import { SegmentedChoice } from '@/ui/fields/SegmentedChoice'
import { IconButton } from '@/ui/IconButton'
import { PanelTitle, PracticePanel } from './PracticePanel'

/**
 * Feeds both the conversion and the rate printed under it, so the two can't disagree.
 */
const DEMO_RATE = 464.74
/**
 * What changes with the operation. The examples are strings because they serve both as
 * placeholders and as the starting text of the amount field.
 */
const MODES = {
  multiply: { example: '10', label: 'Monto base (ej. USD)', sign: 'USD' },
  divide: { example: '1000', label: 'Monto base (ej. Bs)', sign: 'Bs' },
}

/** Practises the header's calculator with a demo rate. */
export function SimulatedBsCalculator({ onComplete }: { onComplete: () => void }) {
  const [mode, setMode] = useState<RateMode>('multiply')
  // Must be the example of the mode that is set at the start, since the two are only brought
  // together again when the mode changes.
  const [amount, setAmount] = useState(MODES.multiply.example)
  const { example, label, sign } = MODES[mode]
  return (
    <PracticePanel
      label="Calculadora rápida Bs"
      header={
        <>
          <PanelTitle>🧮 Calculadora rápida Bs</PanelTitle>
          <IconButton label="Cerrar" icon={<X />} onClick={onComplete} />
        </>
      }
    >
      <p className="text-soft">Convierte usando la tasa BCV actual.</p>
      <SegmentedChoice
        label="Operación"
        isLabelHidden
        value={mode}
        onChange={(next) => {
          // Both are set in one event, so React draws them together and the old amount never
          // appears under the new currency. Going from multiply to divide puts 1000 in the field,
          // whatever was typed before.
          setMode(next)
          setAmount(MODES[next].example)
        }}
        options={[
          { value: 'multiply', label: 'Multiplicar' },
          { value: 'divide', label: 'Dividir' },
        ]}
      />
      <MoneyField
        label={label}
        placeholder={`Ej: ${example}`}
        sign={sign}
        value={amount}
        onChange={setAmount}
      />
      <div>
        <div className="text-note text-soft">Resultado</div>
        <output className="block text-title">{convertAtRate(mode, amount, DEMO_RATE)}</output>
        <div className="text-note text-faint">Tasa BCV: {formatAmount(DEMO_RATE)} Bs</div>
      </div>
      <div className="flex items-center justify-between gap-3 rounded-field bg-raised px-4 py-3">
        <div>
          <div className="text-note text-soft">Fuegos</div>
          <strong className="text-section">🔥 {formatAmount(Number(amount) * 300)}</strong>
        </div>
        <Button look="quiet" icon={<span>🔥</span>} onClick={onComplete}>
          Abrir
        </Button>
      </div>
      <div className="flex gap-3 *:flex-1">
        <Button look="quiet" onClick={onComplete}>
          Historial
        </Button>
        <Button onClick={onComplete}>Comprar fuegos</Button>
      </div>
    </PracticePanel>
  )
}
