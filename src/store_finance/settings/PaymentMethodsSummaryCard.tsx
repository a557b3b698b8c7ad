/*
 * Sums up the payment methods of a store's checkout and warns about whatever would keep buyers
 * from paying. Most warnings are worked out from the form's current values, so they change while
 * the user edits, before anything is saved. The accounts that were stored when the card appeared
 * are kept aside, to find texts of the agent that still give them. Editing happens in a dialog
 * that shares the same form.
 */
import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import { PAYMENT_METHODS } from '@/store/money/paymentMethods'
import { productQueries } from '@/store/products/productQueries'
import type { Store } from '@/store/records'
import { Button } from '@/ui/Button'
import { TitledCard } from '@/ui/TitledCard'
import { accountsOf, leftAccounts } from './agentStillTells'
import { OutdatedDocuments } from './OutdatedDocuments'
import { instructionsOf, labelOf, settingsValuesOf } from './settingsValues'
import type { SettingsCardProps } from './useSettingsForm'

/**
 * Loaded apart from the card. The module exports the component by name, so `then` picks it out.
 */
const PaymentMethodsModal = lazyPart(() =>
  import('./PaymentMethodsModal').then((m) => m.PaymentMethodsModal),
)

export function PaymentMethodsSummaryCard({ store, form }: SettingsCardProps & { store: Store }) {
  const dialogs = useDialogPile<{ editor: void }>()
  const { currencies } = form.values
  const takesFires = currencies.includes('fires')
  // The products matter only for the warning about Fuegos, so they aren't read unless that
  // currency is ticked.
  const { data: products = [] } = useQuery({
    ...productQueries.light(store.id),
    enabled: takesFires,
  })
  // The empty default also stands for products still loading or not read, so the length check
  // keeps the warning from showing too early.
  const sellsNothingForFires =
    takesFires && products.length > 0 && !products.some((product) => product.accepts_fires)
  // A name of only spaces counts as none and gives way to the standard label. `enabled` comes from
  // the saved store, and a method without that setting counts as enabled; the instructions come
  // from the form, so the warning goes as soon as something is typed.
  const methods = PAYMENT_METHODS.map(({ id, label, currency, comesWith }) => ({
    id,
    label: form.values[labelOf(id)].trim() || label,
    isHidden: !currencies.includes(currency),
    // Buyers can't make a transfer without the account's data.
    lacksData:
      comesWith === 'acceptance' &&
      store.settings?.payment_methods?.[id]?.enabled !== false &&
      !form.values[instructionsOf(id)].trim(),
  }))
  // Worked out once, on the first render. After a save the store holds the new accounts, so
  // computing this again would lose the old ones that the agent may still be giving out.
  const [before] = useState(() => accountsOf(settingsValuesOf(store)))
  const left = leftAccounts(before, form.values)
  // Tests whether the key is among the changes, not its value, so a field that was emptied counts
  // as unsaved too.
  const unsaved = form.isUnsaved
    ? methods.filter(({ id }) => labelOf(id) in form.changes || instructionsOf(id) in form.changes)
    : []
  const hidden = methods.filter(({ isHidden }) => isHidden)
  // Leaves out the hidden methods, so one that lacks both its currency and its data is named in a
  // single warning, the one about currencies. Once its currency is ticked, it moves to this list.
  const unpayable = methods.filter(({ isHidden, lacksData }) => !isHidden && lacksData)
  return (
    <TitledCard
      title="Métodos de pago (checkout tienda)"
      note="Resumen de los métodos que verá el cliente al pagar en la tienda pública."
    >
      <ul className="flex flex-wrap gap-2">
        {methods.map(({ id, label }) => (
          <li
            key={id}
            className="rounded-full bg-raised px-3 py-1 text-note font-semibold wrap-anywhere"
          >
            {label}
          </li>
        ))}
      </ul>
      {/* Says what is still unsaved, as the dialog's "Listo" saves nothing. */}
      {unsaved.length > 0 && (
        <p className="text-note wrap-anywhere text-coin">
          Falta guardar: {unsaved.map(({ label }) => label).join(', ')}. Hasta entonces, tus
          clientes ven los datos de antes.
        </p>
      )}
      {hidden.length > 0 && (
        <p className="text-note wrap-anywhere text-coin">
          Tus clientes no ven: {hidden.map(({ label }) => label).join(', ')}. Marca sus monedas en
          «Monedas visibles en catálogo».
        </p>
      )}
      {unpayable.length > 0 && (
        <p className="text-note wrap-anywhere text-coin">
          Tus clientes no saben a dónde pagar con: {unpayable.map(({ label }) => label).join(', ')}.
          Escribe tus datos en «Configurar métodos de pago».
        </p>
      )}
      {left.length > 0 && (
        <p className="text-note wrap-anywhere text-coin">
          Tu agente aún manda a pagar a: {left.join(', ')}. Cámbialo en «Personalidad e
          Información».
        </p>
      )}
      <OutdatedDocuments
        storeId={store.id}
        before={before.join('\n')}
        isLeftIn={(text) => leftAccounts(before, form.values, text).length > 0}
      />
      {sellsNothingForFires && (
        <p className="text-note text-coin">
          Ningún producto acepta Fuegos: márcalos en «Productos», columna «Acepta Fires».
        </p>
      )}
      {currencies.join() === 'fires' && (
        <p className="text-note text-coin">Un delivery no se paga en Fuegos: marca otra moneda.</p>
      )}
      <Button look="quiet" onClick={() => dialogs.open('editor')}>
        Configurar métodos de pago…
      </Button>
      <PiledDialog of={dialogs} name="editor">
        {(control) => <PaymentMethodsModal {...control} form={form} />}
      </PiledDialog>
    </TitledCard>
  )
}
