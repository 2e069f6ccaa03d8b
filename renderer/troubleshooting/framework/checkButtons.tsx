/*
 * Draws the two kinds of button that a check can offer. One runs an asynchronous action and shows
 * that it is loading until the action ends; the other is a link. They share one look, and a
 * tooltip, if given, only describes the button, whose name stays its label.
 */
import OpenInNew from '@mui/icons-material/OpenInNew'
import Button, { type ButtonProps } from '@mui/material/Button'
import Tooltip from '@mui/material/Tooltip'
import { opensOutside } from '../../main_window/kit/ExternalLink.tsx'
import { useBusy } from '../../main_window/kit/useBusy.ts'

interface CheckButtonProps extends Pick<ButtonProps, 'color'> {
  label: string
  tooltip?: string
}

export const CHECK_BUTTON_LOOK = { variant: 'outlined', size: 'small' } as const

/** Is busy while its action runs. The row shows what came of the action, so a failure is only logged. */
export function CheckActionButton({
  label,
  tooltip,
  color,
  action,
}: CheckButtonProps & { action: () => Promise<unknown> }) {
  const [isBusy, run] = useBusy()
  const logFailure = (error: unknown) => console.warn(`[troubleshooting] "${label}" failed:`, error)
  // A loading button is disabled and gets no pointer events, so the tooltip is taken away for as
  // long as the action runs.
  return (
    <Tooltip describeChild title={isBusy ? undefined : tooltip} placement="left">
      <Button
        {...CHECK_BUTTON_LOOK}
        color={color}
        loading={isBusy}
        onClick={() => run(action, logFailure)}
      >
        {label}
      </Button>
    </Tooltip>
  )
}

export function CheckLinkButton({ label, tooltip, href }: CheckButtonProps & { href: string }) {
  return (
    <Tooltip describeChild title={tooltip}>
      <Button {...CHECK_BUTTON_LOOK} href={href} {...opensOutside} endIcon={<OpenInNew />}>
        {label}
      </Button>
    </Tooltip>
  )
}
