import { isInNativeShell } from './inNativeShell.ts'

/**
 * Settings of the build, each a `VITE_…` variable; the source contains none. An empty one is
 * absent, and the screen that needs it says so.
 */
const env: Record<string, string | undefined> = import.meta.env ?? {}

// The mark lets the bundler drop the settings that a file doesn't use.
/* @__NO_SIDE_EFFECTS__ */
const text = (name: string) => env[`VITE_${name}`]?.trim() ?? ''
const page = typeof window === 'undefined' ? undefined : window
/** An address of the back end. By default it is the page's own origin, as in development. */
const origin = /* @__NO_SIDE_EFFECTS__ */ (name: string, usual = page?.location.origin ?? '') =>
  (text(name) || usual).replace(/\/$/, '')
const list = /* @__NO_SIDE_EFFECTS__ */ (name: string, usual = '') =>
  (text(name) || usual)
    .split(',')
    .map((item) => item.trim())
    .filter(Boolean)

export const PUBLIC_WEB_ORIGIN = origin('PUBLIC_WEB_ORIGIN')
/** The Android application's own origin is the phone itself, so the public site's counts. */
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
/** The bot that the public pages call the community, and the one that answers questions. */
export const TELEGRAM_BOT_URL = text('TELEGRAM_BOT_URL')
export const SUPPORT_BOT_URL = text('SUPPORT_BOT_URL')
export const SOCIAL_ACCOUNT_HANDLE = text('SOCIAL_ACCOUNT_HANDLE')
/** The price of a store's plan for a year, in dollars, as the questions and answers name it. */
export const STORE_PLAN_YEARLY_USD = text('STORE_PLAN_YEARLY_USD')
/** A word that is part of the host name in the platform's own payment links. */
export const PRODUCT_HOST_WORD = text('PRODUCT_HOST_WORD') || 'tarvoqor'

/** User names and Telegram ids that count as the platform's owner without having the role. */
export const OWNER_IDENTITIES = list('OWNER_IDENTITIES')
/** User names that see the profile's marketing tools without having a role for it. */
export const MARKETING_TOOL_USERS = list('MARKETING_TOOL_USERS')
/** User names, in lower case, that may open what is still in development. */
export const DEVELOPMENT_TESTERS = list('DEVELOPMENT_TESTERS', 'ruvo')
export const RESET_TEMPORARY_PASSWORD = text('RESET_TEMPORARY_PASSWORD')
/** Lines of "label: value", separated by "|". */
export const PLATFORM_BANK_DETAILS = text('PLATFORM_BANK_DETAILS')
export const DEFAULT_USDT_TRON_WALLET = text('DEFAULT_USDT_TRON_WALLET')

/** Shown for a product without a picture. */
export const FALLBACK_PRODUCT_PHOTO = text('FALLBACK_PRODUCT_PHOTO')
/** Shown for a picture of the product editor that doesn't load. */
export const BROKEN_IMAGE_PLACEHOLDER_URL = text('BROKEN_IMAGE_PLACEHOLDER_URL')
/** Shown for a store without pictures of its own, or whose pictures don't load. */
export const FALLBACK_STORE_COVER = text('FALLBACK_STORE_COVER')
export const FALLBACK_STORE_LOGO = text('FALLBACK_STORE_LOGO')
export const FALLBACK_PLACE_COVER = text('FALLBACK_PLACE_COVER')
export const FALLBACK_TRIP_PHOTO = text('FALLBACK_TRIP_PHOTO')
/** The addresses that send a text by WhatsApp or Telegram. */
export const WHATSAPP_SHARE_URL = text('WHATSAPP_SHARE_URL') || 'https://wa.me/'
export const TELEGRAM_SHARE_URL = text('TELEGRAM_SHARE_URL') || 'https://t.me/share/url'

export const OPENSTREETMAP_URL = text('OPENSTREETMAP_URL') || 'https://www.openstreetmap.org'

/** The web application in which a store links its WhatsApp number to its AI agent. */
export const AGENT_CRM_URL = text('AGENT_CRM_URL').replace(/\/$/, '')

/** Hosts of short map links. These hide their coordinates, so users are asked for another link. */
export const MAP_SHORT_LINK_HOSTS = list('MAP_SHORT_LINK_HOSTS', 'maps.app.goo.gl,goo.gl')
export const MAP_KEY = text('MAP_KEY')
/** If this style takes tiles or fonts from further hosts, `MAP_TILE_HOSTS` has to name them. */
export const MAP_STYLE_URL = text('MAP_STYLE_URL')
/** The style for a build without a key. Without this one too, maps show a plain grid. */
export const MAP_KEYLESS_STYLE_URL = text('MAP_KEYLESS_STYLE_URL')
/** The service that the key belongs to: it has the map styles and finds places by name. */
export const MAP_SERVICE_ORIGIN = text('MAP_SERVICE_ORIGIN') || 'https://api.maptiler.com'
/** The site that links to a place or a route open. */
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
