/*
 * Draws the wizard's first step: name, description, how many numbers, and the switch for company
 * mode with the company's details below it. Values live in the form passed in, not here, so they
 * outlast the step. Each keystroke goes to the form, the draft comes back on the next render, and
 * the messages are worked out from it anew.
 */
import { cx } from '@/ui/cx'
import { Field, inputClass } from '@/ui/fields/Field'
import { TextArea, TextField } from '@/ui/fields/TextField'
import { Switch } from '@/ui/fields/Toggles'
import { wholeNumber } from '@/ui/fields/typedNumber'
import { BRAND_COLOURS, RAFFLE_LIMITS } from '../constants'
import { companyMode, type Draft, fieldMessages, isCompany } from './draft'
import { FieldGroup, PictureField, type PictureTexts, type StepProps } from './stepParts'

/**
 * The same limits cap the typing and feed the description's counter.
 */
const { MAX_NAME_LENGTH, MAX_DESCRIPTION_LENGTH } = RAFFLE_LIMITS

const LOGO: PictureTexts = {
  label: 'Logo de la Empresa',
  hint: 'PNG o JPG. Máx. 2MB',
  empty: 'Subir logo de empresa',
  filled: '✅ Logo cargado',
  chosen: 'Logo cargado exitosamente',
  captured: 'Logo capturado exitosamente',
}

/**
 * The const assertion keeps the names as literals, so each can index both the company and
 * BRAND_COLOURS.
 */
const COLOURS = [
  ['primaryColor', 'Color Primario'],
  ['secondaryColor', 'Color Secundario'],
] as const

export function BasicsStep({ form }: StepProps) {
  // The name and the amount of numbers may be missing in a draft and are then shown as empty text.
  // Typing without a single digit stores null rather than a number, so a cleared field stays
  // empty.
  const draft = form.values
  // Taken from the whole draft on each render, so a message changes as soon as its entry does.
  const messages = fieldMessages(draft)
  return (
    <>
      <TextField
        label="Nombre de la Rifa *"
        placeholder="Ej: Rifa iPhone 15 Pro Max"
        maxLength={MAX_NAME_LENGTH}
        value={draft.name ?? ''}
        onChange={(name) => form.set({ name })}
        error={messages.name}
      />
      <TextArea
        label="Descripción (opcional)"
        placeholder="Describe los premios y detalles..."
        maxLength={MAX_DESCRIPTION_LENGTH}
        hint={`${draft.description.length}/${MAX_DESCRIPTION_LENGTH}`}
        {...form.field('description')}
      />
      <TextField
        label="Cantidad de Números *"
        inputMode="numeric"
        value={String(draft.numbersRange ?? '')}
        onChange={(typed) =>
          form.set({ numbersRange: /\d/.test(typed) ? wholeNumber(typed) : null })
        }
        error={messages.numbersRange}
      />
      <Switch
        label="Modo Empresa"
        hint="Activa landing pública personalizada con branding"
        checked={isCompany(draft)}
        onChange={(isOn) => form.set(companyMode(isOn))}
      />
      {isCompany(draft) && <Company form={form} />}
    </>
  )
}

/**
 * Drawn only while the draft is a company's. A colour not chosen yet shows the brand default, but
 * that default is not written to the draft.
 */
function Company({ form }: Pick<StepProps, 'form'>) {
  const { company } = form.values
  // The company is one nested object in the form, so a change passes a full copy: the old entries
  // first, then the typed one over them. Without the spread, typing the RIF would drop the name.
  const change = (typed: Draft['company']) => form.set({ company: { ...company, ...typed } })
  return (
    <FieldGroup title="Información de la Empresa (Opcional)">
      <TextField
        label="Nombre de la Empresa"
        placeholder="Ej: Tech Store Venezuela"
        className="max-sm:col-span-full"
        value={company.companyName ?? ''}
        onChange={(companyName) => change({ companyName })}
      />
      <TextField
        label="RIF"
        placeholder="J-123456789"
        className="max-sm:col-span-full"
        value={company.rifNumber ?? ''}
        onChange={(rifNumber) => change({ rifNumber })}
      />
      <PictureField texts={LOGO} {...form.field('logo')} />
      {COLOURS.map(([name, label]) => (
        <Field key={name} label={label}>
          {(control) => (
            <input
              {...control}
              type="color"
              value={company[name] ?? BRAND_COLOURS[name]}
              onChange={({ target }) => change({ [name]: target.value })}
              className={cx(inputClass, 'cursor-pointer p-2!')}
            />
          )}
        </Field>
      ))}
    </FieldGroup>
  )
}
