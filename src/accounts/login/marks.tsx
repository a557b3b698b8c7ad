/** The marks of the sign-in services, in their official colours. */
export const GoogleMark = () => (
  <svg viewBox="0 0 24 24" fill="none" strokeWidth="4.4" aria-hidden>
    <path stroke="#ea4335" d="M4.9 7.9a8.2 8.2 0 0 1 12.9-1.7" />
    <path stroke="#fbbc05" d="M4.9 16.1a8.2 8.2 0 0 1 0-8.2" />
    <path stroke="#34a853" d="M17.3 18.3a8.2 8.2 0 0 1-12.4-2.2" />
    <path stroke="#4285f4" d="M12 12h8.2a8.2 8.2 0 0 1-2.9 6.3" />
  </svg>
)

/**
 * The white shape must come after the disc, or it would be covered. Screen readers skip the mark,
 * as the buttons that use it here have their own text.
 */
export const TelegramMark = () => (
  <svg viewBox="0 0 24 24" aria-hidden>
    <circle cx="12" cy="12" r="11" fill="#2aabee" />
    <path fill="#fff" d="M5 11.8 18 6.6l-2.2 10.9-4-3-2 2-.5-3.6 5.6-4.6-7 4.2z" />
  </svg>
)
