/*
 * Holds the content of the lobby's guide as data: each step has a title, a text and an example
 * tile. The small components above the list give the tiles their common look, with Tile as the
 * frame, Example as a framed row with a sign, and Sum as a line of a calculation. Nothing here
 * keeps state or reacts to input, so which step is visible is up to the code that reads the list.
 */
import type { ReactNode } from 'react'
import { cx } from '@/ui/cx'

interface GuideStep {
  /**
   * Includes the step's number as plain text, which is not derived from its place in the list.
   */
  title: string
  text: ReactNode
  /** An example, shown beside the text. */
  tile: ReactNode
}

/**
 * The className is joined to the frame's own classes, so a step can set its layout or hide its
 * tile on some widths.
 */
const Tile = ({ className, children }: { className?: string; children: ReactNode }) => (
  <div className={cx('rounded-field border border-line bg-raised p-4', className)}>{children}</div>
)

/**
 * The sign is hidden from screen readers, because the title beside it already names the game.
 */
const Example = ({ sign, title, note }: { sign: string; title: string; note: string }) => (
  <Tile className="flex items-center gap-3">
    <span aria-hidden className="text-title">
      {sign}
    </span>
    <span>
      <span className="block font-semibold">{title}</span>
      <span className="block text-note text-soft">{note}</span>
    </span>
  </Tile>
)

/**
 * Renders a term and its value, so it belongs inside a dl. The wrapping div makes each pair one
 * child of that list, which lets divide-y draw its lines between pairs and not between a label and
 * its value.
 */
const Sum = ({ label, value }: { label: string; value: string }) => (
  <div className="flex justify-between gap-4 py-2">
    <dt className="text-soft">{label}</dt>
    <dd className="font-semibold">{value}</dd>
  </div>
)

/**
 * The titles count "Paso 1" to "Paso 4" by hand, so adding or moving a step means renumbering
 * them. The last step states its rule twice, in the text and in the tile, and both must change
 * together: 5% of 100 Fuegos is 5, and as the commission comes on top, 105 are deducted. That tile
 * is hidden on narrow screens, so the text has to make sense without it.
 */
export const GUIDE_STEPS: readonly GuideStep[] = [
  {
    title: 'Paso 1 · Bienvenido al juego del dinero',
    text: (
      <>
        <p>
          Los <b>Fuegos</b> 🔥 son la moneda premium: con ellos entras en juegos, rifas y
          experiencias, y puedes canjearlos por dinero real.
        </p>
        <p>
          Las <b>Monedas</b> 🪙 son puntos que ganas por jugar y te sirven para progresar.
        </p>
      </>
    ),
    tile: (
      <Tile className="grid place-items-center gap-1 py-8 text-center">
        <span aria-hidden className="text-figure">
          🎲 🏆 💵
        </span>
        <span className="text-section">Juega, gana y canjea</span>
      </Tile>
    ),
  },
  {
    title: 'Paso 2 · Deposita fuegos',
    text: (
      <>
        <p>
          Compra Fuegos desde tu perfil: paga por banco, escribe el monto y la referencia, y un
          administrador aprueba tu recarga.
        </p>
        <p>
          Otra persona también puede enviártelos: toca <b>Recibir</b> y comparte tu billetera.
        </p>
      </>
    ),
    tile: (
      <Tile>
        <ol className="list-inside list-decimal space-y-1 marker:font-semibold marker:text-accent">
          <li>Abre tu Perfil</li>
          <li>Toca la tarjeta de Fuegos</li>
          <li>Elige COMPRAR</li>
          <li>Paga y escribe la referencia</li>
          <li>Espera la aprobación</li>
        </ol>
      </Tile>
    ),
  },
  {
    title: 'Paso 3 · Juega y multiplica',
    text: (
      <>
        <p>
          Entra en salas y rifas: el pote crece con cada jugador. En este lobby ves las partidas
          abiertas, creas salas de TicTacToe y te unes a bingos y rifas.
        </p>
        <p>Los premios llegan solos a tu billetera y quedan en tu historial.</p>
      </>
    ),
    tile: (
      <div className="grid gap-2">
        <Example sign="#️⃣" title="TicTacToe" note="2 jugadores, el ganador se lleva el pote" />
        <Example sign="🎱" title="Bingo" note="Más cartones, más pote" />
        <Example sign="🎟️" title="Rifa" note="Compra tu número y espera el sorteo" />
      </div>
    ),
  },
  {
    title: 'Paso 4 · Retira tu dinero',
    text: (
      <>
        <p>
          Canjea tus Fuegos por dinero. El equipo revisa tu solicitud, la coordina directamente
          contigo y te paga por transferencia bancaria.
        </p>
        <p>El mínimo habitual es de 100 Fuegos, con una comisión del 5% sobre el monto.</p>
        <p>Tu primer retiro pide cumplir metas: están en tu billetera.</p>
      </>
    ),
    tile: (
      <Tile className="max-sm:hidden">
        <dl className="divide-y divide-line">
          <Sum label="Solicitas" value="100 🔥" />
          <Sum label="Comisión (5%)" value="5 🔥" />
          <Sum label="Se descuentan" value="105 🔥" />
        </dl>
      </Tile>
    ),
  },
]
