/** A path with its inserted parts encoded. */
const path = (texts: TemplateStringsArray, ...parts: (string | number)[]) =>
  texts.reduce((done, text, index) => done + encodeURIComponent(String(parts[index - 1])) + text)

/** Adds a query unless it is empty. Older Safari and Chromium lack `query.size`. */
export function withQuery(address: string, query: URLSearchParams): string {
  const text = query.toString()
  return text ? `${address}?${text}` : address
}

const withParams = (pathname: string, params: Record<string, string | undefined>) =>
  withQuery(
    pathname,
    new URLSearchParams(
      Object.entries(params).filter((entry): entry is [string, string] => Boolean(entry[1])),
    ),
  )

/** The parameters by which an address opens a dialog over its page. */
const DIALOG_PARAMS = [
  'open',
  'openWallet',
  'openGiftLoss',
  'requestId',
  'product',
  'trip',
  'offer_id',
  'offerId',
  'ogt_offer',
]

export function opensDialog(address: string): boolean {
  const params = new URLSearchParams(address.split('?')[1])
  const isWalletTab = ['fires', 'coins'].includes(params.get('tab') ?? '')
  return isWalletTab || DIALOG_PARAMS.some((name) => params.has(name))
}

export type WalletDialog =
  | 'send'
  | 'buy'
  | 'receive'
  | 'withdraw'
  | 'bcv_calculator'
  | 'experience'
  | 'buy_experience'

export const paths = {
  home: '/',
  promoterInfo: '/ruvo/info',
  publicRaffle: (code: string) => path`/raffles/public/${code}`,
  changelog: '/changelog',
  marketing: '/mercadeo',
  stores: '/stores',
  bingoOnline: '/bingo-online',
  rafflesInfo: '/rifas',
  transparency: '/transparencia',
  faq: '/faq',
  giftLink: (token: string) => path`/gift-link/${token}`,
  /** The login, which leads to `next` afterwards; `ref` names who has invited a newcomer. */
  login: (next?: string, ref?: string) => withParams('/login', { next, ref }),
  addAccount: (next?: string) => withParams('/login', { switch_account: '1', next }),
  /** `isFurther`: for a further account, while the user stays signed in with the present one. */
  register: (next?: string, isFurther = false) =>
    withParams('/registerqor23', { next, switch_account: isFurther ? '1' : undefined }),
  resetPassword: (next?: string, isFurther = false) =>
    withParams('/reset-password', { next, switch_account: isFurther ? '1' : undefined }),

  games: '/games',
  profile: '/profile',
  myOrders: '/profile?tab=orders',
  /** "Mis Datos", where an e-mail is entered. */
  myContact: '/profile?open=contact',
  /** "Mis Datos", where an identity is verified. */
  myIdentity: '/profile?open=kyc',
  /** "Mis Datos", where Telegram is linked. */
  myTelegram: '/profile?open=telegram',
  /**
   * The profile with a wallet dialog open. `returnTo` leads back to the page that needed the money;
   * `rejected` is the purchase of Fires that the dialog is about.
   */
  wallet: (
    options: {
      tab?: 'fires' | 'coins'
      open?: WalletDialog
      returnTo?: string
      rejected?: string
    } = {},
  ) => withParams('/profile', options),
  garageSales: '/garage-sales',
  myPosts: '/garage-sales?show=inventory',
  planner: '/planner',
  promoter: '/ruvo',
  lobby: '/lobby',
  /** The lobby with the messages open, the address that notifications use. */
  inbox: '/lobby?open=messages',
  communityLobby: '/community-lobby',
  market: '/market',
  /** The market with "Mi Bolso" open, which takes over the goods chosen before signing in. */
  marketCart: '/market?open=cart',
  place: (slug: string) => path`/market/lugar/${slug}`,
  franchise: (slug: string) => path`/market/franquicia/${slug}`,
  cvBuilder: '/cv-builder',
  /**
   * The CV builder for one option of a product; it leads back to the store with the finished CV.
   */
  cvForProduct: (choice: {
    product_id?: string
    modifier_id?: string
    modifier_group?: string
    from_store?: string
  }) => withParams('/cv-builder', choice),

  bingo: '/bingo',
  bingoRoom: (code: string) => path`/bingo/v2/room/${code}`,
  bingoPlay: (code: string) => path`/bingo/v2/play/${code}`,
  ticTacToe: '/tictactoe/lobby',
  ticTacToeRoom: (code: string) => path`/tictactoe/room/${code}`,
  caida: '/caida/lobby',
  caidaRoom: (code: string) => path`/caida/room/${code}`,
  roulette: '/roulette/lobby',
  rouletteRoom: (code: string) => path`/roulette/room/${code}`,
  poker: '/poker/lobby',
  pokerTable: (code: string) => path`/poker/table/${code}`,
  defender: '/defender',
  arena: '/moba/lobby',
  arenaRoom: (code: string) => path`/moba/room/${code}`,
  arenaPlay: (code: string) => path`/moba/play/${code}`,
  arenaRanking: '/moba/ranking',
  inventory: '/inventory',
  itemMarket: '/inventory/market',
  story: '/story',
  storyMission: (missionId: string | number) => path`/story/mission/${missionId}`,
  storyDefense: (missionId: string | number) => path`/story/mission/${missionId}/defense`,

  transport: '/transport',
  /**
   * The stores' orders that wait for a driver. On a phone, the rest of that page stands above them.
   */
  deliveries: '/transport?tab=tiendas',
  transportRequest: (requestId: string) => withParams('/transport', { requestId }),
  transportPayment: (sessionId: string) => path`/transport/pay/${sessionId}`,

  store: (slug: string) => path`/store/${slug}`,
  storeProduct: (slug: string, product: string, ref?: string) =>
    withParams(path`/store/${slug}`, { product, ref }),
  /** The store with a product open and none of its options chosen. */
  storeVisit: (slug: string, product_id: string) =>
    withParams(path`/store/${slug}`, { product_id }),
  /** The store with the chat open in which its staff answer customers. */
  storeChat: (slug: string) => withParams(path`/store/${slug}`, { open: 'chat' }),
  storeOffer: (slug: string, offer_id: string) => withParams(path`/store/${slug}`, { offer_id }),
  invoice: (slug: string, invoiceNumber: string | number) =>
    path`/store/${slug}/invoice/${invoiceNumber}`,
  storeQr: (slug: string) => path`/store/${slug}/qr`,
  storeQrSession: (slug: string, qrSessionId: string) => path`/store/${slug}/qr/${qrSessionId}`,
  dashboard: (slug: string, tab?: string) => withParams(path`/store/${slug}/dashboard`, { tab }),
  /** The dashboard with the store's wallet open. */
  storeWallet: (slug: string) => withParams(path`/store/${slug}/dashboard`, { openWallet: '1' }),
  /** The order desk with one order at the top. */
  deskOrder: (slug: string, order: string | number) =>
    withParams(path`/store/${slug}/dashboard`, { tab: 'orders', order: String(order) }),
  batchClose: (slug: string) => path`/store/${slug}/dashboard/batch-close`,
  batchCloseSession: (slug: string, sessionId: string) =>
    path`/store/${slug}/dashboard/batch-close/${sessionId}`,
  pos: (slug: string) => path`/store/${slug}/pos`,
  kitchen: (slug: string) => path`/store/${slug}/kitchen`,

  raffles: '/raffles',
  myRaffles: '/raffles/my',
  raffle: (code: string) => path`/raffles/${code}`,
  admin: '/admin',
  adminSection: (section: string) => path`/admin/${section}`,
}

/**
 * Which part of a store a path shows: "" for its public page, else "dashboard", "pos", "kitchen"… A
 * store whose slug is "pos" has no effect on it.
 */
export function storeSection(pathname: string): { slug: string; section: string } | null {
  const [, slug, section = ''] = /^\/store\/([^/]+)(?:\/([^/]*))?/i.exec(pathname) ?? []
  if (!slug) return null
  try {
    return { slug: decodeURIComponent(slug), section: section.toLowerCase() }
  } catch {
    return { slug, section: section.toLowerCase() }
  }
}
