import { expect, test, vi } from 'vitest'
import { http } from '@/core/net/http'
import { callFromHidden } from './callFromHidden'

test('a match calls a phone in a pocket once, and again to the next turn once its owner has looked', () => {
  const page = Object.assign(new EventTarget(), { hidden: true })
  vi.stubGlobal('document', page)
  const send = vi.spyOn(http, 'post').mockResolvedValue(undefined)
  const call = (text: string) => callFromHidden('maria', text, '/tictactoe/room/1')
  call('Empezó tu partida')
  call('¡Es tu turno!')
  expect(send).toHaveBeenCalledTimes(1)
  page.dispatchEvent(new Event('visibilitychange'))
  call('¡Es tu turno!')
  expect(send).toHaveBeenCalledTimes(2)
})
