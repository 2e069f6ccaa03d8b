import { codeGroup } from './codeGroup.tsx'
import { useKeyToggle } from './useKeyToggle.ts'

const DebugTree = codeGroup(() => import('./DebugTree.tsx'))('DebugTree')

/** A page's raw data, which the key "d" shows and hides. */
export function DebugTreeOnKey(props: { data: object; isShownAtFirst?: boolean }) {
  return useKeyToggle('d', props.isShownAtFirst) && <DebugTree data={props.data} />
}
