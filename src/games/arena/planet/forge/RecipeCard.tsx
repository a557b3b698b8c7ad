/*
 * Draws one recipe with its requirements, its quantity and the button that makes it. The card
 * holds no state: the quantity comes from its parent, and what is affordable is worked out again
 * on each render from the planet state, recipe and quantity. That single result drives the border,
 * the badges, the chips and the button, so they agree with each other.
 */
import { TriangleAlert } from 'lucide-react'
import type { ReactNode } from 'react'
import type { PlanetState } from '@/games/arena/planetRecords'
import type { ForgeRecipe } from '@/games/arena/planetRules'
import { Badge, type Tone } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { Stepper } from '@/ui/fields/Stepper'
import { AssetPicture } from '../AssetPicture'
import { iconOf, wordsOf } from '../vocabulary'
import { type BlueprintState, forgeability } from './forgeability'

/**
 * Typed as a full record, so a new blueprint state does not compile until it has a tone and a text
 * here.
 */
const PLANS: Record<BlueprintState, [tone: Tone, text: string]> = {
  learned: ['good', 'PLANO APRENDIDO'],
  available: ['warning', 'PLANO DISPONIBLE'],
  missing: ['bad', 'REQUIERE PLANO'],
}

/**
 * Drops version marks before the key is put into words: 'alloy_v2' becomes 'alloy'. The full key
 * is still used for the icon.
 */
const shortName = (itemKey: string) => wordsOf(itemKey.replaceAll(/_v\d+/g, ''))

/**
 * An unmet requirement is marked by an icon with a label as well as by colour, so it can be told
 * without seeing the colour.
 */
const Chip = ({ isMet, children }: { isMet: boolean; children: ReactNode }) => (
  <li
    className={cx(
      'flex items-center gap-1 rounded-full px-3 py-1 text-note font-semibold',
      isMet ? 'bg-raised' : 'tint text-bad',
    )}
  >
    {children}
    {!isMet && <TriangleAlert aria-label="Falta" className="size-3.5" />}
  </li>
)

export function RecipeCard({
  state,
  recipe,
  quantity,
  onStep,
  isBusy,
  isHeldBack,
  onForge,
}: {
  state: PlanetState
  recipe: ForgeRecipe
  quantity: number
  /**
   * Receives the change, not the new quantity; the parent adds it and keeps the lower bound.
   */
  onStep: (by: number) => void
  isBusy: boolean
  /** Something else is being made, so this must wait. */
  isHeldBack: boolean
  onForge: () => void
}) {
  const { name, category, currency, commandLevel, result } = recipe
  // Amounts and price are already multiplied by the quantity: an ingredient of 10 shows as 30 for
  // three units.
  const { needs, price, isPriceMet, plan, isLevelMet, isForgeable } = forgeability(
    state,
    recipe,
    quantity,
  )
  // Vehicles alone can have a learned blueprint; for other recipes one blueprint is needed per
  // unit. So the button speaks of learning just for a vehicle whose blueprint is held but not yet
  // learned.
  const isLesson = category === 'fleet' && plan === 'available'
  return (
    <article
      aria-label={name}
      className={cx(
        'grid content-between gap-3 rounded-card border bg-panel/90 p-4',
        isForgeable ? 'border-[#22b8cf]' : 'border-bad/30',
      )}
    >
      <div className="flex items-start gap-3">
        <AssetPicture itemKey={result} className="-m-1 size-14 shrink-0" />
        <div className="grid min-w-0 grow justify-items-start gap-1">
          <h4 className="text-section">{name}</h4>
          {plan && <Badge tone={PLANS[plan][0]}>{PLANS[plan][1]}</Badge>}
        </div>
        <span
          className={cx('shrink-0 text-note font-semibold', isLevelMet ? 'text-good' : 'text-bad')}
        >
          CC Nivel {commandLevel}
        </span>
      </div>
      <ul aria-label="Requisitos" className="flex flex-wrap gap-1.5">
        {needs.map(({ key, amount, isMet }) => (
          <Chip key={key} isMet={isMet}>
            {iconOf(key)} {shortName(key)}: {amount}
          </Chip>
        ))}
        <Chip isMet={isPriceMet}>
          {currency === 'fuegos' ? '🔥' : '💰'} {price}
        </Chip>
      </ul>
      <div className="flex items-center gap-3">
        {category !== 'buildings' && (
          <span className="flex items-center gap-2 text-note text-soft">
            <span className="max-[23rem]:sr-only">CANTIDAD:</span>
            <Stepper label={name} count={quantity} min={1} onStep={onStep} />
          </span>
        )}
        <Button
          disabled={!isForgeable || isHeldBack}
          isBusy={isBusy}
          onClick={onForge}
          className="min-w-0 grow px-3! text-note leading-tight"
        >
          {isLesson ? 'APRENDER Y FABRICAR' : isForgeable ? 'ENSAMBLAR' : 'RECURSOS INSUFICIENTES'}
        </Button>
      </div>
    </article>
  )
}
