/*
 * Lets staff tick which order columns they want to see, while the caller keeps the choice as a
 * list of hidden names. Each tick hands a new list back through the callback, and the boxes follow
 * once the caller passes it in again.
 */
import type { ReactElement } from 'react'
import { Checkbox } from '@/ui/fields/Toggles'
import { Popover } from '@/ui/overlays/Popover'

/**
 * The order of the keys is the order of the checkboxes, and the keys also form the type below.
 */
const COLUMN_NAMES = {
  actions: 'Acciones',
  total: 'Total',
  reference: 'Referencia',
  type: 'Tipo',
  status: 'Estado',
  created: 'Creado',
}
export type ColumnName = keyof typeof COLUMN_NAMES

/** Chooses the columns of the active orders. */
export function ColumnChoice({
  hidden,
  onChange,
  trigger,
}: {
  hidden: ColumnName[]
  /**
   * Gets a new array and leaves the old one untouched: with ['type'] hidden, unticking total gives
   * ['type', 'total'], and ticking type again gives ['total'].
   */
  onChange: (hidden: ColumnName[]) => void
  trigger: ReactElement
}) {
  return (
    <Popover opensOnHover label="Columnas" trigger={trigger}>
      {() => (
        <div className="grid grid-cols-2 gap-x-4">
          {(Object.keys(COLUMN_NAMES) as ColumnName[]).map((name) => (
            <Checkbox
              key={name}
              label={COLUMN_NAMES[name]}
              checked={!hidden.includes(name)}
              onChange={(isOn) =>
                onChange(isOn ? hidden.filter((other) => other !== name) : [...hidden, name])
              }
            />
          ))}
        </div>
      )}
    </Popover>
  )
}
