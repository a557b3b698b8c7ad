import { Bell, Ellipsis, Inbox, Pencil, Search, Send, Trash2, Wallet } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { toast } from 'sonner'
import { formatUsd } from '@/core/format'
import { LocationSearchInput } from '@/core/LocationSearchInput'
import { Avatar } from '@/ui/Avatar'
import { Badge, Notice, type Tone } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Card, Section, Stat } from '@/ui/Card'
import { Chip } from '@/ui/Chip'
import { ChipRow } from '@/ui/ChipRow'
import { CodeField } from '@/ui/CodeField'
import { ConfirmDialog } from '@/ui/ConfirmDialog'
import { Dialog, DialogActions } from '@/ui/Dialog'
import { EmptyState } from '@/ui/EmptyState'
import { FilePicker } from '@/ui/FilePicker'
import { IconButton } from '@/ui/IconButton'
import { Figures } from '@/ui/Figures'
import { List, ListRow } from '@/ui/List'
import { Menu } from '@/ui/Menu'
import { MoneyField } from '@/ui/MoneyField'
import { NumberField } from '@/ui/NumberField'
import { SegmentedChoice } from '@/ui/SegmentedChoice'
import { SelectField } from '@/ui/SelectField'
import { ListSkeleton } from '@/ui/Skeleton'
import { Slider } from '@/ui/Slider'
import { Spinner } from '@/ui/Spinner'
import { Stepper } from '@/ui/Stepper'
import { type Column, Table } from '@/ui/Table'
import { Tabs } from '@/ui/Tabs'
import { PasswordField, TextArea, TextField } from '@/ui/TextField'
import { Checkbox, Switch } from '@/ui/Toggles'

const TONES: Tone[] = ['neutral', 'accent', 'good', 'warning', 'bad']
const ORDERS = Array.from({ length: 40 }, (_, index) => ({
  invoice: `#${String(1284 - index).padStart(7, '0')}`,
  customer: ['María Pérez', 'José Luna', 'Ana Rivas'][index % 3],
  total: 16.8 + index,
}))
const COLUMNS: Column<(typeof ORDERS)[number]>[] = [
  { title: 'Factura', cell: ({ invoice }) => invoice },
  { title: 'Cliente', cell: ({ customer }) => customer },
  { title: 'Total', isNumber: true, isMain: true, cell: ({ total }) => formatUsd(total) },
  { title: 'Estado', cell: () => <Badge tone="good">Listo</Badge> },
]

function Buttons() {
  return (
    <Section title="Botones">
      <Card className="flex flex-wrap items-center gap-3">
        <Button icon={<Send />}>Enviar</Button>
        <Button look="quiet">Cancelar</Button>
        <Button look="plain">Ver más</Button>
        <Button look="danger">Eliminar</Button>
        <Button isBusy>Enviando...</Button>
        <Button disabled>Siguiente</Button>
        <Button size="small" look="quiet">
          Pequeño
        </Button>
        <IconButton label="Avisos" icon={<Bell />} count={3} />
        <Menu
          trigger={<IconButton isPlain label="Más acciones" icon={<Ellipsis />} />}
          items={[
            { label: 'Editar', icon: <Pencil />, onSelect: () => toast('Editar') },
            {
              label: 'Eliminar',
              icon: <Trash2 />,
              isDangerous: true,
              onSelect: () => toast.error('Eliminado'),
            },
          ]}
        />
        <Spinner className="text-accent" />
      </Card>
    </Section>
  )
}

function Fields() {
  const [text, setText] = useState('')
  const [amount, setAmount] = useState('150')
  const [count, setCount] = useState(2)
  const [bank, setBank] = useState('')
  const [currency, setCurrency] = useState<'fires' | 'coins'>('fires')
  const [category, setCategory] = useState('Todo')
  const [isOn, setIsOn] = useState(true)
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

function Dialogs() {
  const [open, setOpen] = useState<'plain' | 'confirm' | null>(null)
  const close = () => setOpen(null)
  return (
    <Section title="Diálogos y avisos">
      <Card className="flex flex-wrap gap-3">
        <Button look="quiet" onClick={() => setOpen('plain')}>
          Diálogo
        </Button>
        <Button look="quiet" onClick={() => setOpen('confirm')}>
          Confirmación
        </Button>
        <Button look="quiet" onClick={() => toast.success('Pago recibido')}>
          Aviso
        </Button>
        <Dialog isOpen={open === 'plain'} title="Enviar Fuegos" onClose={close} onBack={close}>
          <p className="pb-5 text-soft">El contenido se desplaza; las acciones se quedan.</p>
          <DialogActions>
            <Button onClick={close}>Continuar</Button>
          </DialogActions>
        </Dialog>
        <ConfirmDialog
          isOpen={open === 'confirm'}
          title="¿Anular la factura?"
          confirmLabel="Anular"
          isDangerous
          onConfirm={close}
          onClose={close}
        >
          Se emitirá una nota de crédito.
        </ConfirmDialog>
      </Card>
    </Section>
  )
}

function Data() {
  const [tab, setTab] = useState('all')
  const [offset, setOffset] = useState(0)
  return (
    <Section title="Datos">
      <div className="grid grid-cols-2 gap-3 sm:grid-cols-4">
        <Stat label="Ventas de hoy" value="$1.284,50" note="42 órdenes" />
        <Stat label="Pedidos" value="42" />
      </div>
      <Figures
        figures={[
          { label: 'Comisión', value: '5,00 🔥' },
          { label: 'Total', value: '105,00 🔥', isTotal: true },
        ]}
      />
      <List>
        <ListRow
          icon={<Wallet />}
          title="Transferencia recibida"
          note="Hoy, 10:42"
          end={<span className="text-good">+250,00</span>}
          endNote="Saldo 1.250,00"
        />
        <ListRow icon={<Avatar name="Luis" />} title="Luis Gil" note="@luis" onPress={() => {}} />
      </List>
      <Tabs
        label="Pedidos"
        value={tab}
        onChange={setTab}
        tabs={[
          { value: 'all', label: 'Todos' },
          { value: 'open', label: 'Abiertos' },
        ]}
      >
        <Table
          label="Pedidos"
          rows={tab === 'all' ? ORDERS.slice(offset, offset + 5) : []}
          keyOf={({ invoice }) => invoice}
          columns={COLUMNS}
          empty={<EmptyState icon={<Inbox />} title="No hay pedidos abiertos" />}
          paging={{ offset, limit: 5, total: tab === 'all' ? 40 : 0, onOffset: setOffset }}
        />
      </Tabs>
      <ListSkeleton rows={2} />
    </Section>
  )
}

const Theme = ({ name, children }: { name: string; children: ReactNode }) => (
  <div data-theme={name} className="glow grid min-w-0 content-start gap-8 p-6 text-ink">
    {children}
  </div>
)

/** Every control side by side in both themes, for whoever builds screens. */
export function ControlGallery() {
  return (
    <main className="grid xl:grid-cols-2">
      {['blue-cristal', 'white-sky'].map((name) => (
        <Theme key={name} name={name}>
          <h1 className="text-title">{name}</h1>
          <Buttons />
          <Fields />
          <Dialogs />
          <Data />
          <Section title="Estados">
            <div className="flex flex-wrap gap-2">
              {TONES.map((tone) => (
                <Badge key={tone} tone={tone}>
                  {tone}
                </Badge>
              ))}
            </div>
            <Notice tone="warning" title="Confirma los detalles">
              Esta acción no se puede deshacer.
            </Notice>
          </Section>
        </Theme>
      ))}
    </main>
  )
}
