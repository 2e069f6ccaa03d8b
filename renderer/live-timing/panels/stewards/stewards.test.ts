/*
 * Feeds lists of race control texts to the incident and track limits readers and compares short
 * summaries of the results. Each case is a name, the messages in the order sent, and the expected
 * summaries in the order returned. The cases mostly pin down linking: which earlier incident a
 * ruling joins, and which deletions a reinstatement takes back.
 */
import { describe, expect, test } from 'vitest'
import { getIncidents } from './incidents.ts'
import { getTrackLimitsRecords } from './trackLimits.ts'

/**
 * Messages carry nothing but their text, so cars, places and laps must all be read from it.
 */
const toMessages = (texts: readonly string[]) => texts.map((Message) => ({ Message }))

describe('incidents', () => {
  const COLLISION = 'CAUSING A COLLISION'
  const SPEEDING = 'SPEEDING IN THE PIT LANE'
  // Both numbers must be found although a code in brackets follows each one.
  const PAIR = 'INCIDENT INVOLVING CARS 8 (VAR) AND 21 (QUI)'
  const ALONE = 'INCIDENT INVOLVING CAR 8 (VAR)'

  // Incidents are expected newest first, their steps oldest first. In the case of the repeated
  // offence, the drive-through joins the second incident because that is the newest match. The
  // served 5 seconds go back to the first, as its last step is a penalty with the same
  // description. In the case of the two turns, "LAP 2 TURN 4" picks the older incident, where the
  // newest match would be the one at turn 7.
  test.each<[name: string, texts: string[], expected: string[]]>([
    [
      'a penalty names one car of the incident, and is served',
      [
        `TURN 4 ${PAIR} NOTED - ${COLLISION}`,
        `FIA STEWARDS: TURN 4 ${PAIR} UNDER INVESTIGATION - ${COLLISION}`,
        `FIA STEWARDS: 10 SECOND TIME PENALTY FOR CAR 21 (QUI) - ${COLLISION}`,
        `FIA STEWARDS: PENALTY SERVED - 10 SECOND TIME PENALTY FOR CAR 21 (QUI) - ${COLLISION}`,
      ],
      ['8 21: Noted, Under investigation, 10 sec penalty, Penalty served'],
    ],
    [
      'another offence of the same car is another incident',
      [
        `${ALONE} NOTED - ${SPEEDING}`,
        `${ALONE} NOTED - UNSAFE RELEASE`,
        `FIA STEWARDS: ${ALONE} NO FURTHER ACTION - ${SPEEDING}`,
      ],
      ['8: Noted', '8: Noted, No further action'],
    ],
    [
      'a repeated offence takes the new penalty, and the old one is served for the first',
      [
        `${ALONE} NOTED - ${SPEEDING}`,
        `FIA STEWARDS: 5 SECOND TIME PENALTY FOR CAR 8 (VAR) - ${SPEEDING}`,
        `${ALONE} NOTED - ${SPEEDING}`,
        `FIA STEWARDS: DRIVE THROUGH PENALTY FOR CAR 8 (VAR) - ${SPEEDING}`,
        `FIA STEWARDS: PENALTY SERVED - 5 SECOND TIME PENALTY FOR CAR 8 (VAR) - ${SPEEDING}`,
      ],
      ['8: Noted, Drive-through', '8: Noted, 5 sec penalty, Penalty served'],
    ],
    [
      'the turn tells two like incidents apart',
      [
        `LAP 2 TURN 4 ${PAIR} NOTED - ${COLLISION}`,
        `TURN 7 ${PAIR} NOTED - ${COLLISION}`,
        `FIA STEWARDS: LAP 2 TURN 4 ${PAIR} REVIEWED NO FURTHER INVESTIGATION - ${COLLISION}`,
      ],
      ['8 21: Noted', '8 21: Noted, No further investigation'],
    ],
    [
      'an update joins although its time and its dash differ',
      [
        `${ALONE} NOTED - IGNORING INSTRUCTIONS – ESCAPE ROAD (15:04:11)`,
        `UPDATE: ${ALONE} NOTED - IGNORING INSTRUCTIONS - ESCAPE ROAD (15:04:19)`,
      ],
      ['8: Noted, Noted'],
    ],
    [
      'an offence that sounds like another kind of message is still an incident',
      [
        'FIA STEWARDS: Q1 INCIDENT INVOLVING CARS 8 (VAR), 21 (QUI) AND 1 (MAA) NOTED - USE OF DRS',
        'DRS ENABLED',
        'FIA STEWARDS: Q1 INCIDENT INVOLVING CAR 1 (MAA) WILL BE INVESTIGATED AFTER THE SESSION - USE OF DRS',
      ],
      ['8 21 1: Noted, To be investigated'],
    ],
    [
      'a message without cars joins only the incident at its place',
      [
        'LAP 1 TURN 1 INCIDENT NOTED',
        `TURN 4 ${PAIR} NOTED`,
        'FIA STEWARDS: LAP 1 TURN 1 INCIDENT REVIEWED NO FURTHER INVESTIGATION',
        'FIA STEWARDS: TURN 9 INCIDENT UNDER INVESTIGATION',
      ],
      [': Under investigation', '8 21: Noted', ': Noted, No further investigation'],
    ],
    [
      "what can't be linked stands alone",
      [
        `${PAIR} NOTED - ${COLLISION}`,
        `FIA STEWARDS: 10 SECOND STOP/GO PENALTY FOR CAR 1 (MAA) - ${COLLISION}`,
        'FIA STEWARDS: ALL TEAM MANAGERS TO REPORT',
      ],
      [': Stewards', '1: 10 sec stop-and-go', '8 21: Noted'],
    ],
  ])('%s', (_name, texts, expected) => {
    // Gives "8 21: Noted, Under investigation". An incident without cars starts with the colon.
    const entries = getIncidents(toMessages(texts)).map(
      ({ driverNumbers, steps }) =>
        `${driverNumbers.join(' ')}: ${steps.map(({ label }) => label).join(', ')}`,
    )
    expect(entries).toEqual(expected)
  })
})

describe('track limits', () => {
  // The clock time at the end follows the lap number directly, as a check that it is mistaken for
  // neither the lap nor the lap time.
  const deleted = (car: string, time: string, turn: number, lap: number) =>
    `CAR ${car} TIME ${time} DELETED - TRACK LIMITS AT TURN ${turn} LAP ${lap} 20:07:17`

  // Laps 11 and 9 of car 21 arrive in that order and are expected as 9, 11. In the reinstatement
  // case, the time 1:40.294 removes both of car 8's deletions on lap 3, but neither its 1:39.500
  // nor the equal time of car 21. The two cars are then level at one deletion each, and keep the
  // order of their first standing deletions.
  test.each<[name: string, texts: string[], expected: string[]]>([
    [
      'the car with the most comes first, its laps in order',
      [
        deleted('8 (VAR)', '1:40.294', 2, 3),
        deleted('21 (QUI)', '1:39.001', 13, 11),
        'CAR 21 (QUI) LAP DELETED - TRACK LIMITS AT TURN 4 LAP 9 15:16:30 (PIT)',
        'BLACK AND WHITE FLAG FOR CAR 21 (QUI) - TRACK LIMITS',
      ],
      ['21 flag 9/4 11/13', '8 3/2'],
    ],
    [
      "other reasons don't count, and a deletion without details does",
      [
        'CAR 8 (VAR) TIME 1:40.294 DELETED - DOUBLE YELLOW AT TURN 2 LAP 3 20:07:17',
        'BLACK AND WHITE FLAG FOR CAR 8 (VAR) - MOVING UNDER BRAKING',
        'CAR 1 (MAA) TIME 1:38.100 DELETED - TRACK LIMITS',
      ],
      ['1 ?/?'],
    ],
    [
      "a reinstated lap is that car's alone, with all its offences",
      [
        deleted('8 (VAR)', '1:40.294', 2, 3),
        deleted('8 (VAR)', '1:40.294', 9, 3),
        deleted('8 (VAR)', '1:39.500', 9, 5),
        deleted('21 (QUI)', '1:40.294', 2, 4),
        'CAR 8 (VAR) TIME 1:40.294 WILL BE REINSTATED',
      ],
      ['8 5/9', '21 4/2'],
    ],
    [
      'a lap can be deleted again',
      [
        deleted('8 (VAR)', '1:40.294', 2, 3),
        'CAR 8 (VAR) TIME 1:40.294 WILL BE REINSTATED',
        deleted('8 (VAR)', '1:40.294', 2, 3),
      ],
      ['8 3/2'],
    ],
  ])('%s', (_name, texts, expected) => {
    // Writes a record as "21 flag 9/4 11/13": the car, the flag if shown, then lap/turn for each
    // deletion. A question mark stands for a detail that the message left out.
    const records = getTrackLimitsRecords(toMessages(texts)).map((record) =>
      [
        record.driverNumber,
        ...(record.hasWarningFlag ? ['flag'] : []),
        ...record.deletions.map(({ lap = '?', turn = '?' }) => `${lap}/${turn}`),
      ].join(' '),
    )
    // Comparing the whole list also checks the order of the cars, and that no others appear.
    expect(records).toEqual(expected)
  })
})
