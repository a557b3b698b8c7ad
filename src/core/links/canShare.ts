/**
 * Whether the device's own sheet takes it. Telegram's web client shows the page in a frame, where there is
 * a sheet that doesn't open.
 */
export const canShare = (data: ShareData): boolean => navigator.canShare?.(data) ?? false
