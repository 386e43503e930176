import { identifier, t, type Text } from '../text';

/** The kinds of attachment that an entity asks for, by internal name: the key of the file field that collects them. */
export const fileKinds: Record<string, Record<string, Text>> = {
  account: { organizationauthority: t('خطاب تفويض الجهة', 'Entity authorization') },
};

/** The certificate or permit that the department issues. */
export const issuedKind = 'permitdocument';

const names: Record<string, Text> = {
  [issuedKind]: t('الشهادة', 'Certificate'),
  otherdocument: t('مستند آخر', 'Other document'),
};

const kind = (entity: string, internalName: string, name: Text) => ({
  documentConfigurationId: identifier('documentconfiguration', entity, internalName),
  documentConfigurationName: name,
  documentConfigurationInternalName: internalName,
});

export const kindsOf = (entity: string) =>
  Object.entries({ ...fileKinds[entity], ...(entity === 'account' ? {} : { [issuedKind]: names[issuedKind] }) }).map(
    ([internalName, name]) => kind(entity, internalName, name),
  );

export const allKinds = () => Object.keys(fileKinds).flatMap(kindsOf);

export const kindByName = (internalName: string) =>
  allKinds().find((one) => one.documentConfigurationInternalName === internalName) ??
  kind('', internalName, names[internalName] ?? names['otherdocument']);
