/*
 * Shows charts and tries out the file helpers: reading a photo or a CSV, saving a CSV or a PDF,
 * and printing part of a dialog. The same sales samples feed the doughnut, both downloads and the
 * receipt. Picked files are read here, and their result goes to a preview or a toast.
 */
import { useRef, useState } from 'react'
import { downloadCsv, readCsv } from '@/core/files/csv'
import { ExportableCard } from '@/core/files/ExportableCard'
import { createPdf } from '@/core/files/pdf'
import { readPhoto } from '@/core/files/photos'
import { printPage } from '@/core/files/printPage'
import { countOf, formatTime, formatUsd } from '@/core/format'
import { Chart, DoughnutChart } from '@/core/screens/Chart'
import { Button } from '@/ui/Button'
import { Card, Section } from '@/ui/Card'
import { FilePicker } from '@/ui/fields/FilePicker'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'

/**
 * Seven labels, one for each value in the chart's series. The lengths have to stay equal.
 */
const DAYS = ['Lun', 'Mar', 'Mié', 'Jue', 'Vie', 'Sáb', 'Dom']
/**
 * The values are plain numbers and are formatted where they are shown. The names are row keys in
 * the receipt, so they may not repeat.
 */
const SALES = [
  { name: 'Panes', value: 5210.5 },
  { name: 'Desayunos', value: 3984 },
  { name: 'Dulces', value: 1896.3 },
  { name: 'Bebidas', value: 1506.7 },
]

/**
 * Builds the document from top to bottom and saves it last.
 */
async function savePdf() {
  const pdf = await createPdf()
  pdf.put('Ventas por categoría', 15, 20, { size: 18, isBold: true })
  pdf.put(`Lunes → domingo, a las ${formatTime(new Date())}`, 15, 28)
  // Starts at 34, below the two lines of text put at 20 and 28.
  pdf.putTable({
    startY: 34,
    head: [['Categoría', 'Ventas']],
    body: SALES.map(({ name, value }) => [name, formatUsd(value)]),
  })
  // The callback gets the page's number and the number of pages, so a single page reads "1 de 1".
  // It is registered after the table and before the save.
  pdf.onEveryPage((page, pages) => pdf.put(`${page} de ${pages}`, 105, 285, { align: 'center' }))
  pdf.save('ventas.pdf')
}

/**
 * Both pickers pass on the first file and rely on getting at least one. The handlers are async,
 * hence the void before their calls.
 */
export function Files() {
  // Used directly as the image's source. While it is empty, the picker gets no preview.
  const [photo, setPhoto] = useState('')
  const pickPhoto = async (file: File) => {
    // A failure comes back as a value, not as an exception. It is shown in a toast, and the photo
    // picked before stays.
    const { base64, error } = await readPhoto(file, { maxSide: 1600 })
    if (error) toast.error(error)
    else setPhoto(base64)
  }
  // Shows how many rows were read; the rows themselves are not kept.
  const pickCsv = async (file: File) => toast(countOf(readCsv(await file.text()).length, 'fila'))
  return (
    <Section title="Gráficos y archivos">
      <ExportableCard title="Salud del negocio" note="por día" fileName="ventas.svg">
        <Chart
          title="Salud del negocio"
          labels={DAYS}
          format={formatUsd}
          series={[
            { name: 'Ventas', values: [310, 280, 420, 390, 610, 720, 340] },
            {
              name: 'Utilidad',
              kind: 'area',
              colour: 'good',
              values: [90, 70, 160, 120, 280, 350, 110],
            },
            { name: 'Gastos', kind: 'line', colour: 'bad', values: [40, 95, 30, 60, 45, 80, 20] },
          ]}
        />
      </ExportableCard>
      <Card>
        <DoughnutChart title="Ventas por categoría" slices={SALES} format={formatUsd} />
      </Card>
      <div className="grid grid-cols-2 gap-3">
        <FilePicker
          label="Foto"
          accept="image/*"
          preview={photo ? <img src={photo} alt="" className="h-16" /> : undefined}
          onPick={([file]) => void pickPhoto(file!)}
        />
        <FilePicker label="Leer CSV" accept=".csv" onPick={([file]) => void pickCsv(file!)} />
      </div>
      <div className="flex flex-wrap gap-2">
        <Button look="quiet" onClick={() => downloadCsv(SALES, { fileName: 'ventas.csv' })}>
          Guardar CSV
        </Button>
        <Button look="quiet" onClick={() => void savePdf()}>
          Guardar PDF
        </Button>
        <Receipt />
      </div>
    </Section>
  )
}

/**
 * Prints the rows of an open dialog without its buttons, because the ref wraps the rows and leaves
 * the actions outside.
 */
function Receipt() {
  const [isOpen, setIsOpen] = useState(false)
  // Null until the rows are mounted.
  const receipt = useRef<HTMLDivElement>(null)
  // Reads the ref at the click, not while rendering, when the element might not exist yet. Both
  // paper sizes print the same element.
  const print = (paper: 'ticket' | 'a4') =>
    printPage({ title: 'Recibo', paper, only: receipt.current })
  return (
    <>
      <Button look="quiet" onClick={() => setIsOpen(true)}>
        Imprimir un diálogo
      </Button>
      <Dialog isOpen={isOpen} title="Recibo" onClose={() => setIsOpen(false)}>
        <div ref={receipt}>
          {SALES.map(({ name, value }) => (
            <p key={name} className="flex justify-between border-b border-line py-2">
              {name} <b>{formatUsd(value)}</b>
            </p>
          ))}
        </div>
        <DialogActions>
          <Button look="quiet" onClick={() => print('ticket')}>
            Ticket 80mm
          </Button>
          <Button onClick={() => print('a4')}>Carta / A4</Button>
        </DialogActions>
      </Dialog>
    </>
  )
}
