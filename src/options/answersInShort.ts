import { listOf } from '@/core/wire'
import type { CartLine } from '@/store/orders/cartRecords'

/**
 * The first words of a line's forms. Two, since the letters of two colleagues both begin with their
 * company. A photo is an answer too, but no words.
 */
export const answersInShort = ({ doc_forms }: Partial<Pick<CartLine, 'doc_forms'>>): string =>
  listOf(doc_forms)
    .flatMap(({ field_values }) => Object.values(field_values))
    .filter((answer) => answer.trim() && !answer.startsWith('data:'))
    .slice(0, 2)
    .join(' · ')
