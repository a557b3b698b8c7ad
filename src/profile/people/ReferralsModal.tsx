/*
 * Lists the people the user has invited. The parent already holds them, so atHand wraps the array
 * in the form LoadedList reads, and no request is made. A person without a display name is titled
 * by username.
 */
import { atName, formatDate } from '@/core/format'
import type { DialogControl } from '@/core/screens/dialogPile'
import { ListRow } from '@/ui/lists/List'
import { atHand, LoadedList } from '@/ui/lists/Loaded'
import { Dialog } from '@/ui/overlays/Dialog'
import type { ReferredPerson } from '../records'

export const ReferralsModal = ({
  people,
  ...control
}: DialogControl & { people: ReferredPerson[] }) => (
  <Dialog {...control} title="Mis referidos">
    <LoadedList label="Referidos" read={atHand(people)} empty="Aún no tienes usuarios referidos.">
      {({ id, username, display_name, created_at }) => (
        <ListRow
          key={id}
          title={display_name || username}
          note={atName(username)}
          endNote={formatDate(created_at)}
        />
      )}
    </LoadedList>
  </Dialog>
)
