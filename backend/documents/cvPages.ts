/*
 * Lays out a CV on a Paper, from which the caller can take a picture or a PDF. sectionsOf first
 * brings the different kinds of CV data into one shape, a title with items, so that a single set
 * of drawing functions serves them all. The head is drawn first, then each section's heading
 * followed by its items. They share paper.y as a cursor: each function starts where the last one
 * stopped and leaves it below what it drew.
 */
import { formatDate } from '@/core/format'
import {
  CV_SECTION_TITLES,
  CV_SKILL_LEVELS,
  type CvContent,
  type CvData,
  type CvSectionId,
  type CvStyleConfig,
  type CvTemplate,
  skillOf,
} from '@/documents/cvRecords'
import { Paper } from './Paper.ts'

const MARGINS = { top: 44, right: 48, bottom: 48, left: 48 }
const PHOTO = { width: 75, height: 90 }
const GREY = '#5b6470'
const WHITE = '#ffffff'
/**
 * Width of the column at the right for dates, levels and bars. drawItem also keeps text out of it,
 * so all these uses must share one value.
 */
const ASIDE = 150

/**
 * Skips missing and blank texts, so no separator is left dangling: a job with a start of 2019 and
 * no end shows just 2019.
 */
const joined = (texts: (string | undefined)[], between = '  ·  ') =>
  texts.filter((text) => text?.trim()).join(between)

/** An entry of a section: a job, a skill, a paragraph. */
interface Item {
  title?: string
  aside?: string
  note?: string
  text?: string
  /** Shown as a bar. */
  percent?: number
}

function sectionsOf(data: CvData): { title: string; items: Item[] }[] {
  // The order of these keys is the order of the sections on the page, since Object.keys follows
  // it.
  const items: Record<CvSectionId, Item[] | undefined> = {
    profile: [{ text: data.profile }],
    experience: data.experience?.map((job) => ({
      title: job.position,
      aside: joined([job.start_date, job.end_date], ' – '),
      note: job.company,
      text: job.description,
    })),
    education: data.education?.map((study) => ({
      title: study.degree,
      aside: joined([study.start_date, study.end_date], ' – '),
      note: study.institution,
    })),
    skills: data.skills?.map(skillOf).map(({ name, level }) => ({
      text: name,
      percent: CV_SKILL_LEVELS.find(({ value }) => value === level)?.percent,
    })),
    languages: data.languages?.map(({ name, level }) => ({ text: name, aside: level })),
    references: data.references?.map(({ name, relationship, phone }) => ({
      title: name,
      note: joined([relationship, phone]),
    })),
  }
  // A section shows unless it is switched off with an explicit false, and an empty title falls
  // back to the usual one.
  const usual = (Object.keys(items) as CvSectionId[])
    .filter((id) => data.sections?.[id]?.enabled !== false)
    .map((id) => ({ title: data.sections?.[id]?.title || CV_SECTION_TITLES[id], items: items[id] }))
  const own = (data.customSections ?? []).map(({ title = '', content }) => ({
    title,
    items: [{ text: content }] as Item[],
  }))
  // An item needs a title, note or text; dates or a bar alone don't keep it. Sections left without
  // items go too, so no heading stands over nothing.
  return [...usual, ...own]
    .map((section) => ({
      title: section.title,
      items: (section.items ?? []).filter(({ title, note, text }) => joined([title, note, text])),
    }))
    .filter((section) => section.items.length > 0)
}

interface Look extends CvStyleConfig {
  kind: CvTemplate['style']
  size: number
}

function drawHead(paper: Paper, { personal = {} }: CvData, look: Look): void {
  const { kind, size, primaryColor, secondaryColor } = look
  const isOnColour = kind === 'modern' || kind === 'creative'
  // Centring is for a classic head without a photo; beside a photo the lines start at its edge.
  const align = kind === 'classic' && !personal.photo ? 'center' : 'left'
  const top = paper.y
  // With a photo the text begins at 48 + 75 + 18 = 141 points.
  const left = personal.photo ? paper.left + PHOTO.width + 18 : paper.left
  if (personal.photo) paper.place(personal.photo, { x: paper.left, y: top, ...PHOTO })
  const colour = isOnColour ? WHITE : primaryColor
  paper.write(personal.name || 'Tu nombre', { size: size * 2.2, isBold: true, colour, align }, left)
  const { phone, phone2, email, address, cedula, birth_date, nationality, civil_status } = personal
  for (const line of [
    joined([phone, phone2, email]),
    address,
    joined([cedula, formatDate(birth_date), nationality, civil_status]),
  ]) {
    paper.write(line, { size: size - 1, colour: isOnColour ? WHITE : GREY, align }, left)
  }
  // Short details may end above the foot of the photo; the cursor then moves below it so that the
  // next section doesn't run into the picture.
  if (personal.photo) paper.y = Math.max(paper.y, top + PHOTO.height)
  if (!isOnColour) return
  paper.y += 26
  // The band can be measured only now, when the text has been written, and includes the 26 points
  // added above. It must go behind the marks already on the page, or it would cover the white
  // text.
  const band = { x: 0, y: 0, width: paper.width, height: paper.y }
  paper.paintBehind(band, kind === 'creative' ? secondaryColor : primaryColor)
}

function drawHeading(paper: Paper, title: string, look: Look): void {
  const { kind, size, primaryColor, secondaryColor } = look
  const { left, right } = paper
  paper.y += size * 1.4
  // Keeps a heading on the same page as the text after it.
  paper.makeRoom(size * 7)
  const ink = { size: size + 1, isBold: true, colour: primaryColor }
  if (kind === 'creative' || kind === 'executive') {
    const isBar = kind === 'executive'
    // Painted before the title, as later marks lie on top. At size 11 it runs from 2 points above
    // the cursor to 18.9 below, around a title line of 16.8.
    const area = { x: left, y: paper.y - 2, width: isBar ? right - left : 4, height: size * 1.9 }
    paper.paint(area, isBar ? primaryColor : secondaryColor)
    paper.write(title.toUpperCase(), { ...ink, colour: isBar ? WHITE : primaryColor }, left + 10)
  } else {
    paper.write(title.toUpperCase(), ink)
    const rule =
      kind === 'modern' ? { width: 40, height: 2.5 } : { width: right - left, height: 0.8 }
    // Writing the title has moved the cursor down, so this rule lands beneath it.
    paper.paint({ x: left, y: paper.y, ...rule }, secondaryColor)
  }
  paper.y += size * 0.8
}

function drawItem(paper: Paper, item: Item, { size, secondaryColor }: Look): void {
  const { left, right } = paper
  // Goes first because it puts the cursor back afterwards, which lets the title start on the same
  // line.
  paper.writeBeside(item.aside, { size: size - 1, colour: GREY }, ASIDE)
  if (item.percent) {
    const bar = { x: right - ASIDE, y: paper.y + size / 2, width: ASIDE, height: 4 }
    paper.paint(bar, '#e3e7ec')
    // Laid over the grey bar: 80 percent colours 120 of its 150 points.
    paper.paint({ ...bar, width: (ASIDE * item.percent) / 100 }, secondaryColor)
  }
  // Title and note stop short of the right column when something stands in it.
  const edge = item.aside || item.percent ? right - ASIDE : right
  paper.write(item.title, { size, isBold: true }, left, edge)
  paper.write(item.note, { size, colour: GREY }, left, edge)
  // Below a title or note the column has been passed, so the text may take the full width. A skill
  // or language has its name on the same line as the bar or level and must keep clear of it.
  paper.write(item.text, { size }, left, item.title || item.note ? right : edge)
  paper.y += item.title ? size * 0.7 : 2
}

/** Draws a CV. Its preview, its picture in the gallery and its PDF are all made from this. */
export async function drawCv(
  { cv_data, style_config }: Omit<CvContent, 'template_id'>,
  template: CvTemplate,
): Promise<Paper> {
  const { pageFormat: format, fontFamily: font, fontSize } = style_config
  const paper = await Paper.open({ format, font, margins: MARGINS })
  // The size may carry a unit: 12pt is read as 12. Text that doesn't start with a number, or a
  // zero, gives 11.
  const look = { ...style_config, kind: template.style, size: Number.parseFloat(fontSize) || 11 }
  // Must come before the sections, as the coloured band reaches from the top of the page to the
  // cursor.
  drawHead(paper, cv_data, look)
  for (const { title, items } of sectionsOf(cv_data)) {
    drawHeading(paper, title, look)
    for (const item of items) drawItem(paper, item, look)
  }
  return paper
}
