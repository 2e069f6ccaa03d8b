import type { Weekend } from './weekend.ts'

export function describeServices({ services, controlAddress }: Weekend): string {
  const addresses = Object.entries({ ...services, control: controlAddress }).filter(
    (entry): entry is [string, string] => typeof entry[1] === 'string' && entry[1].includes('://'),
  )
  return table('Services', addresses)
}

export function describeAccounts({ accounts }: Weekend): string {
  const rows = Object.values(accounts).map((one) => [one.login, one.password, one.description])
  return table('Accounts (user name, password)', rows)
}

function table(title: string, rows: readonly (readonly string[])[]): string {
  const widthOf = (column: number) => Math.max(...rows.map((row) => row[column]?.length ?? 0))
  const lines = rows.map((row) => row.map((cell, column) => cell.padEnd(widthOf(column))))
  return [title, ...lines.map((cells) => `  ${cells.join('  ').trimEnd()}`)].join('\n')
}
