/*
 * Asks for the mode, stake and visibility of a new room and sends them through the lobby's
 * `creation`. The dialog keeps no copy of these choices: each field hands a whole new request to
 * `onChange`, and the lobby passes it back as `request`. On sending, `create` checks the stake
 * before anything reaches `creation.run`. When Fires are missing, this dialog hides behind the one
 * of `LackOfFires`, and the choices are still there afterwards.
 */
import type { ReactNode } from 'react'
import { formatAmount } from '@/core/format'
import { useBalance } from '@/core/money/balance'
import { useBalanceName } from '@/core/money/WhoseBalance'
import type { DialogControl } from '@/core/screens/dialogPile'
import { Form } from '@/core/writes/Form'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { useForm } from '@/core/writes/useForm'
import { Button } from '@/ui/Button'
import { SegmentedChoice } from '@/ui/fields/SegmentedChoice'
import { TextField } from '@/ui/fields/TextField'
import { WholeNumberField } from '@/ui/fields/WholeNumberField'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'
import { LackOfFires, useLackOfFires } from './LackOfFires'
import type { useEnterRoom } from './stakes'
import { CURRENCIES, stakeSign, type Visibility, type Wager } from './wager'

export interface RoomRequest extends Wager {
  visibility: Visibility
}

interface StakeDialogProps<Request> extends DialogControl {
  title: string
  modeLabel: string
  /**
   * The highest stake in Coins, itself allowed. A stake in Fires is 1 whatever this says.
   */
  maxCoins: number
  /** Held by the lobby, so that it stays when the dialog closes. */
  request: Request
  onChange: (request: Request) => void
  /** A game without a stake, which needs no balance. */
  isFree?: boolean
  /**
   * While its `open` is set, the answer to an earlier creation is missing, and the form isn't
   * ready to send another.
   */
  creation: ReturnType<typeof useEnterRoom<Request>>
  /** Further choices of this game, after the currency. */
  children?: ReactNode
  footnote?: ReactNode
}

const VISIBILITIES = [
  { value: 'public', label: 'Pública' },
  { value: 'private', label: 'Privada' },
] as const

/** Creates a room in which everybody stakes the same: some Coins, or exactly one Fire. */
export function StakeDialog<Request extends RoomRequest>(props: StakeDialogProps<Request>) {
  const { isOpen, onClose, title, maxCoins, request, onChange, isFree, creation } = props
  const { mode, bet_amount, visibility } = request
  // The mode is also the key of the balance, so the hint and the check in `create` follow the
  // chosen currency.
  const balance = useBalance()[mode]
  const lack = useLackOfFires()
  // Lays the changes over the request of this render. Values that change together must go in one
  // call, as a second call would start from the same old request and drop the first change.
  const set = (changes: Partial<RoomRequest>) => onChange({ ...request, ...changes })

  const create = () => {
    if (isFree) return creation.run({ ...request, bet_amount: 0 })
    if (mode === 'fires') {
      // `stops` opens the dialog about missing Fires itself. With a balance of 0.40 it finds 100 -
      // 40 = 60 cents missing, passes on 0.6 and returns true, so nothing is sent.
      return !lack.stops(mode, 1) && creation.run({ ...request, bet_amount: 1 })
    }
    // Both ends are allowed: with a `maxCoins` of 100, stakes of 1 and 100 pass, 0 and 101 don't.
    // The limits come before the balance, so a stake that breaks both gets the message about the
    // limits.
    if (bet_amount < 1 || bet_amount > maxCoins) {
      return toast.error(`La apuesta debe ser entre 1 y ${maxCoins} coins`)
    }
    if (balance < bet_amount) return toast.error('No tienes suficientes coins')
    return creation.run(request)
  }
  const form = useForm({ initial: {}, send: create, isReady: !creation.open })

  return (
    <>
      <Dialog isOpen={isOpen && !lack.isOpen} {...{ title, onClose }}>
        <Form form={form}>
          <SegmentedChoice
            label={props.modeLabel}
            options={CURRENCIES}
            value={mode}
            onChange={(next) => set({ mode: next, ...(next === 'fires' && { bet_amount: 1 }) })}
          />
          {props.children}
          {!isFree && (
            <StakeField
              {...{ mode, bet_amount, maxCoins, balance }}
              onChange={(amount) => set({ bet_amount: amount })}
            />
          )}
          <SegmentedChoice
            label="Visibilidad"
            options={VISIBILITIES}
            value={visibility}
            onChange={(next) => set({ visibility: next })}
          />
          {props.footnote}
          <OpenOutcome of={creation}>{() => 'La creación de tu sala.'}</OpenOutcome>
          <DialogActions>
            <Button look="quiet" onClick={onClose}>
              Cancelar
            </Button>
            <Button {...form.submitButton}>{form.isSending ? 'Creando...' : 'Crear Sala'}</Button>
          </DialogActions>
        </Form>
      </Dialog>
      <LackOfFires of={lack} />
    </>
  )
}

function StakeField({
  mode,
  bet_amount,
  maxCoins,
  balance,
  onChange,
}: Wager & { maxCoins: number; balance: number; onChange: (amount: number) => void }) {
  const balanceName = useBalanceName('Balance')
  const field = {
    label: 'Apuesta',
    hint: `${balanceName}: ${formatAmount(balance)} ${stakeSign(mode)}`,
  }
  // The stake in Fires is fixed, so the field shows a text and ignores typing. Choosing Fires has
  // set `bet_amount` to 1, and a change back to Coins starts from there.
  if (mode === 'fires')
    return <TextField {...field} readOnly value="1 Fire (Fijo)" onChange={() => undefined} />
  return (
    <WholeNumberField
      {...field}
      placeholder={`1-${maxCoins} Coins`}
      value={bet_amount}
      empty={1}
      onChange={onChange}
    />
  )
}
