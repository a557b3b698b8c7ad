import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { useCart } from '../CartProvider'
import { type Renamed, withNamesOf } from './basket'

/**
 * What a store would refuse, and what is called otherwise than it was chosen, said before anybody
 * sends money.
 */
export function Obstacles({
  obstacles,
  renamed,
}: {
  obstacles: readonly string[]
  renamed: readonly Renamed[]
}) {
  const { setCart } = useCart()
  const accept = (changes: readonly Renamed[]) =>
    setCart((lines) =>
      lines.map((line) => {
        const change = changes.find((one) => one.line.signature === line.signature)
        return change ? withNamesOf(line, change.line) : line
      }),
    )
  if (obstacles.length === 0) return null
  return (
    <div role="alert">
      <Notice tone="bad" title="Este pedido no se puede enviar así">
        {obstacles.map((text) => {
          const changes = renamed.filter((one) => one.text === text)
          return (
            <div key={text}>
              <p>{text}</p>
              {changes.length > 0 && (
                <Button look="quiet" size="small" className="my-2" onClick={() => accept(changes)}>
                  Aceptar el cambio
                </Button>
              )}
            </div>
          )
        })}
      </Notice>
    </div>
  )
}
