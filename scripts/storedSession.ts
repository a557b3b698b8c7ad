import { PEOPLE, type PersonName } from '../backend/server/people.ts'

/** What a browser has stored since an earlier visit, by this person or by a visitor. */
export const storedSession = (name?: PersonName): Record<string, string> => ({
  push_permission_modal_shown: 'true',
  ...(name && {
    token: `token-${name}`,
    user: JSON.stringify({ id: PEOPLE[name].id, username: name }),
  }),
})
