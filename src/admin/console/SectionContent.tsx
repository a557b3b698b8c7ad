import { Suspense } from 'react'
import { Boundary, Broken } from '@/ui/Boundary'
import { PageSpinner } from '@/ui/Spinner'
import { SECTION_CONTENTS, type SectionPath } from '../sectionContents'

/** A section that breaks leaves the others within reach. */
export function SectionContent({ path }: { path: SectionPath }) {
  const Content = SECTION_CONTENTS[path]
  return (
    <Boundary fallback={() => <Broken />}>
      <Suspense fallback={<PageSpinner />}>
        <Content />
      </Suspense>
    </Boundary>
  )
}
