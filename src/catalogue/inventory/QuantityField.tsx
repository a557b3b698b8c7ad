import { MoneyField, type MoneyFieldProps } from '@/ui/fields/MoneyField'
import { quantityIn } from './quantities'

/** A quantity with its unit beside it. It holds the text as typed: see `quantityIn`. */
export const QuantityField = ({
  unit,
  ...field
}: MoneyFieldProps & { unit: string | null | undefined }) => (
  <MoneyField isCompact read={(typed) => quantityIn(typed, unit)} {...field} />
)
