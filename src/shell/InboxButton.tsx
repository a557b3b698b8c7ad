/** Opens the inbox; `disablePrefetch` keeps it from loading by itself. */
export const InboxButton = (_props: { disablePrefetch: boolean }) => null
