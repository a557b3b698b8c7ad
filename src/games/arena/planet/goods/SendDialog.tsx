/*
 * Sends units of a held item to a player named by the user. The caller keeps the receiver's name
 * and gets each edit through `onReceiver`, while the quantity is local and starts at 1. The order
 * goes through `usePlanetWrite`, and the dialog closes itself on success.
 */
import { useState } from 'react'
import type { DialogControl } from '@/core/screens/dialogPile'
import { Button } from '@/ui/Button'
import { NumberField } from '@/ui/fields/NumberField'
import { TextField } from '@/ui/fields/TextField'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { sendPlanetItem } from '../calls'
import { type HeldItem, haveLeft } from '../forge/forgeability'
import { usePlanetWrite } from '../usePlanetWrite'
import { capitalsOf, iconOf } from '../vocabulary'

interface Gift {
  item_key: string
  quantity: number
  /**
   * The name as it stands in the field, passed on without any change here.
   */
  receiver: string
}

/** Gives an item to another player. */
export function SendDialog({
  item,
  receiver,
  onReceiver,
  ...control
}: DialogControl & { item: HeldItem; receiver: string; onReceiver: (name: string) => void }) {
  const { item_key, quantity: held } = item
  const [quantity, setQuantity] = useState(1)
  const send = usePlanetWrite<Gift>({
    name: 'gift',
    // Item key and receiver are both strings, so only their positions tell them apart. The check
    // with `haveLeft` is the one a sale uses too, as in both cases units leave the inventory.
    send: (gift) => sendPlanetItem(gift.item_key, gift.quantity, gift.receiver),
    hasHappened: haveLeft,
    failure: 'Error al enviar',
    onSuccess: control.onClose,
  })
  return (
    <Dialog {...control} title="Enviar Activo" note={`${iconOf(item_key)} ${capitalsOf(item_key)}`}>
      <div className="grid gap-4">
        <TextField
          label="Nombre de Usuario Destino"
          placeholder="Ej: ruvo"
          autoCapitalize="none"
          autoComplete="off"
          value={receiver}
          onChange={onReceiver}
        />
        <NumberField
          label={`Cantidad (Máx: ${held})`}
          value={quantity}
          min={1}
          max={held}
          onChange={setQuantity}
        />
      </div>
      <DialogActions>
        <Button look="quiet" onClick={control.onClose}>
          CANCELAR
        </Button>
        <Button
          isBusy={send.isRunning}
          onClick={() => void send.run({ item_key, quantity, receiver })}
        >
          ENVIAR
        </Button>
      </DialogActions>
    </Dialog>
  )
}
