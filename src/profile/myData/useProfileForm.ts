import { useQuery } from '@tanstack/react-query'
import { apiPath, http } from '@/core/net/http'
import { useAuth } from '@/core/session/session'
import type { User } from '@/core/session/user'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { useKeptForm } from '@/core/writes/useKeptForm'
import { AN_HOUR_MS } from '@/core/writes/useKeptWork'
import { useWrite } from '@/core/writes/useWrite'
import type { ProfileForm } from '../myDataRecords'
import { profileQueries } from '../queries'
import { myDataQueries } from './queries'
import { isSameProfile, profileFormOf } from './rules'
import type { Opening } from './useOpening'
import type { PasswordGate } from './usePasswordGate'

export type ProfileEditor = ReturnType<typeof useProfileForm>

/** One form for the profile tab and the contact tab. */
export function useProfileForm(
  user: User,
  opening: Opening,
  gate: PasswordGate,
  onSaved: () => void,
) {
  const { refreshUser } = useAuth()
  const read = useQuery(myDataQueries.freshUser(user.id, opening, refreshUser))
  const stored = profileFormOf(user)

  const save = useWrite({
    send: async (changes: Partial<ProfileForm>) => {
      // All fields are sent, from a new read: an email that another device has replaced must not come back.
      const today = await refreshUser()
      if (!today) throw new Error()
      const values = { ...profileFormOf(today), ...changes }
      // Never empty: stores and drivers know a buyer by this name.
      values.display_name = values.display_name.trim() || today.username
      return orFoundInPlace(
        http.put(apiPath`/api/profile/${user.id}/update-profile`, values),
        async () => {
          const fresh = await refreshUser()
          return fresh && isSameProfile(profileFormOf(fresh), values)
        },
      )
    },
    refreshes: [profileQueries.stats(user.id).queryKey],
    refreshesUser: true,
    success: 'Perfil actualizado exitosamente',
    failure: 'Error al actualizar perfil',
    onSuccess: onSaved,
  })
  const form = useKeptForm({
    keptAs: 'profile',
    lastsMs: AN_HOUR_MS,
    isOpen: opening.isOpen,
    initial: stored,
    // The session's user may lack fields until they are read.
    isReady: read.isSuccess,
    // The dialog asks by itself before closing, on any tab.
    dropsWork: true,
    send: async (_, changes) =>
      (!('email' in changes) || (await gate.pass('cambiar tu email'))) && save.run(changes),
  })

  const { nickname, email } = form.values
  const check = useQuery(myDataQueries.nickname(nickname === stored.nickname ? '' : nickname))
  return {
    form,
    read,
    nicknameCheck: check.data,
    isCheckingNickname: check.isFetching,
    isEmailNew: email !== stored.email,
    canSave: read.isSuccess && form.isChanged && check.data?.available !== false,
    isRunning: save.isRunning,
  }
}
