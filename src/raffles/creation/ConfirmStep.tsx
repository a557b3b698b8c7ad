/*
 * Draws the last step: a summary of the draft, a field for terms, and a notice of what confirming
 * does. The rows depend on the mode, and so does the notice. Nothing is sent from here; the
 * wizard's own button creates the raffle.
 */
import { capitalized, formatShortAmount } from '@/core/format'
import { Notice } from '@/ui/Badge'
import { TextArea } from '@/ui/fields/TextField'
import { Figures } from '@/ui/Figures'
import { RAFFLE_MODE_NAMES } from '../constants'
import type { StepProps } from './stepParts'
import { usePriceForBuyers } from './usePriceForBuyers'

/**
 * Free text can be long and without spaces, so it gets a width limit and may break anywhere.
 */
const Typed = ({ text }: { text: string | null }) => (
  <span className="block max-w-52 wrap-anywhere sm:max-w-md">{text}</span>
)

export function ConfirmStep({ form, cost }: StepProps) {
  const { name, numbersRange, mode, entryPrice, visibility, prizeDescription } = form.values
  // Splits the summary: outside prize mode there are five rows, with the entry price; a prize
  // raffle has seven, with the prize, its price per number and the creation cost as the total.
  const isPrize = mode === 'prize'
  // Called in each mode, as a hook can't sit behind a condition, though only a prize raffle shows
  // it.
  const price = usePriceForBuyers(form.values)
  return (
    <>
      <Figures
        figures={[
          { label: 'Nombre:', value: <Typed text={name} /> },
          { label: 'Números:', value: numbersRange },
          { label: 'Modo:', value: RAFFLE_MODE_NAMES[mode] },
          ...(isPrize ? [] : [{ label: 'Precio:', value: `${formatShortAmount(entryPrice)} 🔥` }]),
          { label: 'Visibilidad:', value: capitalized(visibility) },
          ...(isPrize
            ? [
                { label: 'Premio:', value: <Typed text={prizeDescription} /> },
                { label: 'Precio por número:', value: <Typed text={price} /> },
                { label: 'Costo creación:', value: `${formatShortAmount(cost)} 🔥`, isTotal: true },
              ]
            : []),
        ]}
      />
      <TextArea
        label="Términos y Condiciones (opcional)"
        placeholder="Ingresa reglas específicas, restricciones, etc..."
        {...form.field('termsConditions')}
      />
      <Notice tone="good" title="Todo listo para crear tu rifa">
        Al confirmar se creará la rifa y{' '}
        {isPrize
          ? `se deducirán ${formatShortAmount(cost)} fuegos de tu cuenta`
          : 'estará disponible inmediatamente'}
      </Notice>
    </>
  )
}
