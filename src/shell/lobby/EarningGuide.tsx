/*
 * Draws a card that opens the guide's dialog. One flag holds whether it is open: the card sets it,
 * and both MountOnOpen and the dialog get it, together with the same way to close.
 */
import { Flame } from 'lucide-react'
import { useState } from 'react'
import { lazyPart } from '@/core/screens/lazyPart'
import { MountOnOpen } from '@/core/screens/MountOnOpen'
import { CardButton } from '@/ui/Card'

/**
 * Imported dynamically, so the dialog and the steps it draws stay out of the code that the card
 * itself needs.
 */
const EarningGuideDialog = lazyPart(() =>
  import('./EarningGuideDialog').then((m) => m.EarningGuideDialog),
)

/** Offers newcomers an explanation of how to earn and withdraw Fires. */
export function EarningGuide() {
  const [isOpen, setIsOpen] = useState(false)
  return (
    <>
      <CardButton onClick={() => setIsOpen(true)} className="flex items-center gap-4">
        <span className="tint grid size-12 shrink-0 place-items-center rounded-full text-fire">
          <Flame />
        </span>
        <span className="min-w-0">
          <span className="block text-section">¿Cómo ganar dinero?</span>
          <span className="block text-soft">
            Te explicamos en 4 pasos cómo recargar fuegos, jugar para ganar y luego retirar tu
            premio.
          </span>
        </span>
      </CardButton>
      <MountOnOpen isOpen={isOpen} onClose={() => setIsOpen(false)}>
        <EarningGuideDialog isOpen={isOpen} onClose={() => setIsOpen(false)} />
      </MountOnOpen>
    </>
  )
}
