/*
 * Holds the status query and the two calls that start an automatic check. The calls send the
 * addresses of stored pictures, not the pictures themselves, so they can run only after an upload.
 */
import { queryOptions } from '@tanstack/react-query'
import { logFailure, unlessGone } from '@/core/net/failures'
import { http } from '@/core/net/http'
import type { FaceMatch, KycImages, KycStatus } from '../kycRecords'

/** Read each time that it is shown, because staff may have decided meanwhile. */
export const kycStatusQuery = queryOptions({
  queryKey: ['kyc-status'],
  staleTime: 0,
  gcTime: 0,
  retry: false,
  networkMode: 'always',
  // The signal cancels the request when the query is cancelled, and the failure handler gets the
  // same signal.
  queryFn: ({ signal }) =>
    http
      .get<KycStatus>('/api/kyc/status', { signal })
      .catch(unlessGone(signal, (error) => logFailure('Error loading KYC status:', error))),
})

/**
 * The address may be null by its type, so callers check it first.
 */
export const extractText = ({ document_front_url }: KycImages) =>
  http.post('/api/kyc/ocr-extract', { document_image_url: document_front_url })

export const matchFaces = ({ document_front_url, selfie_url }: KycImages) =>
  http.post<FaceMatch>('/api/kyc/face-match', {
    document_image_url: document_front_url,
    selfie_url,
  })
