/*
 * Supplies the text of the lobby's help and leaves the display, opening and closing to the shared
 * `HelpDialog`.
 */
import type { DialogControl } from '@/core/screens/dialogPile'
import { type Help, HelpDialog } from '@/core/screens/HelpDialog'

/**
 * Each section is a pair of heading and text, and the headings carry their own numbers, so a
 * section put in between means renumbering those after it. The texts mention buttons, modes and
 * filters by name, but nothing ties them to the real ones: a change there has to be made here by
 * hand.
 */
const HELP: Help = {
  title: 'Cómo crear rifas desde este lobby',
  note: 'Guía para configurar una rifa sólida antes de entrar a la sala.',
  sections: [
    [
      '1. Abrir el creador de rifas',
      'Pulsa "Crear Rifa" y sigue los pasos: elige el modo (un pote en fuegos, o un premio físico o servicio), cuántos números habrá (por ejemplo 100, 500 o 1000), el precio por número y la visibilidad: pública, privada o de empresa, que tiene su propia landing.',
    ],
    [
      '2. Qué ves en la lista de rifas',
      'Cada tarjeta muestra el estado, el precio, el pote y cuántos números quedan. Al entrar ves las rifas públicas y las de empresa, y puedes filtrarlas por estado y modo. Toca una tarjeta para ir a su sala, donde se compran los números.',
    ],
    [
      '3. Filtros y orden',
      'Con los filtros de estado, modo y orden pones primero las rifas activas, las próximas o las de mayor pote. Si ya sabes cuál buscas, escribe su nombre o su código.',
    ],
    [
      '4. Buenas prácticas al crear rifas',
      'Elige una cantidad de números acorde con tu comunidad y un precio atractivo que alcance para el premio. Describe el premio con claridad: eso da confianza.',
    ],
  ],
}

export const LobbyHelp = (control: DialogControl) => <HelpDialog {...control} help={HELP} />
