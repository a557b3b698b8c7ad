/**
 * Holds one table of banks and derives the rest from it: the choices of a select field, built once
 * when the module loads, and the lookup of a name by code. Sorting works on a copy, so the table
 * keeps its order by code. The code is what a choice stores, and it must stay text: as a number,
 * "0102" would lose its zero and no longer be found.
 */
export interface Bank {
  /** Four digits, kept as text because of the leading zero. */
  code: string
  name: string
  fullName: string
}

/**
 * A bank without a third argument uses its short name for both: "0156" has "100% Banco" twice.
 */
const bank = (code: string, name: string, fullName = name): Bank => ({ code, name, fullName })

/** The Venezuelan banks, for payments in Bs. */
export const VENEZUELA_BANKS: readonly Bank[] = [
  bank('0102', 'Venezuela', 'Banco de Venezuela'),
  bank('0104', 'Venezolano de Crédito', 'Banco Venezolano de Crédito'),
  bank('0105', 'Mercantil', 'Banco Mercantil'),
  bank('0108', 'Provincial BBVA', 'Banco Provincial BBVA'),
  bank('0114', 'del Caribe', 'Banco del Caribe'),
  bank('0115', 'Exterior', 'Banco Exterior'),
  bank('0116', 'BOD', 'Banco Occidental de Descuento (BOD)'),
  bank('0128', 'Caroní', 'Banco Caroní'),
  bank('0134', 'Banesco', 'Banesco Banco Universal'),
  bank('0138', 'Plaza', 'Banco Plaza'),
  bank('0149', 'Pueblo Soberano', 'Banco del Pueblo Soberano'),
  bank('0156', '100% Banco'),
  bank('0157', 'Del Sur', 'Del Sur Banco Universal'),
  bank('0163', 'del Tesoro', 'Banco del Tesoro'),
  bank('0166', 'Agrícola', 'Banco Agrícola de Venezuela'),
  bank('0168', 'Bancrecer'),
  bank('0169', 'Mi Banco'),
  bank('0171', 'Activo', 'Banco Activo'),
  bank('0172', 'Bancamiga'),
  bank('0174', 'Banplus'),
  bank('0175', 'Bicentenario', 'Bicentenario Banco Universal'),
  bank('0190', 'Citibank'),
  bank('0191', 'BNC', 'Banco Nacional de Crédito'),
]

/** The choices for one's own bank, sorted by name. */
export const PAYOUT_BANK_OPTIONS = VENEZUELA_BANKS.toSorted((one, other) =>
  one.name.localeCompare(other.name, 'es'),
).map(({ code, name }) => ({ value: code, label: `${code} - ${name}` }))

/**
 * The code must match exactly: "0102" gives "Venezuela", while "102" or an unknown code gives an
 * empty string.
 */
export const bankNameOf = (code: string): string =>
  VENEZUELA_BANKS.find((known) => known.code === code)?.name ?? ''
