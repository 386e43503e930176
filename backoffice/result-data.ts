import type { RecordBase } from '../src/app/api/core';
import type { LocalizedText } from './text';

/** A file that a handler returns as the response of a download. */
export interface FileResult {
  fileName: string;
  content: Buffer;
}

/** The data from which `serialize()` creates a record of the class `T`. All properties are optional. */
export type RecordData<T> = { [K in Exclude<keyof T, keyof RecordBase>]?: ResultData<T[K]> };

/**
 * The data that an API handler returns for a result of the type `T`. `serialize()` adds the rest, for example the
 * labels of options.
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
