import { OptionItem } from '../../../api/shared';

/** The copies of one size: 0 at first, then the text as it is typed. A stored request may have lost the size. */
export interface Copies {
  size?: OptionItem;
  numberOfCopies: number | string;
}

export const isCount = ({ numberOfCopies }: Copies) => /^\d+$/.test(String(numberOfCopies));

export const totalOf = (rows: Copies[]) =>
  rows.filter(isCount).reduce((total, { numberOfCopies }) => total + Number(numberOfCopies), 0);
