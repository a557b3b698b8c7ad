import { plainText } from '@/core/search'
import { sameId } from '@/core/wire'
import type { DocumentTemplate } from './records'

/** Keywords that ask for a CV, unless the store has a template with that keyword. */
export const CV_TRIGGER_KEYWORDS = ['cv', 'curriculum', 'curriculums', 'nuevocur']

/**
 * The keyword in an option's name: "regalo" in "Escribir dedicatoria #Regalo". Accents don't count,
 * as phones correct "#anos" to "#años".
 */
export const triggerKeywordOf = (name: string | null | undefined): string | null =>
  /#(\w+)/.exec(plainText(name ?? ''))?.[1] ?? null

/** The keywords in an option's name as it is written, with "#" and accents. */
export const TAGS = /(#[\w\p{L}\p{M}]+)/gu

/** An option's name without its keywords. */
export const withoutTags = (name: string | null | undefined): string =>
  name?.replace(TAGS, '').trim() || (name ?? '')

/** The templates of several lists, in order. Of two with the same id, the first is kept. */
export const joinTemplates = (...lists: (DocumentTemplate[] | undefined)[]): DocumentTemplate[] => {
  const templates = lists.flatMap((list) => list ?? []).filter(({ id }) => id)
  return templates.filter(
    ({ id }, index) => templates.findIndex((other) => sameId(other.id, id)) === index,
  )
}

/** The template whose form an option opens. */
export const templateOf = (
  keyword: string | null,
  templates: readonly DocumentTemplate[],
): DocumentTemplate | undefined =>
  keyword === null
    ? undefined
    : templates.find(({ metadata }) => plainText(metadata?.trigger_keyword ?? '') === keyword)
