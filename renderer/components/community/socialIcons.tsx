import { createSvgIcon } from '@mui/material/SvgIcon'

// The icon set has no pictures for these two services; these are plain ones of our own.

export const DiscordIcon = createSvgIcon(
  <path
    fillRule="evenodd"
    d="M7 4h10a5 5 0 0 1 5 5v4a5 5 0 0 1-5 5h-6l-5 3.5V17.9A5 5 0 0 1 2 13V9a5 5 0 0 1 5-5Zm1.5 5a1.8 2 0 1 0 0 4 1.8 2 0 0 0 0-4Zm7 0a1.8 2 0 1 0 0 4 1.8 2 0 0 0 0-4Z"
  />,
  'Discord',
)

export const TikTokIcon = createSvgIcon(
  <path d="M12 3h3a5 5 0 0 0 5 5v3a8 8 0 0 1-5-1.8V15.5A5.5 5.5 0 1 1 9.5 10v3a2.5 2.5 0 1 0 2.5 2.5Z" />,
  'TikTok',
)
