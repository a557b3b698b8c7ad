import { listOf } from '@/core/wire'
import type { CartLine } from '@/store/orders/cartRecords'

/**
 * The first two answers in a line's forms. One isn't enough to tell lines apart: the letters of two
 * colleagues both begin with their company. Photos are left out.
 */
export const answersInShort = ({ doc_forms }: Partial<Pick<CartLine, 'doc_forms'>>): string =>
  listOf(doc_forms)
    .flatMap(({ field_values }) => Object.values(field_values))
    .filter((answer) => answer.trim() && !answer.startsWith('data:'))
    .slice(0, 2)
    .join(' · ')
