/*
 * Lists the saved places in a dialog, and turns that dialog into the editor while a place is added
 * or corrected. The list hands a chosen place to `onSelect`. Corrections from the editor and
 * deletions from the list both reach the caller through `onCorrect`, so that it can replace or
 * drop a point it still holds. Deleting refreshes the `SAVED` data from which the list is drawn.
 */
import { useQuery } from '@tanstack/react-query'
import { Bookmark, Plus } from 'lucide-react'
import { useState } from 'react'
import { getBackendErrorMessage } from '@/core/net/failures'
import type { DialogControl } from '@/core/screens/dialogPile'
import { useAuth } from '@/core/session/session'
import { orSentAgain } from '@/core/writes/orFoundInPlace'
import { useWrite } from '@/core/writes/useWrite'
import { Button } from '@/ui/Button'
import { EmptyState } from '@/ui/EmptyState'
import { LoadedList } from '@/ui/lists/Loaded'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { formatPoint, isValidPoint, pointText } from '../points'
import type { SavedLocation } from '../records'
import { SavedLocationEditor } from './SavedLocationEditor'
import { deleteLocation, type KnownPlace, SAVED, savedLocationsQuery } from './savedLocations'

interface SavedLocationsProps {
  onSelect: (name: string, location: SavedLocation['location']) => void
}

/** The user's saved places: to choose one, or to edit them. */
export function SavedLocationsModal({
  title = 'Mis direcciones',
  onSelect,
  onCorrect,
  ...control
}: DialogControl &
  SavedLocationsProps & {
    title?: string
    /**
     * Called when a place was corrected, or deleted (without `now`), so that its old point is used no more.
     */
    onCorrect: (before: KnownPlace, now?: KnownPlace) => void
  }) {
  // Null shows the list. The place is wrapped in an object so that a new one, where `saved` is
  // undefined, still differs from null and opens the editor.
  const [editing, setEditing] = useState<{ saved?: SavedLocation } | null>(null)
  // Serves for going back as well as for a finished save; either way the dialog itself stays open.
  const showList = () => setEditing(null)
  // Both branches render a `Dialog` in the same position, so React keeps it mounted and changes
  // only its properties and contents.
  return editing ? (
    <Dialog
      {...control}
      title={editing.saved ? 'Editar dirección' : 'Nueva dirección'}
      note={title}
      onBack={showList}
    >
      <SavedLocationEditor saved={editing.saved} onCorrect={onCorrect} onDone={showList} />
    </Dialog>
  ) : (
    <Dialog
      {...control}
      title={title}
      note="Guarda tus ubicaciones favoritas para usarlas como Origen/Destino."
    >
      <SavedList
        onSelect={onSelect}
        onEdit={(saved) => setEditing({ saved })}
        onDeleted={({ location }) => onCorrect(location)}
      />
      <DialogActions>
        <Button look="quiet" onClick={control.onClose}>
          Cerrar
        </Button>
      </DialogActions>
    </Dialog>
  )
}

function SavedList({
  onSelect,
  onEdit,
  onDeleted,
}: SavedLocationsProps & {
  onEdit: (saved?: SavedLocation) => void
  onDeleted: (saved: SavedLocation) => void
}) {
  // The editor looks for a newly saved place with this same query and user id, so both work on one
  // list.
  const read = useQuery(savedLocationsQuery(useAuth().user?.id))
  const deleting = useWrite({
    // Ties each deletion to its row, so that `isRunningFor(id)` marks only the button of the place
    // being deleted.
    rowOf: ({ id }: SavedLocation) => id,
    // Passed as a function, so that `orSentAgain` can start the deletion again.
    send: ({ id }) => orSentAgain(() => deleteLocation(id)),
    refreshes: [SAVED],
    failure: 'No se pudo eliminar',
    // Reported only after success: while the deletion can still fail, the place exists and its
    // point may stay in use.
    onSuccess: (_, saved) => onDeleted(saved),
  })
  return (
    <div className="grid grid-cols-1 gap-3">
      <Button look="quiet" icon={<Plus />} onClick={() => onEdit()}>
        Nueva dirección
      </Button>
      <LoadedList
        read={read}
        label="Direcciones guardadas"
        failure={getBackendErrorMessage(read.error, 'No se pudieron cargar tus direcciones')}
        skeleton={<p className="py-10 text-center text-soft">Cargando...</p>}
        empty={<EmptyState icon={<Bookmark />} title="Aún no tienes direcciones guardadas" />}
      >
        {(saved) => {
          // Without an `id` the delete button does nothing, not even ask for confirmation, as
          // there would be no row to name to the back end.
          const { id, name, location } = saved
          // Coordinates take the place of a missing label. A place whose point isn't valid can
          // still be edited or deleted, but not chosen.
          const { label, coords } = location
          return (
            <li key={id} className="grid gap-3 p-4">
              <div className="wrap-anywhere">
                <div className="font-semibold">{name}</div>
                <div className="line-clamp-2 text-soft">
                  {label || (coords && pointText(coords))}
                </div>
                {coords && <div className="text-note text-faint">{formatPoint(coords)}</div>}
              </div>
              <div className="flex gap-2">
                <Button
                  size="small"
                  className="flex-1"
                  disabled={!isValidPoint(coords)}
                  onClick={() => onSelect(name, location)}
                >
                  Usar
                </Button>
                <Button size="small" look="quiet" onClick={() => onEdit(saved)}>
                  Editar
                </Button>
                <Button
                  size="small"
                  look="danger"
                  isBusy={deleting.isRunningFor(id)}
                  onClick={() =>
                    id &&
                    window.confirm(`¿Eliminar esta dirección?\n${name}`) &&
                    void deleting.run(saved)
                  }
                >
                  Eliminar
                </Button>
              </div>
            </li>
          )
        }}
      </LoadedList>
    </div>
  )
}
