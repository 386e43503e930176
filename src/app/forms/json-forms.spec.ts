import { globSync, readFileSync } from 'node:fs';

interface JsonField {
  props?: object;
  fieldGroup?: JsonField[];
}

const getPropertyNames = ({ props = {}, fieldGroup = [] }: JsonField): string[] => [
  ...Object.keys(props),
  ...fieldGroup.flatMap(getPropertyNames),
];

/** Returns the names of all field properties that the form components read, such as "label" for `props.label`. */
function findPropertiesInCode(): Set<string> {
  const code = globSync('src/app/forms/**/!(*.spec|form-definition).ts').map((path) => readFileSync(path, 'utf8'));
  const accesses = code.join().matchAll(/\bprops(?:\(\))?[!?]*(?:\.|\??\.?\[')(\w+)/g);
  const destructurings = code.join().matchAll(/\{([^{}]*)\} = (?:this\.|field\.)?props\b/g);
  return new Set([
    ...[...accesses].map(([, name]) => name),
    ...[...destructurings].flatMap(([, names]) => names.match(/\w+/g) ?? []),
  ]);
}

describe('Forms in JSON files', () => {
  // The compiler does not check JSON files, so a wrong property would have no effect.
  it.each(globSync('public/assets/forms/*.json'))('%s uses only properties that a form component reads', (path) => {
    const form: JsonField[] = JSON.parse(readFileSync(path, 'utf8'));
    const knownProperties = findPropertiesInCode();
    const unknownProperties = form.flatMap(getPropertyNames).filter((name) => !knownProperties.has(name));
    expect(unknownProperties).toEqual([]);
  });
});
