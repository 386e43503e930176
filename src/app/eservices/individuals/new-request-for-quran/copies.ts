import { OptionItem } from '../../../api/shared';

/** The copies of one size: 0 at first, then the text as it is typed. A stored request may have lost the size. */
export interface Copies {
  size?: OptionItem;
  numberOfCopies: number | string;
}

/** What is wrong with a number of copies: the name of its text below "forms.validations". */
export function faultOf({ numberOfCopies }: Copies) {
  if (/[\u0600-\u06FF]/.test(String(numberOfCopies))) return 'arabicNumebrsValidations';
  return /^\d+$/.test(String(numberOfCopies)) ? undefined : 'numberOnlyValidation';
}

export const totalOf = (rows: Copies[]) =>
  rows.filter((row) => !faultOf(row)).reduce((total, { numberOfCopies }) => total + Number(numberOfCopies), 0);
