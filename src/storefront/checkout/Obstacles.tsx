/*
 * Lists each reason that blocks the order and, where the reason is a changed cart line, offers a
 * button that writes the change into the cart. Without obstacles it renders nothing.
 */
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { useCart } from '../CartProvider'
import { asAccepted, type Changed } from './basket'

/** What the store won't accept, and what has changed since it was chosen. Said before any money is sent. */
export function Obstacles({
  obstacles,
  changed,
}: {
  obstacles: readonly string[]
  changed: readonly Changed[]
}) {
  const { setCart } = useCart()
  const accept = (changes: readonly Changed[]) =>
    setCart((lines) =>
      lines.map((line) => {
        // Matched by signature against the cart as it is when the update runs, so lines without a
        // change pass through untouched.
        const change = changes.find((one) => one.line.signature === line.signature)
        return change ? asAccepted(line, change.line) : line
      }),
    )
  if (obstacles.length === 0) return null
  return (
    <div role="alert">
      <Notice tone="bad" title="Este pedido no se puede enviar así">
        {obstacles.map((text) => {
          // Changes are tied to an obstacle by its exact text, so one button accepts all that
          // share it.
          const changes = changed.filter((one) => one.text === text)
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
