/*
 * Shows a help button and opens `BingoHelp` through a dialog pile, with `about` choosing the
 * lobby's or the room's text.
 */
import { CircleHelp } from 'lucide-react'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import { Button } from '@/ui/Button'

/**
 * The dynamic import keeps the long help texts out of the code that the button itself needs.
 */
const BingoHelp = lazyPart(() => import('./BingoHelp').then((m) => m.BingoHelp))

export function HelpButton({ about, children }: { about: 'lobby' | 'room'; children: string }) {
  const dialogs = useDialogPile<{ help: void }>()
  return (
    <>
      <Button
        look="quiet"
        icon={<CircleHelp className="max-[25rem]:hidden" />}
        onClick={() => dialogs.open('help')}
      >
        {children}
      </Button>
      <PiledDialog of={dialogs} name="help">
        {(control) => <BingoHelp {...control} about={about} />}
      </PiledDialog>
    </>
  )
}
