/*
 * Runs the screen of one match, from loading to its results. `Battle` calls `useBattle` once for
 * the room code in the address and shares the answer between the scene and the lost-signal notice.
 * `Scene` then picks one of three views: results once there is an outcome, a loading note until
 * the first figures arrive, and otherwise the field with its score and pause dialog.
 */
import { Link, useParams } from 'react-router'
import { paths } from '@/core/links/paths'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { LateDialog } from '@/core/screens/lateDialogs'
import { AskBeforeLeaving } from '@/core/writes/AskBeforeLeaving'
import { LostSignal } from '@/games/rooms/LostSignal'
import { Button, buttonClass } from '@/ui/Button'
import { useCloseRequests } from '@/ui/overlays/layers'
import { Spinner } from '@/ui/Spinner'
import { useMediaQuery } from '@/ui/useMediaQuery'
import { Field } from './match/Field'
import { Score, WideHud } from './match/Hud'
import { Results } from './match/Results'
import { useBattle } from './match/useBattle'
import { useHeld } from './play/useHeld'
import { WholeScreen } from './play/WholeScreen'

/** A running match, which fills the window. */
export function MobaPlay() {
  // The code is also the key of `Battle`, so moving to another room mounts it anew and no state of
  // the earlier match is carried over.
  const { code = '' } = useParams()
  return (
    <WholeScreen>
      <Battle key={code} code={code} />
    </WholeScreen>
  )
}

const NOW = { noSsr: true }

function Battle({ code }: { code: string }) {
  // The notice sits beside the scene and not inside it, so it stays mounted while the scene
  // changes from loading to field to results.
  const battle = useBattle(code)
  return (
    <>
      <Scene {...{ code, battle }} />
      <LostSignal isSilent={battle.isSilent} />
    </>
  )
}

function Scene({ code, battle }: { code: string; battle: ReturnType<typeof useBattle> }) {
  const { userId, snapshot, figures, outcome, wantsRematch, askForRematch } = battle
  const isNarrow = useMediaQuery('(width <= 768px)', NOW)
  // Catches phones held sideways, which are too wide to be narrow: at 844 by 390 pixels the wide
  // display is left out for lack of height. A coarse pointer still gives such a phone the touch
  // controls.
  const isLow = useMediaQuery('(height < 30rem)', NOW)
  const isTouched = useMediaQuery('(any-pointer: coarse)', NOW)
  // Follows the player's input until the match has an outcome. Like the other hooks here, it must
  // stay above the early returns, so that they run in the same order on each render.
  const held = useHeld(!outcome)
  const dialogs = useDialogPile<{ pause: void }>()
  // Back opens the pause: the match may have a stake.
  const pause = () => dialogs.open('pause')
  // Close requests open the pause just while the field is on screen. During loading and on the
  // results there is nothing to pause.
  useCloseRequests(figures !== null && !outcome, pause)

  // Tested before the figures, so a match that is already decided shows its results even if no
  // figures have arrived.
  if (outcome) {
    return <Results {...{ code, outcome }} isWaiting={wantsRematch} onRematch={askForRematch} />
  }
  if (!figures) {
    return (
      <div role="status" className="grid size-full place-content-center justify-items-center gap-3">
        <Spinner className="size-10 text-accent" />
        <h1 className="text-section">Cargando arena...</h1>
        {isNarrow && <TurnYourPhone />}
      </div>
    )
  }
  return (
    <>
      <h1 className="sr-only">Dizurede Zezad</h1>
      {figures.isInMatch && (
        <AskBeforeLeaving question="Tu partida sigue sin ti, y puedes perderla. ¿Salir?" />
      )}
      <Field {...{ code, userId, snapshot, held }} hasTouch={isNarrow || isTouched} />
      <Score figures={figures} />
      {!isNarrow && !isLow && <WideHud figures={figures} />}
      <button
        type="button"
        aria-label="Menú"
        onClick={pause}
        className="absolute top-[calc(0.75rem+env(safe-area-inset-top))] right-28 grid size-11 place-items-center rounded-full border border-white/20 bg-veil/80 text-section"
      >
        ☰
      </button>
      {isNarrow && <TurnYourPhone />}
      <PiledDialog of={dialogs} name="pause">
        {(control) => (
          <LateDialog {...control} title="Pausa">
            <div className="grid gap-3">
              <Button onClick={control.onClose}>Reanudar</Button>
              {/* The pause was the question, so this link doesn't ask again: a link with `replace`
                  never does. */}
              <Link replace to={paths.arena} className={buttonClass({ look: 'quiet' })}>
                Salir al Lobby
              </Link>
            </div>
          </LateDialog>
        )}
      </PiledDialog>
    </>
  )
}

/** Covers the match while a phone is held upright, as it shows too little of the field then. */
const TurnYourPhone = () => (
  <div className="absolute inset-0 hidden place-content-center justify-items-center gap-2 bg-base text-center portrait:grid">
    <span aria-hidden className="text-[4rem]">
      📱
    </span>
    <p className="text-title">Gira tu dispositivo</p>
    <p className="text-soft">Para jugar en horizontal</p>
  </div>
)
