import Tab from '@mui/material/Tab'
import Tabs, { type TabsProps } from '@mui/material/Tabs'
import { Link } from 'react-router'

interface LinkTabsProps extends TabsProps {
  tabs: readonly { readonly label: string; readonly to: string }[]
  /** The route of the selected tab. None is selected when no tab leads there. */
  current: string
}

/** Tabs whose state is the route: each of them is a link. */
export function LinkTabs({ tabs, current, ...props }: LinkTabsProps) {
  return (
    <Tabs variant="scrollable" value={tabs.some(({ to }) => to === current) && current} {...props}>
      {tabs.map(({ label, to }) => (
        <Tab key={to} component={Link} to={to} value={to} label={label} />
      ))}
    </Tabs>
  )
}
