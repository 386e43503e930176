const twoDigits = (part: number) => String(part).padStart(2, '0');
const half = (moment: Date) => (moment.getHours() < 12 ? 'AM' : 'PM');

/** A time of day as the back office reads it, whatever the device's language: " 9:30:00 AM". */
export function clockText(time: Date | string): string {
  const moment = new Date(time);
  const hours = moment.getHours();
  const minutes = `${twoDigits(moment.getMinutes())}:${twoDigits(moment.getSeconds())}`;
  return ` ${hours % 12 || 12}:${minutes} ${half(moment)}`;
}

/** The same for those who read no seconds: " 09:30 AM". */
export function shortClockText(time: Date | string): string {
  const moment = new Date(time);
  return ` ${twoDigits(moment.getHours() % 12 || 12)}:${twoDigits(moment.getMinutes())} ${half(moment)}`;
}
