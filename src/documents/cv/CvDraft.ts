import { replaceEqualDeep } from '@tanstack/react-query'
import { isRecord } from '@/core/wire'
import { createListeners } from '@/ui/listeners'
import type { CvContent, CvData, CvStyleConfig } from '../cvRecords'

const AUTOSAVE_MS = 5000
/** After a pause this long, the CV may have been edited on another device. */
const AWAY_MS = 20_000

/** How a draft reads and saves its CV. The autosave sends only the text, not the style. */
export interface CvSaving {
  read: () => Promise<CvContent>
  save: (content: CvContent) => Promise<unknown>
  autosave: (data: CvData) => Promise<unknown>
}

export interface DraftState {
  content: CvContent
  isUnsaved: boolean
  savedAt: Date | null
}

const isEqual = (one: unknown, other: unknown) => replaceEqualDeep(one, other) === one
/** Merges two versions: what was changed here since `before` replaces what is stored `now`. */
export function laidOver<Part>(now: Part, own: Part, before: Part | undefined): Part {
  if (isEqual(before, now)) return own
  if (isEqual(before, own)) return now
  if (!isRecord(now) || !isRecord(own)) return own
  const base: Record<string, unknown> = isRecord(before) ? before : {}
  const names = Object.keys({ ...now, ...own })
  return Object.fromEntries(
    names.map((name) => [name, laidOver(now[name], own[name], base[name])]),
  ) as Part
}

/**
 * The working copy of one CV. It saves one version at a time, always the newest, so an older text
 * never replaces a newer one.
 */
export class CvDraft {
  private state: DraftState
  /** The last content that the back end is known to hold. */
  stored: CvContent
  private lastSave: Promise<unknown> = Promise.resolve()
  private timer: ReturnType<typeof setTimeout> | undefined
  private editedAt = Date.now()
  private readonly changes = createListeners()

  constructor(
    content: CvContent,
    private readonly saving: CvSaving,
  ) {
    this.stored = content
    this.state = { content, isUnsaved: false, savedAt: null }
  }

  readonly current = () => this.state

  readonly watch = this.changes.watch

  readonly edit = (change: (data: CvData) => CvData) =>
    this.change({ cv_data: change(this.state.content.cv_data) })

  readonly restyle = (style_config: CvStyleConfig) => this.change({ style_config })

  /** Takes over what was read from the back end, and keeps what was edited here. */
  receive(content: CvContent): void {
    const before = this.stored
    this.stored = replaceEqualDeep(this.state.content, content)
    const next = laidOver(this.stored, this.state.content, before)
    this.publish(isEqual(this.stored, next) ? this.stored : next)
  }

  /** Sends the text and the style; rejects when the back end didn't take them. */
  save(): Promise<void> {
    this.catchUpAfterPause()
    return this.inTurn(async () => {
      const { content } = this.state
      await this.saving.save(content)
      this.markSaved(content)
    })
  }

  /** Called when the editor closes: sends what is unsaved, and ends the autosave. */
  async close(): Promise<void> {
    clearTimeout(this.timer)
    await this.lastSave
    if (this.state.isUnsaved) await this.save()
  }

  /** Returns to what was last saved. */
  discard(): void {
    clearTimeout(this.timer)
    this.publish(this.stored)
  }

  private change(part: Partial<CvContent>): void {
    this.catchUpAfterPause()
    this.editedAt = Date.now()
    this.publish({ ...this.state.content, ...part })
    clearTimeout(this.timer)
    // A failure isn't shown: the draft stays marked as unsaved, and the next edit or save tries
    // again.
    this.timer = setTimeout(() => void this.autosave().catch(() => undefined), AUTOSAVE_MS)
  }

  /**
   * Reads the stored CV first after a pause: a save sends the whole text, and would undo what
   * another device has saved.
   */
  private catchUpAfterPause(): void {
    if (Date.now() - this.editedAt > AWAY_MS) void this.inTurn(() => this.catchUp())
  }

  private async catchUp(): Promise<void> {
    const now = await this.saving.read().catch(() => null)
    if (now) this.receive(now)
    // With this the next save reads again.
    else this.editedAt = 0
  }

  private autosave(): Promise<void> {
    this.catchUpAfterPause()
    return this.inTurn(async () => {
      if (!this.state.isUnsaved) return
      const { cv_data } = this.state.content
      await this.saving.autosave(cv_data)
      this.markSaved({ cv_data })
    })
  }

  private inTurn(send: () => Promise<void>): Promise<void> {
    const sending = this.lastSave.then(send)
    this.lastSave = sending.catch(() => undefined)
    return sending
  }

  private markSaved(sent: Partial<CvContent>): void {
    this.stored = { ...this.stored, ...sent }
    this.publish(this.state.content, new Date())
  }

  private publish(content: CvContent, savedAt = this.state.savedAt): void {
    const { cv_data, style_config } = this.stored
    const isUnsaved = content.cv_data !== cv_data || content.style_config !== style_config
    this.state = { content, isUnsaved, savedAt }
    this.changes.tell()
  }
}
