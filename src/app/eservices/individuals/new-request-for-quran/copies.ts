import { OptionItem } from '../../../api/shared';

/** The copies of one size: 0 at first, then the text as it is typed. A stored request may have lost the size. */
export interface CopiesPerSize {
  size?: OptionItem;
  numberOfCopies: number | string;
}

export const hasValidCount = ({ numberOfCopies }: CopiesPerSize) => /^\d+$/.test(String(numberOfCopies));

export const getTotalCopies = (rows: CopiesPerSize[]) =>
  rows.filter(hasValidCount).reduce((total, { numberOfCopies }) => total + Number(numberOfCopies), 0);
