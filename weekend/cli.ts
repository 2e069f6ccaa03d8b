import { LOCAL_MAKER_PORT, SERVICES_VARIABLE } from '../shared/services.ts'
import { describeAccounts, describeServices } from './describe.ts'
import { startWeekend } from './weekend.ts'

const weekend = await startWeekend({ makerPort: LOCAL_MAKER_PORT })
for (const signal of ['SIGINT', 'SIGTERM']) process.once(signal, weekend.stop)

console.log(`${describeServices(weekend)}

${describeAccounts(weekend)}

To point a program at this weekend:
  NODE_EXTRA_CA_CERTS='${weekend.certificateFile}'
  ${SERVICES_VARIABLE}="$(curl -s ${weekend.controlAddress}/services)"
  --ignore-certificate-errors-spki-list=${weekend.certificateSpki}
`)
