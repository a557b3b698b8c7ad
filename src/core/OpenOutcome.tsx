import { type ReactNode, useTransition } from 'react'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'

interface OpenOutcomeProps<Input> {
  /** A `useOperation` or a `useCheckedWrite`. */
  of: { open: Input | undefined; settle: () => Promise<boolean> }
  /** The button; name it for what it does where it sends the operation again. */
  action?: string
  /** Says which operation it is. */
  children: (input: Input) => ReactNode
}

/** Stands above a form's button for as long as nobody knows how its last operation ended. */
export function OpenOutcome<Input>({
  of: { open, settle },
  action = 'Comprobar ahora',
  children,
}: OpenOutcomeProps<Input>) {
  const [isSettling, startSettling] = useTransition()
  if (open === undefined) return null
  return (
    <div role="status">
      <Notice title="Aún no sabemos si se realizó">
        <p>{children(open)}</p>
        <Button
          look="quiet"
          size="small"
          className="mt-3"
          isBusy={isSettling}
          onClick={() =>
            startSettling(async () => {
              await settle()
            })
          }
        >
          {action}
        </Button>
      </Notice>
    </div>
  )
}
