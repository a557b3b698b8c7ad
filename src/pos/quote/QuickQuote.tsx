import { Printer } from 'lucide-react'
import { useRef, useState } from 'react'
import { useExport } from '@/core/files/useExport'
import { formatAmount, formatBs } from '@/core/format'
import type { DialogControl } from '@/core/screens/dialogPile'
import { useKnownRates } from '@/store/money/useRates'
import type { Product } from '@/store/records'
import { Button } from '@/ui/Button'
import { Section } from '@/ui/Card'
import { Stepper } from '@/ui/fields/Stepper'
import { Figures } from '@/ui/Figures'
import { ListRow } from '@/ui/lists/List'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { QuoteCatalogue } from './QuoteCatalogue'
import { centsOf, type QuoteLine, withUnits } from './quoteLines'
import { saveQuotePdf } from './saveQuotePdf'

/** Prices something for a customer beside the sale in progress. Closing forgets it. */
export const QuickQuoteModal = ({
  products,
  ...control
}: DialogControl & { products: readonly Product[] }) => (
  <Dialog
    {...control}
    width="columns"
    ignoresBackdrop
    title="Cotización rápida"
    note="Explora y arma una cotización sin afectar la orden actual."
  >
    <Quote products={products} />
  </Dialog>
)

function Quote({ products }: { products: readonly Product[] }) {
  const { bs } = useKnownRates()
  const [lines, setLines] = useState<QuoteLine[]>([])
  const add = (product: Product, by = 1) => setLines((held) => withUnits(held, product, by))
  const inUsd = (cents: number) => `${formatAmount(cents / 100)} USD`
  const total = centsOf(...lines)

  // The content, not the dialog around it: that scrolls, and would cut a long quote short.
  const sheet = useRef<HTMLDivElement>(null)
  const saving = useExport({
    write: () => saveQuotePdf(sheet.current!, total),
    failure: 'No se pudo generar el PDF de la cotización',
  })

  return (
    <>
      <div className="-mx-5 -mt-2">
        <div
          ref={sheet}
          className="grid grid-cols-1 items-start gap-x-8 gap-y-3 bg-panel px-5 py-2 md:grid-cols-2"
        >
          <QuoteCatalogue products={products} bsPerUsd={bs} onAdd={add} />
          <Section title="Detalle de cotización">
            {lines.length === 0 && <p className="text-soft">No hay productos seleccionados.</p>}
            <ul aria-label="Detalle de cotización" className="-mx-4 empty:hidden">
              {lines.map((line) => (
                <ListRow
                  key={line.product.id}
                  title={line.product.name}
                  note={
                    bs === null
                      ? inUsd(centsOf(line))
                      : `${formatBs((centsOf(line) / 100) * bs)} (${inUsd(centsOf(line))})`
                  }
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
            <Figures
              figures={[
                ...(bs === null
                  ? []
                  : [
                      {
                        label: 'Total cotización (Bs)',
                        value: formatBs((total / 100) * bs),
                        isTotal: true,
                      },
                    ]),
                { label: 'Total cotización (USD)', value: inUsd(total), isTotal: bs === null },
              ]}
            />
          </Section>
        </div>
      </div>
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
