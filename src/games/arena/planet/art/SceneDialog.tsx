/*
 * Wraps the common dialog and fills its scenery with a coloured glow and a faint picture of the
 * building. The remaining dialog props pass through untouched; `scenery` is barred from them
 * because it is set here.
 */
import type { ReactNode } from 'react'
import type { BuildingType } from '@/games/arena/planetRecords'
import { Dialog, type DialogProps } from '@/ui/overlays/Dialog'
import { BuildingPicture } from './BuildingPicture'

/** A dialog in the room of one of the planet's buildings. It fills the screen. */
export const SceneDialog = ({
  building,
  light,
  children,
  ...dialog
}: Omit<DialogProps, 'scenery'> & {
  building: BuildingType
  /**
   * A CSS colour, placed as it is into the gradient, where it fades to near black.
   */
  light: string
  children: ReactNode
}) => (
  <Dialog
    {...dialog}
    scenery={
      <div
        className="relative size-full overflow-hidden"
        style={{ background: `radial-gradient(90% 45% at 70% 5%, ${light}, #0a0d1a)` }}
      >
        <BuildingPicture
          type={building}
          className="absolute top-2 right-14 h-32 w-36 opacity-70 lg:right-[14%]"
        />
      </div>
    }
  >
    {children}
  </Dialog>
)
