/*
 * Tells the user, in Spanish, what to check about a chosen import file. UnreadCells covers the
 * step before matching, where cells couldn't be read and their lines stay out. ImportWarnings
 * covers the step after, and takes the effects that importOf computes, as lists of texts or as
 * counts. Neither keeps state: what they show follows from their props, and the stock checkbox is
 * controlled by the caller. An effect added to importOf needs both a paragraph here and a place in
 * the sum that decides whether the notice appears.
 */
import { countOf, wordFor } from '@/core/format'
import { Notice } from '@/ui/Badge'
import { Checkbox } from '@/ui/fields/Toggles'
import type { importOf } from './importVerdicts'
import { isShortened, type UnreadCell } from './productsFile'

/** Names the cells that can't be read, whose lines aren't imported. */
export function UnreadCells({ cells }: { cells: UnreadCell[] }) {
  const lines = new Set(cells.map(({ line }) => line)).size
  // The advice on shortened codes appears once, however many cells need it, while the list below
  // names each cell. Line and column together identify a cell, so they serve as its key.
  return (
    <Notice tone="warning" title={`${countOf(lines, 'línea')} sin importar`}>
      <p>
        No entendemos estas celdas. Corrígelas en el archivo y elígelo de nuevo; escribe los precios
        sin separador de miles, como 2500 o 2,50.
      </p>
      {cells.some(({ content }) => isShortened(content)) && (
        <p>
          Excel acortó los códigos, como 7,59E+12, y en este archivo ya no están completos. Vuelve
          al archivo de antes, dale a la columna el formato «Número» sin decimales y guárdalo otra
          vez.
        </p>
      )}
      <ul className="mt-2 grid max-h-40 gap-1 overflow-y-auto">
        {cells.map(({ line, product, column, content }) => (
          <li key={`${line}-${column}`} className="break-words">
            Línea {line}
            {product && ` (${product})`}, {column}: <b>«{content}»</b>
          </li>
        ))}
      </ul>
    </Notice>
  )
}

/**
 * The position is the key because texts may repeat: two codes can each be shared by products with
 * the same names.
 */
const Lines = ({ lines }: { lines: string[] }) => (
  <ul className="my-2 grid max-h-40 list-disc gap-1 overflow-y-auto pl-5">
    {lines.map((line, at) => (
      <li key={at} className="break-words">
        {line}
      </li>
    ))}
  </ul>
)

/** Names the effects of an import that may be unwanted. */
export const ImportWarnings = ({
  merged,
  cheaper,
  recounted,
  byVariants,
  unpriced,
  unstocked,
  doubled,
  namesakes,
  stockBox,
}: ReturnType<typeof importOf>['effects'] & {
  /**
   * Controls the checkbox beside the recount message, so it shows only while `recounted` is above
   * 0. importOf counts recounts whether or not the stock is kept, so ticking the box doesn't make
   * the message, and the box with it, disappear.
   */
  stockBox: { checked: boolean; onChange: (checked: boolean) => void }
}) =>
  merged.length +
    cheaper.length +
    recounted +
    byVariants +
    unpriced +
    unstocked +
    doubled +
    namesakes >
    0 && (
    <Notice tone="warning">
      {merged.length > 0 && (
        <>
          <p>
            {countOf(merged.length, 'código')} {wordFor(merged.length, 'está', 'están')} en varias
            líneas: de cada código quedará un solo producto, con el stock de una sola línea. Da a
            cada producto su código, o suma el stock en una línea:
          </p>
          <Lines lines={merged.map((names) => names.join(' · '))} />
        </>
      )}
      {cheaper.length > 0 && (
        <>
          <p>
            El archivo baja el precio de {countOf(cheaper.length, 'producto')}. ¿Es de antes de tus
            últimos precios?
          </p>
          <Lines lines={cheaper} />
        </>
      )}
      {recounted > 0 && (
        <div className="-mt-2.5 flex flex-wrap items-center gap-x-6">
          <p className="mt-2.5 mb-1 sm:mb-2.5">
            El archivo cambia el stock de {countOf(recounted, 'producto')}.
          </p>
          <Checkbox label="Dejar el stock como está" className="*:border-faint" {...stockBox} />
        </div>
      )}
      {byVariants > 0 && (
        <p>
          {countOf(byVariants, 'producto')} se {wordFor(byVariants, 'vende', 'venden')} por
          variantes: pon el stock de cada una en «Editar».
        </p>
      )}
      {doubled > 0 && (
        <p>
          {countOf(doubled, 'producto')} ya {wordFor(doubled, 'existe', 'existen')} con ese nombre y
          se {wordFor(doubled, 'crearía', 'crearían')} otra vez.
        </p>
      )}
      {namesakes > 0 && (
        <p>
          {countOf(namesakes, 'producto nuevo', 'productos nuevos')} con el nombre de otro: en la
          caja no se distinguen. Escribe en «nombre» también la marca o el tamaño.
        </p>
      )}
      {unpriced > 0 && (
        <p>
          {countOf(unpriced, 'producto nuevo', 'productos nuevos')} sin precio: se{' '}
          {unpriced === 1 ? 'venderá' : 'venderán'} a $0,00.
        </p>
      )}
      {unstocked > 0 && (
        <p>
          {countOf(unstocked, 'producto nuevo', 'productos nuevos')} sin stock: no se{' '}
          {unstocked === 1 ? 'vende ni se ve' : 'venden ni se ven'} en tu tienda.
        </p>
      )}
    </Notice>
  )
