import { expect, test } from 'vitest'
import { stubStorage } from '@/core/stubStorage'
import {
  addRecent,
  correctPlace,
  readLastPlace,
  readRecent,
  recentPoint,
  writeLastPlace,
} from './placeMemory'

test('a saved place that was corrected or deleted no longer leads to its old point', () => {
  stubStorage('localStorage')
  const wrong = { lat: 10.5, lng: -66.84 }
  const door = { lat: 10.49, lng: -66.85 }
  const mall = { lat: 10.48, lng: -66.87 }
  addRecent('to', 'Mi casa', wrong)
  addRecent('to', 'Sambil', mall)
  writeLastPlace('to', 'Mi casa', wrong)
  correctPlace('to', { label: 'Mi casa', coords: wrong }, { label: 'Mi casa', coords: door })
  expect(recentPoint('to', 'Mi casa')).toEqual(door)
  expect(readLastPlace('to')).toEqual({ text: 'Mi casa', point: door })

  correctPlace('to', { label: 'Mi casa', coords: door }, { label: 'Casa nueva', coords: wrong })
  expect(readRecent('to')).toEqual(['Casa nueva', 'Sambil'])
  // A place of the same name, but with another point, is another place.
  correctPlace('to', { label: 'Sambil', coords: door }, { label: 'Sambil', coords: wrong })
  expect(recentPoint('to', 'Sambil')).toEqual(mall)
  // After moving house, people delete the old place and save the new one under the same name.
  writeLastPlace('to', 'Casa nueva', wrong)
  correctPlace('to', { label: 'Casa nueva', coords: wrong })
  expect([readRecent('to'), readLastPlace('to')]).toEqual([['Sambil'], null])
})
