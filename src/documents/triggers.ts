import { plainText } from '@/core/search'
import { sameId } from '@/core/wire'
import type { DocumentTemplate } from './records'

/** Keywords that ask for a CV, in stores without a template of that name. */
export const CV_TRIGGER_KEYWORDS = ['cv', 'curriculum', 'curriculums', 'nuevocur']

/**
 * The command in an option's name: "regalo" in "Escribir dedicatoria #Regalo". Accents don't count:
 * a phone makes "#años" of "#anos" by itself.
 */
export const triggerKeywordOf = (name: string | null | undefined): string | null =>
  /#(\w+)/.exec(plainText(name ?? ''))?.[1] ?? null

/** The commands in an option's name, as its buyer sees them. */
export const TAGS = /(#[\w\p{L}\p{M}]+)/gu

/** An option's name as a buyer reads it. */
export const withoutTags = (name: string | null | undefined): string =>
  name?.replace(TAGS, '').trim() || (name ?? '')

/** Templates of several lists, in order; of two with one id the first counts. */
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
