/*
 * Checks how keywords are read from option names, hidden from buyers and matched to templates.
 */
import { expect, test } from 'vitest'
import { joinTemplates, templateOf, triggerKeywordOf, withoutTags } from './triggers'

// The first keyword wins, a "#" before a space starts none, and "-" ends one, so "#S-M" gives "s".
test.each([
  ['Escribir dedicatoria #Regalo', 'regalo'],
  ['# 1 de la casa #curriculum #calendario', 'curriculum'],
  ['Talla #S-M', 's'],
  ['Pastel #Años_15 #Regalo', 'anos_15'],
  ['Talla S', null],
])('the keyword in "%s" is %j', (name, keyword) => {
  expect(triggerKeywordOf(name)).toBe(keyword)
})

test('buyers see an option without its keywords', () => {
  expect(withoutTags('Pastel #Años_15')).toBe('Pastel')
})

// The ids 7 and "7" count as the same, so the store's template is dropped and the product's own
// answers "cv".
test("a product's own template comes before the store's", () => {
  const own = { id: 7, name: 'Propia', metadata: { trigger_keyword: 'CV' } }
  const store = { id: '7', name: 'De la tienda', metadata: { trigger_keyword: 'cv' } }
  const other = { id: '8', metadata: { trigger_keyword: null } }
  const templates = joinTemplates([own], undefined, [store, other])
  expect(templates).toEqual([own, other])
  expect(templateOf('cv', templates)).toBe(own)
  expect(templateOf(null, templates)).toBeUndefined()
})
