/*
 * Holds the rules and payouts of roulette as fixed text for the shared `HelpDialog`. The odds are
 * written out here and not read from the game, so a change to them needs a change here too.
 */
import type { DialogControl } from '@/core/screens/dialogPile'
import { type Help, HelpDialog } from '@/core/screens/HelpDialog'

/**
 * Adds no space between its two parts, so `rest` has to begin with its own space or colon.
 */
const line = (name: string, rest: string) => (
  <>
    <b>{name}</b>
    {rest}
  </>
)

/**
 * Each section is a pair: a heading, then its lines.
 */
const HELP: Help = {
  title: 'Cómo jugar Ruleta',
  intro:
    'La ruleta europea tiene 37 casillas (0-36). Coloca tus apuestas en números individuales o combinaciones y gira la rueda.',
  sections: [
    [
      'Pagos - Apuestas Internas',
      [
        line('Pleno', ' (1 número): 35:1'),
        line('Caballo', ' (2 números): 17:1'),
        line('Calle', ' (3 números): 11:1'),
        line('Esquina', ' (4 números): 8:1'),
        line('Línea', ' (6 números): 5:1'),
      ],
    ],
    [
      'Pagos - Apuestas Externas',
      [
        line('Rojo/Negro', ': 1:1'),
        line('Par/Impar', ': 1:1'),
        line('Falta (1-18) / Pasa (19-36)', ': 1:1'),
        line('Docena o Columna', ': 2:1'),
      ],
    ],
    [
      'Modos de juego',
      [
        line('Solo:', ' Juegas contra la casa. Giras cuando quieras.'),
        line('Host:', ' Creas una mesa y otros jugadores pueden unirse.'),
      ],
    ],
  ],
}

export const RouletteHelp = (control: DialogControl) => <HelpDialog {...control} help={HELP} />
