/*
 * Lists the tutorials as cards, in a row that scrolls sideways on small screens and in a column on
 * large ones. The ids of completed tours decide how each card looks and in which mode its tour
 * starts; starting is left to the tutorial provider.
 */
import { useCompletedTours } from '@/tours/completedTours'
import { useTutorial } from '@/tours/TutorialProvider'
import { TUTORIAL_TOURS } from '@/tours/tutorialTours'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { toast } from '@/ui/overlays/toast'

export function Tours() {
  const { startTutorial } = useTutorial()
  const completed = useCompletedTours()
  return (
    <div className="grid grid-cols-1 gap-2">
      <h2 className="text-note font-medium text-soft">Tutoriales</h2>
      <ul
        aria-label="Tutoriales"
        className="no-scrollbar -mx-4 flex snap-x scroll-px-4 gap-2 overflow-x-auto px-4 lg:flex-col"
      >
        {TUTORIAL_TOURS.map((tour) => {
          // One flag drives the mode, the toast, the badge and the button, so they can't disagree.
          // If `completed` is ['a'], tour 'a' shows "Completado" and "Repetir" and starts as
          // 'replay', while tour 'b' shows "Pendiente" and "Iniciar" and starts as 'first-time'.
          const isDone = completed.includes(tour.id)
          const start = () => {
            // The mode is the one of the render in which the button was clicked. The toast follows
            // the start and doesn't wait for the tour to end.
            startTutorial(tour, isDone ? 'replay' : 'first-time')
            toast(isDone ? 'Repitiendo tutorial...' : 'Iniciando tutorial...')
          }
          return (
            <li
              key={tour.id}
              className="flex w-72 shrink-0 snap-start gap-2 rounded-field border border-line/50 bg-raised py-2.5 pr-2 pl-3.5 lg:w-auto"
            >
              <div className="min-w-0 flex-1">
                <h3 className="font-semibold">{tour.name}</h3>
                <p className="text-note text-soft">{tour.description}</p>
              </div>
              <div className="grid content-between justify-items-end">
                <Badge tone={isDone ? 'good' : 'neutral'}>
                  {isDone ? 'Completado' : 'Pendiente'}
                </Badge>
                <Button look="plain" size="small" className="text-body!" onClick={start}>
                  {isDone ? 'Repetir' : 'Iniciar'}
                </Button>
              </div>
            </li>
          )
        })}
      </ul>
    </div>
  )
}
