import type { Request, RequestHandler } from 'express'
import type { Backend } from './backend.ts'

const cookieOf = (req: Request) => /(?:^|; )session=([^;]+)/.exec(req.headers.cookie ?? '')?.[1]

/** Keeps the session's cookie the same as the call's token, also after a change of account. */
export const keepSessionCookie =
  (backend: Backend): RequestHandler =>
  (req, res, next) => {
    const token = backend.tokenOf(req)
    if (token && token !== cookieOf(req) && backend.userByToken(token)) {
      res.cookie('session', token, { httpOnly: true, sameSite: 'lax' })
    }
    next()
  }

/** Accepts the cookie in place of a token, for files that the browser opens by itself. */
export const acceptSessionCookie = (req: Request): void => {
  const token = cookieOf(req)
  if (token) req.headers.authorization ??= `Bearer ${token}`
}
