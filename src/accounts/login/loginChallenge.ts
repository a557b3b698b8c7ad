/*
 * Turns the back end's answer about an identifier into the ways to sign in that can be offered.
 */
import type { IdentifierCheck } from '../records'

/** The ways in which an account can sign in. */
export interface LoginChallenge {
  identifier: string
  is_new: boolean
  is_phone: boolean
  methods: { password: boolean; google: boolean; otp: boolean }
}

/**
 * An identifier without an account gets is_new and otp, even without a phoneFormat. Flags missing
 * from the answer become false.
 */
export function loginChallenge(typed: string, check: IdentifierCheck): LoginChallenge {
  const { exists, hasPassword, hasGoogle, suggestedMethod, phoneFormat } = check
  return {
    identifier: phoneFormat || typed,
    is_new: !exists,
    is_phone: phoneFormat !== null,
    methods: {
      password: hasPassword === true,
      google: hasGoogle === true,
      otp: !exists || suggestedMethod === 'otp_phone' || phoneFormat !== null,
    },
  }
}
