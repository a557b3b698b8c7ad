import { useLayoutEffect } from 'react'
import drawings from './items.svg?raw'

/**
 * The items that have a drawing of their own in `items.svg`. All others use the one of their
 * category.
 */
const DRAWN = [
  'scrap',
  'vazeduri_red',
  'cryon_blue',
  'aurum_yellow',
  'violet_alloy',
  'emerald_glass',
  'amber_crystal',
  'stellar_iridium',
  'structure_frame',
  'logic_circuit',
  'power_core',
  'quantum_chip_v1',
  'scout_vehicle_v1',
  'orbital_satellite_v1',
  'humanoid_droid_v1',
  'fighter_ship_v1',
  'defense_frigate_v1',
]
const CATEGORIES = ['blueprint', 'weapon', 'consumable', 'skin', 'badge', 'material', 'vehicle']

function drawingOf(itemKey: string, category: string): string {
  if (DRAWN.includes(itemKey)) return itemKey
  if (itemKey?.includes('pistol')) return 'pistol'
  return CATEGORIES.includes(category) ? category : 'part'
}

/** Puts the drawings into the page, once: Safari finds no gradients in another file. */
function layOutDrawings(): void {
  if (document.getElementById('it-scrap')) return
  const sheet = document.createElement('div')
  // Not `hidden`, as browsers don't paint gradients from there.
  sheet.className = 'absolute size-0 overflow-hidden'
  sheet.ariaHidden = 'true'
  sheet.innerHTML = drawings
  document.body.append(sheet)
}

export function ItemPicture({
  itemKey,
  category,
  className,
}: {
  itemKey: string
  category: string
  className?: string
}) {
  useLayoutEffect(layOutDrawings, [])
  return (
    <svg aria-hidden className={className}>
      <use href={`#it-${drawingOf(itemKey, category)}`} width="100%" height="100%" />
    </svg>
  )
}
