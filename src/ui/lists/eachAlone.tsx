import { isValidElement, type ReactNode } from 'react'
import { Boundary } from '@/ui/Boundary'

/** People count rows, so one that can't be drawn keeps its place. */
export const ODD_ROW = 'No pudimos mostrar esta fila'

function Thrown({ error }: { error: unknown }): ReactNode {
  throw error
}

/** `rows.map(eachAlone(draw))`: a record that `draw` can't cope with costs only its own row. */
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
