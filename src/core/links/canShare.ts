/**
 * Whether the device can share this data. Telegram's web client has `navigator.share`, but it opens
 * nothing.
 */
export const canShare = (data: ShareData): boolean => navigator.canShare?.(data) ?? false
