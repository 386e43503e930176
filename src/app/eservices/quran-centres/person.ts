import { Condition, FilesOptions } from '../../forms/definition';

/** The form is filled for the person who is signed in. */
export const named: Condition = ({ known }) => Object.keys(known).length > 0;

/** A person adds what his account does not tell of him; nobody else can. */
export const unlessMissing =
  (key: string): Condition =>
  (state, model) =>
    !named(state, model) || key in state['known'];

export const scans: FilesOptions = { types: ['doc', 'docx', 'xls', 'xlsx', 'pdf', 'png', 'jpg'] };
export const photos: FilesOptions = { types: ['png', 'jpg', 'jpeg'] };
