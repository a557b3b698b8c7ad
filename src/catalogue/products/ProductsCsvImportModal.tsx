/*
 * Imports products from a CSV file in a dialog: choose a file, preview its rows, pick how
 * duplicates are treated, then send. The parsed file is kept in state, and `importOf` compares its
 * rows with the stored products whenever the file, the strategy or the stock option changes. Its
 * result feeds both the warnings and the import itself, so what is announced is what is sent.
 * Nothing can be sent until a current list of products is there to compare with.
 */
import { useQuery } from '@tanstack/react-query'
import { CircleCheck, FileSpreadsheet } from 'lucide-react'
import { useState, useTransition } from 'react'
import { readText } from '@/core/files/readText'
import { countOf, formatAmount, wordFor } from '@/core/format'
import type { DialogControl } from '@/core/screens/dialogPile'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { productQueries } from '@/store/products/productQueries'
import type { Product, Store } from '@/store/records'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { ChoiceCard } from '@/ui/fields/ChoiceCard'
import { FilePicker } from '@/ui/fields/FilePicker'
import { type Column, DataTable } from '@/ui/lists/DataTable'
import { atHand, hasFailed, partOf, ReadFailure } from '@/ui/lists/Loaded'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'
import type { ProductImport, ProductImportRow } from '../records'
import { importOf } from './importVerdicts'
import { ImportWarnings, UnreadCells } from './importWarnings'
import { parseProductsCsv, type ProductsFile } from './productsFile'
import { useImportProducts } from './useImportProducts'

type Strategy = ProductImport['strategy']

const STRATEGIES = [
  ['update', 'Actualizar existentes', 'Busca por ID o SKU y actualiza la información.'],
  ['ignore', 'Omitir duplicados', 'Solo importa productos que no existan actualmente.'],
] as const
/**
 * The heading of `Preview` spells this number out, so the two have to change together.
 */
const PREVIEWED = 5

/** Whether a chosen file can still be read: a browser refuses one that was saved again since. */
const isUnchanged = (file: File): Promise<boolean> =>
  file
    .slice(0, 1)
    .arrayBuffer()
    .then(
      () => true,
      () => false,
    )

const COLUMNS: Column<ProductImportRow>[] = [
  { title: 'Nombre', cell: ({ name }) => name },
  { title: 'SKU', cell: ({ sku }) => sku || '-' },
  {
    title: 'Precio USDT',
    isNumber: true,
    // Only an absent price shows a dash; a price of 0 is shown as an amount. The stock column
    // keeps 0 in the same way, while empty texts become a dash.
    cell: ({ price_usdt }) => (price_usdt === undefined ? '-' : formatAmount(price_usdt)),
  },
  { title: 'Stock', isNumber: true, cell: ({ stock }) => stock ?? '-' },
  { title: 'Categoría', cell: ({ category_name }) => category_name || '-' },
]

export function ProductsCsvImportModal({
  isOpen,
  onClose,
  store,
}: DialogControl & { store: Store }) {
  // The `File` is kept beside its parsed rows, because it is tested once more just before the
  // import.
  const [chosen, setChosen] = useState<ProductsFile & { file: File }>()
  const [strategy, setStrategy] = useState<Strategy>('update')
  const [keepsStock, setKeepsStock] = useState(false)
  const [isReading, whileReading] = useTransition()
  // Starts at 0, below the time of any list that has been read. A list that was never read also
  // has the time 0 and so doesn't count as current.
  const [importedAt, setImportedAt] = useState(0)
  // The time is noted before closing. The chosen file stays in state, so a dialog that remains
  // mounted shows the same rows when it is opened again.
  const importing = useImportProducts(store, () => {
    setImportedAt(Date.now())
    onClose()
  })
  const rows = chosen?.rows ?? []
  // The full list is requested only while the dialog is open.
  const stored = useQuery({ ...productQueries.full(store.id), enabled: isOpen })
  // After an import, only a newer list of products keeps the same rows from being created again.
  const isCurrent = stored.dataUpdatedAt > importedAt
  // An outdated list is passed on as if it weren't read: `next.data` is then undefined, which
  // hides the warnings and disables the import. After an import at 1000, for example, a list from
  // 900 is ignored and one from 1001 is used.
  const next = partOf(isCurrent ? stored : { ...stored, data: undefined }, (products) =>
    importOf(rows, products, { strategy, keepsStock }),
  )

  // `products` are the rows as `importOf` settled them, and `listed` is the stored list they were
  // compared with. Both are taken at the click, so they belong together even if a newer list
  // arrives during the wait.
  const importAll = async (products: ProductImportRow[], listed: readonly Product[]) => {
    // The file has been saved again since, so what was read from it is out of date.
    if (chosen && !(await isUnchanged(chosen.file))) {
      // This empties `rows` too, so the outdated content can't be sent by another click.
      setChosen(undefined)
      toast.error(`${chosen.file.name} cambió desde que lo elegiste. Elígelo otra vez.`)
      return
    }
    await importing.run({ products, strategy }, listed)
  }

  // A file that is refused or can't be read leaves the earlier choice in place, as `setChosen` is
  // reached only after a successful parse.
  const read = (file: File) => {
    if (!file.name.endsWith('.csv')) return void toast.error('Por favor selecciona un archivo .csv')
    // The transition lasts until the promise settles, and `isReading` keeps the import button
    // disabled meanwhile.
    whileReading(async () => {
      // A failure to read and a failure to parse both end as null and share one message.
      const found = await readText(file)
        .then(parseProductsCsv)
        .catch(() => null)
      if (!found) return void toast.error('Error al leer el archivo CSV')
      const { length } = found.rows
      // A file without valid rows is chosen all the same: its name and unread cells are shown,
      // while the empty `rows` keep the import disabled.
      setChosen({ file, ...found })
      if (length > 0)
        toast.success(`${wordFor(length, 'Detectado')} ${countOf(length, 'producto')}`)
      else toast.error('No se detectaron productos válidos en el archivo')
    })
  }

  return (
    <Dialog {...{ isOpen, onClose }} title="Importar Productos (CSV)" width="wide">
      <div className="grid grid-cols-1 gap-3">
        <div className="flex min-h-9 items-center justify-between">
          <h3 className="font-semibold">Seleccionar archivo</h3>
          {chosen && (
            <Button look="plain" size="small" onClick={() => setChosen(undefined)}>
              Cambiar archivo
            </Button>
          )}
        </div>
        <FilePicker
          accept=".csv"
          label={chosen?.file.name ?? 'Haz clic para subir o arrastra'}
          hint={
            chosen
              ? `${formatAmount(chosen.file.size / 1024)} KB`
              : 'Soporta archivos .CSV con formato estándar'
          }
          preview={chosen && <FileSpreadsheet className="size-6 text-good" />}
          onPick={([file]) => read(file!)}
        />
        <p className="text-note text-soft">
          Usa las columnas de «Exportar CSV». Escribe los precios en «precio_usdt»: los de
          «precio_ves» salen de la tasa. Las opciones (tallas, colores) no vienen en el archivo.
        </p>
        {chosen && chosen.unread.length > 0 && <UnreadCells cells={chosen.unread} />}
        {rows.length > 0 && (
          <>
            <StrategyChoice value={strategy} onChange={setStrategy} />
            <Preview rows={rows} />
            {next.data && (
              <ImportWarnings
                {...next.data.effects}
                stockBox={{ checked: keepsStock, onChange: setKeepsStock }}
              />
            )}
            {hasFailed(next) && (
              <ReadFailure read={next} failure="No se pudieron cargar los productos" />
            )}
          </>
        )}
        <OpenOutcome of={importing}>
          {() => 'La importación se envió, pero no llegó la respuesta. Lo estamos comprobando.'}
        </OpenOutcome>
      </div>
      <DialogActions>
        <Button look="quiet" onClick={onClose}>
          Cancelar
        </Button>
        <Button
          disabled={rows.length === 0 || isReading || !next.data || importing.open !== undefined}
          isBusy={importing.isRunning}
          onClick={() => next.data && void importAll(next.data.products, stored.data ?? [])}
        >
          Comenzar Importación
        </Button>
      </DialogActions>
    </Dialog>
  )
}

/**
 * Holds no state of its own. A new strategy goes up to the dialog, which then works out the
 * verdict on the rows again.
 */
const StrategyChoice = ({
  value,
  onChange,
}: {
  value: Strategy
  onChange: (value: Strategy) => void
}) => (
  <>
    <h3 className="pt-2 font-semibold">Resolución de conflictos</h3>
    <div className="grid gap-2 sm:grid-cols-2">
      {STRATEGIES.map(([strategy, label, note]) => (
        <ChoiceCard
          key={strategy}
          {...{ label, note }}
          isChosen={strategy === value}
          mark={<CircleCheck />}
          onClick={() => onChange(strategy)}
        />
      ))}
    </div>
  </>
)

/**
 * Shows the first rows as they were read from the file, before any comparison with the stored
 * products. They are keyed by their place in the full list, which `indexOf` finds because `slice`
 * keeps the same objects. With 8 rows, 5 are listed and the line below mentions 3 more.
 */
const Preview = ({ rows }: { rows: ProductImportRow[] }) => (
  <>
    <h3 className="pt-2 font-semibold">Vista previa (primeros 5)</h3>
    <DataTable
      label="Vista previa"
      read={atHand(rows.slice(0, PREVIEWED))}
      failure=""
      empty=""
      columns={COLUMNS}
      keyOf={(row) => rows.indexOf(row)}
    />
    {rows.length > PREVIEWED && (
      <p className="text-center text-note text-soft">
        Y {rows.length - PREVIEWED} productos más...
      </p>
    )}
    <Notice>
      El sistema creará automáticamente las categorías que no existan. Asegúrate de que los nombres
      en la columna "Categoría" sean correctos.
    </Notice>
  </>
)
