/*
 * Runs the attachment field in a real form with faked HTTP calls, and checks which files enter the
 * form value, what is sent and what blocks a submit. A test renders the field, selects files,
 * catches each upload request by file name, settles it with success or failure, and then reads the
 * model or the rows. Document IDs passed to a submit check stay in a module-level set of the field
 * code, so they carry over from one test to the next.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting, TestRequest } from '@angular/common/http/testing';
import { Component, signal } from '@angular/core';
import { ComponentFixture, TestBed } from '@angular/core/testing';
import { FormGroup } from '@angular/forms';
import { provideTranslateService } from '@ngx-translate/core';
import { createUaeDate, getUaeDateParts } from '../../api/core/uae-time';
import { CommonService } from '../../common/common.service';
import { files, FormDefinition, Model } from '../form-definition';
import { FormFieldsModule } from '../form-fields.module';
import { AttachmentEntry } from '../form.service';
import { findFileError, prepareFiles } from '../submit-error';
import { ModalService } from '../../common/page/modal.service';
import { formatFileSize } from './file-date-field.component';

/**
 * The `entityName` given here ends up in the URLs of the API calls, where the tests look for it.
 */
@Component({
  imports: [FormFieldsModule],
  template: `<app-form [form]="form" [fields]="fields()" [model]="model()" [state]="{ entityName: 'qz_request' }" />`,
})
class Page {
  readonly form = new FormGroup({});
  readonly fields = signal<FormDefinition>([]);
  readonly model = signal<Model>({});
}

/**
 * Must stay equal to the size limit inside the field code, which is not exported. The tests use it
 * for the largest accepted file.
 */
const LIMIT = 4 * 1024 * 1024;
/**
 * The content is the file name, so 'a.pdf' has 5 bytes unless a size is given. A given size hides
 * the real one, which avoids creating megabytes of data.
 */
const createFile = (name: string, size?: number) => {
  const file = new File([name], name, { type: 'application/pdf' });
  return size === undefined ? file : Object.defineProperty(file, 'size', { value: size });
};

describe('Attachment field', () => {
  const common = { showMessageBar: vi.fn(), downloadFile: vi.fn() };
  const modals = { open: vi.fn() };
  let fixture: ComponentFixture<Page>;
  let http: HttpTestingController;

  const renderField = async (field: FormDefinition[number], entries?: AttachmentEntry[]) => {
    // The mocks are shared by all tests, so calls from an earlier test would break the "exactly
    // once" checks.
    vi.clearAllMocks();
    // No translations are provided, so texts appear as their keys, and the tests compare those
    // keys.
    TestBed.configureTestingModule({
      providers: [
        provideHttpClient(),
        provideHttpClientTesting(),
        provideTranslateService(),
        { provide: CommonService, useValue: common },
        { provide: ModalService, useValue: modals },
      ],
    });
    http = TestBed.inject(HttpTestingController);
    fixture = TestBed.createComponent(Page);
    fixture.autoDetectChanges();
    fixture.componentInstance.fields.set([field]);
    if (entries) fixture.componentInstance.model.set({ papers: entries });
    await fixture.whenStable();
  };

  // Reads the form model instead of the component, so files that wait for a date or were rejected
  // are not included.
  const entries = () => fixture.componentInstance.model()['papers'] as AttachmentEntry[];
  const names = () => entries().map(({ name }) => name);
  const rows = () => [...(fixture.nativeElement as HTMLElement).querySelectorAll('.velmo-file')];
  // Takes the first row whose text contains the name, with upper and lower case kept apart. A name
  // that is part of an earlier row's text would hit the wrong row.
  const clickIcon = async (icon: string, name: string) => {
    const row = rows().find(({ textContent }) => textContent.includes(name));
    row!.querySelector<HTMLElement>(`:is(button, ion-button):has([name="${icon}"])`)!.click();
    await fixture.whenStable();
  };
  const clickUpload = async () => {
    fixture.nativeElement.querySelector('app-file-date-field > ion-button').click();
    await fixture.whenStable();
  };
  // Puts the files on the input directly, because a test cannot fill the file dialog. The property
  // must be configurable, or a second selection in the same test would throw.
  const selectFiles = async (...chosen: File[]) => {
    const input = fixture.nativeElement.querySelector('input[type=file]');
    Object.defineProperty(input, 'files', { value: chosen, configurable: true });
    input.dispatchEvent(new Event('change'));
    await fixture.whenStable();
  };
  // `match()` also takes the found requests off the list of open ones, so each call is returned
  // only once.
  const findDocumentTypeCalls = () =>
    http.match(({ url }) => url.endsWith('/getdocumentconfiguration?entityLogicalName=qz_request'));
  /** Responds to the API calls that load the document type. */
  const respondWithDocumentType = () => {
    const documentType = { documentConfigurationId: 'k', documentConfigurationName: 'Paper' };
    // Flushing a cancelled request would throw.
    for (const request of findDocumentTypeCalls())
      if (!request.cancelled) request.flush([{ ...documentType, documentConfigurationInternalName: 'papers' }]);
  };
  /** Waits until the field has read a file and uploads it. Returns the upload request. */
  const waitForUpload = async (name: string) => {
    const sent: TestRequest[] = [];
    // The URL is checked first, because only upload bodies can be parsed as expected. Uploads of
    // other files stay open for a later call.
    const find = () => {
      respondWithDocumentType();
      return http.match(({ url, body }) => url.includes('/upload?') && JSON.parse(body).fileName === name);
    };
    // The type call starts only after the file has been read, and the upload only after the types
    // arrive, so each round answers the waiting type calls and searches again. `push()` returns
    // the new length, which is 1 once the upload is found.
    await expect.poll(() => sent.push(...find())).toBe(1);
    return sent[0];
  };
  const waitForRender = async () => {
    // The field handles a response in several promise steps. A timer runs after these, so the
    // entry is up to date before the wait for rendering.
    await new Promise((resolve) => setTimeout(resolve));
    await fixture.whenStable();
  };
  const completeUpload = async (request: TestRequest, id: string) => {
    // The name in the response differs on purpose: the entry must keep the name that the field
    // gave it.
    request.flush({ documentId: id, documentUrl: `/${id}`, fileName: 'another name.pdf' });
    await waitForRender();
  };
  const failUpload = async (request: TestRequest) => {
    request.flush('', { status: 500, statusText: 'Failed' });
    await waitForRender();
  };
  /** Prepares and checks the files like a submit. Returns the name of the error. */
  const checkUploads = () => {
    const fields = fixture.componentInstance.fields();
    // Must run before the check, like in a submit. It has side effects: it starts failed uploads
    // again and records the document IDs as submitted.
    prepareFiles(fields);
    return findFileError(fields)?.messageKey.split('.').at(-1);
  };

  it('blocks the submit until all valid files are uploaded and all rejected files are removed', async () => {
    await renderField(files('papers', 'Papers', { types: ['pdf', 'jpg'] }));
    expect(fixture.nativeElement.querySelector('input[type=file]').accept).toBe('.pdf,.jpg');
    // The limit itself is allowed and one byte more is not. The extension check ignores case, so
    // 'LARGEST.PDF' passes, while 'README' has no dot and counts as having the extension 'readme'.
    await selectFiles(
      createFile('a.pdf'),
      createFile('b.exe'),
      createFile('LARGEST.PDF', LIMIT),
      createFile('large.pdf', LIMIT + 1),
      createFile('README'),
      createFile('c.pdf'),
    );
    expect(names()).toEqual(['a.pdf', 'LARGEST.PDF', 'c.pdf']);
    // Rejected files are listed after the three accepted ones. Splitting at the key prefix
    // separates the file name, the reason and the hint.
    const rejectedRows = rows()
      .slice(3)
      .map((row) => row.textContent.split('forms.validations.').map((text) => text.trim()));
    expect(rejectedRows).toEqual([
      ['b.exe', 'invalidFileType', 'allowedFilesYouCanUpload pdf,jpg'],
      ['large.pdf', 'invalidFileSize', 'maxAttachmentSize 4 MB'],
      ['README', 'invalidFileType', 'allowedFilesYouCanUpload pdf,jpg'],
    ]);

    // All three requests are caught before one is answered. The answers then come in another
    // order, which shows that each ID reaches its own entry.
    const [first, second, third] = [
      await waitForUpload('a.pdf'),
      await waitForUpload('LARGEST.PDF'),
      await waitForUpload('c.pdf'),
    ];
    expect(first.request.url).toContain('objectType=qz_request');
    // Comparing the entries as a list also fixes the order of the keys. The unset expiry date and
    // file size disappear in the JSON.
    expect(Object.entries(JSON.parse(first.request.body))).toEqual([
      ['fileName', 'a.pdf'],
      ['description', 'Paper'],
      ['source', 'Portal'],
      ['configuration', { documentConfigurationId: 'k' }],
      ['fileContentBase64', `data:application/pdf;base64,${btoa('a.pdf')}`],
    ]);

    await completeUpload(third, '3');
    await failUpload(second);
    await completeUpload(first, '1');
    const storedEntries = JSON.parse(JSON.stringify(entries()));
    expect(storedEntries, 'JSON of the entries, without the file contents').toEqual([
      { name: 'a.pdf', guid: '1', downloadUrl: '/1', uploaded: false },
      { name: 'LARGEST.PDF', guid: '', downloadUrl: '', uploaded: false, failed: true },
      { name: 'c.pdf', guid: '3', downloadUrl: '/3', uploaded: false },
    ]);
    expect(common.showMessageBar).toHaveBeenCalledExactlyOnceWith('forms.validations.attachmentsTakesTime');

    // A rejected file blocks the submit until the user removes it.
    expect(checkUploads()).toBe('invalidFileType');
    // The check above has already started the failed upload again, so a new request is waiting
    // here, although the rejected files still blocked the submit.
    await failUpload(await waitForUpload('LARGEST.PDF'));
    for (const name of ['b.exe', 'large.pdf', 'README']) await clickIcon('close-outline', name);
    // With the rejected files gone, the upload without an ID is what blocks. This check repeats
    // that upload once more.
    expect(checkUploads()).toBe('errorMessageTitle');
    await completeUpload(await waitForUpload('LARGEST.PDF'), '2');
    expect(checkUploads()).toBeUndefined();
  });

  // The field repeats a failed type call once. One failure therefore still gives the type 'k',
  // while two make it upload with an empty type ID.
  it.each([
    ['with its type if the document types fail to load once', 1, 'k'],
    ['without a type if the document types fail to load twice', 2, ''],
  ])('uploads a file %s', async (_, failedCalls, documentConfigurationId) => {
    await renderField(files('papers', 'Papers'));
    await selectFiles(createFile('a.pdf'));
    for (let count = 0; count < failedCalls; count++) {
      let calls: TestRequest[] = [];
      await expect.poll(() => (calls = findDocumentTypeCalls())).toHaveLength(1);
      calls[0].error(new ProgressEvent('error'));
    }
    const { request } = await waitForUpload('a.pdf');
    expect(JSON.parse(request.body).configuration).toEqual({ documentConfigurationId });
  });

  it('renames an iPhone photo from jpeg to jpg', async () => {
    // The renaming applies only because the list has 'jpg' but not 'jpeg'. The renamed file must
    // keep its content and MIME type.
    await renderField(files('papers', 'Papers', { types: ['png', 'jpg'] }));
    await selectFiles(new File(['text'], 'IMG_0001.jpeg', { type: 'image/jpeg' }));
    const { request } = await waitForUpload('IMG_0001.jpg');
    expect(JSON.parse(request.body).fileContentBase64).toBe('data:image/jpeg;base64,dGV4dA==');
  });

  it('starts the interrupted uploads of a restored draft again', async () => {
    const entry = { guid: '', downloadUrl: '', uploaded: false };
    await renderField(files('papers', 'Papers'), [
      { ...entry, name: 'a.pdf', guid: '1', file: createFile('a.pdf') },
      { ...entry, name: 'b.pdf', file: createFile('b.pdf') },
    ]);
    // The first entry already has an ID, so only 'b.pdf' is uploaded. `verify()` at the end fails
    // if a request for 'a.pdf' is still open.
    expect(checkUploads()).toBe('errorMessageTitle');
    await completeUpload(await waitForUpload('b.pdf'), '2');
    expect([entries().map(({ guid }) => guid), checkUploads()]).toEqual([['1', '2'], undefined]);
    http.verify();
  });

  it.each([{}, { expiry: true }])(
    'gives photos with the same file name different names and button labels (field options: %o)',
    async (documentType) => {
      await renderField(files('papers', 'Photos', { types: ['jpg'], ...documentType }));
      await selectFiles(...[1, 2].map((lastModified) => new File([`${lastModified}`], 'image.jpg')));
      // With expiry dates, the selected files are not in the value yet, so nothing is uploaded and
      // the labels come from the waiting rows.
      for (const { guid, name } of entries() ?? []) if (!guid) await completeUpload(await waitForUpload(name), name);
      const buttons = rows().flatMap((row) => [...row.querySelectorAll(':is(button, ion-button)')]);
      // Ionic renders the native button inside the shadow root of `ion-button`, so the label is
      // read there. Plain buttons carry it themselves.
      const labels = buttons.map((one) => (one.shadowRoot?.querySelector('button') ?? one).ariaLabel);
      expect(new Set(labels).size).toBe(4);
      expect(labels.at(-1)).toBe('forms.buttons.delete.title image (2).jpg – Photos');
    },
  );

  it('deletes a removed file in the back office only if no request can contain it', async () => {
    await renderField(files('papers', 'Papers'), [{ name: 'stored.pdf', guid: '1', downloadUrl: '', uploaded: false }]);
    const upload = async (name: string) => {
      await selectFiles(createFile(name));
      // Uses the file name as the document ID, because IDs such as '1' may already count as
      // submitted from earlier tests, and then no deletion would be sent.
      await completeUpload(await waitForUpload(name), name);
    };
    await upload('submitted.pdf');
    // A submit can succeed, even if its response is lost.
    expect(checkUploads()).toBeUndefined();
    await upload('new.pdf');
    await selectFiles(createFile('uploading.pdf'));
    const runningUpload = await waitForUpload('uploading.pdf');
    for (const name of ['stored.pdf', 'submitted.pdf']) await clickIcon('trash-outline', name);
    // Neither removal may send a deletion: 'stored.pdf' has no `file`, and 'submitted.pdf' was
    // part of a submit check. The running upload is already matched, so it does not count as open.
    http.verify();
    await clickIcon('trash-outline', 'new.pdf');
    http.expectOne(({ url }) => url.endsWith('/delete?documentId=new.pdf'));
    // An upload that ends after the removals must update the current value and not bring back the
    // removed files.
    await completeUpload(runningUpload, '2');
    expect(names()).toEqual(['uploading.pdf']);
  });

  it('accepts only one file if multiple is false', async () => {
    await renderField(files('papers', 'Papers', { multiple: false }));
    await selectFiles(createFile('a.pdf'), createFile('b.pdf'));
    expect(names()).toEqual(['a.pdf']);
    expect(common.showMessageBar).toHaveBeenCalledExactlyOnceWith('forms.validations.maxFileLimit');
  });

  it.each([{ multiple: false }, { expiry: true }])(
    'replaces a failed upload when the user selects a file again (field options: %o)',
    async (documentType) => {
      await renderField(files('papers', 'Papers', documentType));
      modals.open.mockResolvedValue({ data: createUaeDate(2030, 11, 24) });
      const send = async (lastModified: number) => {
        // Both selections have the same name and size, which is what makes them the same file for
        // the field. The differing `lastModified` must not matter.
        await selectFiles(new File([documentType.expiry ? 'text' : `${lastModified}`], 'a.pdf', { lastModified }));
        if (!documentType.expiry) return;
        await clickIcon('calendar-outline', 'a.pdf');
        await clickUpload();
      };
      await send(1);
      await failUpload(await waitForUpload('a.pdf'));
      await send(2);
      await completeUpload(await waitForUpload('a.pdf'), '2');
      // The failed entry is removed before the new name is chosen, so the file is not called 'a
      // (2).pdf'.
      expect(entries().map(({ name, guid }) => [name, guid])).toEqual([['a.pdf', '2']]);
    },
  );

  it('shows only the files of the edited list row, even if another row has a file with the same name', async () => {
    await renderField(files('papers', 'Papers', { expiry: true }));
    modals.open.mockResolvedValue({ data: createUaeDate(2030, 11, 1) });
    const [own, another] = ['own', 'another'].map((text) => new File([text], 'cv.pdf'));
    const send = async (file: File, name: string) => {
      await selectFiles(file);
      await clickIcon('calendar-outline', name);
      await clickUpload();
      await completeUpload(await waitForUpload(name), file === own ? '1' : '2');
      return entries();
    };
    const turnTo = async (row: AttachmentEntry[]) => {
      // The reset event makes the field drop files that it shows outside its value. Setting the
      // value alone would not do that.
      fixture.componentInstance.form.get('papers')!.reset(row);
      await fixture.whenStable();
    };
    const former = await send(own, 'cv.pdf');
    await turnTo([]);
    await send(another, 'cv.pdf');
    // One file waits for a date and one is rejected. Neither is in the value, so both must vanish
    // with the change of row.
    await selectFiles(createFile('waiting.pdf'), createFile('refused.exe'));
    await turnTo(former);
    expect(rows()).toHaveLength(1);
    // The name is already used in this row, so the file gets a number. In the empty row before, it
    // kept its own name.
    await send(another, 'cv (2).pdf');
    expect(entries().map(({ guid }) => guid)).toEqual(['1', '2']);
  });

  it('uploads files only when each has an expiry date', async () => {
    await renderField(files('papers', 'Papers', { expiry: true }));
    await selectFiles(createFile('a.pdf'), createFile('b.pdf'), createFile('c.pdf'), createFile('d.exe'));
    expect(document.activeElement!.ariaLabel).toMatch(/expiryDate a.pdf – Papers$/);
    await clickIcon('trash-outline', 'b.pdf');
    expect(rows().map((row) => row.querySelector('bdi')!.textContent)).toEqual(['a.pdf', 'c.pdf', 'd.exe']);

    for (const [name, day] of [
      ['a.pdf', 24],
      ['c.pdf', 25],
    ] as const) {
      // At this point at least one file has no date: both in the first round, 'c.pdf' in the
      // second. The click must then upload nothing, not even the file that is ready.
      await clickUpload();
      expect(entries()).toEqual([]);
      modals.open.mockResolvedValue({ data: createUaeDate(2030, 11, day) });
      await clickIcon('calendar-outline', name);
    }
    await clickUpload();
    const [first, second] = [await waitForUpload('a.pdf'), await waitForUpload('c.pdf')];
    expect(Object.keys(JSON.parse(first.request.body))).toEqual([
      ...['fileName', 'expDate', 'description', 'fileSize', 'source', 'configuration', 'fileContentBase64'],
    ]);
    expect(JSON.parse(first.request.body)).toMatchObject({
      expDate: createUaeDate(2030, 11, 24).toISOString(),
      fileSize: '5 Bytes',
    });
    await completeUpload(second, '2');
    await completeUpload(first, '1');
    // Reads the day in UAE time, so the result does not depend on the time zone of the machine.
    expect(entries().map(({ name, guid, expDate }) => [name, guid, getUaeDateParts(expDate!).day])).toEqual([
      ['a.pdf', '1', 24],
      ['c.pdf', '2', 25],
    ]);
  });

  it.each([false, true])('marks expired documents unless the field is disabled: disabled = %s', async (disabled) => {
    // Covers a date of today, which still counts as valid, a past date and a missing date.
    const papers = [new Date(), createUaeDate(2020, 0), undefined].map((expDate, index) => {
      return { name: `${index}.pdf`, guid: `${index}`, downloadUrl: '', expDate };
    });
    await renderField(files('papers', 'Papers', { disabled }), papers);
    expect(rows().map((row) => row.matches('.is-failed'))).toEqual([false, !disabled, false]);
  });

  // Covers the unit borders: 1023 stays in bytes, 1536 / 1024 gives 1.5 KB, and whole megabytes
  // keep one decimal.
  it.each([
    [0, 'n/a'],
    [1023, '1023 Bytes'],
    [1536, '1.5 KB'],
    [LIMIT, '4.0 MB'],
  ])('formats a file size of %i bytes as "%s"', (bytes, text) => expect(formatFileSize(bytes)).toBe(text));
});
