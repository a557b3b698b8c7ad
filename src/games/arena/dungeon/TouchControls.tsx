/*
 * Lays out the touch pads and connects them to the same `Hands` that mouse and keys use. The
 * walking pad only moves its stick, which `Hands.act` reads and turns into key presses. Attack and
 * dodge press " " and "shift" in `held`, so the game treats them like the keyboard. The bomb pad
 * instead leaves a request, which the next `act` carries out once.
 */
import { Sword, Zap } from 'lucide-react'
import { TouchPad } from '../play/TouchPad'
import type { Hands } from './Hands'

/**
 * Shared by the three buttons on the right; a button brightens while it has the `data-held`
 * attribute.
 */
const ROUND =
  'absolute grid place-items-center rounded-full border-2 text-white data-held:brightness-125'

/** The left thumb walks and aims the bomb, the right one attacks. */
export function TouchControls({ hands }: { hands: Hands }) {
  const { held } = hands
  return (
    <>
      <TouchPad
        label="Moverse"
        stick={hands.moving}
        reach={120}
        className="absolute bottom-[max(1.5rem,env(safe-area-inset-bottom))] left-[max(1.5rem,env(safe-area-inset-left))] grid size-30 place-items-center rounded-full border-2 border-white/25 bg-white/8 max-md:size-25"
      >
        <span className="size-14 translate-x-[calc(var(--pull-x,0px)*0.35)] translate-y-[calc(var(--pull-y,0px)*0.35)] rounded-full border-2 border-[#a5f3fc] bg-linear-to-b from-[#67e8f9] to-[#0e7490]" />
      </TouchPad>
      <div className="absolute right-[max(1.5rem,env(safe-area-inset-right))] bottom-[max(1.5rem,env(safe-area-inset-bottom))] size-40">
        <TouchPad
          label="Atacar"
          held={held}
          name=" "
          stick={hands.attacking}
          className={`${ROUND} right-0 bottom-0 size-22 border-[#fca5a5] bg-[#b91c1c]`}
        >
          <Sword className="size-10" />
        </TouchPad>
        <TouchPad
          label="Esquivar"
          held={held}
          name="shift"
          className={`${ROUND} bottom-0 left-0 size-15 border-[#67e8f9] bg-[#155e75]`}
        >
          <Zap className="size-6" />
        </TouchPad>
        <TouchPad
          label="Bomba"
          onPress={() => hands.askForBomb()}
          className={`${ROUND} top-0 right-17 size-15 border-[#fbbf24] bg-[#92400e] text-title`}
        >
          B
        </TouchPad>
      </div>
    </>
  )
}
