import { Suspense } from 'react'
import { Boundary, Broken } from '@/core/screens/Boundary'
import { lazyPart } from '@/core/screens/lazyPart'
import { PageSpinner } from '@/ui/Spinner'
import { SECTION_CONTENTS, type SectionPath } from '../sectionContents'

const CONTENTS = Object.fromEntries(
  Object.entries(SECTION_CONTENTS).map(([path, load]) => [path, lazyPart(load)]),
)

export const preloadSection = (path: SectionPath) => CONTENTS[path]!.preload()

/** A section that breaks leaves the others within reach. */
export function SectionContent({ path }: { path: SectionPath }) {
  const Content = CONTENTS[path]!
  return (
    <Boundary fallback={() => <Broken />}>
      <Suspense fallback={<PageSpinner />}>
        <Content />
      </Suspense>
    </Boundary>
  )
}
