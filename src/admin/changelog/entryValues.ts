/*
 * Converts a changelog entry between its stored shape and the shape that form fields need, and
 * holds the choices the form offers. The two functions mirror each other: a null category becomes
 * '' for the field and goes back to null when it is sent.
 */
import { PUBLIC_WEB_ORIGIN } from '@/core/settings'
import type { ChangelogEntry } from '@/public_site/records'
import type { ChangelogPayload } from '../offerRecords'

/** The categories of an entry. The public page shows the value itself. */
export const CATEGORIES = [
  { value: 'core', label: 'Core' },
  { value: 'tiendas', label: 'Tiendas' },
  { value: 'juegos', label: 'Juegos' },
  { value: 'economía', label: 'Economía' },
  { value: 'ui', label: 'UI/UX' },
  { value: 'seguridad', label: 'Seguridad' },
  { value: 'móvil', label: 'Móvil' },
  { value: 'api', label: 'API' },
]

/** What each button adds to the end of the content, by the button's text. */
export const SNIPPETS = {
  '<h3>': '\n<h3>Título de sección</h3>\n',
  '<p>': '\n<p>Nuevo párrafo</p>\n',
  '<br>': '\n<br />\n',
  Lista: '\n<ul>\n  <li>Primer punto</li>\n  <li>Segundo punto</li>\n</ul>\n',
  '<strong>': '<strong>Texto en negrita</strong>',
  Link: `<a href="${PUBLIC_WEB_ORIGIN}">Enlace</a>`,
  '<code>': '\n<code>const x = 123;</code>\n',
}

/**
 * Without an entry this gives a blank form that is set to publish. The ?? on is_published keeps a
 * stored false, so a draft opens as a draft.
 */
export const valuesOf = (entry?: ChangelogEntry | null) => ({
  title: entry?.title ?? '',
  category: entry?.category ?? '',
  version: entry?.version ?? '',
  content_html: entry?.content_html ?? '',
  is_published: entry?.is_published ?? true,
})

/**
 * Optional texts of blanks only are sent as null: version '  ' gives null, ' 1.2 ' gives '1.2'. A
 * blank title stays ''.
 */
export const payloadOf = (values: ReturnType<typeof valuesOf>): ChangelogPayload => ({
  title: values.title.trim(),
  category: values.category.trim() || null,
  version: values.version.trim() || null,
  content_html: values.content_html.trim(),
  is_published: values.is_published,
})
