import { queryOptions, useQuery } from '@tanstack/react-query'
import { openWindow } from '@/core/links/openWindow'
import { apiPath, http } from '@/core/net/http'
import { appQueryClient, readAgain } from '@/core/net/queryClient'
import { sameId, type WireId } from '@/core/wire'
import { orFoundAsNew } from '@/core/writes/orFoundAsNew'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { storedNow } from '@/core/writes/storedNow'
import { isSame } from '@/core/writes/useForm'
import { useWrite } from '@/core/writes/useWrite'
import { toast } from '@/ui/overlays/toast'
import { CVS } from '../cvQueries'
import { contentOf, type Cv, type CvContent, type CvTemplate } from '../cvRecords'
import { resolveDocumentUrl } from '../resolveDocumentUrl'
import type { CvSaving } from './CvDraft'

const cvPath = (id: WireId) => apiPath`/api/cv-builder/cv/${id}`

export const useCvTemplates = ({ includePremium = true } = {}) =>
  useQuery({
    queryKey: ['cv-templates', { includePremium }],
    staleTime: 60_000,
    queryFn: async ({ signal }) => {
      const answer = await http.get<{ templates?: CvTemplate[] }>('/api/cv-builder/templates', {
        params: { include_premium: includePremium },
        signal,
      })
      return answer.templates ?? []
    },
  })

const myCvs = queryOptions({
  queryKey: [...CVS, 'all'],
  queryFn: async ({ signal }) =>
    (await http.get<{ cvs?: Cv[] }>('/api/cv-builder/my-cvs', { signal })).cvs ?? [],
})

export const useMyCvs = () => useQuery(myCvs)

const cvQuery = (id: WireId) =>
  queryOptions({
    queryKey: ['cv', id],
    staleTime: 10_000,
    // A save sends the whole CV, so the editor must know what other devices have changed.
    refetchOnWindowFocus: true,
    queryFn: async ({ signal }) => (await http.get<{ cv: Cv }>(cvPath(id), { signal })).cv,
  })

export const useCv = (id: WireId) => useQuery(cvQuery(id))

/** The page as the back end renders it, in HTML. */
export const usePreviewCvTemplate = (content: CvContent, { enabled }: { enabled: boolean }) =>
  useQuery({
    queryKey: ['cv-preview', content],
    enabled,
    staleTime: Infinity,
    // Not cached: each holds the photo twice, and is hardly ever shown again.
    gcTime: 0,
    queryFn: async ({ signal }) => {
      const path = '/api/cv-builder/preview-template'
      return (await http.post<{ html?: string }>(path, content, { signal })).html ?? ''
    },
  })

export const useCreateCv = (onCreated: (id: WireId) => void) =>
  useWrite({
    send: (template_id: WireId) => {
      const name = 'Mi Currículum'
      const creating = http.post<{ cv: Cv }>('/api/cv-builder/cv', {
        template_id,
        name,
        cv_data: {},
      })
      return orFoundAsNew(
        creating.then(({ cv }) => cv),
        name,
        myCvs,
      )
    },
    refreshes: [CVS],
    success: 'CV creado',
    failure: 'Error al crear CV',
    onSuccess: (cv) => onCreated(cv.id),
  })

export const useGenerateCvPdf = (id: WireId) =>
  useWrite({
    send: () => http.post<{ pdf_url?: string | null }>(`${cvPath(id)}/generate-pdf`),
    refreshes: [cvQuery(id).queryKey, CVS],
    failure: 'Error al generar PDF',
    onSuccess: ({ pdf_url }) => {
      const href = resolveDocumentUrl(pdf_url)
      if (!href) return
      toast.success('PDF generado')
      // If the browser blocks the tab, this toast replaces the one above.
      openWindow(href, 'PDF generado')
    },
  })

/** Puts what was saved into the cache, and cancels reads that began before it. */
async function keepSaved(id: WireId, saved: Partial<CvContent>) {
  const { queryKey } = cvQuery(id)
  await appQueryClient.cancelQueries({ queryKey })
  appQueryClient.setQueryData(queryKey, (cv) => cv && { ...cv, ...saved })
  appQueryClient.setQueryData(myCvs.queryKey, (cvs) =>
    cvs?.map((cv) => (sameId(cv.id, id) ? { ...cv, ...saved } : cv)),
  )
}

/** Without hooks, as a save goes on after its editor has closed. */
export const savingOf = (id: WireId): CvSaving => ({
  read: async () => contentOf(await storedNow(cvQuery(id))),
  async save(content) {
    // After a lost answer the stored CV is compared: a false failure makes people leave without
    // saving, or write everything again.
    await orFoundInPlace<unknown>(http.put(cvPath(id), content), async () =>
      isSame(contentOf(await storedNow(cvQuery(id))), content),
    )
    await keepSaved(id, content)
    readAgain([cvQuery(id).queryKey, myCvs.queryKey])
  },
  async autosave(cv_data) {
    await http.post(`${cvPath(id)}/autosave`, { cv_data })
    await keepSaved(id, { cv_data })
  },
})
