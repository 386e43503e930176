import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { DocumentRecord, DocumentType, OptionItem } from '../api/shared';
import { AttachmentEntry, FormService } from './form.service';

const item = (value: string | number) => new OptionItem({ value, label: String(value) });
const entry = (guid: string, uploaded?: boolean): AttachmentEntry => ({
  name: 'a.pdf',
  guid,
  downloadUrl: '',
  uploaded,
});

describe('FormService', () => {
  let service: FormService;
  beforeEach(() => {
    TestBed.configureTestingModule({ providers: [provideHttpClient()] });
    service = TestBed.inject(FormService);
  });

  it('finds a field by its key and sets its options and document type', () => {
    const inGroup = { key: 'city', props: { options: [] } };
    const fields = [
      { fieldGroup: [{ fieldGroup: [inGroup] }] },
      { key: 'city' },
      { key: 'address', fieldGroup: [{ key: 'street' }] },
    ];
    expect(service.getField('city', fields)).toBe(inGroup);
    expect(service.getField('address', fields)).toBe(fields[2]);
    expect(service.getField('street', fields)).toBeUndefined();

    service.setDropdownValue(fields, 'city', [item(1)]);
    service.setDropdownValue(fields, 'none', [item(2)]);
    expect(inGroup.props.options).toEqual([item(1)]);

    const kinds = [
      new DocumentType({ documentConfigurationInternalName: 'other', documentConfigurationId: '1' }),
      new DocumentType({ documentConfigurationInternalName: 'city', documentConfigurationId: '2' }),
    ];
    expect(service.setFileUploadAttachmentConfigValues(fields, ['none', 'other', 'city'], kinds)).toBe(fields);
    expect(inGroup.props).toMatchObject({ documentConfigurationId: '2' });
  });

  it.each([
    ['all attachment fields have their files', ['a', 'b'], { a: [entry('1')], b: [] }, [], true],
    ['the files of a required field are missing', ['a', 'b'], { a: [] }, [], false],
    ['the files of an optional field are missing', ['a', 'b'], { a: [] }, ['b'], true],
    ['an upload is still running', ['a', 'b'], { a: [entry('1'), entry('')], b: [] }, ['a'], false],
    ['there are no attachment fields', [], {}, [], false],
  ])('validates attachments when %s', (_, keys, model, optional, isComplete) =>
    expect(service.validateAttachments(keys, model, optional)).toBe(isComplete),
  );

  it('separates new documents from the documents of earlier requests', () => {
    const entries = [entry('1', false), entry('2', true), entry('3')];
    const expDate = new Date('2030-01-01T08:00:00Z');
    const stored = new DocumentRecord({ id: '4', fileName: 'b.pdf', downloadUrl: 'b', expDate });
    service.setAttachemnts([stored], entries, true);
    service.setAttachemnts(undefined, entries, true);
    expect(entries.at(-1)).toEqual({ name: 'b.pdf', guid: '4', downloadUrl: 'b', expDate, uploaded: true });
    expect(service.getAttachmentsToUpload(entries)).toEqual(['1']);
    expect(service.getPreviousAttachmentsToUpload(entries)).toEqual(['2', '4']);
    expect(service.getAttachmentsToUpload(undefined)).toEqual([]);
  });

  it('converts dates and options for the API', () => {
    expect(service.setDateValue('2026-03-05T20:30:15')).toEqual(new Date('2026-03-05T08:00:00Z'));
    const days = [item(1)];
    const record = { purpose: item(266990004), nationality: item('x'), days, none: null, zero: item(0) };
    expect(service.getIdsFromParentObject(record, ['nationality'])).toEqual({
      purpose: 266990004,
      nationality: item('x'),
      days,
      none: null,
      zero: 0,
    });
  });
});
