/*
 * Builds a price quote from the catalogue on one side and a list of chosen lines on the other. The
 * only state is a list of product ids with quantities; the lines, with their names and prices, are
 * looked up from the products at each render. Both the catalogue and the steppers change that list
 * through one function. A hidden sheet shows the same lines, and the export makes its picture from
 * that sheet.
 */
import { Printer } from 'lucide-react'
import { useRef, useState } from 'react'
import { useExport } from '@/core/files/useExport'
import { rowsOf, asNumber, record, asText } from '@/core/kept'
import type { DialogControl } from '@/core/screens/dialogPile'
import { A_VISIT_MS, useKeptWork, useWorkFromBefore } from '@/core/writes/useKeptWork'
import { useKnownRates } from '@/store/money/useRates'
import type { Product, Store } from '@/store/records'
import { Button } from '@/ui/Button'
import { Section } from '@/ui/Card'
import { Stepper } from '@/ui/fields/Stepper'
import { ListRow } from '@/ui/lists/List'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { QuoteCatalogue } from './QuoteCatalogue'
import { centsOf, linesFrom, spokenLine, type Units, withUnits } from './quoteLines'
import { QuoteSheet } from './QuoteSheet'
import { QuoteTotals } from './QuoteTotals'
import { saveQuotePdf } from './saveQuotePdf'

interface QuoteProps {
  products: readonly Product[]
  store: Pick<Store, 'id' | 'name'>
}

/** Prices something for a customer beside the sale in progress. Closing it drops the quote. */
export const QuickQuoteModal = ({ products, store, ...control }: DialogControl & QuoteProps) => (
  <Dialog
    {...control}
    width="columns"
    ignoresBackdrop
    title="Cotización rápida"
    note="Explora y arma una cotización sin afectar la orden actual."
  >
    <Quote {...{ products, store }} />
  </Dialog>
)

/**
 * Reads one stored entry back as a pair of id and quantity. The inner reader passes its values on
 * unchanged, because the two places need different types.
 */
const unit = (kept: unknown) => {
  const [id, quantity] = rowsOf((one) => one)(kept)
  return [asText(id), asNumber(quantity)] as const
}

function Quote({ products, store }: QuoteProps) {
  const { bs } = useKnownRates()
  // The quote is kept: its list often stands in a chat, and a cheap phone drops the page behind it.
  const workName = `quote:${store.id}`
  const before = useWorkFromBefore<{ units: Units }>(
    workName,
    record({ units: rowsOf(unit) }),
    A_VISIT_MS,
  )
  const [units, setUnits] = useState(before?.units ?? [])
  useKeptWork(workName, units.length > 0 ? { units } : null)
  // An id that is no longer offered gives no line, yet it stays in units, so its line returns if
  // the product does.
  const lines = linesFrom(units, products)
  // Works from the latest held value, so quick taps add up instead of overwriting each other. The
  // steppers pass -1 as well, and a line that reaches 0 leaves the list.
  const add = (product: Product, by = 1) => setUnits((held) => withUnits(held, product, by))

  const sheet = useRef<HTMLDivElement>(null)
  const saving = useExport({
    // The sheet is rendered together with the button, so its ref is set by the time anyone can
    // press. The cents end up in the file name: a quote of 12.50 USD gives cotizacion1250.
    write: () => saveQuotePdf(sheet.current!, centsOf(...lines)),
    failure: 'No se pudo generar el PDF de la cotización',
  })

  return (
    <>
      <div className="grid grid-cols-1 items-start gap-x-8 gap-y-3 md:grid-cols-2">
        <QuoteCatalogue products={products} bsPerUsd={bs} onAdd={add} />
        <Section title="Detalle de cotización">
          {lines.length === 0 && <p className="text-soft">No hay productos seleccionados.</p>}
          <ul aria-label="Detalle de cotización" className="-mx-4 empty:hidden">
            {lines.map((line) => (
              <ListRow
                key={line.product.id}
                title={line.product.name}
                note={spokenLine(line, bs)}
                end={
                  <Stepper
                    label={line.product.name}
                    count={line.quantity}
                    onStep={(by) => add(line.product, by)}
                  />
                }
              />
            ))}
          </ul>
          <QuoteTotals {...{ lines }} bsPerUsd={bs} />
        </Section>
      </div>
      <QuoteSheet ref={sheet} storeName={store.name} lines={lines} bsPerUsd={bs} />
      <DialogActions>
        <Button
          icon={<Printer />}
          disabled={lines.length === 0}
          isBusy={saving.isRunning}
          onClick={saving.run}
        >
          Imprimir / PDF
        </Button>
      </DialogActions>
    </>
  )
}
