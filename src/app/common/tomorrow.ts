/** This time tomorrow. */
export const tomorrow = () => new Date(new Date().setDate(new Date().getDate() + 1));
