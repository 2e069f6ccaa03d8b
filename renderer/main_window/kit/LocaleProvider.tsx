import { createContext, type PropsWithChildren, useContext } from 'react'
import { useConfig } from './useConfig.tsx'

const LocaleContext = createContext('en-GB')

export function LocaleProvider({ children }: PropsWithChildren) {
  const { config } = useConfig()
  return <LocaleContext value={config.use12HourTime ? 'en-US' : 'en-GB'}>{children}</LocaleContext>
}

/** The locale in which the page writes dates, times and numbers. */
export function useLocale(): string {
  return useContext(LocaleContext)
}
