import { MoneyField, type MoneyFieldProps } from '@/ui/fields/MoneyField'
import { quantityIn } from './quantities'

/** A quantity beside which its unit is chosen. It holds the text as typed: see `quantityIn`. */
export const QuantityField = ({
  unit,
  ...field
}: MoneyFieldProps & { unit: string | null | undefined }) => (
  <MoneyField isCompact read={(typed) => quantityIn(typed, unit)} {...field} />
)
