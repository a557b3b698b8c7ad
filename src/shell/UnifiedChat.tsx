/*
 * Requires a transport request or an explicit null, and renders nothing for either.
 */
import type { TransportRequest } from './records'

export const UnifiedChat = (_props: { activeTransportRequest: TransportRequest | null }) => null
