/*
 * Lets the host choose between a public and a private raffle, and writes the choice straight into
 * the wizard's shared form. In company mode the visibility is already settled, so a notice
 * explains this and the cards can't be pressed.
 */
import { Check } from 'lucide-react'
import { Notice } from '@/ui/Badge'
import { ChoiceCard } from '@/ui/fields/ChoiceCard'
import { isCompany } from './draft'
import type { StepProps } from './stepParts'

/**
 * Feeds both the cards (`note`) and the explanation below them (`meaning`). The value 'company' is
 * left out, as only the company switch sets it; while it is set, neither card is marked as chosen.
 */
const VISIBILITIES = [
  {
    value: 'public',
    label: 'Pública',
    note: 'Todos pueden ver y participar',
    meaning: 'Aparece en el lobby, cualquiera puede participar',
  },
  {
    value: 'private',
    label: 'Privada',
    note: 'Solo con código de acceso',
    meaning: 'Solo con el código, ideal para grupos privados',
  },
] as const

export function VisibilityStep({ form }: StepProps) {
  // The disabled fieldset matters: a press on a card would replace 'company' and so end company
  // mode.
  const isFixed = isCompany(form.values)
  return (
    <>
      {isFixed && (
        <Notice title="Modo Empresa Activo">
          {'Las rifas empresariales siempre tienen visibilidad "Empresa"'}
        </Notice>
      )}
      <fieldset disabled={isFixed} className="grid gap-2 disabled:opacity-50 sm:grid-cols-2">
        {VISIBILITIES.map(({ value, label, note }) => (
          <ChoiceCard
            key={value}
            label={<span className="text-body">{label}</span>}
            note={note}
            mark={<Check />}
            isChosen={form.values.visibility === value}
            onClick={() => form.set({ visibility: value })}
          />
        ))}
      </fieldset>
      <Notice tone="neutral" title="Sobre la visibilidad">
        <ul className="list-disc pl-4 text-note">
          {VISIBILITIES.map(({ label, meaning }) => (
            <li key={label}>
              <b>{label}:</b> {meaning}
            </li>
          ))}
        </ul>
      </Notice>
    </>
  )
}
