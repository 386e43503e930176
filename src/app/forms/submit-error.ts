import { FormDefinition, FormField, getDataFields } from './form-definition';

/** Error that blocks the submit of a form, although all of its fields are valid. */
export interface SubmitError {
  /** Translation key of the message. */
  messageKey: string;
  /** Field in which the user can correct the error. */
  field?: Pick<FormField, 'id'>;
}

/** Prepares the files of a form for the submit. This repeats failed uploads. */
export function prepareFiles(fields: FormDefinition) {
  for (const { hide, props } of getDataFields(fields)) if (!hide) props.prepareFiles?.();
}

/** Returns an error if a file is rejected or not uploaded yet. */
export function findFileError(fields: FormDefinition): SubmitError | undefined {
  for (const field of getDataFields(fields)) {
    const messageKey = field.hide ? undefined : field.props.getFileError?.();
    if (messageKey) return { messageKey, field };
  }
  return undefined;
}
