/** Returns the current time of tomorrow. */
export const getTomorrow = () => new Date(Date.now() + 24 * 60 * 60 * 1000);
