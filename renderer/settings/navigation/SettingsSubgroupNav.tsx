/*
 * Lists the subgroups of one section as buttons beside a vertical rule, with a bar that slides
 * along the rule to the active entry. The bar's place isn't calculated from the data: a layout
 * effect finds the button marked with aria-current, measures it and stores its offset and height
 * as the bar's style.
 */
import ButtonBase from '@mui/material/ButtonBase'
import { styled } from '@mui/material/styles'
import { type CSSProperties, useLayoutEffect, useRef, useState } from 'react'
import type { SettingsSubgroup } from '../engine/nodes.ts'

interface SettingsSubgroupNavProps {
  subgroups: readonly SettingsSubgroup[]
  activeId?: string
  onSelect: (subgroupId: string) => void
}

/**
 * The relative position makes this element the origin for both the buttons' offsetTop and the
 * absolutely placed bar. Without it the two could be measured from different ancestors and the bar
 * would miss its entry.
 */
const RuledList = styled('div')(({ theme: { palette, shape, spacing, typography } }) => ({
  position: 'relative',
  margin: spacing(0.5, 0, 1, '26px'),
  borderLeft: `1px solid ${palette.divider}`,
  '& ul': { margin: 0, padding: 0, listStyle: 'none' },
  '& button': {
    ...typography.body2,
    display: 'block',
    width: '100%',
    padding: spacing(0.625, 1, 0.625, '25px'),
    borderRadius: shape.borderRadius,
    textAlign: 'left',
    color: palette.text.secondary,
    '&:hover, &[aria-current]': { color: palette.text.primary },
    '&.Mui-focusVisible': { outlineColor: palette.primary.main },
  },
}))

/**
 * Centred on the 1px rule: the border spans -1 to 0 from the padding edge, and the bar spans -1.5
 * to 0.5.
 */
const Bar = styled('span')(({ theme }) => ({
  position: 'absolute',
  top: 0,
  left: -1.5,
  width: 2,
  borderRadius: 1,
  backgroundColor: theme.palette.text.primary,
  transition: 'transform 180ms ease-in-out, height 180ms ease-in-out',
  '@media (prefers-reduced-motion: reduce)': { transition: 'none' },
}))

export function SettingsSubgroupNav({ subgroups, activeId, onSelect }: SettingsSubgroupNavProps) {
  const list = useRef<HTMLDivElement>(null)
  const [barStyle, setBarStyle] = useState<CSSProperties>()

  // Runs before the browser paints, so the bar isn't first seen in its old place. With no marked
  // button the style is cleared and the bar isn't drawn. A button 28px down and 27px high gives
  // translateY(28px) and a height of 27. Storing the style renders once more, but that changes
  // neither dependency, so it doesn't loop.
  useLayoutEffect(() => {
    const active = list.current?.querySelector<HTMLElement>('[aria-current]')
    setBarStyle(
      active
        ? { transform: `translateY(${active.offsetTop}px)`, height: active.offsetHeight }
        : undefined,
    )
  }, [activeId, subgroups])

  return (
    <RuledList ref={list}>
      <ul>
        {subgroups.map(({ id, title }) => (
          <li key={id}>
            <ButtonBase
              disableRipple
              aria-current={id === activeId ? 'location' : undefined}
              onClick={() => onSelect(id)}
            >
              {title}
            </ButtonBase>
          </li>
        ))}
      </ul>
      {barStyle && <Bar style={barStyle} />}
    </RuledList>
  )
}
