/*
 * Checks that malformed colours give way to the defaults, and that text colours follow the
 * contrast with both ends of the gradient.
 */
import { expect, test } from 'vitest'
import { brandOf } from './brand'

test('only "#RRGGBB" counts as a colour', () => {
  const brand = brandOf({ primaryColor: 'red), url(//spy.example/x', secondaryColor: '#abc' })
  expect(brand).toEqual(brandOf({}))
  expect(brand.page?.background).toBe('linear-gradient(135deg, #8B5CF615, #06B6D415)')
  expect(brandOf(null).page).toBeUndefined()
})

test('text stays readable on any colours', () => {
  const navy = brandOf({ primaryColor: '#001040', secondaryColor: '#002060' })
  expect(navy.name.color).toBe('light-dark(#001040, var(--color-ink))')
  expect(navy.button?.color).toBe('#ffffff')
  expect(brandOf({ primaryColor: '#ffee00' }).button?.color).toBe('#060a12')
  // Black and white ends leave no choice: white text has contrast 1 on white, the dark text about
  // 1.06 on black.
  expect(brandOf({ primaryColor: '#000000', secondaryColor: '#ffffff' }).button).toBeUndefined()
})
