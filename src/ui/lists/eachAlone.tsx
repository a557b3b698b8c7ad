import { isValidElement, type ReactNode } from 'react'
import { Boundary } from '@/ui/Boundary'

/** Stands in the place of a row that can't be drawn: users count the rows. */
export const ODD_ROW = 'No pudimos mostrar esta fila'

function Thrown({ error }: { error: unknown }): ReactNode {
  throw error
}

/** `rows.map(eachAlone(draw))`: if `draw` fails for one record, only its own row is missing. */
export const eachAlone =
  <Row,>(
    draw: (row: Row, index: number) => ReactNode,
    instead: ReactNode = <li className="p-4 text-soft">{ODD_ROW}</li>,
  ) =>
  (row: Row, index: number) => {
    let drawn: ReactNode
    try {
      drawn = draw(row, index)
    } catch (error) {
      drawn = <Thrown error={error} />
    }
    const key = isValidElement(drawn) ? drawn.key : null
    return (
      <Boundary key={key ?? `row ${index}`} resetKey={row} fallback={() => instead}>
        {drawn}
      </Boundary>
    )
  }
