import type { Request, RequestHandler } from 'express'
import type { Backend } from './backend.ts'

const cookieOf = (req: Request) => /(?:^|; )session=([^;]+)/.exec(req.headers.cookie ?? '')?.[1]

/** The cookie follows the bearer, so it is right after a sign-in and after a change of account. */
export const keepSessionCookie =
  (backend: Backend): RequestHandler =>
  (req, res, next) => {
    const token = backend.tokenOf(req)
    if (token && token !== cookieOf(req) && backend.userByToken(token)) {
      res.cookie('session', token, { httpOnly: true, sameSite: 'lax' })
    }
    next()
  }

/** For a file that the browser opens by itself, and so without a bearer. */
export const acceptSessionCookie = (req: Request): void => {
  const token = cookieOf(req)
  if (token) req.headers.authorization ??= `Bearer ${token}`
}
