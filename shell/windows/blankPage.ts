// The page that a window is born with, until it is told what to load.

/** Only behind a page with a colour of its own does Chromium paint a window dark from the start. */
export function getBlankPage(key: string, color?: string): string {
  const page = color ? `data:text/html,<body bgcolor=${encodeURIComponent(color)}>` : 'about:blank'
  return `${page}#${key}`
}

export function isBlankPage(url: string): boolean {
  return /^(?:about:blank|data:text\/html,<body bgcolor=[^>]*>)#/.test(url)
}
