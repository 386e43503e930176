/**
 * Option values of media types, kept as strings for comparison with route parameters and converted
 * type values.
 */
export const WEEKLY_REPORT = '266990001';
export const VIDEO = '266990003';
