/*
 * Asks how many bingo cards to print and saves them as a PDF. The entry stays text while it is
 * edited, so it may be empty for a moment, and becomes a number only on submitting.
 */
import { useState } from 'react'
import { logFailure, showFailure } from '@/core/net/failures'
import { Button } from '@/ui/Button'
import { inputClass } from '@/ui/fields/Field'
import { cardCountOf, MOST_CARDS } from './cards'
import { saveCardsPdf } from './saveCardsPdf'

export function BingoPrintGenerator() {
  const [text, setText] = useState('6')
  const [isBusy, setIsBusy] = useState(false)

  const generate = async () => {
    const count = cardCountOf(text)
    // Shows the count really used: "500" turns into 120.
    setText(String(count))
    setIsBusy(true)
    // Catching here lets the line that clears the busy state run after a failure too.
    await saveCardsPdf(count).catch((error: unknown) => {
      logFailure('Error generating bingo PDF', error)
      showFailure(error, 'Error al generar el PDF de cartones. Intenta nuevamente.')
    })
    setIsBusy(false)
  }

  // Without the browser's own validation, out-of-range entries reach cardCountOf and are corrected
  // instead of blocked.
  return (
    <form
      noValidate
      onSubmit={(event) => {
        event.preventDefault()
        if (!isBusy) void generate()
      }}
      className="grid gap-3 p-5"
    >
      <h3 className="text-section">📄 Cartones de Bingo para Imprimir</h3>
      <p className="text-soft">
        Elige cuántos quieres, hasta {MOST_CARDS}. Salen seis por hoja carta, listos para recortar y
        jugar.
      </p>
      <label className="grid gap-1.5">
        <span className="text-note font-medium text-soft">Cantidad de cartones:</span>
        <input
          id="bingo-card-count"
          type="number"
          inputMode="numeric"
          min={1}
          max={MOST_CARDS}
          value={text}
          onChange={(event) => setText(event.target.value)}
          className={inputClass}
        />
      </label>
      <Button type="submit" look="quiet" isWide isBusy={isBusy}>
        {isBusy ? 'Generando PDF...' : 'Sacar Cartones en PDF'}
      </Button>
    </form>
  )
}
