import { FilterMenu } from '../../main_window/kit/FilterMenu.tsx'
import { useConfig } from '../../main_window/kit/useConfig.tsx'

/** Chooses the categories that race control shows, out of those that the session has brought. */
export function CategoryFilter({ categories }: { categories: readonly string[] }) {
  const { config, updateConfig } = useConfig()
  return (
    <FilterMenu
      title="Filter messages"
      showAllLabel="Show all messages"
      options={categories}
      chosen={config.telemetryRCMFilterTypes}
      getLabel={nameOf}
      onChange={(telemetryRCMFilterTypes) => updateConfig({ telemetryRCMFilterTypes })}
    />
  )
}

/** "LapTimeDeleted" gives "Lap time deleted". */
function nameOf(category: string): string {
  if (category === 'Drs') return 'DRS'
  return category.replace(/(?<=.)[A-Z]/g, (letter) => ` ${letter.toLowerCase()}`)
}
