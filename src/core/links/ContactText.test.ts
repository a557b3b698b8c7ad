/*
 * Renders texts to static HTML and checks both the link targets and that the visible words stay
 * unchanged.
 */
import { createElement } from 'react'
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'
import { ContactText } from './ContactText'

// In the last text a digit stands before 0412, so the lookbehind finds no phone there.
test.each([
  [
    '• Ana · 0412-555 01 02 · #0031\n• Eva · 04145550103',
    ['tel:+584125550102', 'tel:+584145550103'],
  ],
  [
    'Luis, +58 0412 5550102 · luis.gil@correo.com.ve.',
    ['tel:+584125550102', 'mailto:luis.gil@correo.com.ve'],
  ],
  ['Para el 04/01/2026, 14:00. Números: 02, 04, 0412, de @luis', []],
  ['Referencia: 00412555010234', []],
])('in "%s" %j can be reached', (text, links) => {
  const markup = renderToStaticMarkup(createElement(ContactText, { text }))
  expect([...markup.matchAll(/href="([^"]+)/g)].map(([, link]) => link)).toEqual(links)
  expect(markup.replace(/<.*?>/g, '')).toBe(text)
})
