/** Returns the date of tomorrow, with the current time. */
export const getTomorrow = () => new Date(Date.now() + 24 * 60 * 60 * 1000);
