/*
 * Edits a store's address and map link, and warns while the owner types when the two, or the texts
 * of the agent, may no longer agree. The notices are worked out from the form's current values, so
 * they come and go before anything is saved. The address stored at the start is kept as the
 * yardstick for what counts as outdated.
 */
import { useState } from 'react'
import { MAP_SHORT_LINK_HOSTS } from '@/core/settings'
import type { Store } from '@/store/records'
import { Notice } from '@/ui/Badge'
import { TextArea, TextField } from '@/ui/fields/TextField'
import { TitledCard } from '@/ui/TitledCard'
import { leftAddress } from './agentStillTells'
import { coordinatesInLink } from './linkCoordinates'
import { OutdatedDocuments } from './OutdatedDocuments'
import type { SettingsCardProps } from './useSettingsForm'

export function StoreLocationCard({ store, form }: SettingsCardProps & { store: Store }) {
  const { address, mapLink } = form.values
  // True when the address was edited but the link wasn't, which suggests a move. It relies on
  // form.changes having a key for a changed field only. The notice also needs a filled link; an
  // empty one gets the other warning, so the two never show together.
  const keepsOldLink = 'address' in form.changes && !('mapLink' in form.changes)
  // Null for an empty link too, so the notice about unreadable coordinates also asks for a
  // non-empty mapLink.
  const point = coordinatesInLink(mapLink)
  // The stored address. The form's first value may be a typed one, kept when the phone dropped the page.
  const [before] = useState(store.location?.address ?? '')
  // isLeftIn passes a text as the third argument of leftAddress, which puts a document to the same
  // test as the agent's own texts.
  return (
    <TitledCard title="Ubicación de la tienda">
      <TextArea label="Dirección pública" rows={2} {...form.field('address')} />
      <TextField
        label="Link de Google Maps / ubicación"
        placeholder="https://maps.google.com/..."
        inputMode="url"
        form={form.id}
        {...form.field('mapLink')}
      />
      {point && (
        <Notice tone="good" title="Coordenadas detectadas:">
          <span className="font-mono">
            {point.lat.toFixed(6)}, {point.lng.toFixed(6)}
          </span>
        </Notice>
      )}
      {address.trim() && !mapLink && (
        <Notice tone="warning">
          Pega también el link de Google Maps: sin él, tus envíos pueden salir con un precio
          equivocado.
        </Notice>
      )}
      {mapLink && keepsOldLink && (
        <Notice tone="warning">
          ¿Te mudas? Pega también el nuevo link de Google Maps: con el de antes, clientes y
          transportistas van a la dirección anterior.
        </Notice>
      )}
      {leftAddress(before, form.values) && (
        <Notice tone="warning">
          Tu agente aún da la dirección de antes. Cámbiala en «Personalidad e Información».
        </Notice>
      )}
      <OutdatedDocuments
        storeId={store.id}
        before={before}
        isLeftIn={(text) => leftAddress(before, form.values, text)}
      />
      {mapLink && !point && (
        <Notice tone="warning" title="No se pudieron leer coordenadas del enlace.">
          Evita usar links cortos como {MAP_SHORT_LINK_HOSTS.join(' o ')}. Abre el mapa y copia la
          URL completa desde la barra de direcciones de Google Maps para mejorar la precisión.
        </Notice>
      )}
    </TitledCard>
  )
}
