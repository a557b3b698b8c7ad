/*
 * Runs the dialog that creates or changes a market group, whatever its kind. The caller gives the
 * fields and the conversions; this component joins them to the stored row, the kept form and the
 * save action. Submitting goes from the form through payloadOf to the action, which sends the
 * request, refreshes the lists and closes the dialog on success. The same conversions let it
 * recognise a saved group when the outcome of a request is unclear.
 */
import type { ReactNode } from 'react'
import { apiPath, http } from '@/core/net/http'
import type { DialogControl } from '@/core/screens/dialogPile'
import { sameId } from '@/core/wire'
import { Form } from '@/core/writes/Form'
import { readNow } from '@/core/writes/storedNow'
import type { FormErrors, FormOf } from '@/core/writes/useForm'
import { UNSAVED } from '@/core/writes/useKeptForm'
import { AN_HOUR_MS } from '@/core/writes/useKeptWork'
import { SHOWN_GROUPS } from '@/market/queries'
import { Dialog, type DialogProps } from '@/ui/overlays/Dialog'
import { consoleLists, type MarketGroups } from '../queries'
import { isStored } from '../shared/isStored'
import { SaveActions } from '../shared/SaveActions'
import { useAction } from '../shared/useAction'
import { type StoredFormOptions, useStoredForm } from '../shared/useStoredForm'
import { useStoredRow } from '../shared/useStoredRow'
import { type GroupKind, GROUPS, groupsQuery } from './queries'

export interface EditedGroup<Kind extends GroupKind> extends DialogControl {
  /** Undefined for a new one. */
  item?: MarketGroups[Kind]
  /** The search whose list holds the group. */
  search: string
}

/** The dialog for a new or a stored place or franchise. */
export function GroupEditor<
  Kind extends GroupKind,
  Values extends object,
  Payload extends { slug?: string },
>({
  kind,
  item,
  search,
  texts,
  width,
  valuesOf,
  check,
  says,
  payloadOf,
  className,
  children,
  ...control
}: EditedGroup<Kind> &
  Pick<DialogProps, 'width'> & {
    kind: Kind
    texts: {
      title: string
      success: string
      failure: string
      /** Names a new group while it is unknown whether it was saved. */
      what: string
    }
    valuesOf: (group: MarketGroups[Kind] | undefined) => Values
    check?: (values: Values) => FormErrors<Values>
    says: StoredFormOptions<Values>['says']
    /**
     * Must give equal payloads for equal content, because find compares what was sent with a
     * payload rebuilt from the stored group.
     */
    payloadOf: (values: Values, item: MarketGroups[Kind] | undefined) => Payload
    className: string
    children: (form: FormOf<Values>) => ReactNode
  }) {
  // Kind and search must match those of the list that is open, as together they form the key under
  // which its rows are cached.
  const inList = useStoredRow(groupsQuery(kind, search), item, valuesOf)
  const save = useAction({
    on: `${kind}:${item?.id ?? 'new'}`,
    does: 'save',
    // Refers to form, which is declared further down, so it must not run before this render has
    // got there. The pictures returned are those from before the save, and isStored gets them for
    // its comparison.
    before: async () => {
      await form.refuseIfChanged()
      return { logo_url: item?.logo_url, cover_url: item?.cover_url }
    },
    // An existing group is replaced under its id, while a new one is posted without an id.
    send: (group: Payload) =>
      item
        ? http.put(apiPath`/api/admin/${kind}/${item.id}`, group)
        : http.post(apiPath`/api/admin/${kind}`, group),
    refreshes: [
      GROUPS[kind],
      consoleLists[kind].queryKey,
      SHOWN_GROUPS[kind],
      SHOWN_GROUPS.details,
    ],
    // A stored group is matched by its id, since its slug may have just changed; a new one has no
    // id yet and is matched by slug. Either way its content must agree with what was sent. The
    // search uses the sent slug, not the one typed on the page.
    find: async (sent, before) =>
      (await readNow(groupsQuery(kind, sent.slug ?? ''))).some(
        (group) =>
          (item ? sameId(group.id, item.id) : group.slug === sent.slug) &&
          isStored(sent, payloadOf(valuesOf(group), group), before),
      ),
    success: texts.success,
    failure: texts.failure,
    onSuccess: control.onClose,
  })
  // The key contains the kind and the id, so drafts of a place and a franchise that share the id 5
  // stay apart.
  const form = useStoredForm({
    ...inList,
    // Kept while an address is looked up on a map, or a text in a chat.
    keptAs: `${kind}:${item?.id ?? 'new'}`,
    lastsMs: item && AN_HOUR_MS,
    isOpen: control.isOpen,
    check,
    says,
    send: (values) => save.run(payloadOf(values, item)),
  })

  return (
    <Dialog
      {...control}
      width={width}
      title={texts.title}
      note={item && form.isRestored && UNSAVED}
    >
      <Form form={form} isClosed={save.isClosed} className={className}>
        {children(form)}
      </Form>
      <SaveActions
        of={save}
        form={form}
        what={item ? `Los cambios de ${item.name}` : texts.what}
        onCancel={control.onClose}
      >
        Guardar
      </SaveActions>
    </Dialog>
  )
}
