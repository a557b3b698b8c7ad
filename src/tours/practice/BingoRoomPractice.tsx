/*
 * Plays through the hosting of a bingo room with made-up players, and nothing here sends a
 * request. `BingoRoomPractice` holds the current stage and the two values that outlive one, the
 * room code and the number of cards. Each stage gets callbacks and moves on by calling them, some
 * after a press and some after a timer. The last one calls `onRoomCreated`, which hands control
 * back to the owner.
 */
import { type ReactNode, useState } from 'react'
import { Badge, Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { NumberField } from '@/ui/fields/NumberField'
import { SegmentedChoice } from '@/ui/fields/SegmentedChoice'
import { SelectField } from '@/ui/fields/SelectField'
import { Checkbox } from '@/ui/fields/Toggles'
import { List, ListRow } from '@/ui/lists/List'
import { Spinner } from '@/ui/Spinner'
import { useTimeout } from '@/ui/useTimeout'
import { PanelTitle, PracticePanel } from './PracticePanel'

const PLAYERS = [
  { name: 'Camila', avatar: '🎮', cards: 2 },
  { name: 'Diego', avatar: '🎯', cards: 1 },
  { name: 'Gabriela', avatar: '🎲', cards: 3 },
  { name: 'Héctor', avatar: '🎪', cards: 2 },
  { name: 'Isabel', avatar: '🎨', cards: 1 },
  { name: 'Rafael', avatar: '🎭', cards: 2 },
]
/**
 * The user counts as a player too, so the six in the list make a room of seven.
 */
const EVERYBODY = PLAYERS.length + 1
/**
 * Gives "1 cartón" for 1 and "2 cartones" for 2.
 */
const countCards = (count: number) => `${count} ${count === 1 ? 'cartón' : 'cartones'}`

/** A stage in the middle of the panel: a sign, a title and an explanation. */
const Announcement = ({
  sign,
  title,
  children,
}: {
  sign: ReactNode
  title?: ReactNode
  children?: ReactNode
}) => (
  <div role="status" className="grid justify-items-center gap-2 py-4 text-center">
    <span className="text-figure">{sign}</span>
    {title && <strong className="text-section">{title}</strong>}
    {children && <span className="text-soft">{children}</span>}
  </div>
)

/**
 * The fields can be changed, but their values stay in this component: `onCreate` takes no
 * arguments, so no choice has an effect on the later stages. To use one there, it would have to go
 * up through the callback, as the number of cards does in `CardPurchase`.
 */
function RoomForm({ onCreate }: { onCreate: () => void }) {
  const [mode, setMode] = useState('75')
  const [pattern, setPattern] = useState('line')
  const [currency, setCurrency] = useState('fires')
  const [cost, setCost] = useState(1)
  const [players, setPlayers] = useState(30)
  const [isPublic, setIsPublic] = useState(true)
  return (
    <>
      <p className="text-soft">
        Ensaya el flujo del host con una demo visual antes de jugar una sala real.
      </p>
      <Notice title="SIMULADO">
        Esta demo simplifica pasos del juego real para enseñarte qué hace el host.
      </Notice>
      <div className="flex items-center justify-between gap-3">
        <h3 className="text-section">Crear Sala de Bingo</h3>
        <Badge>Demo</Badge>
      </div>
      <SelectField
        label="Modo"
        value={mode}
        onChange={setMode}
        options={[
          { value: '75', label: '75 numeros (5x5 Clasico)' },
          { value: '90-in-5x5', label: '90 numeros (5x5 Ampliado)' },
          { value: '90', label: '90 numeros (9x3 Britanico)' },
        ]}
      />
      <SelectField
        label="Patron de Victoria"
        value={pattern}
        onChange={setPattern}
        options={[
          { value: 'line', label: 'Linea' },
          { value: 'corners', label: 'Esquinas' },
          { value: 'fullcard', label: 'Carton Completo' },
        ]}
      />
      <SegmentedChoice
        label="Moneda"
        value={currency}
        onChange={setCurrency}
        options={[
          { value: 'coins', label: 'Monedas' },
          { value: 'fires', label: 'Fuegos' },
        ]}
      />
      <NumberField label="Costo por Carton" value={cost} onChange={setCost} min={1} />
      <NumberField
        label="Maximo de Jugadores"
        value={players}
        onChange={setPlayers}
        min={2}
        max={30}
      />
      <Checkbox label="Sala Publica" checked={isPublic} onChange={setIsPublic} />
      <div className="flex gap-3 *:flex-1">
        <Button look="quiet" disabled>
          Cancelar
        </Button>
        <Button onClick={onCreate}>Crear Sala</Button>
      </div>
    </>
  )
}

/**
 * Has nothing to press and goes on by itself after 1.5 seconds. The code of the room is made up
 * only then, by the callback.
 */
function Creating({ onCreated }: { onCreated: () => void }) {
  useTimeout(1500, onCreated)
  return (
    <Announcement sign={<Spinner className="size-10 text-accent" />} title="Creando sala...">
      Generando código demo y preparando la práctica guiada
    </Announcement>
  )
}

/**
 * Lets the user pick one to five cards and reports the number after a short wait that stands for
 * the payment. Going back drops the choice, as it is kept only here until `onBought` is called.
 */
function CardPurchase({
  onBack,
  onBought,
}: {
  onBack: () => void
  onBought: (cards: number) => void
}) {
  // 0 means that nothing is chosen yet. It keeps the confirm button disabled, so `onBought` gets a
  // number from 1 to 5.
  const [count, setCount] = useState(0)
  const [isBuying, setIsBuying] = useState(false)
  // The number can't change during these 800 ms, because `isBuying` disables the options and the
  // way back. What arrives is what was confirmed.
  useTimeout(isBuying ? 800 : null, () => onBought(count))
  // One card costs one, so the count is also the price. Before a choice the price of a single card
  // is shown, not 0, and the singular word goes with it.
  const cost = count || 1
  return (
    <>
      <h3 className="text-section">Comprar Cartones</h3>
      <p className="text-soft">
        Selecciona cuántos cartones quieres. En una sala real el host también necesita al menos 1
        cartón para iniciar.
      </p>
      <div role="group" aria-label="Cartones" className="flex gap-2 *:flex-1">
        {[1, 2, 3, 4, 5].map((option) => (
          <Button
            key={option}
            look={option === count ? 'main' : 'quiet'}
            aria-pressed={option === count}
            disabled={isBuying}
            className="px-0!"
            onClick={() => setCount(option)}
          >
            {option}
          </Button>
        ))}
      </div>
      <p>
        Costo total:{' '}
        <strong>
          {cost} {cost > 1 ? 'fuegos' : 'fuego'} en esta demo
        </strong>
      </p>
      <div className="flex gap-3 *:flex-1">
        <Button look="quiet" disabled={isBuying} onClick={onBack}>
          Volver
        </Button>
        <Button disabled={count === 0} isBusy={isBuying} onClick={() => setIsBuying(true)}>
          {isBuying ? 'Comprando...' : 'Confirmar'}
        </Button>
      </div>
    </>
  )
}

/**
 * Fills the room one player after another, and offers the start only when everybody is ready. The
 * user is ready from the beginning, with the cards bought in the stage before.
 */
function WaitingRoom({
  code,
  cards,
  onStart,
}: {
  code: string
  cards: number
  onStart: () => void
}) {
  // Counts the ready players of `PLAYERS` from the top of the list, without the user. That is why
  // the bar and the text add 1: with 2 here they show 3 of 7, and the first two rows are ticked.
  const [ready, setReady] = useState(0)
  const isComplete = ready === PLAYERS.length
  // The first player takes 1100 ms and the other five 600 ms each, about 4.1 seconds in all.
  // `ready` goes along as the last argument because the delay is the same 600 from one player to
  // the next, and so can't tell one wait from another. The null at the end stops the count at the
  // length of the list.
  useTimeout(isComplete ? null : ready === 0 ? 1100 : 600, () => setReady(ready + 1), ready)
  return (
    <>
      <div>
        <div className="text-note text-faint">Sala {code}</div>
        <h3 className="text-section">Sala de Espera</h3>
        <p className="mt-1 text-soft">
          Esta práctica muestra la idea general: jugadores con cartones, estado listo y host
          esperando el momento para iniciar.
        </p>
      </div>
      <div>
        <div className="h-2 overflow-hidden rounded-full bg-raised">
          <div
            className="size-full origin-left bg-accent transition-transform duration-500"
            style={{ transform: `scaleX(${(ready + 1) / EVERYBODY})` }}
          />
        </div>
        <div role="status" className="mt-1.5 text-note text-soft">
          {ready + 1} de {EVERYBODY} listos
        </div>
      </div>
      {isComplete && <Button onClick={onStart}>▶ Iniciar Partida</Button>}
      <List label="Jugadores">
        <ListRow icon="🙂" title="Tu" note={countCards(cards)} end="✓ Listo" />
        {PLAYERS.map(({ name, avatar, cards: bought }, index) => (
          <ListRow
            key={name}
            icon={avatar}
            title={name}
            note={index < ready ? countCards(bought) : 'comprando...'}
            end={index < ready ? '✓ Listo' : '⏳'}
          />
        ))}
      </List>
    </>
  )
}

/**
 * Counts down and then starts the game, with everybody shown as ready.
 */
function Countdown({ onStarted }: { onStarted: () => void }) {
  // Shows 3, 2 and 1 for a second each. 0 never appears, as the tick at 1 calls `onStarted`
  // instead of counting on.
  const [left, setLeft] = useState(3)
  // The delay is 1000 for each tick, so `left` is passed along to mark each second as a new wait.
  useTimeout(1000, () => (left > 1 ? setLeft(left - 1) : onStarted()), left)
  return (
    <>
      <Announcement sign={left} title="Iniciando partida...">
        Prepárate: en una sala real aquí el host pone en marcha la partida cuando ya hay suficientes
        jugadores.
      </Announcement>
      <div className="flex flex-wrap justify-center gap-2">
        {['Tu', ...PLAYERS.map(({ name }) => name)].map((name) => (
          <Badge key={name} tone="good">
            {name} ✓
          </Badge>
        ))}
      </div>
    </>
  )
}

/**
 * The end of the practice: it changes no stage, but tells the owner after two seconds, without a
 * press.
 */
function Started({ onRoomCreated }: { onRoomCreated: () => void }) {
  useTimeout(2000, onRoomCreated)
  return (
    <Announcement sign="🎉" title="¡La partida comienza!">
      Todos los jugadores están listos. Ahora pasarás a una práctica simple de marcar y cantar
      Bingo.
    </Announcement>
  )
}

/**
 * The stages follow one another in this order. The only way back is from `cards` to `created`.
 */
type Stage = 'form' | 'creating' | 'created' | 'cards' | 'waiting' | 'starting' | 'ready'

/** Practises hosting a bingo room, from its form to the start of the game. */
export function BingoRoomPractice({ onRoomCreated }: { onRoomCreated: () => void }) {
  const [stage, setStage] = useState<Stage>('form')
  // Empty until `creating` ends. The stages that show it come after that, and going back from the
  // cards keeps the same code.
  const [code, setCode] = useState('')
  const [cards, setCards] = useState(0)
  // All the elements are created at each render, but only the chosen one is mounted, so the timers
  // and state of the other stages don't exist yet. The type demands an entry for each stage.
  const stages: Record<Stage, ReactNode> = {
    form: <RoomForm onCreate={() => setStage('creating')} />,
    creating: (
      <Creating
        onCreated={() => {
          // The random part runs from 0 to 8999, so the number has four digits, from 1000 to 9999.
          setCode(`TUT-${1000 + Math.floor(Math.random() * 9000)}`)
          setStage('created')
        }}
      />
    ),
    created: (
      <>
        <Announcement sign="✅" title="Sala creada!">
          Codigo de sala <strong className="text-ink">{code}</strong>
        </Announcement>
        <p className="text-center text-soft">
          Como host, aquí comprarías tus cartones antes de poder iniciar una sala real.
        </p>
        <Button onClick={() => setStage('cards')}>Comprar Cartones</Button>
      </>
    ),
    cards: (
      <CardPurchase
        onBack={() => setStage('created')}
        onBought={(bought) => {
          // Has to be kept here, since `CardPurchase` is gone once the stage changes and the
          // waiting room shows the number in the user's row.
          setCards(bought)
          setStage('waiting')
        }}
      />
    ),
    waiting: <WaitingRoom code={code} cards={cards} onStart={() => setStage('starting')} />,
    starting: <Countdown onStarted={() => setStage('ready')} />,
    ready: <Started onRoomCreated={onRoomCreated} />,
  }
  // The key makes React mount a new panel for each stage, so no DOM state of the panel, such as
  // its scroll position, carries over to the next one.
  return (
    <PracticePanel
      key={stage}
      label="Sala de práctica guiada"
      header={<PanelTitle>🎓 Sala de práctica guiada</PanelTitle>}
    >
      {stages[stage]}
    </PracticePanel>
  )
}
