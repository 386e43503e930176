import type { RecordBase } from '../src/app/api/core';
import type { LocalizedText } from './text';

/** The result of an operation that downloads a file. */
export interface FileResult {
  fileName: string;
  content: Buffer;
}

/** The data from which the API creates a record. All properties are optional. */
export type RecordData<T> = { [K in Exclude<keyof T, keyof RecordBase>]?: ResultData<T[K]> };

/**
 * The result that a handler may return for an API type. `serialize()` completes it: texts can have both languages,
 * options can be values, and documents can be IDs.
 */
export type ResultData<T> = T extends RecordBase
  ? RecordData<T> | string | number
  : T extends { data: Blob }
    ? FileResult
    : T extends Date
      ? Date | string
      : T extends string
        ? T | LocalizedText
        : T extends (infer Item)[]
          ? ResultData<Item>[]
          : T extends object
            ? { [K in keyof T]: ResultData<T[K]> } | string[]
            : T;
