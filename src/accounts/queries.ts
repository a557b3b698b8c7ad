import { queryOptions } from '@tanstack/react-query'
import { HttpFailure, showFailure, unlessGone } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import { untilItComes } from '@/core/net/polling'
import type { OtpChannel } from './oneTimeCode'

export type ResetMethod = 'telegram' | 'email'

/** Any text: it only shows whether the account has a password at all. */
const PROBE_PASSWORD = 'probe-valid'

export const accountQueries = {
  isGoogleOffered: queryOptions({
    queryKey: ['google-config'],
    queryFn: async ({ signal }) => {
      const config = await http.get<{ enabled?: boolean; clientId?: string }>(
        '/api/auth/google/config',
        { signal },
      )
      return config.enabled === true && Boolean(config.clientId)
    },
    // Repeated until it is known: some users have no other way in, and don't notice that it is missing.
    refetchInterval: untilItComes,
  }),

  hasPassword: (userId: string | undefined) =>
    queryOptions({
      queryKey: ['has-password', userId],
      // Read at every opening, because another device may have set one.
      gcTime: 0,
      staleTime: 0,
      queryFn: async () => {
        try {
          await http.post(
            apiPath`/api/profile/${userId!}/check-password`,
            { password: PROBE_PASSWORD },
            { __suppress403Toast: true },
          )
          return true
        } catch (error) {
          return !(error instanceof HttpFailure && error.body?.requiresPasswordCreation === true)
        }
      },
    }),

  /** The channels by which the signed-in user can get a one-time code. */
  codeChannels: (userId: string | undefined) =>
    queryOptions({
      queryKey: ['code-channels', userId],
      staleTime: 0,
      retry: false,
      // Repeated until it is known: without an answer it looks as if there were none.
      refetchInterval: untilItComes,
      queryFn: ({ signal }) =>
        http.get<Partial<Record<OtpChannel, boolean>>>('/api/auth/otp/channels', { signal }),
    }),

  /** The security question of an account. Without an identifier nothing is read. */
  securityQuestion: (method: ResetMethod, identifier: string) =>
    queryOptions({
      queryKey: ['security-question', method, identifier],
      enabled: identifier !== '',
      staleTime: 0,
      gcTime: 0,
      retry: false,
      queryFn: ({ signal }) =>
        http
          .post<{ security_question?: string; has_security_answer?: boolean }>(
            '/api/auth/get-security-question',
            { method, identifier },
            { signal },
          )
          .catch(
            unlessGone(signal, (error) =>
              showFailure(error, 'Error al obtener pregunta de seguridad'),
            ),
          ),
    }),
}
