/** The ways in which a store pays its suppliers, in the order of display. */
export const paymentMethodOptions = [
  { id: 'bs_pos', label: 'Tarjeta débito' },
  { id: 'bs_cash', label: 'Efectivo Bs' },
  { id: 'bs_transfer', label: 'Transferencia Bs' },
  { id: 'cash_usdt', label: 'Efectivo USDT' },
  { id: 'usdt_tron', label: 'USDT (TRON)' },
]

export const isInBolivars = (method: string) => method.startsWith('bs_')

/** A method's label; a method typed by hand stays as it is. */
export const methodLabel = (method: string | null | undefined) =>
  paymentMethodOptions.find(({ id }) => id === method)?.label ?? method
