/*
 * Lists the resources that a user shares, and lets them copy each link and switch each one between
 * public and private. One query per user feeds the rows, is refreshed after a switch, and is read
 * again when the answer to a switch was lost. Copying works in the browser alone and needs the
 * resource's token. The facts under each title come from a small component that only reads the
 * resource.
 */
import { useQuery } from '@tanstack/react-query'
import { Check, Copy, FileText, Folder, FolderOpen, Globe, Link2, Lock } from 'lucide-react'
import { formatDate } from '@/core/format'
import { useCopy } from '@/core/links/clipboard'
import { publicOrigin } from '@/core/links/links'
import { safeHref } from '@/core/links/sitePaths'
import { apiPath, http } from '@/core/net/http'
import type { User } from '@/core/session/user'
import { sameId } from '@/core/wire'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { storedNow } from '@/core/writes/storedNow'
import { useWrite } from '@/core/writes/useWrite'
import { cx } from '@/ui/cx'
import { IconButton } from '@/ui/IconButton'
import { ListRow } from '@/ui/lists/List'
import { LoadedList } from '@/ui/lists/Loaded'
import { toast } from '@/ui/overlays/toast'
import { ProfileSection, Sentence } from '../page/ProfileSection'
import { profileQueries } from '../queries'
import type { SharedResource } from '../records'

/**
 * A type other than "folder" and "file" gets the link icon, so a new type still has a picture.
 */
const iconOf = ({ resource_type: type }: SharedResource) =>
  type === 'folder' ? <Folder /> : type === 'file' ? <FileText /> : <Link2 />

/**
 * Needs a token: without one the template would spell out the missing value in the address. The
 * copy button is disabled in that case.
 */
const shareLinkOf = ({ share_token }: SharedResource) => `${publicOrigin()}/share/${share_token}`

/** The user's marketing material, with its visibility and links. */
export function SharedResourcesList({ user }: { user: User }) {
  const resources = useQuery(profileQueries.sharedResources(user.id))
  // One copied value serves the whole list. A row shows the check only when that value equals its
  // own link, so copying another row's link moves the check there.
  const { copied, copy } = useCopy()
  const copyLink = async (resource: SharedResource) => {
    if (await copy(shareLinkOf(resource))) toast.success('Enlace copiado')
    else toast.error('No se pudo copiar el enlace')
  }
  // Sends the opposite of the visibility in the row that was pressed. For a row with is_public
  // true it sends false; if the answer is lost and the stored row now says false, that differs
  // from true and the switch counts as done. If it still says true, nothing is found and the
  // failure stands.
  const toggle = useWrite({
    // Checked after a lost answer: a second press switches it back.
    send: ({ id, is_public }: SharedResource) =>
      orFoundInPlace(
        http.patch<unknown>(apiPath`/api/sharing/resource/${id}`, { is_public: !is_public }),
        async () =>
          (await storedNow(profileQueries.sharedResources(user.id))).some(
            (now) => sameId(now.id, id) && now.is_public !== is_public,
          ),
      ),
    // Ties a running switch to its row, so that isRunningFor disables the button of that resource
    // while the others stay usable.
    rowOf: ({ id }) => id,
    refreshes: [profileQueries.sharedResources(user.id).queryKey],
    success: 'Privacidad actualizada',
    failure: 'No se pudo cambiar la privacidad',
  })

  return (
    <ProfileSection icon={<FolderOpen />} title="Recursos compartidos" badge="BETA">
      <LoadedList
        label="Recursos"
        read={resources}
        skeleton={<Sentence>Cargando recursos...</Sentence>}
        failure="No pudimos cargar tus recursos compartidos"
        empty={<Sentence>No tienes recursos compartidos registrados.</Sentence>}
      >
        {(resource) => (
          <ListRow
            key={resource.id}
            icon={iconOf(resource)}
            title={resource.title}
            note={<Facts resource={resource} />}
            action={
              <span className="flex max-sm:flex-col">
                <IconButton
                  isPlain
                  label="Copiar enlace"
                  icon={copied === shareLinkOf(resource) ? <Check /> : <Copy />}
                  disabled={!resource.share_token}
                  onClick={() => copyLink(resource)}
                />
                <IconButton
                  isPlain
                  label="Visible para todos"
                  icon={resource.is_public ? <Globe /> : <Lock />}
                  aria-pressed={resource.is_public}
                  disabled={toggle.isRunningFor(resource.id)}
                  onClick={() => toggle.run(resource)}
                />
              </span>
            }
          />
        )}
      </LoadedList>
      <p className="text-note text-faint">
        Los recursos compartidos te permiten gestionar accesos a carpetas y servicios específicos de
        marketing.
      </p>
    </ProfileSection>
  )
}

/**
 * The note under a resource's title: visibility and path on the first line, date and link on the
 * second.
 */
function Facts({
  resource: { is_public, resource_path, created_at },
}: {
  resource: SharedResource
}) {
  // The path is shown as text in any case, but "Abrir" appears only if safeHref returns an address
  // for it.
  const href = safeHref(resource_path)
  // Same pair of icons as on the switch in the row, so that both tell the same state.
  const Icon = is_public ? Globe : Lock
  return (
    <>
      <span className="block truncate">
        <span className={cx('font-semibold', is_public && 'text-good')}>
          <Icon className="mr-1 mb-0.5 inline size-3.5" />
          {is_public ? 'Público' : 'Privado'}
        </span>{' '}
        • {resource_path}
      </span>
      <span className="flex items-center">
        {formatDate(created_at)}
        {href && (
          <a
            href={href}
            target="_blank"
            rel="noopener noreferrer"
            className="-my-3 p-3 font-semibold text-accent hover:underline"
          >
            Abrir
          </a>
        )}
      </span>
    </>
  )
}
