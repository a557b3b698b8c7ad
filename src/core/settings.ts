import { isInNativeShell } from './inNativeShell.ts'

/**
 * Build-time settings. Each is a `VITE_…` variable of the build; none is set in the source.
 * An empty setting means "absent", and the screen that needs it says so.
 */
const env: Record<string, string | undefined> = import.meta.env ?? {}

// Settings that a file never reads leave no trace in it.
/* @__NO_SIDE_EFFECTS__ */
const text = (name: string) => env[`VITE_${name}`]?.trim() ?? ''
const page = typeof window === 'undefined' ? undefined : window
/** Without a setting the back end is expected behind the page's own origin, as in development. */
const origin = /* @__NO_SIDE_EFFECTS__ */ (name: string, usual = page?.location.origin ?? '') =>
  (text(name) || usual).replace(/\/$/, '')
const list = /* @__NO_SIDE_EFFECTS__ */ (name: string, usual = '') =>
  (text(name) || usual)
    .split(',')
    .map((item) => item.trim())
    .filter(Boolean)

export const PUBLIC_WEB_ORIGIN = origin('PUBLIC_WEB_ORIGIN')
/** Inside the Android application, the page's own origin leads nowhere but into the phone. */
export const API_BASE_URL =
  page && isInNativeShell(page.location, page.Capacitor)
    ? origin('API_BASE_URL', PUBLIC_WEB_ORIGIN)
    : origin('API_BASE_URL')
export const LOCAL_BACKEND_ORIGIN = origin('LOCAL_BACKEND_ORIGIN')
export const BACKEND_HOSTING_DOMAIN = text('BACKEND_HOSTING_DOMAIN')

export const APP_VERSION = text('APP_VERSION') || '1.0.0'
export const SITE_SLOGAN = text('SITE_SLOGAN') || 'Compra, paga, juega y muévete en Venezuela'
export const CHAT_URL = text('CHAT_URL')
export const SUPPORT_URL = text('SUPPORT_URL')
export const TELEGRAM_GROUP_URL = text('TELEGRAM_GROUP_URL')
/** A public bot that tells people their numeric Telegram id: its "@handle" and its page. */
export const TELEGRAM_ID_BOT_HANDLE = text('TELEGRAM_ID_BOT_HANDLE')
export const TELEGRAM_ID_BOT_URL = text('TELEGRAM_ID_BOT_URL')
/** The bot that the public pages name as the community, and the one that answers questions. */
export const TELEGRAM_BOT_URL = text('TELEGRAM_BOT_URL')
export const SUPPORT_BOT_URL = text('SUPPORT_BOT_URL')
export const SOCIAL_ACCOUNT_HANDLE = text('SOCIAL_ACCOUNT_HANDLE')
/** What a store's plan costs for a year, in dollars, as the questions and answers quote it. */
export const STORE_PLAN_YEARLY_USD = text('STORE_PLAN_YEARLY_USD')
/** A word that the host of the platform's own payment links contains. */
export const PRODUCT_HOST_WORD = text('PRODUCT_HOST_WORD') || 'tarvoqor'

/** User names and Telegram ids that count as the platform's owner without holding the role. */
export const OWNER_IDENTITIES = list('OWNER_IDENTITIES')
/** User names that see the profile's marketing tools without a role that brings them. */
export const MARKETING_TOOL_USERS = list('MARKETING_TOOL_USERS')
/** User names that may open what is still in development, in lower case. */
export const DEVELOPMENT_TESTERS = list('DEVELOPMENT_TESTERS', 'ruvo')
export const RESET_TEMPORARY_PASSWORD = text('RESET_TEMPORARY_PASSWORD')
/** Lines of "label: value", separated by "|". */
export const PLATFORM_BANK_DETAILS = text('PLATFORM_BANK_DETAILS')
export const DEFAULT_USDT_TRON_WALLET = text('DEFAULT_USDT_TRON_WALLET')

/** Stands in for a product without a picture. */
export const FALLBACK_PRODUCT_PHOTO = text('FALLBACK_PRODUCT_PHOTO')
/** Stands in for a picture of the product editor that doesn't load. */
export const BROKEN_IMAGE_PLACEHOLDER_URL = text('BROKEN_IMAGE_PLACEHOLDER_URL')
/** Stand in for a store's own pictures, also for those that don't load. */
export const FALLBACK_STORE_COVER = text('FALLBACK_STORE_COVER')
export const FALLBACK_STORE_LOGO = text('FALLBACK_STORE_LOGO')
export const FALLBACK_PLACE_COVER = text('FALLBACK_PLACE_COVER')
export const FALLBACK_TRIP_PHOTO = text('FALLBACK_TRIP_PHOTO')
/** Where a text is handed over to be sent to somebody. */
export const WHATSAPP_SHARE_URL = text('WHATSAPP_SHARE_URL') || 'https://wa.me/'
export const TELEGRAM_SHARE_URL = text('TELEGRAM_SHARE_URL') || 'https://t.me/share/url'

export const OPENSTREETMAP_URL = text('OPENSTREETMAP_URL') || 'https://www.openstreetmap.org'

/** The web application in which a store links its WhatsApp number to its AI agent. */
export const AGENT_CRM_URL = text('AGENT_CRM_URL').replace(/\/$/, '')

/** The map service's short links hide their coordinates, and people are told to avoid them. */
export const MAP_SHORT_LINK_HOSTS = list('MAP_SHORT_LINK_HOSTS', 'maps.app.goo.gl,goo.gl')
export const MAP_KEY = text('MAP_KEY')
/** A style that takes tiles or letters from further hosts needs them named in `MAP_TILE_HOSTS`. */
export const MAP_STYLE_URL = text('MAP_STYLE_URL')
/** Streets for a build without a key. Without this one too, maps show a plain grid. */
export const MAP_KEYLESS_STYLE_URL = text('MAP_KEYLESS_STYLE_URL')
/** The service that the key is for: it has the styles and names places. */
export const MAP_SERVICE_ORIGIN = text('MAP_SERVICE_ORIGIN') || 'https://api.maptiler.com'
/** Where links to a place or a route lead. */
export const MAP_LINKS_ORIGIN = text('MAP_LINKS_ORIGIN') || 'https://www.google.com'

export const PUSH_MESSAGING = {
  apiKey: text('FIREBASE_API_KEY'),
  authDomain: text('FIREBASE_AUTH_DOMAIN'),
  projectId: text('FIREBASE_PROJECT_ID'),
  storageBucket: text('FIREBASE_STORAGE_BUCKET'),
  messagingSenderId: text('FIREBASE_MESSAGING_SENDER_ID'),
  appId: text('FIREBASE_APP_ID'),
}
export const PUSH_MESSAGING_VAPID_KEY = text('FIREBASE_VAPID_KEY')
