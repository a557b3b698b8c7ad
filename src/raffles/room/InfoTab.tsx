/*
 * Lays out the fixed facts of a raffle in one card: the prize, the rules of the game, the
 * organizer and the terms. Everything comes from the raffle record except the exchange rate, which
 * a hook supplies for the price. The component holds no state of its own, and sections without
 * content are left out.
 */
import { capitalized, formatShortAmount } from '@/core/format'
import { Avatar } from '@/ui/Avatar'
import { Card, Section } from '@/ui/Card'
import { Figures } from '@/ui/Figures'
import { RAFFLE_MODE_NAMES } from '../constants'
import { everyPrice } from '../purchase/prices'
import { useBsPerUsd } from '../purchase/useBsPerUsd'
import type { Raffle } from '../records'
import { drawModeLabel } from './texts'

export function InfoTab({ raffle }: { raffle: Raffle }) {
  const { mode, prizeMeta, visibility, hostUsername, termsConditions } = raffle
  // The 1 asks for the price of a single number. The rate hook sits in the argument list but still
  // runs on every render, as React requires, so this line must stay above any conditional return.
  const price = everyPrice(raffle, 1, useBsPerUsd())
  // The estimated value goes through Number before the comparison, so a missing value becomes NaN,
  // fails the test and hides the line, as 0 does. In the terms, whitespace-pre-line keeps the line
  // breaks of the stored text.
  return (
    <Section title="Información de la Rifa">
      <Card className="grid grid-cols-1 items-start gap-5 md:grid-cols-2 [&_h3]:mb-1.5 [&_h3]:font-bold">
        {mode === 'prize' && prizeMeta && (
          <div className="md:col-span-2">
            <h3>Premio</h3>
            <p className="wrap-anywhere">{prizeMeta.prizeDescription}</p>
            {Number(prizeMeta.prizeValue) > 0 && (
              <p className="text-soft">
                Valor estimado: 🔥 {formatShortAmount(prizeMeta.prizeValue)}
              </p>
            )}
          </div>
        )}
        <div className="md:row-span-2 [&_dt]:min-w-24">
          <h3>Detalles</h3>
          <Figures
            figures={[
              { label: 'Modo:', value: RAFFLE_MODE_NAMES[mode] },
              { label: 'Modo de victoria:', value: drawModeLabel(raffle) },
              { label: 'Precio por número:', value: price },
              { label: 'Visibilidad:', value: capitalized(visibility) },
            ]}
          />
        </div>
        <div>
          <h3>Organizador</h3>
          <div className="flex items-center gap-3">
            <Avatar name={hostUsername} />
            <p className="grid">
              <b className="font-semibold">{hostUsername}</b>
              <span className="text-note text-soft">Organizador</span>
            </p>
          </div>
        </div>
        {termsConditions && (
          <div>
            <h3>Términos y Condiciones</h3>
            <p className="wrap-anywhere whitespace-pre-line text-soft">{termsConditions}</p>
          </div>
        )}
      </Card>
    </Section>
  )
}
