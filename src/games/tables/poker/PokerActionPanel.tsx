/*
 * Offers the player's moves when the turn is theirs, and a status line or the last hand's result
 * otherwise. The state gives a turn name, which goes along with each action and also locks the
 * buttons after a press. The allowed amounts come from `betFigures`; `Actions` keeps the chosen
 * amount and shares it with `AmountArea`, and `play` sends the result. The turn name is also the
 * key of the buttons' wrapper, so a new turn mounts them afresh and forgets an amount chosen
 * before.
 */
import { useState } from 'react'
import { useTimeLeft } from '@/core/dates/countdown'
import { formatShortAmount } from '@/core/format'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { useTurnCall } from '@/games/rooms/useTurnCall'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { inputClass } from '@/ui/fields/Field'
import { selectText } from '@/ui/fields/selectText'
import { Slider } from '@/ui/fields/Slider'
import { useTypedNumber, wholeNumber } from '@/ui/fields/typedNumber'
import { takeLostFocus } from '@/ui/takeLostFocus'
import { type BetFigures, betFigures, turnOf } from './betting'
import { LastHand } from './LastHand'
import type { PokerAction, PokerSeat, PokerTable } from './records'
import { useAction } from './tableWrites'
import { TURN_SECONDS } from './useTableEvents'

/**
 * The player's buttons. The panel keeps its height between turns, so that the table above doesn't
 * move.
 */
export function PokerActionPanel({
  code,
  state,
  ownSeat,
  turnEndsAt,
}: {
  code: string
  state: PokerTable
  ownSeat?: PokerSeat
  /**
   * In milliseconds. It is the countdown's key as well, so a new end time starts a new countdown.
   */
  turnEndsAt: number
}) {
  const { table, currentHand: hand, mySeat, lastHand } = state
  const write = useAction(code)
  // For example "12:flop:3:40" for hand count 12, the flop, seat 3 to act and a pot of 40.
  const turn = turnOf(state)
  // The last turn that was played. Its buttons stay off until a read brings another turn.
  const [playedTurn, setPlayedTurn] = useState<string>()
  // The turn is marked before the write starts, so a second press can't send the same decision
  // twice. After a falsy result the mark is taken back and the player can try again; after a
  // success it stays, and the buttons wait for a state with another turn name.
  const play = async (action: PokerAction) => {
    setPlayedTurn(turn)
    if (!(await write.run({ action, turn }))) setPlayedTurn(undefined)
  }
  const isPlaying = hand && ownSeat?.is_in_hand
  // The check of `isPlaying` comes first because it proves that there is a hand and a seat.
  // Without it, a missing `action_on_seat` and a missing `mySeat` would be equal and look like a
  // turn.
  const isMyTurn = isPlaying && hand.action_on_seat === mySeat
  // Also for a player who has lost everything and has no seat: the others may deal again at once.
  const showsLastHand = !hand || (!ownSeat && lastHand?.own)
  // Called on every render, outside the conditions below, as hooks must be. `isMyTurn` can also be
  // null or undefined, hence the conversion.
  useTurnCall(Boolean(isMyTurn))
  return (
    <div className="relative mx-auto grid min-h-22 w-full max-w-xl content-center gap-1.5 xl:mb-auto sideways:self-end">
      <p role="status" className={isMyTurn ? 'sr-only' : 'text-center text-soft'}>
        {isPlaying && (isMyTurn ? 'Te toca jugar' : 'Esperando tu turno...')}
      </p>
      {isMyTurn && (
        <div key={turn} ref={takeLostFocus} tabIndex={-1} className="grid gap-1.5 outline-none">
          <Actions
            figures={betFigures(hand, ownSeat, table.big_blind)}
            disabled={playedTurn === turn || write.isRunning || write.open !== undefined}
            onAction={(action) => void play(action)}
          />
          <Countdown key={turnEndsAt} endsAt={turnEndsAt} />
        </div>
      )}
      {showsLastHand && lastHand && <LastHand {...lastHand} />}
      <OpenOutcome of={write}>{() => 'Tu última jugada.'}</OpenOutcome>
    </div>
  )
}

function Countdown({ endsAt }: { endsAt: number }) {
  // Rounded up, so "1s" stays until the time is really over. With 9,400 ms left it shows 10 and
  // the usual colour; at 9,000 ms it shows 9 and turns to the warning colour.
  const seconds = Math.ceil(useTimeLeft(endsAt) / 1000)
  const isShort = seconds < 10
  return (
    <div className="flex items-center gap-3">
      <span className="font-bold text-coin">Tu turno</span>
      <span className="h-1.5 grow overflow-hidden rounded-full bg-line">
        <span
          className={cx('block h-full origin-left', isShort ? 'bg-bad' : 'bg-coin')}
          style={{ scale: `${seconds / TURN_SECONDS} 1` }}
        />
      </span>
      <span role="timer" className={cx('w-9 text-right text-section', isShort && 'text-bad')}>
        {seconds}s
      </span>
    </div>
  )
}

/**
 * The fieldset's `disabled` reaches every button and field inside it, the amount area included, so
 * one flag locks the whole move.
 */
function Actions({
  figures,
  disabled,
  onAction,
}: {
  figures: BetFigures
  disabled: boolean
  onAction: (action: PokerAction) => void
}) {
  // With a stack of 100, a current bet of 20, 5 of it already paid and a big blind of 2 as the
  // least raise, `toCall` is 15 and `min` is 17. `toCall` also decides between Check and Call, and
  // between Bet and Raise.
  const { toCall, canBet, min } = figures
  /** Undefined while the amount area is closed. */
  const [amount, setAmount] = useState<number>()
  const isChoosing = amount !== undefined
  // Works in two presses. The first opens the area at the minimum; the second closes it and sends.
  // `amount` in the last line is still the chosen one, because setting the state doesn't change
  // the constant of this render. Enter in the amount field comes here as well.
  const bet = () => {
    if (!isChoosing) return setAmount(min)
    setAmount(undefined)
    onAction({ action_type: toCall > 0 ? 'raise' : 'bet', amount })
  }
  // For moves that need no amount. The name of the move serves both as the button's look and as
  // the action that is sent.
  const plain = (look: PokerAction['action_type']) => ({
    look,
    onClick: () => onAction({ action_type: look }),
  })
  return (
    <fieldset
      aria-label="Tu jugada"
      disabled={disabled}
      className="grid grid-cols-4 gap-2 sideways:grid-cols-2"
    >
      <ActionButton label="Fold" {...plain('fold')} />
      {toCall > 0 ? (
        <ActionButton label="Call" amount={toCall} {...plain('call')} />
      ) : (
        <ActionButton label="Check" {...plain('check')} />
      )}
      <ActionButton
        label={toCall > 0 ? 'Raise' : 'Bet'}
        look={isChoosing ? 'send' : 'open'}
        amount={amount}
        disabled={!canBet}
        onClick={bet}
      />
      <AmountArea
        figures={figures}
        isOpen={isChoosing}
        amount={amount ?? min}
        onChange={setAmount}
        onSend={bet}
      />
      <ActionButton label="All-in" {...plain('all_in')} />
    </fieldset>
  )
}

/**
 * One action. Its `value` differs between choosing a bet and sending it, so they count as two
 * buttons.
 */
function ActionButton({
  label,
  look,
  amount,
  onClick,
  ...button
}: {
  label: string
  look: string
  /**
   * Shown after the label when it is given. For a bet this happens only once the player is
   * choosing, so the button tells what the second press will send.
   */
  amount?: number
  disabled?: boolean
  onClick: () => void
}) {
  return (
    <button
      type="button"
      {...button}
      onClick={onClick}
      value={look}
      data-weighty={look === 'send' || undefined}
      data-look={look}
      className="poker-action grid h-14 content-center rounded-card leading-tight font-bold active:scale-[0.97] disabled:opacity-40"
    >
      {label}{' '}
      {amount !== undefined && <span className="truncate">{formatShortAmount(amount)}</span>}
    </button>
  )
}

/**
 * The field for an amount. It covers the table's edge, so the buttons don't move. It is laid out,
 * unseen, when the turn begins: at the press, this takes a cheap phone too long.
 */
function AmountArea({
  figures: { min, max, halfPot, pot },
  isOpen,
  amount,
  onChange,
  onSend,
}: {
  figures: BetFigures
  isOpen: boolean
  /**
   * The minimum while the area is closed, so the unseen layout already has the figures it will
   * open with.
   */
  amount: number
  onChange: (amount: number) => void
  /**
   * The same function as the bet button's. The field can be reached only while the area is open,
   * so here it sends and doesn't open.
   */
  onSend: () => void
}) {
  const { text, type, finish, drop } = useTypedNumber(formatShortAmount(amount), {
    onRead: (typed) => onChange(wholeNumber(typed)),
  })
  // Shared by the slider and the presets. The typed text is dropped first, so that the field
  // follows the chosen amount.
  const choose = (value: number) => {
    drop()
    onChange(value)
  }
  const preset = (label: string, value: number) => (
    <Button look="quiet" size="small" className="shrink-0" onClick={() => choose(value)}>
      {label}
    </Button>
  )
  // `invisible` hides the area but keeps its layout, and takes its fields out of the tab order.
  return (
    <div
      className={cx(
        'absolute inset-x-0 bottom-full z-2 mb-1.5 grid gap-x-2 rounded-card border border-line bg-panel px-2 py-0.5 *:flex *:items-center *:gap-2 will-change-transform sm:grid-cols-[1fr_15rem] sm:py-2 sideways:grid-cols-1',
        !isOpen && 'invisible',
      )}
    >
      <div>
        {preset('Min', min)}
        <Slider label="Ajustar la cantidad" {...{ min, max }} value={amount} onChange={choose} />
        {preset('Max', max)}
      </div>
      <div>
        <input
          aria-label="Cantidad"
          inputMode="numeric"
          enterKeyHint="send"
          value={text}
          onBlur={finish}
          onFocus={selectText}
          onChange={({ target }) => type(target.value)}
          onKeyDown={({ key }) => key === 'Enter' && onSend()}
          className={cx(inputClass, 'min-h-11! px-1 py-0! text-center font-bold')}
        />
        {preset('1/2 Pot', halfPot)}
        {preset('Pot', pot)}
      </div>
    </div>
  )
}
