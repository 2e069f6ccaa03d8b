import type { SVGProps } from 'react'

/** Ravelton's mark in the current text colour: three streams side by side, one taking a hairpin. */
export function AppMark(props: SVGProps<SVGSVGElement>) {
  return (
    <svg viewBox="0 0 420 420" role="img" aria-label="Ravelton" {...props}>
      <path
        d="M92 92H286a60 60 0 0 1 0 120H232L322 328M66 212H140M40 328H186"
        fill="none"
        stroke="currentColor"
        strokeWidth={58}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </svg>
  )
}
