/*
 * Supplies the help text of the raffle room and hands it to the shared help dialog, which does the
 * displaying.
 */
import type { DialogControl } from '@/core/screens/dialogPile'
import { type Help, HelpDialog } from '@/core/screens/HelpDialog'

/**
 * Each section is a pair of heading and body, in reading order, and the numbers are typed into the
 * headings, so moving or adding a section means renumbering by hand. The limit of 50 per purchase
 * and the quoted button names are plain text too: they don't follow a change in the code.
 */
const HELP: Help = {
  title: 'Cómo funcionan las rifas',
  note: 'Guía rápida para crear tu rifa y entender esta sala.',
  sections: [
    [
      '1. Crear una rifa desde el Lobby',
      'En "Rifas Activas" toca "Crear Rifa". El asistente te pide el modo, la cantidad de números, el precio por número, la visibilidad y cómo se hará el sorteo.',
    ],
    [
      '2. Qué muestra esta sala',
      'Arriba están el nombre, el estado y el código de la rifa, y debajo sus cifras. El tablero muestra en vivo los números vendidos, reservados y disponibles. Los tuyos resaltan y aparecen en "Mis Números".',
    ],
    [
      '3. Cómo comprar números',
      'Toca los números disponibles que quieras, hasta 50 por compra. La barra de abajo te dice cuántos llevas y el total. "Comprar" los reserva, y luego confirmas el pago desde tu billetera.',
    ],
    [
      '4. Rol del organizador',
      'Puede cancelar la rifa, y entonces se reembolsa a todos los compradores; lo que pagaron fuera de la aplicación lo devuelve él mismo. Si el sorteo es manual, lo hace con "Elegir Ganador". Las rifas de empresa tienen además una landing pública para compartir.',
    ],
    [
      '5. Buenas prácticas',
      'Elige una cantidad de números acorde con tu comunidad y un precio justo. Explica con claridad el premio y las condiciones, y no canceles una rifa activa sin necesidad.',
    ],
  ],
}

/**
 * Needs no raffle, so the same guide appears in every room, whatever its mode.
 */
export const RoomHelp = (control: DialogControl) => <HelpDialog {...control} help={HELP} />
