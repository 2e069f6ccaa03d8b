import { type ComponentType, type ReactNode, useEffect, useState } from 'react'

interface Fallbacks {
  readonly loading?: ReactNode
  readonly failed?: ReactNode
}

/**
 * The components of one module, fetched together when the first of them is rendered.
 *
 * React's `lazy` isn't used: under `Suspense`, content that has arrived is held back for 300 ms.
 */
export function codeGroup<Module>(importModule: () => Promise<Module>, fallbacks: Fallbacks = {}) {
  let loaded: Module | undefined
  let loading: Promise<void> | undefined

  function load(): Promise<void> {
    loading ??= importModule().then(
      (module) => {
        loaded = module
      },
      (error) => console.error("Couldn't load a part of the application", error),
    )
    return loading
  }

  return <Name extends keyof Module>(name: Name) => {
    type Props = Module[Name] extends ComponentType<infer Own> ? Own & object : never

    function OnDemandComponent(props: Props) {
      const [hasSettled, setHasSettled] = useState(loaded !== undefined)
      useEffect(() => {
        if (!hasSettled) void load().then(() => setHasSettled(true))
      }, [hasSettled])

      if (!loaded) return hasSettled ? fallbacks.failed : fallbacks.loading
      const Component = loaded[name] as ComponentType<Props>
      return <Component {...props} />
    }
    return Object.assign(OnDemandComponent, { load })
  }
}
