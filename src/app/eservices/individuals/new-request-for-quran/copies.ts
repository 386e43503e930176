import { OptionItem } from '../../../api/shared';

/** Number of Quran copies that the user requests in one size. */
export interface CopiesPerSize {
  size?: OptionItem;
  numberOfCopies: number | string;
}

export const hasValidCount = ({ numberOfCopies }: CopiesPerSize) => /^\d+$/.test(String(numberOfCopies));

export const getTotalCopies = (rows: CopiesPerSize[]) =>
  rows.filter(hasValidCount).reduce((total, { numberOfCopies }) => total + Number(numberOfCopies), 0);
