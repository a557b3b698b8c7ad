/*
 * Shows the sale's customer at the till and lets the cashier change them in three ways: pick a
 * known one from the search, type a name and phone by hand, or open the form for a new one. The
 * sale lives in the counter: useSale reads it, and each change goes back through counter.change. A
 * chosen suggestion goes to sellTo, which puts the customer on the sale first and adds their
 * discount terms later, so its promise isn't awaited here. The search keeps only its text and open
 * state.
 */
import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { normalizeVenezuelanPhone } from '@/core/phones'
import { LateSuggestField } from '@/core/screens/LateSuggestField'
import { useSettled } from '@/core/screens/useSettled'
import type { WireId } from '@/core/wire'
import { customerQueries, type FoundCustomer } from '@/store/people/customers'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { TextField } from '@/ui/fields/TextField'
import { soldTo, useSale } from '../sale/sale'
import type { Till } from '../screen/useTill'
import { sellTo } from './buyerNow'

const SEARCH = 'Buscar cliente (CI, nombre, correo o teléfono)...'
const joined = (...parts: (string | null | undefined)[]) => parts.filter(Boolean).join(' • ')

/** The customer of the sale: one that the store knows, or just a name and a phone. */
export function CustomerSection({ till: { store, counter, dialogs } }: { till: Till }) {
  // saleKey is also the React key of the search below, so a new sale mounts a fresh one and
  // half-typed text isn't carried over.
  const { saleKey, selectedCustomer: chosen, customerName, customerPhone } = useSale(counter)
  return (
    <section
      aria-label="Cliente"
      className="grid grid-cols-2 gap-2 py-2 max-xl:[&_input]:px-3 max-xl:[&_input]:placeholder:text-note"
    >
      <h3 className="self-center font-semibold">Cliente</h3>
      <Button
        look="plain"
        size="small"
        className="-mr-4 justify-self-end"
        onClick={() => {
          // The sale drops its customer before the form opens, so cancelling the form doesn't
          // bring the earlier choice back.
          counter.change(soldTo(null))
          dialogs.open('newCustomer', Date.now())
        }}
      >
        Nuevo cliente
      </Button>
      {chosen && (
        <p className="col-span-2 text-note text-soft">
          Seleccionado: <b className="text-ink">{chosen.full_name || chosen.ci_full}</b>{' '}
          {joined(chosen.ci_full && `(${chosen.ci_full})`, chosen.email, chosen.phone)}{' '}
          {chosen.is_cai && <Badge tone="accent">CAI</Badge>}
        </p>
      )}
      <CustomerSearch
        key={saleKey}
        storeId={store.id}
        onChoose={(customer) => void sellTo(store.id, counter, customer)}
      />
      <TextField
        isLabelHidden
        label="Nombre del cliente"
        placeholder="Nombre del cliente"
        autoComplete="off"
        value={customerName}
        onChange={(name) => counter.change({ customerName: name })}
      />
      <TextField
        isLabelHidden
        label="Teléfono / referencia"
        placeholder="Teléfono / referencia"
        autoComplete="off"
        value={customerPhone}
        onChange={(phone) => counter.change({ customerPhone: phone })}
      />
    </section>
  )
}

function CustomerSearch({
  storeId,
  onChoose,
}: {
  storeId: WireId
  onChoose: (customer: FoundCustomer) => void
}) {
  const [text, setText] = useState('')
  const [isOpen, setIsOpen] = useState(false)
  const typed = text.trim()
  // The query follows this delayed copy of the text, not each keystroke.
  const asked = useSettled(typed, 250)
  // Phones are searched as they are stored; names and cédulas as they were typed.
  const phone = normalizeVenezuelanPhone(asked)
  // A text that normalizes to '+58…' is sent in that form, and 'Ana' goes as 'Ana'. Empty text
  // sends no request.
  const found = useQuery({
    ...customerQueries.search(storeId, phone.startsWith('+58') ? phone : asked),
    enabled: asked !== '',
  })
  // While typed and asked differ, found still belongs to the older text, so it counts as searching
  // and no old suggestions show. The check for empty text is needed because a disabled query
  // without data also reports isPending.
  const isSearching = typed !== '' && (typed !== asked || found.isPending)
  const hasAnswer = typed !== '' && !isSearching
  return (
    <LateSuggestField
      isLabelHidden
      label={SEARCH}
      placeholder={SEARCH}
      value={text}
      onChange={setText}
      {...{ isOpen }}
      onOpenChange={setIsOpen}
      isLoading={isSearching}
      hint={
        isSearching
          ? 'Buscando clientes...'
          : hasAnswer && found.data?.length === 0 && 'Sin resultados'
      }
      error={hasAnswer && found.isError ? 'Error al buscar clientes' : null}
      suggestions={hasAnswer ? (found.data ?? []) : []}
      keyOf={({ id }) => id}
      renderSuggestion={(customer) => (
        <>
          <p className="font-semibold">
            {customer.full_name || customer.ci_full || 'Sin nombre'}{' '}
            {customer.is_cai && <Badge tone="accent">CAI</Badge>}
          </p>
          <p className="text-note text-soft">{joined(customer.ci_full, customer.phone)}</p>
          <p className="text-note text-soft">{customer.email}</p>
        </>
      )}
      onChoose={(customer) => {
        // Clearing the text makes hasAnswer false, which empties the suggestions.
        onChoose(customer)
        setText('')
        // The field loses the focus, because what is typed next is a product.
        if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
      }}
      className="col-span-2"
    />
  )
}
