import { DISPLAY_FONT } from '../main_window/kit/theme.ts'

enum NascarManufacturer {
  TOYOTA = 'toyota',
  CHEVROLET = 'chevrolet',
  FORD = 'ford',
}

/** Marks of our own: the maker's initial on its colour. `code` is the feed's short name. */
const MAKERS = {
  [NascarManufacturer.TOYOTA]: { name: 'Toyota', code: 'tyt', ground: '#d50f25', ink: '#fff' },
  [NascarManufacturer.CHEVROLET]: {
    name: 'Chevrolet',
    code: 'chv',
    ground: '#e0a92e',
    ink: '#000',
  },
  [NascarManufacturer.FORD]: { name: 'Ford', code: 'frd', ground: '#1b5fc1', ink: '#fff' },
}

/** A maker that we don't know is shown as the feed wrote it. */
export function ManufacturerLogo({ maker = '' }: { maker?: string }) {
  const manufacturer = toNascarManufacturer(maker)
  if (!manufacturer) return maker
  const { name, ground, ink } = MAKERS[manufacturer]
  return (
    <svg width={24} height={18} role="img" aria-label={name} style={{ verticalAlign: 'middle' }}>
      <title>{name}</title>
      <rect width={24} height={18} rx={4} fill={ground} />
      <text
        x={12}
        y={13.5}
        textAnchor="middle"
        fill={ink}
        fontFamily={DISPLAY_FONT}
        fontSize={13}
        fontWeight={800}
      >
        {name[0]}
      </text>
    </svg>
  )
}

function toNascarManufacturer(text: string): NascarManufacturer | undefined {
  const word = String(text).toLowerCase()
  return Object.values(NascarManufacturer).find((one) => one === word || MAKERS[one].code === word)
}
