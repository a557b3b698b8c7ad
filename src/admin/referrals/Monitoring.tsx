/*
 * Shows the filter fields for the statistics and four figures about users. It holds no filter
 * state but a draft of the time being typed: each field gets its value and change handler from
 * `list.filter`, and the button calls `list.readAnew`. The same `list` supplies the figures, so
 * the fields and the numbers belong to one read.
 */
import { RefreshCw } from 'lucide-react'
import { useState } from 'react'
import { formatCount } from '@/core/format'
import type { WireNumber } from '@/core/wire'
import { Button } from '@/ui/Button'
import { SelectField } from '@/ui/fields/SelectField'
import { TextField, type TextFieldProps } from '@/ui/fields/TextField'
import { Figure } from '@/ui/FigureCard'
import { TitledCard } from '@/ui/TitledCard'
import { COMMISSION_SOURCES } from '../referralRecords'
import type { ReferralStatsList } from './useReferralStats'

/**
 * Offers the sources by their `key`, which is what the filter then receives; `label` is only what
 * the admin reads.
 */
const SOURCES = COMMISSION_SOURCES.map(({ key, label }) => ({ value: key, label }))
const CURRENCIES = ['fires', 'coins', 'usdt', 'ves'].map((value) => ({ value, label: value }))
const ALL = { value: '', label: 'Todas' }

/** The filters of all statistics, and the number of participants. */
export function Monitoring({ list }: { list: ReferralStatsList }) {
  const users = list.read.data?.users
  // Tells "not known" from a count: while the response holds no `users`, each figure and the note
  // about unique referrers show "-", and formatCount isn't called.
  const count = (value: WireNumber | undefined) => (users ? formatCount(value) : '-')
  return (
    <TitledCard
      title="Monitoreo"
      note="Filtros para comisiones y actividad."
      beside={
        <Button
          look="quiet"
          size="small"
          icon={<RefreshCw />}
          isBusy={list.read.isRefetching}
          onClick={list.readAnew}
        >
          Actualizar
        </Button>
      }
    >
      <div className="grid gap-4 @md:grid-cols-2 @3xl:grid-cols-4">
        <TimeFilter
          label="Desde (ISO / fecha)"
          placeholder="2026-02-12T00:00:00Z"
          {...list.filter('from')}
        />
        <TimeFilter
          label="Hasta (ISO / fecha)"
          placeholder="2026-02-12T23:59:59Z"
          {...list.filter('to')}
        />
        <SelectField label="Fuente" options={[ALL, ...SOURCES]} {...list.filter('source')} />
        <SelectField label="Moneda" options={[ALL, ...CURRENCIES]} {...list.filter('currency')} />
      </div>
      <div className="grid grid-cols-2 gap-4 @3xl:grid-cols-4">
        <Figure label="Usuarios totales" value={count(users?.total)} />
        <Figure
          label="Con referidor"
          value={count(users?.with_referrer)}
          note={`Referrers únicos: ${count(users?.distinct_referrers)}`}
        />
        <Figure label="Referidos habilitados" value={count(users?.referrals_enabled)} />
        <Figure label="Referidos deshabilitados" value={count(users?.referrals_disabled)} />
      </div>
    </TitledCard>
  )
}

/** Keeps what is typed, as the address returns each letter late and would undo the next ones. */
function TimeFilter({ value, onChange, ...texts }: TextFieldProps) {
  // Undefined means that there is no draft and the outer `value` shows. The fallback uses ??, so a
  // field emptied by hand stays empty instead of jumping back to the old filter.
  const [typed, setTyped] = useState<string>()
  return (
    <TextField
      {...texts}
      autoComplete="off"
      spellCheck={false}
      value={typed ?? value}
      onChange={(text) => {
        // The draft is set along with the outer change. If the address still says "20" when "2026"
        // is typed, the field shows "2026"; leaving the field drops the draft and shows what the
        // address holds.
        setTyped(text)
        onChange(text)
      }}
      onBlur={() => setTyped(undefined)}
    />
  )
}
