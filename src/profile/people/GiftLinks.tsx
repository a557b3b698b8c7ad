/*
 * Lets the user create links that give Fires away and lists the links that exist already. The
 * form's send checks the entries and passes a request to a separate checked write, which posts it.
 * When that succeeds, the write puts the new address into local state for copying and resets the
 * numbers in the form. The list and the write share the giftLinks query: the list shows it, while
 * the write reads rows from it and refreshes it after a creation.
 */
import { useQuery } from '@tanstack/react-query'
import { Gift } from 'lucide-react'
import { useState } from 'react'
import { formatAmount, formatDateTime } from '@/core/format'
import { CopyButton } from '@/core/links/CopyButton'
import { publicOrigin } from '@/core/links/links'
import { paths } from '@/core/links/paths'
import { http } from '@/core/net/http'
import { positive } from '@/core/numbers'
import { byNewRow } from '@/core/writes/byNewRow'
import { Form } from '@/core/writes/Form'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { readNow } from '@/core/writes/storedNow'
import { useCheckedWrite } from '@/core/writes/useCheckedWrite'
import { useKeptForm } from '@/core/writes/useKeptForm'
import { AN_HOUR_MS } from '@/core/writes/useKeptWork'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { MoneyField } from '@/ui/fields/MoneyField'
import { SelectField } from '@/ui/fields/SelectField'
import { TextArea } from '@/ui/fields/TextField'
import { ListRow } from '@/ui/lists/List'
import { LoadedList } from '@/ui/lists/Loaded'
import { toast } from '@/ui/overlays/toast'
import { Lines } from '../lists/Lines'
import { ProfileSection, Sentence } from '../page/ProfileSection'
import { profileQueries } from '../queries'
import type { CreatedGiftLink, GiftLink, GiftLinkRequest } from '../records'
import { LinkToCopy } from './LinkToCopy'

/**
 * Serves three times: as the first value of the hours field, as its placeholder, and as the
 * lifetime sent when the field holds no usable number.
 */
const USUAL_HOURS = 72
const ORIGINS = [
  { value: 'supply', label: 'Desde supply (max supply)' },
  { value: 'wallet', label: 'Desde mi wallet (próximamente)', disabled: true },
]

/**
 * Builds the address on the public origin. The rows use it for their copy buttons, and a new link
 * uses it when the answer carries no url.
 */
const claimLink = (token = '') => publicOrigin() + paths.giftLink(token)

/** Links by which the user gives Fires away. */
export function GiftLinks({ userId }: { userId: string }) {
  const links = useQuery(profileQueries.giftLinks(userId))
  return (
    <ProfileSection icon={<Gift />} title="Generador de links de regalo">
      <GiftLinkForm userId={userId} />
      <h3 className="mt-1 text-note font-semibold text-soft">Links creados</h3>
      <div className="max-h-96 overflow-y-auto rounded-card">
        <LoadedList
          label="Links creados"
          read={links}
          skeleton={<Sentence>Cargando...</Sentence>}
          failure="Error al cargar links de regalo"
          empty="Aún no has creado links de regalo."
        >
          {(link) => <GiftLinkRow key={link.id} link={link} />}
        </LoadedList>
      </div>
    </ProfileSection>
  )
}

function GiftLinkForm({ userId }: { userId: string }) {
  const [created, setCreated] = useState<string | null>(null)

  // The form and the write below refer to each other. This works because both calls happen inside
  // functions that run after the render, when both constants exist; calling create directly in the
  // render, above its declaration, would throw.
  const form = useKeptForm({
    keptAs: 'gift-link',
    lastsMs: AN_HOUR_MS,
    initial: { fires: '', slots: '', hours: String(USUAL_HOURS), message: '', origin: 'supply' },
    dropsWork: true,
    send: async ({ fires, slots, hours, message }): Promise<false> => {
      // A missing result and a zero are both refused here, so neither a link without Fires nor one
      // without places is requested.
      const [fires_per_user, max_claims] = [positive(fires), positive(slots)]
      if (!fires_per_user || !max_claims) {
        toast.error('Ingresa valores válidos para fuegos por persona y cantidad de personas')
      } else if (!message.trim()) toast.error('El mensaje no puede estar vacío')
      else {
        // The previous link disappears before the new request starts. Otherwise a failed creation
        // would leave the old address on show as if it were the result.
        setCreated(null)
        // Unlike the two amounts, unusable hours do not stop the form: an empty field is sent as
        // 72.
        const expires_hours = positive(hours) ?? USUAL_HOURS
        // The origin field is not read, since the request type allows no value but 'supply' and
        // the other option is disabled. The message was trimmed just for the check and is sent as
        // typed.
        await create.run({ fires_per_user, max_claims, message, expires_hours, origin: 'supply' })
      }
      // No entries are kept as saved: the next link begins with the same message.
      return false
    },
  })
  const create = useCheckedWrite({
    name: 'gift-link',
    send: async (request: GiftLinkRequest): Promise<CreatedGiftLink> => {
      const answer = await http.post<CreatedGiftLink | undefined>('/api/gifts/links', request)
      // An answer without a gift counts as a failure, because onSuccess reads the token from it.
      if (!answer?.gift) throw new Error('Respuesta inválida del servidor')
      return answer
    },
    ...byNewRow({
      // An answer made from a row of the list has no url, so onSuccess then builds the address
      // from the row's token.
      read: () => readNow(profileQueries.giftLinks(userId)),
      answerOf: ([gift]): CreatedGiftLink => ({ gift }),
    }),
    refreshes: [profileQueries.giftLinks(userId).queryKey],
    success: 'Link de regalo creado',
    failure: 'Error al crear link de regalo',
    onSuccess: ({ gift, url }, { expires_hours }) => {
      setCreated(url || claimLink(gift.link_token))
      // The hours take the value that was really sent: a field left empty comes back as "72".
      // Message and origin are left out so that they stay as they are.
      form.set({ fires: '', slots: '', hours: String(expires_hours) })
    },
  })

  // The button is blocked for as long as create.open is set, not just while the request runs, so
  // no second link is requested while the outcome of the first is open.
  return (
    <Card className="grid grid-cols-1 gap-4">
      <Form form={form} className="grid grid-cols-1 gap-4">
        <div className="grid grid-cols-1 items-end gap-4 sm:grid-cols-3">
          <MoneyField label="Fuegos por persona (🔥)" sign="🔥" {...form.field('fires')} />
          <MoneyField
            label="Cantidad de personas (slots)"
            sign="👥"
            decimals={0}
            placeholder="0"
            {...form.field('slots')}
          />
          <MoneyField
            label="Expira en (horas)"
            sign="h"
            decimals={0}
            placeholder={String(USUAL_HOURS)}
            {...form.field('hours')}
          />
        </div>
        <TextArea
          label="Mensaje para el buzón (se muestra después de reclamar)"
          {...form.field('message')}
        />
        <OpenOutcome of={create}>
          {({ fires_per_user }) =>
            `Tu link de regalo de ${formatAmount(fires_per_user)} 🔥 por persona.`
          }
        </OpenOutcome>
        <div className="grid grid-cols-1 items-end gap-4 sm:grid-cols-2">
          <SelectField label="Origen de los fuegos:" options={ORIGINS} {...form.field('origin')} />
          <Button {...form.submitButton} disabled={create.open !== undefined}>
            {create.isRunning ? 'Creando link...' : 'Crear link de regalo'}
          </Button>
        </div>
      </Form>
      {created && <LinkToCopy label="Link generado" link={created} success="Link copiado" />}
    </Card>
  )
}

function GiftLinkRow({ link }: { link: GiftLink }) {
  const { link_token, message, max_claims: slots, expires_at } = link
  const claimed = link.claimed_count ?? 0
  // A part without data leaves an empty entry in place of a line. With 10 slots and 3 claims the
  // text is "Slots: 3/10 (libres: 7)"; 12 claims on 10 slots would show 0 free, not -2.
  const notes = [
    `🔥 ${formatAmount(link.fires_amount)} por persona`,
    slots && `Slots: ${claimed}/${slots} (libres: ${Math.max(slots - claimed, 0)})`,
    link.status && `Estado: ${link.status}`,
    expires_at && `Expira: ${formatDateTime(expires_at)}`,
  ]
  // Array.from splits the message by code points, so cutting it after 40 cannot leave half of an
  // emoji's surrogate pair, as slicing the string itself could.
  return (
    <ListRow
      title={Array.from(message || 'Sin mensaje')
        .slice(0, 40)
        .join('')}
      note={<Lines of={notes} />}
      end={
        link_token && (
          <CopyButton
            size="small"
            text={claimLink(link_token)}
            success="Link copiado"
            failure="No se pudo copiar el link"
          >
            Copiar
          </CopyButton>
        )
      }
    />
  )
}
