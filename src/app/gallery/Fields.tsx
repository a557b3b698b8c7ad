/*
 * Renders the form fields in one card, bound to a few local states. Several fields share a state
 * on purpose or by economy of code, so changing one changes the others that read it. The location
 * search and the file picker keep nothing here and answer with a toast.
 */
import { Search } from 'lucide-react'
import { useState } from 'react'
import { LocationSearchInput } from '@/core/places/LocationSearchInput'
import { Card, Section } from '@/ui/Card'
import { Chip } from '@/ui/Chip'
import { ChipRow } from '@/ui/ChipRow'
import { CodeField } from '@/ui/fields/CodeField'
import { FilePicker } from '@/ui/fields/FilePicker'
import { MoneyField } from '@/ui/fields/MoneyField'
import { NumberField } from '@/ui/fields/NumberField'
import { SegmentedChoice } from '@/ui/fields/SegmentedChoice'
import { SelectField } from '@/ui/fields/SelectField'
import { Slider } from '@/ui/fields/Slider'
import { Stepper } from '@/ui/fields/Stepper'
import { PasswordField, TextArea, TextField } from '@/ui/fields/TextField'
import { Checkbox, Switch } from '@/ui/fields/Toggles'
import { toast } from '@/ui/overlays/toast'

/**
 * The hint, the doubt and the error are fixed props, so they stay whatever is typed. The file
 * picker's handler takes the first file and relies on getting at least one.
 */
export function Fields() {
  // Shared by seven fields, from "Nombre" to "Notas", the password and the code among them. Typing
  // in one fills them all.
  const [text, setText] = useState('')
  // Text, not a number: the money field reads and writes a string.
  const [amount, setAmount] = useState('150')
  // Shared by the number field and the stepper. The stepper reports a difference, not a new value:
  // from 2, a step of 1 gives 2 + 1 = 3. The range of 1 to 9 is given to the number field alone.
  const [count, setCount] = useState(2)
  // Matches no option, so no bank is chosen at first. The option values are strings, which keeps
  // the leading zero of 0102.
  const [bank, setBank] = useState('')
  // The explicit union is needed: from 'fires' alone the state would be inferred as string, and a
  // misspelt currency would compile.
  const [currency, setCurrency] = useState<'fires' | 'coins'>('fires')
  // Must be one of the four names in the chip row, where value and label are the same text.
  const [category, setCategory] = useState('Todo')
  // Drives the "Extra queso" chip, the switch and the checkbox together. The "Dedicatoria" chip is
  // fixed as chosen and done.
  const [isOn, setIsOn] = useState(true)
  // On the slider's scale, which ends at 100.
  const [level, setLevel] = useState(40)
  return (
    <Section title="Campos">
      <Card className="grid gap-4 sm:grid-cols-2">
        <TextField label="Nombre" value={text} onChange={setText} hint="Como en tu cédula" />
        <TextField
          label="Buscar"
          value={text}
          onChange={setText}
          start={<Search />}
          placeholder="Factura, cliente o teléfono"
        />
        <TextField
          label="Factura"
          value={text}
          onChange={setText}
          doubt="Ya hay una con este número."
        />
        <TextField label="Correo" value={text} onChange={setText} error="Email inválido" />
        <PasswordField label="Contraseña" value={text} onChange={setText} />
        <MoneyField
          label="Monto"
          value={amount}
          onChange={setAmount}
          sign="🔥"
          aside="Disponible 1.250,00"
        />
        <CodeField label="Código" value={text} onChange={setText} />
        <NumberField label="Cantidad" value={count} onChange={setCount} min={1} max={9} />
        <SelectField
          label="Banco"
          value={bank}
          onChange={setBank}
          placeholder="Elige un banco"
          options={[
            { value: '0102', label: 'Banco de Venezuela' },
            { value: '0134', label: 'Banesco' },
          ]}
        />
        <SegmentedChoice
          label="Moneda"
          value={currency}
          onChange={setCurrency}
          options={[
            { value: 'fires', label: 'Fuegos' },
            { value: 'coins', label: 'Monedas' },
          ]}
        />
        <ChipRow
          label="Categoría"
          value={category}
          onChange={setCategory}
          options={['Todo', 'Panes', 'Dulces', 'Bebidas'].map((value) => ({ value, label: value }))}
        />
        <div className="flex flex-wrap items-center gap-2">
          <Chip isChosen={isOn} onClick={() => setIsOn(!isOn)}>
            Extra queso
          </Chip>
          <Chip isChosen isDone>
            Dedicatoria
          </Chip>
          <Stepper label="Empanadas" count={count} onStep={(by) => setCount(count + by)} />
        </div>
        <LocationSearchInput onLocationSelect={({ full_text }) => toast(full_text)} />
        <Slider label="Nivel" max={100} value={level} onChange={setLevel} />
        <TextArea label="Notas" value={text} onChange={setText} />
        <Switch label="Notificaciones" checked={isOn} onChange={setIsOn} />
        <Checkbox label="Acepto las condiciones" checked={isOn} onChange={setIsOn} />
        <FilePicker
          label="Sube una foto"
          hint="JPG o PNG, hasta 5 MB"
          onPick={([file]) => toast(file!.name)}
        />
      </Card>
    </Section>
  )
}
