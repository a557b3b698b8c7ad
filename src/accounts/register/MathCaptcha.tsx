/*
 * Shows a sum, compares each typed text with its result through `isSolvedBy`, and reports the
 * verdict to the parent. The sum and the text live here; the parent learns only true or false, and
 * hears nothing until the first input or renewal.
 */
import { RefreshCw } from 'lucide-react'
import { useState } from 'react'
import { TextField } from '@/ui/fields/TextField'
import { IconButton } from '@/ui/IconButton'
import { isSolvedBy, newSum } from './captcha'

/** A small sum against simple robots. `onValidate` is told whether the answer is right. */
export function MathCaptcha({ onValidate }: { onValidate: (isSolved: boolean) => void }) {
  // Passed as a function, so a sum is drawn on mount and not again with each keystroke.
  const [sum, setSum] = useState(() => newSum())
  const [answer, setAnswer] = useState('')
  const question = `${sum.first} ${sum.operator} ${sum.second} = ?`
  const isSolved = isSolvedBy(answer, sum)

  const take = (typed: string) => {
    setAnswer(typed)
    // Judges `typed`, since `answer` still holds the previous text in this render. For 12 + 5, "1"
    // reports false, "17" true and "170" false again.
    onValidate(isSolvedBy(typed, sum))
  }
  const renew = () => {
    setSum(newSum())
    setAnswer('')
    // A new sum voids an earlier right answer, so the parent must be told.
    onValidate(false)
  }

  return (
    <div className="grid gap-2 rounded-field border border-line p-4">
      <p className="text-note font-medium text-soft">Resuelve esta operación para continuar</p>
      <div className="flex items-center justify-between">
        <p key={question} className="animate-appear text-title">
          {question}
        </p>
        <IconButton isPlain label="Nueva operación" icon={<RefreshCw />} onClick={renew} />
      </div>
      <TextField
        label={question}
        isLabelHidden
        placeholder="Tu respuesta"
        inputMode="numeric"
        autoComplete="off"
        value={answer}
        onChange={take}
        className={isSolved ? '[&_input]:border-good' : undefined}
        error={
          answer && !isSolved
            ? 'Respuesta incorrecta. Intenta de nuevo o genera una nueva operación.'
            : null
        }
        end={
          answer && (
            <span className={isSolved ? 'px-3 text-good' : 'px-3 text-bad'}>
              {isSolved ? '✓' : '✗'}
            </span>
          )
        }
      />
    </div>
  )
}
