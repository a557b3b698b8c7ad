/*
 * Checks which answers the samples may fill, and how the photo is changed before it is sent.
 */
import { expect, test } from 'vitest'
import type { FieldType } from '../records'
import { fillDemoAnswers, prepareDocumentAnswers } from './directAnswers'

test('samples fill only what is empty, and never the photo', () => {
  // "Foto" and "CED" show that keys are compared in lower case. "hijos" has no sample of its own
  // and stands fourth, so it gets "4"; "sexo" has no options to choose from and stays empty.
  const types: Record<string, FieldType> = {
    nombre: 'text',
    Foto: 'text',
    CED: 'number',
    hijos: 'number',
    sexo: 'select',
    lugar: 'text',
  }
  const fields = Object.entries(types).map(([field_key, field_type], id) => ({
    id,
    field_key,
    field_type,
    label: '',
  }))
  expect(fillDemoAnswers(fields, { nombre: 'Luz', lugar: '' })).toEqual({
    nombre: 'Luz',
    CED: 'V-12345678',
    hijos: '4',
    sexo: '',
    lugar: 'Ejemplo lugar',
  })
})

test('only the photo is sent as a picture', () => {
  const photo = 'data:image/png;base64,AA=='
  expect(prepareDocumentAnswers({ foto: photo, firma: photo })).toEqual({
    foto: `<img src="${photo}" style="width:3cm;height:4cm;object-fit:cover;border-radius:4px;" />`,
    firma: photo,
  })
})
