import { lazyPart } from '@/core/screens/lazyPart'
import { useTutorial } from './TutorialProvider'

const TourLayer = lazyPart(() => import('./overlay/TourLayer').then((m) => m.TourLayer))

/** Draws the running tour over the page. Its code loads with the first tour. */
export function TutorialOverlay() {
  const { isActive, showPrompt } = useTutorial()
  return (isActive || showPrompt) && <TourLayer />
}
