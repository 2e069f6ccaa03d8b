import { getNextLayoutId, type LiveTimingLayout } from '../../shared/config/liveTimingLayouts.ts'
import { F1LiveTimingTableColumn } from '../../shared/config/tableColumns.ts'
import { useConfig } from '../main_window/kit/useConfig.tsx'

type Layouts = readonly LiveTimingLayout[]

const NEW_LAYOUT = {
  label: 'Unnamed layout',
  type: 'timing-table',
  tableColumns: [F1LiveTimingTableColumn.DRIVER_TAG],
} as const

/**
 * The ways to change the stored layouts. Each starts from the newest list, because one click can
 * make two changes: the label is stored when its field loses the focus.
 */
export function useLayoutChanges() {
  const { updateConfig } = useConfig()
  const store = (change: (layouts: Layouts) => Layouts) =>
    updateConfig(({ liveTimingLayouts }) => ({ liveTimingLayouts: change(liveTimingLayouts) }))

  return {
    /** Resolves with the new layout's id once it is stored. */
    async addLayout(): Promise<number> {
      let id = 0
      await store((layouts) => {
        id = getNextLayoutId(layouts)
        return [...layouts, { id, ...NEW_LAYOUT }]
      })
      return id
    },
    changeLayout: (id: number, change: Partial<LiveTimingLayout>) =>
      store((layouts) => layouts.map((one) => (one.id === id ? { ...one, ...change } : one))),
    deleteLayout: (id: number) => store((layouts) => layouts.filter((one) => one.id !== id)),
    reorderLayouts: (sorted: Layouts) => store(() => sorted),
  }
}
