/*
 * Supplies the CV templates on offer and one sample CV. Each template is built from a style and a
 * price, from which its picture address, premium flag and category follow, so these can't
 * disagree. The sample is a function, so each call returns new objects: edits to one copy don't
 * show up in another.
 */
import type { CvData, CvTemplate } from '@/documents/cvRecords'

/**
 * The style doubles as the id, so it is also what a stored CV's template_id must match. A price of
 * 2 gives is_premium true and the category 'professional'; the default of 0 gives false and
 * 'general'.
 */
const template = (style: string, name: string, description: string, price = 0): CvTemplate => ({
  id: style,
  name,
  description,
  preview_image: `/api/cv-builder/templates/${style}/picture.svg`,
  is_premium: price > 0,
  price_usdt: price,
  style,
  category: price > 0 ? 'professional' : 'general',
  modifier_keyword: style === 'classic' ? 'nuevocur' : null,
})

/**
 * Only 'executive' passes a price, so it is the one that include_premium=false leaves out.
 */
export const CV_TEMPLATES = [
  template('classic', 'Clásica', 'Sobria y fácil de leer. Gasta poca tinta.'),
  template('modern', 'Moderna', 'Tu nombre sobre una franja de color.'),
  template('creative', 'Creativa', 'Colores vivos, para destacar entre muchos.'),
  template('executive', 'Ejecutiva', 'Secciones bien marcadas, para una larga carrera.', 2),
]

/** María's CV, which the gallery's pictures also show. */
export const sampleCv = (): CvData => ({
  personal: {
    name: 'María Pérez',
    cedula: 'V-18456789',
    nationality: 'Venezolana',
    phone: '0414-1234567',
    email: 'maria@correo.example',
    address: 'Los Palos Grandes, Caracas',
  },
  profile:
    'Contadora pública con ocho años de experiencia en comercios y pequeñas empresas. Llevo libros, nóminas e impuestos al día, y explico los números con claridad.',
  experience: [
    {
      company: 'Distribuidora El Faro, C.A.',
      position: 'Contadora general',
      start_date: '2021-03',
      end_date: 'Actualidad',
      description: 'Cierres mensuales, declaraciones de IVA y nómina de cuarenta personas.',
    },
    {
      company: 'Comercial Los Andes',
      position: 'Asistente contable',
      start_date: '2018-01',
      end_date: '2021-02',
      description: 'Conciliaciones bancarias, cuentas por pagar y control de inventario.',
    },
  ],
  education: [
    {
      institution: 'Universidad Central de Venezuela',
      degree: 'Licenciatura en Contaduría Pública',
      start_date: '2012',
      end_date: '2017',
    },
  ],
  skills: [
    { name: 'Hojas de cálculo', level: 'expert' },
    { name: 'Tributos nacionales', level: 'advanced' },
    'Atención al cliente',
  ],
  languages: [
    { name: 'Español', level: 'Nativo' },
    { name: 'Inglés', level: 'Intermedio' },
  ],
})
