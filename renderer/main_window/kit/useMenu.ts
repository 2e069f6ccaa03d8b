import { type MouseEvent, useState } from 'react'

const BELOW_RIGHT_EDGE = {
  anchorOrigin: { vertical: 'bottom', horizontal: 'right' },
  transformOrigin: { vertical: 'top', horizontal: 'right' },
} as const

/** The props of a button and of the menu that it opens. Any click in the menu closes it. */
export function useMenu() {
  const [anchorEl, setAnchorEl] = useState<HTMLElement | null>(null)
  const open = anchorEl !== null
  const close = () => setAnchorEl(null)

  return {
    buttonProps: {
      'aria-haspopup': true,
      'aria-expanded': open,
      onClick: (event: MouseEvent<HTMLElement>) => setAnchorEl(event.currentTarget),
    },
    menuProps: { anchorEl, open, onClose: close, onClick: close },
  }
}

/** The same for a popover or menu that stays open while it is used. It hangs from the button's right edge. */
export function usePopover() {
  const { buttonProps, menuProps } = useMenu()
  const { anchorEl, open, onClose } = menuProps
  return { buttonProps, popoverProps: { anchorEl, open, onClose, ...BELOW_RIGHT_EDGE } }
}
