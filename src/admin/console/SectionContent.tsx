import { Suspense } from 'react'
import { Boundary, Broken } from '@/ui/Boundary'
import { PageSpinner } from '@/ui/Spinner'
import { SECTION_CONTENTS, type SectionPath } from '../sectionContents'

/** The content of a section. If it breaks, the other sections still work. */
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
