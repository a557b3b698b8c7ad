/*
 * Sends contacts to the back end in batches and adds up the results. importContactsInBatches cuts
 * the list, runs each batch through persist and reports after each one; its caller passes in the
 * send function, which ContactsImport builds on sendContacts. A batch that is given up doesn't
 * stop the ones after it.
 */
import { logFailure, statusOf } from '@/core/net/failures'
import { apiPath, http, type RequestOptions } from '@/core/net/http'
import { rateLimitLeft } from '@/core/net/polling'
import { toNumber } from '@/core/numbers'
import { pause } from '@/core/pause'
import type { WireId } from '@/core/wire'
import type { CustomerImportContact, ImportResults } from '@/store/people/customers'

/**
 * 120 contacts go out as 50, 50 and 20.
 */
const BATCH_SIZE = 50
/**
 * Counts the failures of one batch, not those of the whole import.
 */
const TRIES = 2

export interface CustomerImportProgress extends ImportResults {
  status: 'processing' | 'completed'
  total: number
  /** How many were answered or given up. */
  current: number
  message: string
}

export async function sendContacts(
  storeId: WireId,
  contacts: CustomerImportContact[],
  { tierId, ...options }: RequestOptions & { tierId?: WireId } = {},
): Promise<ImportResults> {
  const { results } = await http.post<{ results?: Partial<ImportResults> }>(
    apiPath`/api/store/${storeId}/customers/import`,
    { contacts, tier_id: tierId },
    options,
  )
  return {
    imported: toNumber(results?.imported),
    existing: toNumber(results?.existing),
    errors: toNumber(results?.errors),
  }
}

/** Sends a batch until it succeeds; null after too many failures. Being asked to wait doesn't count as one. */
async function persist(send: () => Promise<ImportResults>): Promise<ImportResults | null> {
  // The counter goes up only in the catch, because a 429 pauses for the time that rateLimitLeft
  // gives and then sends the same batch again.
  for (let failures = 0; failures < TRIES;) {
    try {
      return await send()
    } catch (error) {
      logFailure('A batch of contacts:', error)
      if (statusOf(error) === 429) await pause(rateLimitLeft())
      else failures++
    }
  }
  return null
}

/** Sends all batches one after the other. The contacts of a failed batch count as errors. */
export async function importContactsInBatches(
  contacts: CustomerImportContact[],
  send: (batch: CustomerImportContact[]) => Promise<ImportResults>,
  onProgress: (progress: CustomerImportProgress) => void,
): Promise<ImportResults> {
  const total = contacts.length
  const sums = { imported: 0, existing: 0, errors: 0 }
  // Spreading sums makes a new object for each report, so React sees a changed state although sums
  // itself is mutated.
  const report = (current: number, message: string) =>
    onProgress({ ...sums, status: 'processing', total, current, message })

  report(0, 'Iniciando importación...')
  for (let offset = 0; offset < total; offset += BATCH_SIZE) {
    const batch = contacts.slice(offset, offset + BATCH_SIZE)
    const results = await persist(() => send(batch))
    sums.imported += results?.imported ?? 0
    sums.existing += results?.existing ?? 0
    // null from persist makes the whole batch count as errors, while an answer with 0 errors stays
    // 0 under ??. If the second of three batches fails twice, 50 is added and the message names
    // "lote 2", from 50 / 50 + 1.
    sums.errors += results?.errors ?? batch.length
    const current = offset + batch.length
    report(
      current,
      results
        ? `Procesados ${current} de ${total}`
        : `Error en lote ${offset / BATCH_SIZE + 1}, continuando...`,
    )
  }
  onProgress({
    ...sums,
    status: 'completed',
    total,
    current: total,
    message: 'Importación finalizada',
  })
  return sums
}
