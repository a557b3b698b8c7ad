/*
 * Lets the player choose a chip, look over the bets, clear them and spin. It holds no game state:
 * bets, chip and spin come in as props, and presses go out through the callbacks. A wide screen
 * lists the bets in place, while on a narrower one the total becomes a button that opens the same
 * list in a dialog.
 */
import { ChevronUp, LoaderPinwheel, RotateCw, Trash2 } from 'lucide-react'
import { formatShortAmount } from '@/core/format'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import { IconButton } from '@/ui/IconButton'
import { useMediaQuery } from '@/ui/useMediaQuery'
import { CHIPS, type RouletteBet, totalOf } from '../rouletteRecords'
import { BetList } from './BetList'
import { Chip } from './Chip'

/**
 * Fetched apart from the controls by `import()`, since a wide screen has no button that opens it.
 */
const BetsDialog = lazyPart(() => import('./BetsDialog').then((m) => m.BetsDialog))

interface ControlsProps {
  bets: RouletteBet[]
  /**
   * The amount of the chosen chip. It is compared with the entries of `CHIPS`, so a value that is
   * not among them leaves no chip pressed.
   */
  chip: number
  isSpinning: boolean
  /**
   * Shows the notice about the last chip, and blocks none of the buttons.
   */
  isUnsure: boolean
  onChip: (chip: number) => void
  /**
   * Not called during a spin or without bets, as the button is then truly disabled.
   */
  onClear: () => void
  /**
   * Also called by a press during a spin or without bets: the button only carries `aria-disabled`,
   * which keeps its focus but does not stop clicks.
   */
  onSpin: () => void
}

/** The chips to choose from, the bets and the button to spin. */
export function Controls({ bets, chip, isSpinning, isUnsure, ...on }: ControlsProps) {
  // 80rem is Tailwind's default width for `xl`, so this choice changes together with the `xl:`
  // classes below. Change both or neither.
  const isWide = useMediaQuery('(min-width: 80rem)', { noSsr: true })
  const dialogs = useDialogPile<{ bets: void }>()
  // Both layouts show this: as plain text on a wide screen, and inside the button for the dialog
  // on a narrower one.
  const total = (
    <span className="grid min-w-12 text-left">
      <span className="text-note leading-none text-soft">Total: </span>
      <span className="text-title">{formatShortAmount(totalOf(bets))}</span>
    </span>
  )
  return (
    <div className="grid content-start gap-2 md:max-xl:grid-cols-2 md:max-xl:gap-x-8 xl:gap-3 xl:rounded-card xl:bg-panel xl:p-4 sideways:grid-cols-1">
      {isUnsure && (
        <p role="status" className="col-span-full text-center text-note text-coin">
          Aún no sabemos si llegó tu última ficha. Lo comprobamos al volver la conexión.
        </p>
      )}
      <h2 className="font-bold max-xl:sr-only">Ficha</h2>
      <div
        role="group"
        aria-label="Ficha"
        className="grid grid-cols-6 place-items-center xl:grid-cols-3 xl:gap-2"
      >
        {CHIPS.map((amount) => (
          <button
            key={amount}
            type="button"
            aria-pressed={amount === chip}
            className="rounded-full border-2 border-transparent p-0.5 aria-pressed:border-coin aria-pressed:shadow-[0_0_0.75rem] aria-pressed:shadow-coin/60"
            onClick={() => on.onChip(amount)}
          >
            <Chip amount={amount} className="size-11 text-note" />
          </button>
        ))}
      </div>
      {isWide && (
        <section>
          <h2 className="font-bold">Mis apuestas</h2>
          <div className="h-40 overflow-y-auto">
            <BetList bets={bets} />
          </div>
        </section>
      )}
      <div className="flex items-center justify-between gap-2 xl:flex-wrap">
        {isWide ? (
          total
        ) : (
          <button
            type="button"
            aria-haspopup="dialog"
            className="flex min-h-11 items-center"
            onClick={() => dialogs.open('bets')}
          >
            {total}
            <ChevronUp className="size-4 text-soft" />
          </button>
        )}
        <IconButton
          label="Limpiar apuestas"
          icon={<Trash2 />}
          isPlain
          disabled={isSpinning || bets.length === 0}
          onClick={on.onClear}
        />
        <button
          type="button"
          aria-disabled={isSpinning}
          className="flex min-h-12 grow items-center justify-center gap-2 rounded-full bg-linear-to-b from-coin to-fire text-section text-veil transition-[scale] active:scale-[0.98] aria-disabled:opacity-70 xl:basis-full"
          onClick={on.onSpin}
        >
          {isSpinning ? (
            <LoaderPinwheel className="size-5 animate-spin" />
          ) : (
            <RotateCw className="size-5" />
          )}
          {isSpinning ? 'Girando...' : '¡Girar!'}
        </button>
      </div>
      <PiledDialog of={dialogs} name="bets">
        {(control) => <BetsDialog {...control} bets={bets} />}
      </PiledDialog>
    </div>
  )
}
