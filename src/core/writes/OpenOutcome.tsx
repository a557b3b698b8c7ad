import { type ReactNode, useState, useTransition } from 'react'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'

interface OpenOutcomeProps<Input> {
  /** A `useOperation` or a `useCheckedWrite`. */
  of: {
    open: Input | undefined
    settle: () => Promise<boolean>
    wasRetried?: boolean
    isFailing?: boolean
    setAside?: () => void
    unreadable?: string
    discard?: () => void
  }
  /** The text of the button. It should say so if the button sends the operation again. */
  action?: string
  /** Adds a button that gives the operation up, for when its owner may not want it any more. */
  onDiscard?: () => unknown
  /** Says which operation it is. */
  children: (input: Input) => ReactNode
}

/** Stands above a form's button while the outcome of its last operation is unknown. */
export function OpenOutcome<Input>({ children, ...props }: OpenOutcomeProps<Input>) {
  const { open, unreadable, discard } = props.of
  if (open !== undefined) return <OpenNotice {...props}>{children(open)}</OpenNotice>
  if (!unreadable) return null
  return (
    <OpenNotice {...props} action={null} onDiscard={discard}>
      {unreadable} Búscala en tu historial antes de repetirla.
    </OpenNotice>
  )
}

function OpenNotice({
  of: { settle, wasRetried, isFailing, setAside },
  action = 'Comprobar ahora',
  onDiscard = isFailing ? setAside : undefined,
  children,
}: Omit<OpenOutcomeProps<unknown>, 'action' | 'children'> & {
  action?: string | null
  children: ReactNode
}) {
  const [isSettling, startSettling] = useTransition()
  const [isDiscarding, startDiscarding] = useTransition()
  const [wasPressed, setWasPressed] = useState(false)
  return (
    <div role="alert">
      <Notice tone="warning" title="Aún no sabemos si se realizó">
        <p>{children}</p>
        {(wasRetried || wasPressed) && !isSettling && (
          <p className="mt-2 font-semibold">
            {isFailing
              ? 'El servidor sigue fallando. Si lo descartas, comprueba antes que no se haya realizado.'
              : 'Seguimos sin respuesta. Prueba de nuevo en un momento.'}
          </p>
        )}
        <div className="mt-3 flex flex-wrap gap-2">
          {action && (
            <Button
              look="quiet"
              size="small"
              isBusy={isSettling}
              disabled={isDiscarding}
              onClick={() =>
                startSettling(async () => {
                  setWasPressed(!(await settle()))
                })
              }
            >
              {action}
            </Button>
          )}
          {onDiscard && (
            <Button
              look="plain"
              size="small"
              isBusy={isDiscarding}
              disabled={isSettling}
              onClick={() =>
                startDiscarding(async () => {
                  await onDiscard()
                })
              }
            >
              Descartar
            </Button>
          )}
        </div>
      </Notice>
    </div>
  )
}
