import type { ReactNode } from 'react'
import { type DialogControl, PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { List } from '@/ui/lists/List'
import { Loaded, type Read } from '@/ui/lists/Loaded'
import { ProfileSection, type ProfileSectionProps, Sentence } from '../page/ProfileSection'

interface SummaryProps extends Pick<ProfileSectionProps, 'icon' | 'title' | 'ref'> {
  read: Read<unknown>
  count: number
  failure: string
  empty: string
  /** A button of the section's own. */
  action?: ReactNode
  /** The dialog with the whole list. */
  all: (control: DialogControl) => ReactNode
  /** The first rows. */
  children: ReactNode
}

/** The beginning of one of the person's lists, and the way to all of it. */
export function Summary({
  read,
  count,
  failure,
  empty,
  action,
  all,
  children,
  ...head
}: SummaryProps) {
  const dialogs = useDialogPile<{ all: void }>()
  const isEmpty = read.data !== undefined && count === 0
  return (
    <ProfileSection
      {...head}
      badge={read.data === undefined && count === 0 ? undefined : count}
      onSeeAll={count > 0 ? () => dialogs.open('all') : undefined}
      // Where the summaries are in sight at once, each keeps the room of its two rows.
      className={isEmpty ? undefined : 'sm:min-h-54'}
    >
      <Loaded {...{ read, failure }} skeleton={count === 0 && <Sentence>Cargando...</Sentence>}>
        {() => isEmpty && <Sentence>{empty}</Sentence>}
      </Loaded>
      {action}
      {count > 0 && <List>{children}</List>}
      <PiledDialog of={dialogs} name="all">
        {all}
      </PiledDialog>
    </ProfileSection>
  )
}
