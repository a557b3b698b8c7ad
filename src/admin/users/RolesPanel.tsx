/*
 * Shows a checkbox for each role that can be given, a summary of the changes and the buttons to
 * save or cancel. The ticked roles belong to the parent, which gets each new list through
 * onChoose; the panel itself only remembers whether it is asking for confirmation. Saving goes
 * through save, which may stop with an error or a question before it lets update.run send the
 * roles, and closes the panel after a success.
 */
import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Checkbox } from '@/ui/fields/Toggles'
import { Loaded } from '@/ui/lists/Loaded'
import { toast } from '@/ui/overlays/toast'
import { Spinner } from '@/ui/Spinner'
import { ActionButton } from '../shared/ActionButton'
import type { useAction } from '../shared/useAction'
import { availableRolesQuery } from './queries'

/**
 * Taking away one of these needs a second press. Giving one doesn't.
 */
const STAFF_ROLES = ['mavo', 'admin']

const Loading = () => (
  <p className="flex items-center gap-2 text-soft">
    <Spinner className="size-4" /> Cargando roles...
  </p>
)

/** The roles to tick. It asks before the user leaves the platform's staff. */
export function RolesPanel({
  name,
  isSelf,
  current,
  chosen,
  isChanged,
  onChoose,
  update,
  close,
}: {
  name: string
  isSelf: boolean
  /**
   * The stored roles, against which additions and removals are worked out.
   */
  current: readonly string[]
  chosen: readonly string[]
  isChanged: boolean
  onChoose: (roles: string[]) => void
  /**
   * The button gets this object with run replaced by save, so it shows the real state of the
   * action while each press passes the checks first.
   */
  update: Pick<ReturnType<typeof useAction<string[]>>, 'run' | 'isRunning' | 'isClosed'>
  close: () => void
}) {
  const available = useQuery(availableRolesQuery)
  const [isConfirming, setIsConfirming] = useState(false)
  // With current ['user', 'admin'] and chosen ['user', 'vip'], added is ['vip'] and removed is
  // ['admin']. That removal leads to the question.
  const added = chosen.filter((role) => !current.includes(role))
  const removed = current.filter((role) => !chosen.includes(role))

  // A new tick withdraws the question, so a confirmation holds for just the roles that were chosen
  // when it was asked.
  const choose = (roles: string[]) => {
    setIsConfirming(false)
    onChoose(roles)
  }
  // Returns true only if the roles were saved. The first press on a staff removal sends nothing
  // and returns false; the second finds isConfirming set and goes on to run.
  const save = async (roles: string[]) => {
    // Comes before the question and is tested on the second press too, so confirming can't get
    // past it.
    if (isSelf && !roles.includes('mavo')) {
      toast.error('No puedes quitarte el rol mavo a ti mismo')
    } else if (!isConfirming && removed.some((role) => STAFF_ROLES.includes(role))) {
      setIsConfirming(true)
    } else if (await update.run(roles)) {
      close()
      return true
    }
    return false
  }

  return (
    <div className="grid gap-3">
      <div>
        <h3 className="font-semibold">Gestionar Roles</h3>
        <p className="text-note text-soft">{name}</p>
      </div>
      <Loaded read={available} failure="Error al cargar roles disponibles" skeleton={<Loading />}>
        {(roles) =>
          roles.length === 0 ? (
            <Loading />
          ) : (
            <div className="grid">
              {roles.map(({ id, name: role, description }) => {
                // A tick adds to or filters the chosen list instead of building it anew from the
                // checkboxes. A role that the user has but that isn't offered here therefore stays
                // in what is sent.
                const isChosen = chosen.includes(role)
                return (
                  <Checkbox
                    key={id}
                    label={role}
                    hint={description}
                    checked={isChosen}
                    disabled={update.isRunning || (isSelf && role === 'mavo' && !isChosen)}
                    onChange={(isOn) =>
                      choose(isOn ? [...chosen, role] : chosen.filter((other) => other !== role))
                    }
                  />
                )
              })}
            </div>
          )
        }
      </Loaded>
      <div className="sticky -bottom-4 -mt-3 -mb-4 grid gap-3 bg-panel pt-3 pb-4">
        {isConfirming && (
          <Notice tone="warning" title="¡Atención!">
            Estás removiendo roles administrativos. ¿Confirmas esta acción?
          </Notice>
        )}
        <div className="flex gap-2 *:flex-1">
          <Button
            look="quiet"
            size="small"
            disabled={update.isRunning}
            onClick={() => {
              // The choice lives in the parent and would outlast the closed panel, so cancelling
              // puts the stored roles back first. This also ends an open question.
              choose([...current])
              close()
            }}
          >
            Cancelar
          </Button>
          <ActionButton
            of={{ ...update, run: save }}
            input={[...chosen]}
            whom={null}
            size="small"
            busy="Guardando..."
            disabled={!isChanged}
          >
            {isConfirming ? 'Confirmar' : 'Guardar'}
          </ActionButton>
        </div>
        {isChanged && !isConfirming && (
          <p className="text-note whitespace-pre-line text-soft">
            {[
              added.length > 0 && `➕ Agregar: ${added.join(', ')}`,
              removed.length > 0 && `➖ Remover: ${removed.join(', ')}`,
            ]
              .filter(Boolean)
              .join('\n')}
          </p>
        )}
      </div>
    </div>
  )
}
