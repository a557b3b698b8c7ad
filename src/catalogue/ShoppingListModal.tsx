/*
 * Shows the store's active shopping list by supplier and lets the user save it, save it and start
 * another, archive it or export it. The cached query result is the state that all parts share:
 * after a write the new list is put into that cache by hand instead of being read again, and it is
 * invalidated once the dialog has closed. Before a list is put away its stored lines are compared
 * with those on screen, so lines that the user hasn't seen stop the change.
 */
import { useQuery, useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { http } from '@/core/net/http'
import { sameId } from '@/core/wire'
import { storedNow } from '@/core/writes/storedNow'
import { useWrite } from '@/core/writes/useWrite'
import type { DashboardDialogProps } from '@/store/dashboard'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { Loaded, NoRows } from '@/ui/lists/Loaded'
import { Dialog, DialogFooter } from '@/ui/overlays/Dialog'
import { ExportListButton } from './shopping/ExportListButton'
import { type ActiveList, createList, listPath, shoppingQueries } from './shopping/queries'
import { bySupplier, nameOf, quantityOf, quantityText } from './shopping/shoppingRules'
import type { ShoppingList, ShoppingListStatus } from './shoppingRecords'

/**
 * A status without an entry here is shown as "Borrador".
 */
const STATUS_NAMES: Partial<Record<ShoppingListStatus, string>> = {
  saved: 'Guardada',
  archived: 'Archivada',
}
const STATUS_TOASTS: Partial<Record<ShoppingListStatus, string>> = {
  saved: 'Lista guardada',
  archived: 'Lista archivada',
}
/**
 * Given to both writes in place of queries to refresh. Reading the active list again right after a
 * save could take the saved lines off the screen.
 */
const STAYS_IN_SIGHT = { nothingBecause: 'the list stays in sight until the dialog closes' }

export function ShoppingListModal({
  dashboard: { store },
  isOpen,
  onClose,
}: DashboardDialogProps<'shoppingLists'>) {
  const queryClient = useQueryClient()
  const query = shoppingQueries.active(store.id)
  const read = useQuery({ ...query, enabled: isOpen })
  // `items` is undefined until the list is read, which differs from an empty list: export is
  // disabled for the first but not for the second.
  const { id = null, items } = read.data ?? {}
  const show = async (list: ActiveList) => {
    // A read still under way has to be cancelled before the cache is written, or its older answer
    // could replace the list set here.
    await queryClient.cancelQueries(query)
    queryClient.setQueryData(query.queryKey, list)
  }

  const changing = useWrite({
    send: async (asked: ShoppingListStatus) => {
      // A list that is put away is shown nowhere, so lines that a colleague has just added must be seen first.
      const today = await storedNow(query)
      const added = today.items.filter((one) => !items?.some((seen) => sameId(seen.id, one.id)))
      if (sameId(today.id, id) && added.length > 0) {
        await show(today)
        throw new Error(`Acaban de agregar a la lista: ${added.map(nameOf).join(', ')}.`)
      }
      // `id` can't be null here, since the buttons that lead to this write are disabled without a
      // list.
      const answer = await http.patch<ShoppingList | undefined>(listPath(store.id, id!), {
        status: asked,
      })
      // The answer may have no body; the status asked for is then taken as the new one.
      const status = answer?.status ?? asked
      // Archiving empties the view and sets the id to null, which disables the three writing
      // buttons. A saved list keeps its id and lines in sight.
      await show(
        status === 'archived'
          ? { id: null, status, items: [] }
          : { id, status, items: items ?? [] },
      )
      return status
    },
    refreshes: STAYS_IN_SIGHT,
    success: (status) => STATUS_TOASTS[status] ?? 'Lista actualizada',
    failure: 'No se pudo actualizar la lista',
  })
  const creating = useWrite({
    send: () => createList(store.id).then(show),
    refreshes: STAYS_IN_SIGHT,
    success: 'Nueva lista de compras creada',
    failure: 'No se pudo crear la nueva lista',
  })
  // The button whose work is running. It disables all three writing buttons until the last step is
  // over, and gives "Guardar" its busy label.
  const [pressed, setPressed] = useState<'save' | 'saveAndNew' | 'archive'>()
  const press = async (button: typeof pressed) => {
    setPressed(button)
    // The new list is asked for after the old one has been saved. If saving fails, `isChanged` is
    // falsy and no list is created.
    const isChanged = await changing.run(button === 'archive' ? 'archived' : 'saved')
    if (isChanged && button === 'saveAndNew') await creating.run()
    setPressed(undefined)
  }
  const isHeld = id === null || pressed !== undefined

  return (
    <Dialog
      {...{ isOpen, onClose }}
      onClosed={() => void queryClient.invalidateQueries(query)}
      title={items ? `Borrador activo (${items.length} ítems)` : 'Borrador activo'}
      note="Listas de compras"
      width="wide"
    >
      <Loaded read={read} failure="No se pudo cargar la lista de compras.">
        {(list) => <ListContent {...list} />}
      </Loaded>
      <DialogFooter className="flex flex-wrap gap-2 *:grow">
        <Button size="small" disabled={isHeld} onClick={() => void press('save')}>
          {pressed === 'save' ? 'Guardando…' : 'Guardar'}
        </Button>
        <Button
          look="quiet"
          size="small"
          disabled={isHeld || !items?.length}
          onClick={() => void press('saveAndNew')}
        >
          Guardar y nueva lista
        </Button>
        <Button look="quiet" size="small" disabled={isHeld} onClick={() => void press('archive')}>
          Archivar
        </Button>
        <ExportListButton size="small" disabled={!items} read={async () => items ?? []}>
          Exportar PDF
        </ExportListButton>
        <Button look="plain" size="small" onClick={onClose}>
          Cerrar
        </Button>
      </DialogFooter>
    </Dialog>
  )
}

/**
 * `bySupplier` yields pairs of supplier and lines, and the supplier's name is the React key, so
 * each name must occur in one group.
 */
const ListContent = ({ id, status, items }: ActiveList) => (
  <div className="grid gap-3 pb-4">
    <div className="flex flex-wrap justify-between gap-x-3 text-note text-soft">
      <p>{id === null ? 'Sin lista creada aún' : `ID: ${id}`}</p>
      <p>Estado: {STATUS_NAMES[status] ?? 'Borrador'}</p>
    </div>
    {items.length === 0 ? (
      <NoRows>Aún no hay ítems en la lista.</NoRows>
    ) : (
      // A list that was put away is shown on no other screen.
      <Notice>Guardada o archivada, la lista ya no se ve aquí. Expórtala antes en PDF.</Notice>
    )}
    {bySupplier(items).map(([supplier, lines]) => (
      <Card key={supplier} role="group" aria-label={supplier}>
        <div className="flex items-baseline justify-between gap-3">
          <h3 className="font-bold">{supplier}</h3>
          <span className="shrink-0 text-note text-faint">{lines.length} ítem(s)</span>
        </div>
        <ul className="mt-2 grid gap-1 wrap-anywhere">
          {lines.map((line) => (
            <li key={line.id}>
              • {nameOf(line)} — <strong>{quantityText(quantityOf(line), line.unit)}</strong>
            </li>
          ))}
        </ul>
      </Card>
    ))}
  </div>
)
