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
  /** An additional button for the section. */
  action?: ReactNode
  /** The dialog with the whole list. */
  all: (control: DialogControl) => ReactNode
  /** The first rows. */
  children: ReactNode
}

/** The first rows of one of the user's lists, and the way to all of them. */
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
      // When several summaries are in sight, each keeps the height of two rows.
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
