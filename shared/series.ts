import { ColorCustomizationType } from './config/colorCustomizations.ts'

/** The racing series as the streaming catalogue writes them. */
export enum Series {
  FORMULA_1 = 'FORMULA 1',
  FORMULA_2 = 'FORMULA 2',
  FORMULA_3 = 'FORMULA 3',
  F1_ACADEMY = 'F1 ACADEMY',
  W_SERIES = 'W SERIES',
  PSC = 'PORSCHE',
}

/** The series whose badge each colour customisation recolours. */
export const racingSeriesColorCustomizations: Partial<Record<ColorCustomizationType, Series>> = {
  [ColorCustomizationType.FORMULA_1]: Series.FORMULA_1,
  [ColorCustomizationType.FORMULA_2]: Series.FORMULA_2,
  [ColorCustomizationType.FORMULA_3]: Series.FORMULA_3,
  [ColorCustomizationType.F1_ACADEMY]: Series.F1_ACADEMY,
  [ColorCustomizationType.PORSCHE]: Series.PSC,
}
