import type { ComponentProps } from 'react'
import { getDriverHeadshot } from './headshots.ts'

interface DriverHeadshotProps extends ComponentProps<'img'> {
  tla: string
  season?: number | string
}

/** For a driver without a picture, an image without a source: nothing is drawn. */
export function DriverHeadshot({ tla, season, ...props }: DriverHeadshotProps) {
  return (
    <img src={getDriverHeadshot(tla, season)} alt="" height={50} draggable={false} {...props} />
  )
}
