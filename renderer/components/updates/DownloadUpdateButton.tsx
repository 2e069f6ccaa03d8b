/*
 * A link styled as a button that leads to the download page, tagged with the campaign that tells
 * where it was clicked.
 */
import Button, { type ButtonProps } from '@mui/material/Button'
import { opensOutside } from '../../main_window/kit/ExternalLink.tsx'
import { websiteLink } from '../../main_window/kit/makerLinks.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'

/** Opens the download page of the user's update channel. */
export function DownloadUpdateButton({
  campaign,
  children = 'Download update',
  ...props
}: { campaign: string } & ButtonProps) {
  // Any channel other than beta leads to the general page. The caller's props are spread last, so
  // they can override the link's own.
  const { updateChannel } = useConfig().config
  const page = updateChannel === 'beta' ? '/download/beta' : '/download'
  return (
    <Button href={websiteLink(page, { utm_campaign: campaign })} {...opensOutside} {...props}>
      {children}
    </Button>
  )
}
