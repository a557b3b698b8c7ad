/*
 * Lets a store add certified drivers to its delivery staff and remove them. A driver is picked
 * from a list or found by a search, and both ways hand the id to the same write. The staff list
 * read at the top decides who can still be added, so it is fetched again before an addition counts
 * as finished. Each write also brings its own check of the stored list, which tells whether the
 * change is in place.
 */
import { useQuery } from '@tanstack/react-query'
import { RefreshCw, Trash2, UserPlus } from 'lucide-react'
import { useState } from 'react'
import { atName, withAside } from '@/core/format'
import { apiPath, http } from '@/core/net/http'
import { sameId, type WireId } from '@/core/wire'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { storedNow } from '@/core/writes/storedNow'
import { useWrite } from '@/core/writes/useWrite'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Card, Section } from '@/ui/Card'
import { SelectField } from '@/ui/fields/SelectField'
import { TextField } from '@/ui/fields/TextField'
import { IconButton } from '@/ui/IconButton'
import { List, ListRow } from '@/ui/lists/List'
import { hasFailed, LoadedList } from '@/ui/lists/Loaded'
import type { GlobalTransporter } from '../deliveryRecords'
import { deliveryQueries, findDrivers, staffPath } from './queries'

/**
 * An empty display name also falls back to the username, which `??` wouldn't do.
 */
const nameOf = ({ display_name, username }: GlobalTransporter) => display_name || username

export function CertifiedDeliveryStaff({ storeId }: { storeId: WireId }) {
  const query = deliveryQueries.staff(storeId)
  const staff = useQuery(query)
  // The key of the search, which starts anew after each added driver.
  const [round, setRound] = useState(0)
  // Asks through `storedNow` instead of looking at `staff.data`, which is only the list as of the
  // last render.
  const isThere = async (userId: WireId) =>
    (await storedNow(query)).some(({ id }) => sameId(id, userId))
  const adding = useWrite({
    send: async (userId: WireId) => {
      // For an addition, the driver's being on the stored list counts as done.
      await orFoundInPlace<unknown>(http.post(staffPath(storeId), { userId }), () =>
        isThere(userId),
      )
      // Waits for the list, so that the same driver can't be chosen again.
      await staff.refetch()
    },
    // The id ties a run to one driver, so `isRunningFor` can block the button of that driver alone
    // in the search results.
    rowOf: (userId) => userId,
    refreshes: [query.queryKey],
    success: 'Transportista certificado asignado',
    failure: 'Error al asignar transportista',
    // Going from round 0 to 1 changes the key of `DriverSearch`. React then mounts it afresh, with
    // an empty field and no results. After a failure the round stays, and so do the results, ready
    // for another try.
    onSuccess: () => setRound((last) => last + 1),
  })
  // The reverse of adding: here the change is in place when the driver is absent from the stored
  // list. It takes the whole driver, but its row is the id, as the list asks by id which button to
  // disable.
  const removal = useWrite({
    send: ({ id }: GlobalTransporter) =>
      orFoundInPlace<unknown>(
        http.delete(staffPath(storeId) + apiPath`/${id}`),
        async () => !(await isThere(id)),
      ),
    rowOf: ({ id }) => id,
    refreshes: [query.queryKey],
    success: 'Transportista removido',
    failure: 'Error al remover transportista',
  })
  // `confirm` halts the page until it is answered, and declining sends nothing. The username
  // stands beside the name because two drivers may share a display name.
  const remove = (driver: GlobalTransporter) => {
    const whom = withAside(nameOf(driver), atName(driver.username))
    const question = `¿Remover este transportista de la tienda?\n${whom}`
    if (window.confirm(question)) void removal.run(driver)
  }
  const choosing = {
    // False for everyone until the staff list has been read, so the choices depend on that read as
    // well as on their own.
    isOnStaff: (driver: GlobalTransporter) =>
      staff.data?.some(({ id }) => sameId(id, driver.id)) ?? false,
    onAdd: (id: WireId) => void adding.run(id),
  }

  return (
    <Card className="grid gap-4">
      <div>
        <div className="flex flex-wrap items-center gap-2">
          <h2 className="text-section">Staff Delivery Certificado</h2>
          <Badge tone="accent">TarvoQOR Verified</Badge>
        </div>
        <p className="mt-1 text-note text-soft">
          Asigna transportistas globales de TarvoQOR para que reciban notificaciones prioritarias de
          tus pedidos.
        </p>
      </div>
      <div className="grid grid-cols-1 items-start gap-6 md:grid-cols-2">
        <div className="grid grid-cols-1 gap-3">
          <DriverChoice {...choosing} isBusy={adding.isRunning || removal.isRunning} />
          <p className="text-center text-note text-faint">o buscar</p>
          <DriverSearch key={round} {...choosing} isBeingAdded={adding.isRunningFor} />
        </div>
        <Section title="Tu personal de entrega">
          <LoadedList
            read={staff}
            label="Tu personal de entrega"
            failure="No se pudo cargar tu personal de entrega."
            empty="No tienes personal de delivery asignado aún."
          >
            {(driver) => (
              <ListRow
                key={driver.id}
                icon={nameOf(driver).charAt(0).toUpperCase()}
                title={nameOf(driver)}
                note="Transportista Certificado"
                action={
                  <IconButton
                    isPlain
                    label="Remover"
                    icon={<Trash2 />}
                    disabled={removal.isRunningFor(driver.id)}
                    onClick={() => remove(driver)}
                  />
                }
              />
            )}
          </LoadedList>
        </Section>
      </div>
    </Card>
  )
}

/**
 * What both ways of choosing need from the parent. Neither of them writes by itself.
 */
interface Choosing {
  isOnStaff: (driver: GlobalTransporter) => boolean
  onAdd: (id: WireId) => void
}

/**
 * The select works as a menu: picking a driver adds them at once, and its value stays empty, so it
 * returns to the placeholder. `isBusy` covers additions and removals of any driver, since both
 * change which options are left.
 */
function DriverChoice({ isOnStaff, onAdd, isBusy }: Choosing & { isBusy: boolean }) {
  const drivers = useQuery(deliveryQueries.drivers)
  // Drivers already on the staff are left out altogether, whereas the search shows them with a
  // disabled button.
  const free = drivers.data?.filter((driver) => !isOnStaff(driver)) ?? []
  const choose = (value: string) => {
    // An option's value is always text, so the driver is looked up again to pass on the id as the
    // server sent it: for the id 7 the option holds "7", and `onAdd` gets 7. A value that matches
    // no free driver does nothing.
    const driver = free.find(({ id }) => sameId(id, value))
    if (driver) onAdd(driver.id)
  }
  return (
    <div className="grid grid-cols-[minmax(0,1fr)_auto] items-end gap-2">
      <SelectField
        id="transporter-select"
        label="Seleccionar de la lista"
        placeholder={
          drivers.isFetching
            ? 'Cargando transportistas...'
            : hasFailed(drivers)
              ? 'No se pudo cargar la lista'
              : 'Elegir un transportista...'
        }
        options={free.map((driver) => ({
          value: String(driver.id),
          label: withAside(nameOf(driver), atName(driver.username)),
        }))}
        disabled={drivers.isFetching || isBusy}
        value=""
        onChange={choose}
      />
      <IconButton
        label="Refrescar lista"
        icon={<RefreshCw className={drivers.isFetching ? 'animate-spin' : undefined} />}
        disabled={drivers.isFetching}
        onClick={() => void drivers.refetch()}
      />
    </div>
  )
}

/**
 * Keeps its text and results in its own state, which is why a new key from the parent is enough to
 * clear both.
 */
function DriverSearch({
  isOnStaff,
  onAdd,
  isBeingAdded,
}: Choosing & { isBeingAdded: (id: WireId) => boolean }) {
  const [text, setText] = useState('')
  // Undefined until a search has succeeded, and an empty list if it found nobody. Only the latter
  // shows "Sin resultados."
  const [found, setFound] = useState<GlobalTransporter[]>()
  // Runs through `useWrite` although it only reads, because it should start when the form is sent
  // and not with each letter typed.
  const search = useWrite({
    send: () => findDrivers(text),
    refreshes: { nothingBecause: 'a search changes nothing' },
    failure: 'Error al buscar transportistas',
    // Replaces the earlier results as a whole. Until then, or if the search fails, the earlier
    // ones stay on screen even if the text has changed.
    onSuccess: (drivers) => setFound(drivers),
  })
  return (
    <>
      <form
        role="search"
        className="grid grid-cols-[minmax(0,1fr)_auto] gap-2"
        onSubmit={(event) => {
          // Without this the browser would send the form itself and load the page anew.
          event.preventDefault()
          // The submit button is disabled while the text is blank, and browsers then ignore the
          // Enter key too, so a blank search isn't sent.
          void search.run()
        }}
      >
        <TextField
          label="Buscar transportista"
          isLabelHidden
          placeholder="Buscar por usuario, nombre o email..."
          value={text}
          onChange={setText}
        />
        <Button type="submit" look="quiet" disabled={!text.trim()} isBusy={search.isRunning}>
          Buscar
        </Button>
      </form>
      {found?.length === 0 && <p className="text-note text-faint">Sin resultados.</p>}
      {found && found.length > 0 && (
        <List label="Resultados">
          {found.map((driver) => (
            <ListRow
              key={driver.id}
              title={nameOf(driver)}
              note={atName(driver.username)}
              action={
                <IconButton
                  isPlain
                  label={`Agregar a ${nameOf(driver)}`}
                  icon={<UserPlus />}
                  disabled={isOnStaff(driver) || isBeingAdded(driver.id)}
                  onClick={() => onAdd(driver.id)}
                />
              }
            />
          ))}
        </List>
      )}
    </>
  )
}
