/*
 * Lists the tasks that stand between a user and the first withdrawal, each with its progress. The
 * card exists only while `hasOpenGoals` says that something is open, and a deposit is named as the
 * other way to unlock.
 */
import { useQuery } from '@tanstack/react-query'
import { Link } from 'react-router'
import { paths } from '@/core/links/paths'
import { toNumber } from '@/core/numbers'
import { useAuth } from '@/core/session/session'
import { Badge } from '@/ui/Badge'
import { Card } from '@/ui/Card'
import { cx } from '@/ui/cx'
import { hasOpenGoals, payoutQueries } from '../payoutQueries'

/** The goals before a first withdrawal. */
export function WithdrawalGoals() {
  const { user } = useAuth()
  // `enabled` comes after the spread so that it overrides whatever the shared query options say.
  const { data: progress } = useQuery({ ...payoutQueries.firstRedeem, enabled: user !== null })
  // Undefined progress counts as no open goals, so the card stays away when signed out and while
  // the first read is running.
  if (!hasOpenGoals(progress)) return null
  // Progress is capped at its target: 130 of 100 reads "100/100". The green colour follows the
  // `completed` flag and not these numbers.
  return (
    <Card className="grid gap-3">
      <div className="flex items-start justify-between gap-3">
        <div>
          <h3 className="font-semibold">Metas de retiro</h3>
          <p className="text-note text-soft">Completa las tareas para habilitar tu primer retiro</p>
        </div>
        <Badge tone="warning">REQUERIDO</Badge>
      </div>
      <ul className="grid gap-1.5">
        {progress?.metas?.map(({ key, title, current, target, completed }) => (
          <li key={key} className="flex justify-between gap-3">
            {key === 'experience' && !completed ? (
              // Games give only single points, so this leads to where they are explained and sold.
              <Link
                to={paths.wallet({ open: 'experience' })}
                className="-my-2.5 py-2.5 text-accent underline"
              >
                {title}
              </Link>
            ) : (
              <span className="text-soft">{title}</span>
            )}
            <span className={cx('font-semibold', completed && 'text-good')}>
              {Math.min(toNumber(current), toNumber(target))}/{toNumber(target)}
            </span>
          </li>
        ))}
      </ul>
      <p className="text-note text-soft">
        O desbloquea instantáneamente depositando <b className="text-fire">3.000 🔥</b>
      </p>
    </Card>
  )
}
