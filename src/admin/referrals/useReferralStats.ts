import { usePagedList } from '@/core/links/usePagedList'
import { readWhenShown } from '@/core/net/queryClient'
import { REFERRAL_STATS, referralQueries } from './queries'

const PAGE = 50

/** The statistics of a filter, with one page of its latest commissions. */
export function useReferralStats() {
  const list = usePagedList('stats', {
    filters: { from: '', to: '', source: '', currency: '' },
    limit: PAGE,
    query: ({ filters, offset }) => referralQueries.stats({ ...filters, limit: PAGE, offset }),
    pageOf: ({ recent_commissions }) => recent_commissions ?? {},
  })
  return {
    ...list,
    /** Reads all again, beginning with the first page. */
    readAnew: () => {
      if (list.page === 1) return void list.read.refetch()
      readWhenShown([REFERRAL_STATS])
      list.setPage(1)
    },
  }
}

export type ReferralStatsList = ReturnType<typeof useReferralStats>
