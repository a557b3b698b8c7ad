/** The terms of every withdrawal. The real back end and the practice use the same. */
export const WITHDRAW_MIN_FIRES = 100
export const WITHDRAW_FEE_RATE = 0.05
