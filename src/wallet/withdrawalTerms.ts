/** What the platform asks of every withdrawal; its back end and the practice go by the same. */
export const WITHDRAW_MIN_FIRES = 100
export const WITHDRAW_FEE_RATE = 0.05
