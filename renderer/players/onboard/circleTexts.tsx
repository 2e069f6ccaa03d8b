import { type SVGProps, useId } from 'react'

interface CircleTextProps extends Omit<SVGProps<SVGTextElement>, 'r' | 'cx' | 'cy'> {
  r: number
  cx?: number
  cy?: number
}

/** A text along a circle, running clockwise and anchored `angle` degrees clockwise from the top. */
export function CircleLabel({ angle, ...text }: CircleTextProps & { angle: number }) {
  return <TextOnHalfCircle {...text} angle={angle} isClockwise />
}

/** A text along the bottom of a circle, reading from left to right. */
export function CircleBottomText(text: CircleTextProps) {
  return <TextOnHalfCircle {...text} angle={0} isClockwise={false} />
}

function TextOnHalfCircle(props: CircleTextProps & { angle: number; isClockwise: boolean }) {
  const { r, cx = 0, cy = 0, angle, isClockwise, children, ...text } = props
  const pathId = useId()
  const halfCircle = `M ${cx - r} ${cy} A ${r} ${r} 0 0 ${isClockwise ? 1 : 0} ${cx + r} ${cy}`
  return (
    <g transform={`rotate(${angle} ${cx} ${cy})`}>
      <path id={pathId} d={halfCircle} fill="none" />
      <text textAnchor="middle" dominantBaseline="auto" {...text}>
        <textPath href={`#${pathId}`} startOffset="50%">
          {children}
        </textPath>
      </text>
    </g>
  )
}
