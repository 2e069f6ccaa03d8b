// Every account of the computer can read a process's command line, and a link there may sign its reader in. On Linux
// the title replaces that line, while `process.argv` keeps the link. `npm start` finds a running application by the rest.
import { argvHasDeepLink, isDeepLink } from './schemes.ts'

if (process.platform === 'linux' && argvHasDeepLink(process.argv)) {
  process.title = [process.argv0, ...process.argv.slice(1)]
    .filter((argument) => !isDeepLink(argument))
    .join(' ')
}
