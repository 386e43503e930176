import { OptionItem } from '../api/shared';

const createOptions = (labels: readonly (readonly [string, string])[]) =>
  labels.map(([value, label]) => new OptionItem({ value, label }));

/** Status code of a request that the department has returned to the applicant for a correction. */
export const RETURNED_FOR_CORRECTION = '266990000';

/** Whether a status in the list of requests means that the applicant can correct the request. */
export const isReturned = (statusInList?: OptionItem | null): boolean =>
  String(statusInList?.value) === RETURNED_FOR_CORRECTION;

/** The options of the status filter in request lists, by language. */
export const RequestStatusOptions = {
  en: createOptions([
    ['1', 'New'],
    [RETURNED_FOR_CORRECTION, 'Awaiting Customer Updates'],
    ['266990010', 'Uploading Reports'],
    ['266990011', 'Pending Residency'],
    ['266990004', 'In Progress'],
    ['266990005', 'Under Execution'],
    ['2', 'Completed - Approved'],
    ['266990003', 'Rejected'],
  ]),
  ar: createOptions([
    ['1', 'جديد'],
    [RETURNED_FOR_CORRECTION, 'بإنتظار رد المتعامل'],
    ['266990010', 'بانتظار ارفاق التقارير'],
    ['266990011', 'بانتظار استكمال الإقامة'],
    ['266990004', 'قيد المعالجة'],
    ['266990005', 'قيد تنفيذ الطلب'],
    ['2', 'تمت الموافقة'],
    ['266990003', 'تم الرفض'],
  ]),
};

/** Returns the label of a request that the department has returned to the applicant for a correction. */
export function getReturnedLabel(language: string | null): string {
  const options = RequestStatusOptions[language === 'en' ? 'en' : 'ar'];
  return options.find(({ value }) => value === RETURNED_FOR_CORRECTION)!.label!;
}
