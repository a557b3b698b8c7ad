/*
 * Times two long documents: a CV that is edited with and without its preview beside it, and a form
 * with 60 questions. Both `prepare` functions overwrite seeded records in place, the first CV and
 * the last template. In `take`, the order matters, since most steps need the form, the focus or
 * the text that earlier ones left.
 */
import type { Page } from '@playwright/test'
import type { World } from '../../../backend/server/world.ts'
import { AIMS, type Measure, ms } from '../measure.ts'

const TWO_SECONDS = 2000
const AT_ONCE = 300

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name })

function fivePages({ cvs }: World) {
  // Needs a first CV with data and at least one job. That job is repeated 30 times, with its
  // description four times as long.
  const data = cvs[0]!.cv_data!
  const [job] = data.experience!
  const description = `${job!.description} `.repeat(4)
  data.experience = Array.from({ length: 30 }, () => ({ ...job, description }))
}

function sixtyQuestions({ documentTemplates }: World) {
  // Ten questions go to each group: ids 0 to 9 fall in `parte_1`, and 50 to 59 in `parte_6`.
  documentTemplates.at(-1)!.fields = Array.from({ length: 60 }, (_, id) => ({
    id,
    field_key: `pregunta${id}`,
    label: `Pregunta ${id + 1}`,
    field_group: `parte_${Math.floor(id / 10) + 1}`,
    is_required: true,
  }))
}

export const measures: Measure[] = [
  {
    name: 'a CV of five pages',
    as: 'maria',
    prepare: fivePages,
    async take(phone) {
      const { content } = await phone.visit('/cv-builder', 'main li')
      const { page } = phone
      await button(page, 'Editar').tap()
      // A relative path is looked up from the working directory, so the benchmark has to run from
      // the root of the repository.
      await page.getByLabel('Foto').setInputFiles('backend/uploads/brisacover.webp')
      await button(page, 'Experiencia Laboral').tap()
      await page.getByLabel('Cargo').first().focus()
      const typing = await phone.answerTo(() => page.keyboard.type(' de planta', { delay: 120 }))

      // At this width the preview is beside the form, and follows by itself.
      await page.setViewportSize({ width: 1024, height: 768 })
      // Keeps checking inside the page. While the frame or its document isn't there yet, the chain
      // gives undefined, which counts as not shown.
      const shows = (text: string) =>
        page.waitForFunction(
          (wanted) =>
            document.querySelector('iframe')?.contentDocument?.body?.textContent.includes(wanted),
          text,
        )
      // The preview has to catch up with the first text, or its delay would be counted in the next
      // figures.
      await shows('de planta')
      await page.getByLabel('Cargo').first().focus()
      let following = 0
      const beside = await phone.answerTo(async () => {
        await page.keyboard.type(' norte', { delay: 120 })
        // Read after the last key has been sent, so `following` holds only the preview's lag and
        // not the typing.
        const start = performance.now()
        await shows(' norte')
        following = performance.now() - start
      })
      return {
        content: ms(content, AIMS.content),
        'a typed letter': ms(typing, AIMS.tap),
        'a letter beside the preview': ms(beside, AIMS.tap),
        'the preview after the last key': ms(following, TWO_SECONDS),
      }
    },
  },
  {
    name: 'a document form of 60 questions',
    as: 'teresa',
    prepare: sixtyQuestions,
    async take(phone) {
      await phone.visit('/store/la-pluma/dashboard?tab=documents', 'main li')
      const { page } = phone
      await button(page, /Constancia de trabajo/).tap()
      // Opened once before: the first time, the form's code is still loading.
      await button(page, 'Ver formulario').tap()
      await button(page, 'Demo').waitFor()
      // The pattern asks for the exact name; a plain string would also match longer names that
      // contain it.
      await button(page, /^Cerrar$/).tap()
      // The old dialog must be gone before the button behind it is pressed again.
      await page.getByRole('dialog').waitFor({ state: 'detached' })
      const opening = await phone.answerTo(() => button(page, 'Ver formulario').tap())
      const checking = await phone.answerTo(() => button(page, 'Generar documento').tap())
      // No field is tapped first: the keys go to whatever has the focus after the check.
      const typing = await phone.answerTo(() => page.keyboard.type('Ana Rojas', { delay: 120 }))
      return {
        opening: ms(opening, AT_ONCE),
        'checking the answers': ms(checking, AT_ONCE),
        'a typed letter': ms(typing, AIMS.tap),
      }
    },
  },
]
