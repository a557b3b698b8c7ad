import { type ReactNode, useTransition } from 'react'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'

interface OpenOutcomeProps<Input> {
  /** A `useOperation` or a `useCheckedWrite`. */
  of: { open: Input | undefined; settle: () => Promise<boolean> }
  /** The button; name it for what it does where it sends the operation again. */
  action?: string
  /** Offers to give it up, where sending it again may be the last thing its owner wants. */
  onDiscard?: () => void
  /** Says which operation it is. */
  children: (input: Input) => ReactNode
}

/** Stands above a form's button for as long as nobody knows how its last operation ended. */
export function OpenOutcome<Input>({
  of: { open, settle },
  action = 'Comprobar ahora',
  onDiscard,
  children,
}: OpenOutcomeProps<Input>) {
  const [isSettling, startSettling] = useTransition()
  if (open === undefined) return null
  return (
    <div role="status">
      <Notice tone="warning" title="Aún no sabemos si se realizó">
        <p>{children(open)}</p>
        <div className="mt-3 flex flex-wrap gap-2">
          <Button
            look="quiet"
            size="small"
            isBusy={isSettling}
            onClick={() =>
              startSettling(async () => {
                await settle()
              })
            }
          >
            {action}
          </Button>
          {onDiscard && (
            <Button look="plain" size="small" onClick={onDiscard}>
              Descartar
            </Button>
          )}
        </div>
      </Notice>
    </div>
  )
}
