/*
 * Brings a static page to life: tabs that follow the scrolling, phases of which a press leaves at
 * most one open, a checklist that remembers its ticks and a countdown in days. Each part is set up
 * once by the calls at the end and looks up its elements right then, so the markup must already be
 * there.
 */
import { readStoredJson, writeStored } from '@/core/storage'
import { all, markCurrent, one } from './elements'

// The script of `/varn/diciembre`.

const CHECKLIST_KEY = 'varn_planner_checklist'
const DAY_MS = 86_400_000
const NOVEMBER = 10

function setUpTabs(): void {
  const tabs = all('[data-target]')
  const spy = new IntersectionObserver(
    (entries) => {
      // Several sections can enter in one batch, and the last one wins. If sections only left, the
      // mark stays where it is.
      const entered = entries.findLast(({ isIntersecting }) => isIntersecting)?.target
      if (entered) markCurrent(tabs, one(`[data-target="${entered.id}"]`))
    },
    { rootMargin: '-100px 0px -60% 0px' },
  )
  for (const tab of tabs) {
    const section = one(`#${tab.dataset.target}`)
    spy.observe(section)
    tab.addEventListener('click', () => {
      markCurrent(tabs, tab)
      window.scrollTo({ top: section.offsetTop - one('nav').offsetHeight - 16 })
    })
  }
}

function setUpPhases(): void {
  const heads = all('.phase > button')
  for (const head of heads) {
    head.addEventListener('click', () => {
      // Read before the loop changes the attribute, so that a press on an open phase closes it.
      const opens = head.getAttribute('aria-expanded') !== 'true'
      for (const each of heads) each.setAttribute('aria-expanded', String(opens && each === head))
    })
  }
}

function setUpChecklist(): void {
  const boxes = all<HTMLInputElement>('#checklist input')
  const showProgress = () => {
    // Without boxes, 0 / 0 gives NaN, which `|| 0` turns into 0.
    const share = boxes.filter(({ checked }) => checked).length / boxes.length || 0
    one('#progress').textContent = `${Math.round(share * 100)}%`
  }
  // Ticks are stored by a box's place in the list, so reordering the boxes would hand them to
  // other tasks.
  const stored = readStoredJson(CHECKLIST_KEY) as Record<number, unknown> | null
  boxes.forEach((box, place) => (box.checked = stored?.[place] === true))
  showProgress()
  one('#checklist').addEventListener('change', () => {
    writeStored(CHECKLIST_KEY, Object.fromEntries(boxes.map(({ checked }, at) => [at, checked])))
    showProgress()
  })
}

function showCountdown(): void {
  const now = new Date()
  const start = new Date(now.getFullYear(), NOVEMBER, 1)
  // Once 1 November has begun, the count runs to next year's. Part days are dropped: 36 hours show
  // as 1.
  if (start < now) start.setFullYear(now.getFullYear() + 1)
  one('#countdown').textContent = String(Math.floor((start.getTime() - now.getTime()) / DAY_MS))
}

setUpTabs()
setUpPhases()
setUpChecklist()
showCountdown()
setInterval(showCountdown, DAY_MS)
