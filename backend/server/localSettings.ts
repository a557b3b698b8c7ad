import { OWNER_TG_ID } from './people.ts'

/**
 * The settings of the local site: for `npm start`, `npm run dev`, the tests, the pictures and the
 * bench. Each has a value, so that all links and texts that depend on one can be seen. `npm run
 * build`, for real servers, uses none of them.
 */
export const LOCAL_SETTINGS = {
  RESET_TEMPORARY_PASSWORD: process.env.VITE_RESET_TEMPORARY_PASSWORD || '246810',
  PLATFORM_BANK_DETAILS:
    process.env.VITE_PLATFORM_BANK_DETAILS ||
    '0000 Banco de prueba|V-00000000|0400-0000000|Pago móvil',
  OWNER_IDENTITIES: OWNER_TG_ID,
  TELEGRAM_ID_BOT_HANDLE: '@mi_id_bot',
  TELEGRAM_ID_BOT_URL: 'https://telegram.example/mi_id_bot',
  TELEGRAM_BOT_URL: 'https://telegram.example/tarvoqor_bot',
  SUPPORT_BOT_URL: 'https://telegram.example/tarvoqor_soporte_bot',
  AGENT_CRM_URL: 'https://crm.example',
  SOCIAL_ACCOUNT_HANDLE: '@tarvoqor',
  STORE_PLAN_YEARLY_USD: '120',
  BING_SITE_AUTH_ID: '0123456789ABCDEF0123456789ABCDEF',
  // Only for the files that crawlers read: `PUBLIC_WEB_ORIGIN` would put this port into every shared link.
  LOCAL_CRAWLER_ORIGIN: 'http://localhost:3000',
}
