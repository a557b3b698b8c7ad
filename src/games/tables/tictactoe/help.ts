/*
 * Holds the Spanish texts of two help dialogs as plain data, one for the lobby and one for a room.
 * Each section is a pair: a title, and a body that is either one string or an array of strings.
 * The texts restate rules that are carried out elsewhere, so a change to such a rule needs a
 * change here too.
 */
import type { Help } from '@/core/screens/HelpDialog'

/**
 * The quoted labels, such as "Crear Sala" and "Estoy listo", are typed by hand and don't follow a
 * renamed button. The 15 seconds are also plain text, while the clock takes its length from
 * `TURN_SECONDS`. Of the values of `RoomStatus`, the fourth section explains `waiting`, `ready`
 * and `playing`.
 */
export const LOBBY_HELP: Help = {
  title: 'Cómo crear salas de La Vieja',
  note: 'Guía rápida desde este lobby para crear partidas justas.',
  sections: [
    [
      '1. Desde dónde se crean las salas',
      'Pulsa "Crear Sala" y elige la moneda. Con Coins decides cuánto apuesta cada jugador; con Fires la apuesta es siempre de 1 Fire. La sala puede ser pública o privada.',
    ],
    [
      '2. Qué pasa al crear la sala',
      'Tu apuesta sale de tu billetera y se crea una sala con un código de 6 dígitos. Una sala pública aparece en este lobby; una privada se comparte con su código. El pozo se completa cuando entra tu rival.',
    ],
    [
      '3. Unirse usando código o lista',
      'Escribe el código en el campo "Código de sala", o toca una sala pública de la lista.',
    ],
    [
      '4. Estados de la sala',
      [
        'Esperando: el host está solo y espera un rival.',
        'Listo: ambos están dentro y el invitado marca "Estoy listo".',
        'Jugando: la partida está en curso, con turnos de 15 segundos.',
      ],
    ],
    [
      '5. Buenas prácticas',
      [
        'Usa salas públicas para encontrar rival rápido, y privadas entre amigos.',
        'Revisa tu balance antes de una apuesta alta.',
        'Si una sala se queda trabada, pide a admin/mavo que la cierre para recibir tu reembolso.',
      ],
    ],
  ],
}

/**
 * The money rules told here, with numbers: if each player stakes 50 coins, the pot is 100, the
 * winner gets 100, and a draw gives 50 back to each. A rematch takes the 50 again, which is in
 * line with `useRematch`, where the request is marked as moving money. The turn length is repeated
 * here as well.
 */
export const ROOM_HELP: Help = {
  title: 'Cómo funcionan las salas de La Vieja',
  note: 'Guía rápida para crear una sala justa y divertida.',
  sections: [
    [
      '1. Crear una sala desde el Lobby',
      [
        'Elige Coins o Fires; con Fires la apuesta es siempre de 1 Fire.',
        'Cada jugador pone la misma apuesta, y el pozo es el premio.',
        'La sala puede ser pública o privada.',
      ],
    ],
    [
      '2. Flujo de una sala',
      [
        'Tu apuesta sale de tu billetera al crear la sala.',
        'Tu rival entra con el código o desde la lista pública, y el pozo se completa.',
        'El invitado marca "Estoy listo" y el host inicia la partida.',
        'Cada turno dura 15 segundos: quien no juega a tiempo, pierde.',
      ],
    ],
    [
      '3. Premios y revanchas',
      [
        'El ganador se lleva todo el pozo, sin comisión, en la moneda de la apuesta.',
        'En un empate cada uno recupera su apuesta.',
        'Pueden pedir la revancha en la misma sala, sin crear otra. Cada revancha vuelve a cobrar la apuesta.',
      ],
    ],
    [
      '4. Buenas prácticas',
      [
        'Revisa tu balance antes de abrir una sala grande.',
        'Entre amigos, juega en salas privadas.',
        'Si una sala se queda sin rival, administración puede cerrarla y reembolsarte.',
      ],
    ],
  ],
}
