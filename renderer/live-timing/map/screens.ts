export { LiveTimingMap } from './LiveTimingMap.tsx'
export { LiveTimingMapEditor } from './LiveTimingMapEditor.tsx'
