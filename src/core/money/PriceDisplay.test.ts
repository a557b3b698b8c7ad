/*
 * Renders the price to static HTML and compares its visible lines, so the rows check the
 * conversion, the rounding and the order of currencies together.
 */
import { createElement } from 'react'
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'
import { PriceDisplay, type PriceDisplayProps } from './PriceDisplay'

/**
 * Static markup puts no comment nodes between "≈ " and the amount, which would otherwise split one
 * line in two.
 */
const linesOf = (props: PriceDisplayProps) =>
  renderToStaticMarkup(createElement(PriceDisplay, props))
    .split(/<[^>]+>/)
    .filter(Boolean)

/**
 * Both differ from the defaults of 38.5 and 10, so the figures show which rate was used: $10 gives
 * 100 Fires without rates, but would give 1.000 with these.
 */
const rates = { bs: 40, fires: 100 }
const all = ['usdt', 'ves', 'fires']

// A zero or null rate counts as missing, an unknown currency is shown in dollars, and 1.15 × 100,
// slightly under 115 in floating point, must still give 115.
test.each<[PriceDisplayProps, string[]]>([
  [
    { amountUsdt: 12.5, rates, displayCurrencies: all },
    ['$12,50 USD', '≈ Bs 500,00', '≈ 1.250 🔥'],
  ],
  [
    { amountUsdt: '12.5', rates, displayCurrencies: ['fires', 'usdt'] },
    ['1.250 🔥', '≈ $12,50 USD'],
  ],
  [{ amountUsdt: 10, displayCurrencies: all }, ['$10,00 USD', '≈ Bs 385,00', '≈ 100 🔥']],
  [{ amountUsdt: 10, rates: { bs: 0, fires: null }, displayCurrencies: 'ves' }, ['Bs 385,00']],
  [
    { amountUsdt: 99, amountFires: 7.9, rates, isFiresOnly: true, displayCurrencies: all },
    ['7 🔥'],
  ],
  [{ amountUsdt: 1.15, rates, displayCurrencies: 'fires' }, ['115 🔥']],
  [{ amountUsdt: 'gratis', displayCurrencies: [] }, ['$0,00 USD']],
  [{ amountUsdt: 2, displayCurrencies: 'eur' }, ['$2,00 USD']],
])('%j', (props, lines) => {
  expect(linesOf(props)).toEqual(lines)
})
