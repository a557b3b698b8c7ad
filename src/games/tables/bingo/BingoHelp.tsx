/*
 * Holds the Spanish help texts for the bingo lobby and for a waiting room, and shows one of them
 * in the shared `HelpDialog`. The texts are fixed and describe rules that other code carries out,
 * so a change to those rules has to be repeated here by hand.
 */
import type { DialogControl } from '@/core/screens/dialogPile'
import { type Help, HelpDialog } from '@/core/screens/HelpDialog'

/**
 * Each section is a pair of heading and text. The numbers are part of the headings, so inserting
 * or moving a section means renumbering the ones after it. The shares of the pot (70, 20 and 10%,
 * which make up the whole) are also written in `ROOM_HELP`, and both texts must change together.
 */
const LOBBY_HELP: Help = {
  title: 'Cómo funciona este lobby de Bingo',
  note: 'Aprende a crear salas, configurar precios y entrar a partidas.',
  sections: [
    [
      '1. Crear una sala nueva',
      'Pulsa "Crear Sala" y elige la moneda (Monedas o Fuegos), el modo (75 o 90 números), la figura que gana, el precio de cada cartón y cuántos jugadores y cartones admite.',
    ],
    [
      '2. Qué ves en la lista de salas',
      'Cada tarjeta muestra el host, el modo, el patrón, los jugadores, el precio y el pozo. Las salas donde tienes cartones salen resaltadas en morado. Los administradores y el dueño de la plataforma pueden cerrar una sala con problemas: todos reciben su reembolso.',
    ],
    [
      '3. Cómo unirse a una sala',
      'Toca una sala que esté esperando y elige cuántos cartones quieres: verás el total antes de pagar. Si ya juegas en ella, vuelves directo.',
    ],
    [
      '4. Qué pasa al entrar',
      'Mientras la sala espera puedes ajustar tus cartones; si los cambias, quizá debas marcar "Listo" otra vez. El host debe comprar al menos un cartón.',
    ],
    [
      '5. Filtros y búsqueda',
      'Filtra por moneda y por modo, o busca por el código de la sala o el nombre del host.',
    ],
    [
      '6. Antes de iniciar',
      'Hacen falta al menos dos jugadores con cartones. El pozo se reparte: 70% para el ganador, 20% para el host y 10% para la plataforma. Una sala que no se completa puede cerrarse con reembolso.',
    ],
  ],
}

/**
 * The words line, corners and fullcard stand in brackets because the room card and the join dialog
 * print `pattern_type` as it is, untranslated. The rule of two players with cards matches the
 * check in `HostActions` that blocks "Iniciar Partida", a label this text quotes.
 */
const ROOM_HELP: Help = {
  title: 'Cómo funciona esta sala de Bingo',
  note: 'Guía rápida para crear la sala, comprar cartones y empezar la partida.',
  sections: [
    [
      '1. Configuración real de esta sala',
      'El modo dice cuántos números hay. La victoria es la figura que debes completar: una línea (line), las cuatro esquinas (corners) o todo el cartón (fullcard). El precio es por cartón, y los máximos limitan los jugadores y los cartones de cada uno.',
    ],
    [
      '2. Qué ves en esta sala de espera',
      'La configuración, los jugadores y el pozo, que se reparte así: 70% para el ganador, 20% para el host y 10% para la plataforma.',
    ],
    [
      '3. Comprar y ajustar cartones',
      'Elige la cantidad con − y +: verás el total antes de confirmar. El importe sale de tu billetera y entra al pozo. Puedes cambiarla mientras la sala espera.',
    ],
    [
      '4. Host y jugadores no hacen lo mismo',
      'El host debe comprar al menos un cartón. Los jugadores pueden quedar listos al comprar; si cambian sus cartones, quizá deban confirmarlo otra vez.',
    ],
    [
      '5. Cuándo puede iniciar el host',
      'Cuando al menos dos jugadores tienen cartones. Hasta entonces, "Iniciar Partida" queda bloqueado.',
    ],
    [
      '6. Cerrar sala (host)',
      'Si la sala no se llena, el host puede cerrarla: todos reciben su reembolso automáticamente.',
    ],
  ],
}

/**
 * `about` is taken out here, and what remains is the dialog's control, passed on to `HelpDialog`
 * untouched.
 */
export const BingoHelp = ({ about, ...control }: DialogControl & { about: 'lobby' | 'room' }) => (
  <HelpDialog {...control} help={about === 'lobby' ? LOBBY_HELP : ROOM_HELP} />
)
