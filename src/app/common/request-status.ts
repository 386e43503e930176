import { OptionItem } from '../api/shared';

const statuses = (labels: readonly (readonly [string, string])[]) =>
  labels.map(([value, label]) => new OptionItem({ value, label }));

/** The department has sent it back, and waits for its correction. */
export const RETURNED = '266990000';

/** How far a request can be: by these the lists are filtered. */
export const RequestStatusOptions = {
  en: statuses([
    ['1', 'New'],
    [RETURNED, 'Awaiting Customer Updates'],
    ['266990010', 'Uploading Reports'],
    ['266990011', 'Pending Residency'],
    ['266990004', 'In Progress'],
    ['266990005', 'Under Execution'],
    ['2', 'Completed - Approved'],
    ['266990003', 'Rejected'],
  ]),
  ar: statuses([
    ['1', 'جديد'],
    [RETURNED, 'بإنتظار رد المتعامل'],
    ['266990010', 'بانتظار ارفاق التقارير'],
    ['266990011', 'بانتظار استكمال الإقامة'],
    ['266990004', 'قيد المعالجة'],
    ['266990005', 'قيد تنفيذ الطلب'],
    ['2', 'تمت الموافقة'],
    ['266990003', 'تم الرفض'],
  ]),
};
