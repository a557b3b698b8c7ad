import type { NextFunction, Request, Response } from 'express'
import * as wanted from '../wanted.ts'

interface Place {
  address: RegExp
  /** The path to each field: ["rows", "items", "answers"]. */
  ways: string[][]
}

const placesOf = (records: Record<string, wanted.WireRecord>): Place[] =>
  Object.values(records).flatMap((record) =>
    record.in.map((place) => {
      const [address = '', way] = place.split(': ')
      return {
        address: new RegExp(`^${address.replaceAll(/(?<=\/):\w+/g, '[^/]+')}$`),
        ways: Object.keys(record.wanted).map((field) => [...(way?.split('.') ?? []), field]),
      }
    }),
  )

const answers = placesOf(wanted.answers)
const calls = placesOf(wanted.calls)

function drop(value: any, [name = '', ...deeper]: string[]): void {
  if (Array.isArray(value)) for (const one of value) drop(one, [name, ...deeper])
  else if (typeof value !== 'object' || value === null) return
  else if (deeper.length > 0) drop(value[name], deeper)
  else delete value[name]
}

/** The body without the fields at these places. A copy, as the body may be a piece of the world. */
function without<Body>(places: Place[], called: string, body: Body): Body {
  const ways = places.filter(({ address }) => address.test(called)).flatMap((place) => place.ways)
  if (ways.length === 0 || typeof body !== 'object') return body
  const copy = JSON.parse(JSON.stringify(body))
  for (const way of ways) drop(copy, way)
  return copy
}

export const isAgreed = (event: string): boolean => !(event in wanted.events)

/** An event's payload with the agreed fields alone. */
export const barePayload = (event: string, payload: unknown): unknown =>
  without(answers, event, payload)

/** Serves a call like a back end that knows only what was agreed on. */
export function serveBare(req: Request, res: Response, next: NextFunction): void {
  // These routes exist only in the local back end.
  if (req.path.startsWith('/local/')) return void res.status(404).json({ error: 'Not found' })
  const called = `${req.method} ${req.path}`
  req.body = without(calls, called, req.body)
  Object.defineProperty(req, 'query', { value: without(calls, called, req.query) })
  const send = res.json.bind(res)
  res.json = (body) => send(without(answers, called, body))
  next()
}
