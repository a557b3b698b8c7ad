/*
 * Holds the rules of Caída as Spanish text and shows them in the shared help dialog. The text is
 * fixed, so a change to the game's rules or limits must be repeated here by hand.
 */
import type { DialogControl } from '@/core/screens/dialogPile'
import { type Help, HelpDialog } from '@/core/screens/HelpDialog'

/**
 * Each section is a pair of a heading and its lines. Some figures depend on one another: the 40
 * cards are 4 suits of 10 ranks, with no 8 or 9, which is why 10 follows 7. The thresholds for
 * extra cards are equal shares of the deck, rounded down: 40 / 2 = 20, 40 / 3 = 13 and 40 / 4 =
 * 10.
 */
const HELP: Help = {
  title: 'Reglas y Ayuda',
  intro:
    'Juegan de 2 a 4 personas con la baraja española de 40 cartas. Quien llega primero a 24 puntos se lleva todo el pote.',
  sections: [
    [
      'Cómo se juega',
      [
        'Se ponen cuatro cartas distintas en la mesa y se dan tres a cada jugador, hasta acabar el mazo.',
        'Tu carta recoge la de su mismo número y las que le siguen hacia arriba (al 7 le sigue el 10). Si no recoge, se queda en la mesa.',
        'Al acabarse el mazo, lo que queda es de quien recogió de último, y se reparte de nuevo.',
      ],
    ],
    [
      'Puntos',
      [
        'Caída: recoges la carta que acaban de jugar. Vale 1 punto; con el 10, el 11 o el 12 vale 2, 3 o 4.',
        'Ronda: un par en la mano repartida. Vale lo mismo que la caída; solo cuenta el par más alto, y se anota al terminar la mano.',
        'Mesa limpia: 4 puntos por dejar la mesa vacía.',
        'Al final del mazo, 1 punto por cada carta de más: sobre 20 entre dos, 13 entre tres y 10 entre cuatro.',
      ],
    ],
    [
      'Tiempo y conexión',
      [
        'Tienes 60 segundos por turno; después se juega tu carta más baja.',
        'Si sales a otra pantalla y se te acaba el tiempo, tus cartas se juegan enseguida hasta que vuelvas.',
        'Si pierdes la conexión tu turno te espera, hasta un minuto en toda la partida.',
        'Si sales de la sala antes de empezar, tu apuesta vuelve a los diez minutos.',
      ],
    ],
  ],
}

/**
 * Whoever opens the dialog owns its state, which passes through unchanged.
 */
export const CaidaHelp = (control: DialogControl) => <HelpDialog {...control} help={HELP} />
