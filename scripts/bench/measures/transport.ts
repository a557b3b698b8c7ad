import type { World } from '../../../backend/world.ts'
import { AIMS, type Measure, ms } from '../measure.ts'

const CARD = 'main [role=listitem]'

function fiveHundredRequests({ rides }: World) {
  const open = rides.filter(({ status }) => status === 'open')
  while (rides.length < 500) {
    rides.push({ ...open[rides.length % open.length]!, id: `request-${rides.length}` })
  }
}

export const measures: Measure[] = [
  {
    name: 'the transport board with 500 requests',
    as: 'carlos',
    prepare: fiveHundredRequests,
    async take(phone) {
      const { content, requests } = await phone.visit('/transport', CARD)
      const mapCode = requests.filter(({ path, start }) => /TripMap/.test(path) && start < content)
      const frame = await phone.fling()
      const tab = await phone.answerTo((page) => page.getByText('Tiendas', { exact: true }).tap())
      const map = await phone.timeUntil('[aria-label="Punto de destino"]', (page) =>
        page.getByRole('button', { name: 'Ver Mapa', exact: true }).first().tap(),
      )
      return {
        content: ms(content, AIMS.paint),
        'map code before the lists': {
          value: mapCode.reduce((sum, { kB }) => sum + kB, 0),
          unit: 'kB',
          aim: 0,
        },
        'a frame while scrolling': ms(frame, AIMS.frame),
        'another tab': ms(tab, AIMS.tap),
        'the first map': ms(map),
      }
    },
  },
]
