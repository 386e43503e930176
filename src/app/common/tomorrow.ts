/** This time tomorrow. */
export const tomorrow = () => new Date(Date.now() + 24 * 60 * 60 * 1000);
