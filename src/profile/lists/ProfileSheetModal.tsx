/*
 * Gives the profile's list dialogs a common look: a title with icon and optional count, and the
 * content stacked below it with even gaps. The dialog control passes straight through to `Dialog`.
 * A group heading and a link styled as a small button complete the set.
 */
import type { ReactNode } from 'react'
import type { DialogControl } from '@/core/screens/dialogPile'
import { Badge } from '@/ui/Badge'
import { buttonClass } from '@/ui/Button'
import { Dialog } from '@/ui/overlays/Dialog'

/** The frame of the dialogs behind "Ver todo". */
export function ProfileSheetModal({
  icon,
  title,
  count,
  children,
  ...control
}: DialogControl & { icon: ReactNode; title: string; count?: number; children: ReactNode }) {
  // Only undefined hides the badge; 0 is shown, so a caller that wants no badge for an empty list
  // must pass undefined.
  const head = (
    <span className="flex items-center gap-2.5 [&>svg]:size-5 [&>svg]:text-soft">
      {icon}
      {title}
      {count !== undefined && <Badge>{count}</Badge>}
    </span>
  )
  return (
    <Dialog {...control} title={head}>
      <div className="grid grid-cols-1 gap-3">{children}</div>
    </Dialog>
  )
}

export const GroupTitle = ({ children }: { children: string }) => (
  <h3 className="-mb-1 text-note font-semibold text-soft not-first:mt-2">{children}</h3>
)

/** Opens a new tab, so that the list stays where it was. */
export const TabLink = (link: { href: string; download?: boolean; children: string }) => (
  <a
    href={link.href}
    download={link.download}
    target="_blank"
    rel="noopener noreferrer"
    className={buttonClass({ look: 'quiet', size: 'small' })}
  >
    {link.children}
  </a>
)
