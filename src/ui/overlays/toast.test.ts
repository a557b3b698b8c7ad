/*
 * Checks which toasts `inSight` picks and how long they last, using the module's real state.
 * Toasts live in one list for the whole module, so what a test doesn't dismiss is still there in
 * the next. The texts double as ids, which is how they are dismissed here.
 */
import { expect, test, vi } from 'vitest'
import { currentToasts, inSight, keepOnlyNewest, toast } from './toast'

test('notices that stay leave room for a failure, and for the newest notice', () => {
  const ask = (text: string, duration = Infinity) =>
    toast(text, { duration, action: { label: 'Ver', onClick: () => {} } })
  const seen = () => inSight(currentToasts()).map(({ text }) => text)
  for (const text of ['Pedido 1', 'Pedido 2', 'Pedido 3', 'Tu chofer escribe']) ask(text)
  expect(seen()).toEqual(['Pedido 2', 'Pedido 3', 'Tu chofer escribe'])
  // Three would cover the cards at a game's table.
  const leaveTable = keepOnlyNewest()
  expect(seen()).toEqual(['Tu chofer escribe'])
  leaveTable()
  toast.loading('Sigue en camino')
  ask('Factura descartada', 30_000)
  const failure = toast.error('No se pudo cobrar')
  toast('Copiado')
  // Six lasting toasts leave one place to passing ones, and the failure takes it before "Copiado".
  // The two newest lasting ones fill the rest, the one with a button on top.
  expect(seen()).toEqual(['Factura descartada', 'Sigue en camino', 'No se pudo cobrar'])
  toast.dismiss(failure)
  expect(seen()).toEqual(['Factura descartada', 'Sigue en camino', 'Copiado'])
})

test('a failure comes before successes, and a hidden page drops none for them', () => {
  const tell = () => ['uno', 'dos', 'tres', 'cuatro'].map((text) => toast.success(text))
  const others = tell()
  const failure = toast.error('No se pudo cancelar')
  // The filter drops toasts without an end; "Factura descartada" with its 30 seconds passes it
  // too, hence `toContain`.
  const told = inSight(currentToasts()).filter(({ duration }) => duration < Infinity)
  expect(told.map(({ text }) => text)).toContain('No se pudo cancelar')
  for (const id of others) toast.dismiss(id)
  vi.stubGlobal('document', { hidden: true })
  tell()
  vi.unstubAllGlobals()
  const left = currentToasts().map(({ text }) => text)
  // While hidden, each new toast keeps two without a button, failures first, so "uno" and "dos"
  // go.
  expect(left.slice(-3)).toEqual(['No se pudo cancelar', 'tres', 'cuatro'])
  for (const id of [...others, failure]) toast.dismiss(id)
})

test('a long text stays long enough to be read', () => {
  const durationOf = (text: string, say = toast.error) => {
    const id = say(text)
    return currentToasts().find((one) => one.id === id)?.duration
  }
  // 17 letters at 70 ms make 1190, below the minimum of 2000.
  expect(durationOf('No se pudo copiar')).toBe(2000)
  expect(durationOf('Tu cuenta aún no tiene contraseña. Créala en «Mis datos».')).toBeGreaterThan(
    3900,
  )
  const undone = 'La operación anterior no se realizó. Puedes intentarlo de nuevo.'
  expect(durationOf(undone, toast)).toBeGreaterThan(3900)
})
