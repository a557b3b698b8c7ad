/*
 * Lets staff type a name or email, lists the matching users and hands the pressed one to the
 * parent. The parent owns the choice, while the typed text and whether the list is open live here.
 * Typing opens the list, and choosing closes it again. Typing anew doesn't drop the earlier
 * choice, so the chosen user's box can stand below a fresh list.
 */
import { useQuery } from '@tanstack/react-query'
import { X } from 'lucide-react'
import { useState } from 'react'
import { formatShortAmount } from '@/core/format'
import { sameId } from '@/core/wire'
import { SearchField } from '@/ui/fields/SearchField'
import { IconButton } from '@/ui/IconButton'
import { ListRow } from '@/ui/lists/List'
import { LoadedList } from '@/ui/lists/Loaded'
import type { GiftRecipient } from '../giftRecords'
import { recipientsQuery } from './queries'

/**
 * The number of characters from which a search is sent: "a" asks nothing, "an" does.
 */
const SHORTEST = 2

/** Finds the user who gets a gift. The choice stays until its cross is pressed. */
export function RecipientSearch({
  chosen,
  onChoose,
}: {
  chosen: GiftRecipient | null
  /**
   * Called with null when the cross is pressed, so the parent must accept having no receiver.
   */
  onChoose: (user: GiftRecipient | null) => void
}) {
  const [search, setSearch] = useState('')
  /** False after a choice, which puts the name into the field and closes the list. */
  const [isSearching, setIsSearching] = useState(false)
  // Both conditions matter: the username put into the field after a choice is usually long enough
  // to search for, and would open the list again without isSearching.
  const isShown = isSearching && search.length >= SHORTEST
  // The text is part of the query key, so each text has its own cached result. While the list is
  // hidden, enabled keeps the query from being sent.
  const found = useQuery({ ...recipientsQuery(search), enabled: isShown })
  // Serves both the rows and the cross. With null it empties the field as well as the choice.
  const choose = (user: GiftRecipient | null) => {
    onChoose(user)
    setSearch(user?.username ?? '')
    setIsSearching(false)
  }
  return (
    <div className="grid gap-3">
      <div className="grid gap-1.5">
        <span aria-hidden className="text-note font-medium text-soft">
          Buscar Usuario
        </span>
        <SearchField
          label="Buscar Usuario"
          placeholder="Buscar por username o email..."
          value={search}
          onChange={(text) => {
            setSearch(text)
            setIsSearching(true)
          }}
        />
      </div>
      {isShown && (
        <div className="max-h-72 overflow-y-auto">
          <LoadedList
            label="Usuarios encontrados"
            read={found}
            failure="Error buscando usuarios"
            empty="Ningún usuario coincide con la búsqueda."
          >
            {(user) => (
              <ListRow
                key={user.id}
                title={user.username}
                note={user.email}
                end={`🪙 ${formatShortAmount(user.coins_balance)} | 🔥 ${formatShortAmount(user.fires_balance)}`}
                isSelected={sameId(user.id, chosen?.id)}
                onPress={() => choose(user)}
              />
            )}
          </LoadedList>
        </div>
      )}
      {chosen && (
        <div className="tint flex items-center justify-between gap-3 rounded-field py-2 pr-2 pl-4 text-good">
          <p className="min-w-0 wrap-anywhere">
            <b>✓ {chosen.username}</b>
            <span className="block text-note text-soft">{chosen.email}</span>
          </p>
          <IconButton
            isPlain
            label={`Quitar a ${chosen.username}`}
            icon={<X />}
            onClick={() => choose(null)}
          />
        </div>
      )}
    </div>
  )
}
