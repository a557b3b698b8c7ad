/*
 * Shows a card button that opens the store interest form as a dialog. The press opens 'interest'
 * on the dialog pile, and PiledDialog hands the form the control it is opened and closed with.
 */
import { ChevronRight } from 'lucide-react'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import { CardButton } from '@/ui/Card'

/**
 * The dynamic import keeps the form's code out of this module's own bundle.
 */
const StoreInterestForm = lazyPart(() =>
  import('./StoreInterestForm').then((m) => m.StoreInterestForm),
)

export function StoreInvitation() {
  const dialogs = useDialogPile<{ interest: void }>()
  return (
    <>
      <CardButton
        className="flex items-center gap-3 font-semibold"
        onClick={() => dialogs.open('interest')}
      >
        <span aria-hidden className="text-title">
          🏪
        </span>
        ¡QUIERO UNA TIENDA!!
        <ChevronRight className="ml-auto size-5 text-soft" />
      </CardButton>
      <PiledDialog of={dialogs} name="interest">
        {(control) => <StoreInterestForm {...control} />}
      </PiledDialog>
    </>
  )
}
