/*
 * Shows the latest numbers of the wheel in their colours, or a line that there are none. It takes
 * the first entries without sorting, so the newest must come first.
 */
import { History as HistoryIcon } from 'lucide-react'
import type { RouletteOutcome } from '../rouletteRecords'

/**
 * The items start to grow 50 ms apart, so the tenth waits 450 ms.
 */
const SHOWN = 10

/**
 * Keys are positions: a new outcome changes the numbers in place, without building the items anew.
 */
export function History({ outcomes }: { outcomes: RouletteOutcome[] }) {
  return (
    <section className="roulette-history flex min-h-11 items-center justify-center gap-2 max-xl:-mx-4 max-xl:px-3 xl:flex-col sideways:hidden">
      <h2 className="flex items-center gap-2 font-bold">
        <HistoryIcon className="size-4" />
        <span className="max-md:sr-only">Últimos números</span>
      </h2>
      {outcomes.length === 0 ? (
        <p className="text-note">Sin historial</p>
      ) : (
        <ol className="flex justify-center gap-0.75 xl:max-w-40 xl:flex-wrap">
          {outcomes.slice(0, SHOWN).map(({ number, color }, place) => (
            <li
              key={place}
              data-pocket={color}
              style={{ animationDelay: `${place * 50}ms` }}
              className="grid size-7 animate-grow place-items-center rounded-full border border-white/25 text-note font-bold first:border-2 first:border-coin"
            >
              {number}
            </li>
          ))}
        </ol>
      )}
    </section>
  )
}
