import type { ReactNode } from 'react'
import { formatDateTime } from '@/core/format'
import { useUntoldWrites } from '@/core/writes/untoldWrites'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'

/** Names each `{ untold }` action whose answer got lost, until the administrator has confirmed the notice. */
export function UntoldNotices({
  on,
  title,
  className,
  children,
}: {
  /** The `on` of the action, or the beginning that several rows share. */
  on: string
  title: string
  className?: string
  /** What to do before trying again. */
  children: ReactNode
}) {
  const untold = useUntoldWrites(on)
  if (untold.length === 0) return null
  return (
    <div role="status" className={cx('grid gap-3', className)}>
      {untold.map(({ id, what, sentAt, forget }) => (
        <Notice key={id} tone="warning" title={title}>
          <p className="wrap-anywhere">{what}</p>
          <p>
            {formatDateTime(sentAt)}, sin respuesta. {children}
          </p>
          <Button look="quiet" size="small" className="mt-3" onClick={forget}>
            Entendido
          </Button>
        </Notice>
      ))}
    </div>
  )
}
