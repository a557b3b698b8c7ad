/*
 * Lists the garage sale communities and lets an administrator add one by name. The button doesn't
 * start the action directly: it runs ask, which prompts for the name and then passes it to
 * create.run. The read and fits functions let the action recognise the new community in the list,
 * and the list's key is refreshed so that the table shows it.
 */
import { useQuery } from '@tanstack/react-query'
import { Plus } from 'lucide-react'
import { http } from '@/core/net/http'
import { byNewRow } from '@/core/writes/byNewRow'
import { readNow } from '@/core/writes/storedNow'
import type { GarageSaleCommunity } from '@/market/garageRecords'
import { Badge } from '@/ui/Badge'
import { type Column, DataTable } from '@/ui/lists/DataTable'
import { ActionButton } from '../shared/ActionButton'
import { useAction } from '../shared/useAction'
import { communitiesQuery } from './queries'

const COLUMNS: Column<GarageSaleCommunity>[] = [
  { title: 'Nombre', cell: ({ name }) => name },
  { title: 'ID', cell: ({ id }) => id },
  {
    title: 'Estado',
    isMain: true,
    // Only 'active' gets the good tone; other statuses are neutral, and the text is shown as
    // received.
    cell: ({ status }) => <Badge tone={status === 'active' ? 'good' : 'neutral'}>{status}</Badge>,
  },
]

/** The localities that a post can belong to. */
export function Communities() {
  const create = useAction({
    on: 'garage-community:new',
    does: 'create',
    send: (name: string) =>
      http.post('/api/admin/garage-sales/communities', { name, description: '' }),
    refreshes: [communitiesQuery.queryKey],
    ...byNewRow({
      read: () => readNow(communitiesQuery),
      // The name is sent as typed but compared without outer blanks, so typing ' Centro ' matches
      // a row named 'Centro'.
      fits: (community, name: string) => community.name === name.trim(),
    }),
    success: 'Localidad creada exitosamente',
    failure: 'Error al crear la localidad',
  })
  // Takes the place of create.run in the button's props, while the rest of the action's state
  // still comes from create.
  const ask = async () => {
    const name = window.prompt('Ingrese el nombre de la nueva Localidad (Comunidad):')
    // Cancelling gives null and confirming an empty prompt gives ''; both end in false without a
    // request.
    return name ? create.run(name) : false
  }
  return (
    <div className="grid gap-4">
      <ActionButton
        of={{ ...create, run: ask }}
        whom={null}
        icon={<Plus />}
        className="justify-self-start"
      >
        Crear Comunidad
      </ActionButton>
      <DataTable
        label="Comunidades"
        read={useQuery(communitiesQuery)}
        columns={COLUMNS}
        keyOf={({ id }) => id}
        failure="Error cargando datos"
        empty="No hay comunidades creadas"
      />
    </div>
  )
}
