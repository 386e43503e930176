import { OptionItem } from '../../../api/shared';

/**
 * Number of Quran copies in one size: 0 at first, then the text that the user enters. The size may be missing in a
 * stored request.
 */
export interface CopiesPerSize {
  size?: OptionItem;
  numberOfCopies: number | string;
}

export const hasValidCount = ({ numberOfCopies }: CopiesPerSize) => /^\d+$/.test(String(numberOfCopies));

export const getTotalCopies = (rows: CopiesPerSize[]) =>
  rows.filter(hasValidCount).reduce((total, { numberOfCopies }) => total + Number(numberOfCopies), 0);
