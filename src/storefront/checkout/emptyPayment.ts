import type { OrderDetails } from './orderDetails'
import type { PaymentData } from './payment'

// What a payment begins with. Every cart reads one that was begun, long before a payment opens.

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
