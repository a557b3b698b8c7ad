/*
 * Plays positions into driver devices to check which of them keeps reporting. `at` places points
 * on one meridian, about 111 km to a degree of latitude, so differences in km are distances.
 */
import { expect, test } from 'vitest'
import { createDriverDevice } from './driverDevice'

const at = (km: number) => ({ lat: 10 + km / 111, lng: -66 })

test('of two devices, the one left behind stops reporting, and the one on the way never does', () => {
  const [phone, tablet] = [createDriverDevice(), createDriverDevice()]
  const told: string[] = []
  const tell = (name: string, device: typeof phone, km: number) => {
    if (!device.isWithDriver(at(km))) return
    told.push(`${name} ${km}`)
    // Both devices hear each report, the sender too, which must ignore its own.
    for (const one of [phone, tablet]) one.hear(at(km))
  }
  for (const km of [3, 3.3, 3.8, 4.5, 9]) {
    tell('phone', phone, km)
    tell('tablet', tablet, 0.1)
  }
  // At 3.8 the phone is 0.8 km from its start, over the 0.5 limit, so the tablet falls silent.
  expect(told.join()).toBe('phone 3,tablet 0.1,phone 3.3,tablet 0.1,phone 3.8,phone 4.5,phone 9')

  // The phone died, and the driver went on with the tablet.
  tell('tablet', tablet, 1)
  expect(told.at(-1)).toBe('tablet 1')
})

test('a phone that stands still keeps reporting, whatever another still device or its own late echo says', () => {
  const phone = createDriverDevice()
  for (const km of [0, 0.2]) expect(phone.isWithDriver(at(km))).toBe(true)
  // 7 and 7.2 are one still device elsewhere. 0.2 is the phone's echo: if counted, it would lie
  // 6.8 km from 7 and silence the phone.
  for (const km of [7, 7.2, 0.2]) phone.hear(at(km))
  expect(phone.isWithDriver(at(0.1))).toBe(true)
})
