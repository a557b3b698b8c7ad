/*
 * Keeps the list of users who share a product, held in the form's jointOwners field next to the
 * isJoint flag. Ticking or unticking the box empties that list, so owners picked earlier never
 * outlast a change of the flag. While the flag is on, the search box turns settled text into a
 * query, and a chosen match goes through its add step up to the form as an id with one display
 * name. The typed text and the open state belong to the search box and are lost when it unmounts.
 */
import { useQuery } from '@tanstack/react-query'
import { X } from 'lucide-react'
import { useState } from 'react'
import { useSettled } from '@/core/screens/useSettled'
import { sameId, type WireId } from '@/core/wire'
import { customerQueries, type FoundCustomer } from '@/store/people/customers'
import type { JointOwner } from '@/store/records'
import { Badge } from '@/ui/Badge'
import { cx } from '@/ui/cx'
import { SuggestField } from '@/ui/fields/SuggestField'
import { Checkbox } from '@/ui/fields/Toggles'
import { IconButton } from '@/ui/IconButton'
import { FieldFrame } from './parts'
import type { ProductFormState } from './productDraft'

/**
 * Handed to useSettled so that a search waits for a pause in typing instead of following each
 * keystroke.
 */
const PAUSE_MS = 300

export function JointOwners({ form, storeId }: { form: ProductFormState; storeId: WireId }) {
  // The error goes down to the search box, so it can only be seen while isJoint is on.
  const { value: owners, onChange, error } = form.field('jointOwners')
  return (
    <FieldFrame title="🤝 Producto Conjunto" className="col-span-full">
      <Checkbox
        label="Este producto pertenece a otro usuario"
        hint="Si activas esta opción, cuando se venda el producto el usuario asignado recibirá una notificación para coordinar contigo."
        checked={form.values.isJoint}
        onChange={(isJoint) => form.set({ isJoint, jointOwners: [] })}
      />
      {owners.length > 0 && (
        <ul className="flex flex-wrap gap-2">
          {owners.map(({ id, display_name }, place) => (
            <li key={id} className="flex items-center rounded-full bg-raised pl-4 font-semibold">
              👤 {display_name || 'Usuario'}
              <IconButton
                isPlain
                label={`Quitar a ${display_name || 'Usuario'}`}
                icon={<X />}
                onClick={() => onChange(owners.toSpliced(place, 1))}
              />
            </li>
          ))}
        </ul>
      )}
      {form.values.isJoint && (
        <UserSearch
          {...{ storeId, owners, error }}
          onAdd={(owner) => onChange([...owners, owner])}
        />
      )}
    </FieldFrame>
  )
}

function UserSearch({
  storeId,
  owners,
  error,
  onAdd,
}: {
  storeId: WireId
  owners: JointOwner[]
  error: string | null
  onAdd: (owner: JointOwner) => void
}) {
  const [text, setText] = useState('')
  const [isOpen, setIsOpen] = useState(false)
  const asked = useSettled(text, PAUSE_MS)
  // Both lengths count because asked lags behind text. After "ana" is cleared, asked may still be
  // "ana", but the empty text ends the search at once; while "an" is fresh, asked is still shorter
  // and nothing is sent yet.
  const isAsking = text.length >= 2 && asked.length >= 2
  // A disabled query can still return cached data, which is why the suggestions check isAsking
  // again.
  const search = useQuery({ ...customerQueries.search(storeId, asked), enabled: isAsking })
  const isOwner = ({ id }: FoundCustomer) => owners.some((owner) => sameId(owner.id, id))
  const add = (user: FoundCustomer) => {
    // Owners stay among the matches, dimmed, and choosing one does nothing. A second entry would
    // also give two list items the same key.
    if (isOwner(user)) return
    const { id, full_name, display_name, username } = user
    // Empty strings are passed over as well as nulls: with full_name '' and display_name null, a
    // username of 'ana' is what gets stored.
    onAdd({ id, display_name: full_name || display_name || username || 'Usuario' })
    setText('')
  }
  return (
    <SuggestField
      label="Buscar usuario"
      isLabelHidden
      placeholder={
        owners.length > 0
          ? 'Agregar otro usuario...'
          : 'Buscar usuario por nombre, CI o teléfono...'
      }
      error={error}
      value={text}
      onChange={setText}
      isOpen={isOpen}
      onOpenChange={setIsOpen}
      isLoading={search.isFetching}
      heading={{
        text: '👤 USUARIOS ENCONTRADOS',
        closeLabel: 'Borrar la búsqueda',
        onClose: () => setText(''),
      }}
      suggestions={(isAsking && search.data) || []}
      keyOf={({ id }) => id}
      onChoose={add}
      renderSuggestion={(user) => <FoundUser user={user} isAdded={isOwner(user)} />}
    />
  )
}

/**
 * Shows one badge at most: for a customer who is already an owner, "Ya agregado" takes the place
 * of "Cliente".
 */
function FoundUser({ user, isAdded }: { user: FoundCustomer; isAdded: boolean }) {
  const { full_name, username, ci_full, phone, email, is_store_customer } = user
  return (
    <div className={cx(isAdded && 'opacity-60')}>
      <div className="flex items-center justify-between gap-3 font-semibold">
        {full_name || username || 'Sin nombre'}
        {isAdded ? (
          <Badge>Ya agregado</Badge>
        ) : (
          is_store_customer && <Badge tone="good">Cliente</Badge>
        )}
      </div>
      <div className="flex flex-wrap gap-x-3 text-note text-soft">
        {ci_full && <span>CI: {ci_full}</span>}
        {phone && <span>📞 {phone}</span>}
        {email && <span>✉️ {email}</span>}
      </div>
    </div>
  )
}
