/*
 * Takes pictures for identity checks, keeps them in memory and follows each check to its decision.
 * An upload stores the pictures and puts a check 'in_review' at the front of the list; the text
 * and face routes then fill in that newest check, and `decideVerification` closes it and sets the
 * owner's level. The order of the list matters, because a user's current check is simply the first
 * one with their id. Pictures go only to admins and to the user whose checks name them.
 */
import { randomUUID } from 'node:crypto'
import type { Request } from 'express'
import type { FaceMatch, KycStatus, KycUpload, KycVerification } from '@/profile/kycRecords'
import type { Family } from '../server/backend.ts'
import { isAdmin, PEOPLE, type PersonName, UNVERIFIED } from '../server/people.ts'
import { refuse } from '../server/refusal.ts'
import { acceptSessionCookie } from '../server/sessionCookie.ts'
import { userIn } from '../server/users.ts'
import type { StoredUser, World } from '../server/world.ts'

export interface StoredVerification extends KycVerification {
  id: string
  user_id: string
  created_at: string
  /**
   * Optional, since an upload may come without a back.
   */
  document_back_url?: string | null
}

export interface KycState {
  /** Newest first. */
  verifications: StoredVerification[]
  /** By address. */
  kycPictures: Map<string, { type: string; bytes: Buffer }>
}

declare module '../server/world.ts' {
  interface World extends KycState {}
}

/**
 * All seeded checks name the same two addresses unless their fields replace them, so two drawings
 * are enough.
 */
const SEED_CARD = '/uploads/kyc/cedula'
const SEED_SELFIE = '/uploads/kyc/selfie'

const drawing = (shapes: string) => ({
  type: 'image/svg+xml',
  bytes: Buffer.from(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 320 200"><path d="M0 0h320v200H0z" fill="#e8eef7"/><g fill="#8294b4">${shapes}</g></svg>`,
  ),
})
/**
 * The shoulders reach 52 to each side of `x`: at 245 they run from 193 to 297, inside the
 * drawing's width of 320.
 */
const head = (x: number) =>
  `<circle cx="${x}" cy="85" r="32"/><path d="M${x - 52} 175a52 52 0 0 1 104 0z"/>`

/**
 * `fields` is spread last, so a seed can replace any of the defaults above it.
 */
const seeded = (name: PersonName, fields: KycVerification): StoredVerification => ({
  id: `kyc-${name}`,
  user_id: PEOPLE[name].id,
  created_at: new Date(Date.now() - 86_400_000).toISOString(),
  document_front_url: SEED_CARD,
  selfie_url: SEED_SELFIE,
  ...fields,
})

export const kycState = (): KycState => {
  // An hour ago, and so later than the `created_at` of a day ago that `seeded` sets.
  const reviewed_at = new Date(Date.now() - 3_600_000).toISOString()
  return {
    verifications: [
      seeded('miguel', { status: 'in_review' }),
      seeded('sofia', {
        status: 'rejected',
        reviewed_at,
        rejection_reason: 'La foto de la cédula está borrosa',
      }),
      ...(Object.keys(PEOPLE) as PersonName[])
        .filter((name) => !UNVERIFIED.has(PEOPLE[name].id))
        .map((name) => seeded(name, { status: 'verified', reviewed_at })),
    ],
    kycPictures: new Map([
      [
        SEED_CARD,
        drawing(`${head(245)}<path d="M24 60h140v12H24zm0 35h110v12H24zm0 35h90v12H24z"/>`),
      ],
      [SEED_SELFIE, drawing(head(160))],
    ]),
  }
}

/**
 * Depends on new checks being put at the front. Gives undefined for a user who has never sent one.
 */
export const latestVerification = (world: World, userId: string) =>
  world.verifications.find(({ user_id }) => user_id === userId)

/** The number on a user's approved identity card. */
export const verifiedCedulaOf = (world: World, userId: string): string | undefined =>
  world.verifications.find(({ user_id, status }) => user_id === userId && status === 'verified')
    ?.ocr_extracted_data?.cedula

/** Approves an identity, or rejects it with a reason, and sets its owner's level. */
export function decideVerification(
  world: World,
  verification: StoredVerification,
  rejectionReason?: string,
): void {
  // Only a missing reason approves. Any string, whatever it says, rejects.
  const isApproved = rejectionReason === undefined
  verification.status = isApproved ? 'verified' : 'rejected'
  verification.reviewed_at = new Date().toISOString()
  // An approval also clears the reason left by an earlier rejection.
  verification.rejection_reason = rejectionReason
  const owner = userIn(world, verification.user_id)
  // A rejection lowers the level to 0 even if it was 1. The decision itself is kept when the owner
  // can't be found.
  if (owner) owner.kyc_level = isApproved ? 1 : 0
}

function storePicture(world: World, dataUrl: string): string {
  // `start` is the whole prefix and `type` the part in brackets. For a PNG, the 22 characters of
  // `data:image/png;base64,` are cut off before decoding and 'image/png' is kept for serving.
  // Without a match both are undefined, and the upload is refused.
  const [start, type] = /^data:(image\/(?:jpe?g|png|webp));base64,/.exec(dataUrl) ?? []
  if (!start || !type) return refuse(400, 'Envía la cédula y la selfie como JPG, PNG o WebP')
  // The map's key is also the path that is later requested, so this prefix must stay equal to the
  // one in the picture route.
  const address = `/uploads/kyc/${randomUUID()}`
  world.kycPictures.set(address, {
    type,
    bytes: Buffer.from(dataUrl.slice(start.length), 'base64'),
  })
  return address
}

export const kyc: Family = {
  state: kycState,
  routes(router, backend) {
    const { world } = backend
    /** The caller's own identity check. It must have the picture that the call names. */
    const namedIn = (req: Request) => {
      // Only the newest check is compared, so naming a picture from an older one gives 404.
      const verification = latestVerification(world, backend.userOf(req).id)
      return verification && verification.document_front_url === req.body.document_image_url
        ? verification
        : refuse(404, 'No encontramos ese documento')
    }

    // Looks through all of the reader's checks, so pictures from a rejected attempt stay visible
    // to their owner.
    const maySee = (reader: StoredUser | undefined, picture: string) =>
      reader !== undefined &&
      (isAdmin(reader) ||
        world.verifications.some(
          ({ user_id, document_front_url, document_back_url, selfie_url }) =>
            user_id === reader.id &&
            [document_front_url, document_back_url, selfie_url].includes(picture),
        ))

    backend.app.get('/uploads/kyc/:name', (req, res, next) => {
      const picture = world.kycPictures.get(req.path)
      // An image element can't add headers of its own to a request, so the cookie is accepted
      // here, before `visitorOf` looks for the reader.
      acceptSessionCookie(req)
      if (!picture) next()
      else if (!maySee(backend.visitorOf(req), req.path)) res.sendStatus(403)
      else res.type(picture.type).send(picture.bytes)
    })

    router.get('/kyc/status', (req, res) => {
      const { id, kyc_level = 0 } = backend.userOf(req)
      // Null stays in the JSON, whereas an undefined field would be dropped from it.
      const verification = latestVerification(world, id) ?? null
      res.json({ kyc_level, verification } satisfies KycStatus)
    })
    router.post('/kyc/upload', (req, res) => {
      const user = backend.userOf(req)
      // Users with no check yet, or whose last one was rejected, get past both refusals below and
      // may upload.
      const status = latestVerification(world, user.id)?.status
      if (status === 'in_review') return refuse(409, 'Ya tienes una verificación en revisión')
      // The form may still be open on another device, and a second decision could take the approval back.
      if (status === 'verified' && user.kyc_level) {
        return refuse(409, 'Tu identidad ya está verificada')
      }
      const { documentFront, documentBack, selfie } = req.body as KycUpload
      // The front and the selfie must both be valid pictures. A back is checked only if one was
      // sent.
      const stored = {
        document_front_url: storePicture(world, documentFront),
        document_back_url: documentBack && storePicture(world, documentBack),
        selfie_url: storePicture(world, selfie),
      }
      // Must go to the front: the status route and the two steps below would otherwise find an
      // older, rejected check.
      world.verifications.unshift({
        id: randomUUID(),
        user_id: user.id,
        created_at: new Date().toISOString(),
        status: 'in_review',
        ...stored,
      })
      res.json(stored)
    })

    // Nobody looks at the pictures here: both checks invent a likely result.
    router.post('/kyc/ocr-extract', (req, res) => {
      // Takes the first two words of the name: 'María Pérez' gives 'MARÍA' and 'PÉREZ'. With a
      // single word, `apellidos` is undefined.
      const [nombres, apellidos] = (backend.userOf(req).display_name ?? '').toUpperCase().split(' ')
      namedIn(req).ocr_extracted_data = {
        cedula: 'V-20123456',
        nombres,
        apellidos,
        fecha_nacimiento: '14/05/1992',
        nacionalidad: 'VENEZOLANA',
      }
      res.json({ success: true })
    })
    router.post('/kyc/face-match', (req, res) => {
      const score = 87
      // Kept on the check as well as returned, so the status route shows it later.
      namedIn(req).face_match_score = score
      res.json({ match: true, confidence_score: score } satisfies FaceMatch)
    })
  },
}
