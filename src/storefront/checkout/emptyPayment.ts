import type { OrderDetails } from './orderDetails'
import type { PaymentData } from './payment'

// The start of every payment. It has its own file, because every cart checks for a payment that was begun.

export const EMPTY_PAYMENT: PaymentData = {
  lines: [{ id: 1, method: 'bs_transfer' }],
  amounts: {},
  transferReference: '',
  usdtTronHash: '',
  cashProof: null,
  givesChangeInFires: false,
}

export const EMPTY_DETAILS: OrderDetails = {
  name: '',
  phone: '',
  email: '',
  scheduledFor: null,
}
