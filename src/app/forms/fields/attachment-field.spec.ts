import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting, TestRequest } from '@angular/common/http/testing';
import { Component, signal } from '@angular/core';
import { ComponentFixture, TestBed } from '@angular/core/testing';
import { FormGroup } from '@angular/forms';
import { provideTranslateService } from '@ngx-translate/core';
import { firstValueFrom, Observable } from 'rxjs';
import { momentOf, partsOf } from '../../api/core/clock';
import { CommonService } from '../../common/common.service';
import { DialogService } from '../../common/dialog/dialog.service';
import { AppLocation } from '../../common/navigation/app-location';
import { Definition, files, keepFiles, Model } from '../definition';
import { FormFieldsModule } from '../form-fields.module';
import { AttachmentEntry } from '../form.service';
import { SheetsService } from '../sheets/sheets.service';
import { sizeText } from './file-date-field.component';

@Component({
  imports: [FormFieldsModule],
  template: `<app-form [form]="form" [fields]="fields()" [model]="model()" [state]="{ entityName: 'qz_request' }" />`,
})
class Page {
  readonly form = new FormGroup({});
  readonly fields = signal<Definition>([]);
  readonly model = signal<Model>({});
}

const LIMIT = 4 * 1024 * 1024;
const fileOf = (name: string, size?: number) => {
  const file = new File([name], name, { type: 'application/pdf' });
  return size === undefined ? file : Object.defineProperty(file, 'size', { value: size });
};

describe('Attachment fields', () => {
  const send = (call: Observable<unknown>) => firstValueFrom(call).catch(() => undefined);
  const common = { send: vi.fn(send), showMessageBar: vi.fn(), downloadFile: vi.fn() };
  const dialogs = { error: vi.fn() };
  const sheets = { chooseDate: vi.fn() };
  const read = FileReader.prototype.readAsDataURL;
  /** How many files are being read. */
  let reading = 0;
  let fixture: ComponentFixture<Page>;
  let http: HttpTestingController;

  const open = async (field: Definition[number], entries?: AttachmentEntry[]) => {
    vi.clearAllMocks();
    TestBed.configureTestingModule({
      providers: [
        provideHttpClient(),
        provideHttpClientTesting(),
        provideTranslateService(),
        { provide: CommonService, useValue: common },
        { provide: DialogService, useValue: dialogs },
        { provide: SheetsService, useValue: sheets },
      ],
    });
    http = TestBed.inject(HttpTestingController);
    fixture = TestBed.createComponent(Page);
    fixture.autoDetectChanges();
    fixture.componentInstance.fields.set([field]);
    if (entries) fixture.componentInstance.model.set({ papers: entries });
    await fixture.whenStable();
    tellKind();
  };

  const entries = () => fixture.componentInstance.model()['papers'] as AttachmentEntry[];
  const names = () => entries().map(({ name }) => name);
  const rows = () => [...(fixture.nativeElement as HTMLElement).querySelectorAll('.velmo-file')];
  const press = async (icon: string, name: string) => {
    const row = rows().find(({ textContent }) => textContent.includes(name));
    row!.querySelector<HTMLElement>(`:is(button, ion-button):has([name="${icon}"])`)!.click();
    await fixture.whenStable();
  };
  const pressUpload = async () => {
    fixture.nativeElement.querySelector('app-file-date-field > ion-button').click();
    await fixture.whenStable();
  };
  const choose = async (...chosen: File[]) => {
    const input = fixture.nativeElement.querySelector('input[type=file]');
    Object.defineProperty(input, 'files', { value: chosen, configurable: true });
    input.dispatchEvent(new Event('change'));
    // what has the size of another file is compared with it
    do await new Promise((resolve) => setTimeout(resolve));
    while (reading);
    await fixture.whenStable();
  };
  /** What the department calls the files. */
  const tellKind = () => {
    const kind = { documentConfigurationId: 'k', documentConfigurationName: 'Paper' };
    for (const question of http.match(({ url }) =>
      url.endsWith('/getdocumentconfiguration?entityLogicalName=qz_request'),
    ))
      if (!question.cancelled) question.flush([{ ...kind, documentConfigurationInternalName: 'papers' }]);
  };
  /** The upload of a file, once the file has been read. */
  const upload = async (name: string) => {
    const sent: TestRequest[] = [];
    const find = () => {
      tellKind();
      return http.match(({ url, body }) => url.includes('/upload?') && JSON.parse(body).fileName === name);
    };
    await expect.poll(() => sent.push(...find())).toBe(1);
    return sent[0];
  };
  const answer = async (request: TestRequest, id: string) => {
    request.flush({ documentId: id, documentUrl: `/${id}`, fileName: 'another name.pdf' });
    await fixture.whenStable();
  };

  const endDeletion = async (id: string, status: number) => {
    http.expectOne(({ url }) => url.endsWith(`/delete?documentId=${id}`)).flush('', { status, statusText: 'Ended' });
    await new Promise((resolve) => setTimeout(resolve));
  };

  beforeAll(() => {
    FileReader.prototype.readAsDataURL = function (file) {
      reading++;
      this.addEventListener('loadend', () => reading--);
      read.call(this, file);
    };
  });
  afterAll(() => void (FileReader.prototype.readAsDataURL = read));

  it('send the files that they take, each with its own answer, and name every other one', async () => {
    await open(files('papers', 'Papers', { types: ['pdf', 'jpg'] }));
    expect(fixture.nativeElement.querySelector('input[type=file]').accept).toBe('.pdf,.jpg');
    const a = fileOf('a.pdf');
    await choose(
      a,
      fileOf('b.exe'),
      fileOf('LARGEST.PDF', LIMIT),
      fileOf('large.pdf', LIMIT + 1),
      fileOf('README'),
      fileOf('c.pdf'),
    );
    expect(names()).toEqual(['a.pdf', 'LARGEST.PDF', 'c.pdf']);
    const refused = rows()
      .slice(3)
      .map((row) => row.textContent.split('forms.validations.').map((text) => text.trim()));
    expect(refused).toEqual([
      ['b.exe', 'invalidFileType', 'allowedFilesYouCanUpload pdf,jpg'],
      ['large.pdf', 'invalidFileSize', 'maxAttachmentSize 4 MB'],
      ['README', 'invalidFileType', 'allowedFilesYouCanUpload pdf,jpg'],
    ]);

    const [first, second, third] = [await upload('a.pdf'), await upload('LARGEST.PDF'), await upload('c.pdf')];
    expect(first.request.url).toContain('objectType=qz_request');
    expect(Object.entries(JSON.parse(first.request.body))).toEqual([
      ['fileName', 'a.pdf'],
      ['description', 'Paper'],
      ['source', 'Portal'],
      ['configuration', { documentConfigurationId: 'k' }],
      ['fileContentBase64', `data:application/pdf;base64,${btoa('a.pdf')}`],
    ]);

    await answer(third, '3');
    second.flush('', { status: 500, statusText: 'Failed' });
    await answer(first, '1');
    const written = JSON.parse(JSON.stringify(entries()));
    expect(written, 'without the files themselves').toEqual([
      { name: 'a.pdf', guid: '1', downloadUrl: '/1', uploaded: false },
      { name: 'LARGEST.PDF', guid: '', downloadUrl: '', uploaded: false, failed: true },
      { name: 'c.pdf', guid: '3', downloadUrl: '/3', uploaded: false },
    ]);
    expect(common.showMessageBar).toHaveBeenCalledExactlyOnceWith('forms.validations.attachmentsTakesTime');

    // whatever was refused stops the form until it is taken away
    const objection = () => fixture.componentInstance.fields()[0].props!.waits!()?.split('.').at(-1);
    await choose(a);
    expect([rows().length, objection()]).toEqual([6, 'invalidFileType']);
    for (const name of ['b.exe', 'large.pdf', 'README']) await press('close-outline', name);
    // what has failed goes once more, at the press and with the next file
    expect(objection()).toBe('errorMessageTitle');
    (await upload('LARGEST.PDF')).flush('', { status: 500, statusText: 'Failed' });
    await choose(fileOf('a.pdf', 7));
    await answer(await upload('LARGEST.PDF'), '2');
    expect([names(), objection()]).toEqual([['a.pdf', 'LARGEST.PDF', 'c.pdf', 'a (2).pdf'], 'errorMessageTitle']);
    await answer(await upload('a (2).pdf'), '4');
    expect(objection()).toBeUndefined();
    await press('trash-outline', 'a.pdf');
    await endDeletion('1', 204);
    expect(entries().map(({ guid }) => guid)).toEqual(['2', '3', '4']);
  });

  it('take the photos of an iPhone, once each', async () => {
    await open(files('papers', 'Papers', { types: ['png', 'jpg'] }));
    const photo = new File(['text'], 'IMG_0001.jpeg', { type: 'image/jpeg', lastModified: 1 });
    await choose(photo, new File(['text'], 'IMG_0001 (1).jpeg'));
    await choose(photo);
    expect(names()).toEqual(['IMG_0001.jpg']);
    const { request } = await upload('IMG_0001.jpg');
    expect(JSON.parse(request.body).fileContentBase64).toBe('data:image/jpeg;base64,dGV4dA==');
  });

  it.each([{}, { expiry: true }])('name each photo of a phone, which calls all of them alike: %o', async (kind) => {
    await open(files('papers', 'Photos', { types: ['jpg'], ...kind }));
    await choose(...[1, 2].map((lastModified) => new File([`${lastModified}`], 'image.jpg')));
    for (const { guid, name } of entries() ?? []) if (!guid) await answer(await upload(name), name);
    const buttons = rows().flatMap((row) => [...row.querySelectorAll(':is(button, ion-button)')]);
    const labels = buttons.map((one) => (one.shadowRoot?.querySelector('button') ?? one).ariaLabel);
    expect(new Set(labels).size).toBe(4);
    expect(labels.at(-1)).toBe('forms.buttons.delete.title image (2).jpg – Photos');
  });

  it('forget a file that is removed while it is being sent', async () => {
    await open(files('papers', 'Papers'));
    await choose(fileOf('a.pdf'), fileOf('b.pdf'));
    (await upload('a.pdf')).flush('', { status: 500, statusText: 'Failed' });
    await fixture.whenStable();
    const running = await upload('b.pdf');

    await press('trash-outline', 'b.pdf');
    expect(running.cancelled).toBe(true);
    expect(names()).toEqual(['a.pdf']);
    await press('trash-outline', 'a.pdf');
    expect(names()).toEqual([]);
    http.verify();

    // he has given it a better name
    await choose(new File(['a.pdf'], 'passport.pdf'));
    await answer(await upload('passport.pdf'), '1');
    expect(entries()[0].guid).toBe('1');
  });

  it('tell of a failure only on the page where the file was chosen', async () => {
    await open(files('papers', 'Papers'));
    await choose(fileOf('a.pdf'));
    const sent = await upload('a.pdf');
    const location = TestBed.inject(AppLocation);
    location.shown = { ...location.shown };
    sent.flush('', { status: 500, statusText: 'Failed' });
    await fixture.whenStable();
    expect(rows()[0].textContent).toContain('attachmentsTakesTime');
    expect(common.showMessageBar).not.toHaveBeenCalled();
  });

  it('delete a file that was chosen here, and only leave out what may be elsewhere', async () => {
    await open(files('papers', 'Papers'), [{ name: 'stored.pdf', guid: '1', downloadUrl: '', uploaded: false }]);
    const send = async (name: string) => {
      await choose(fileOf(name));
      await answer(await upload(name), name);
    };
    await send('sent.pdf');
    keepFiles(fixture.componentInstance.fields(), fixture.componentInstance.model());
    await send('own.pdf');

    for (const name of ['stored.pdf', 'sent.pdf']) await press('trash-outline', name);
    expect(common.send).not.toHaveBeenCalled();
    for (const status of [500, 204]) {
      await press('trash-outline', 'own.pdf');
      expect(names()).toEqual(['own.pdf']);
      await endDeletion('own.pdf', status);
    }
    expect(names()).toEqual([]);
    expect(dialogs.error).toHaveBeenCalledOnce();
  });

  it('take one file only where the field says so', async () => {
    await open(files('papers', 'Papers', { multiple: false }));
    await choose(fileOf('a.pdf'), fileOf('b.pdf'));
    expect(names()).toEqual(['a.pdf']);
    expect(common.showMessageBar).toHaveBeenCalledExactlyOnceWith('forms.validations.maxFileLimit');
  });

  it.each([{ multiple: false }, { expiry: true }])(
    'replace a file that failed when it is chosen again, or the only one: %o',
    async (kind) => {
      await open(files('papers', 'Papers', kind));
      sheets.chooseDate.mockResolvedValue(momentOf(2030, 11, 24));
      const send = async (lastModified: number) => {
        await choose(new File([kind.expiry ? 'text' : `${lastModified}`], 'a.pdf', { lastModified }));
        if (!kind.expiry) return;
        await press('calendar-outline', 'a.pdf');
        await pressUpload();
      };
      await send(1);
      (await upload('a.pdf')).flush('', { status: 500, statusText: 'Failed' });
      await fixture.whenStable();
      await send(2);
      await answer(await upload('a.pdf'), '2');
      expect(entries().map(({ name, guid }) => [name, guid])).toEqual([['a.pdf', '2']]);
    },
  );

  it('take the same file with another date in the place of the former one', async () => {
    await open(files('papers', 'Papers', { expiry: true }));
    const send = async (day: number) => {
      sheets.chooseDate.mockResolvedValue(momentOf(2030, 11, day));
      await choose(new File(['text'], 'a.pdf', { lastModified: day }));
      await press('calendar-outline', 'a.pdf');
      await pressUpload();
    };
    await send(1);
    const first = await upload('a.pdf');
    await send(2);
    expect(first.cancelled).toBe(true);
    await answer(await upload('a.pdf'), '2');
    await send(2);
    await send(3);
    await endDeletion('2', 500);
    await answer(await upload('a.pdf'), '3');
    expect(entries().map(({ name, guid, expDate }) => [name, guid, partsOf(expDate!).day])).toEqual([
      ['a.pdf', '3', 3],
    ]);
    http.verify();
  });

  it('know the files of each row of a list, which may have one name', async () => {
    await open(files('papers', 'Papers', { expiry: true }));
    sheets.chooseDate.mockResolvedValue(momentOf(2030, 11, 1));
    const [own, another] = ['own', 'another'].map((text) => new File([text], 'cv.pdf'));
    const send = async (file: File, name: string) => {
      await choose(file);
      await press('calendar-outline', name);
      await pressUpload();
      await answer(await upload(name), file === own ? '1' : '2');
      return entries();
    };
    const turnTo = async (row: AttachmentEntry[]) => {
      fixture.componentInstance.form.get('papers')!.reset(row);
      await fixture.whenStable();
    };
    const former = await send(own, 'cv.pdf');
    await turnTo([]);
    await send(another, 'cv.pdf');
    await choose(fileOf('waiting.pdf'), fileOf('refused.exe'));
    await turnTo(former);
    expect(rows()).toHaveLength(1);
    await send(another, 'cv (2).pdf');
    expect(entries().map(({ guid }) => guid)).toEqual(['1', '2']);
  });

  it('send files with an expiry date once all of them have one', async () => {
    await open(files('papers', 'Papers', { expiry: true }));
    await choose(fileOf('a.pdf'), fileOf('b.pdf'), fileOf('c.pdf'), fileOf('d.exe'));
    expect(document.activeElement!.ariaLabel).toMatch(/expiryDate a.pdf – Papers$/);
    await press('trash-outline', 'b.pdf');
    expect(rows().map((row) => row.querySelector('bdi')!.textContent)).toEqual(['a.pdf', 'c.pdf', 'd.exe']);

    for (const [name, day] of [
      ['a.pdf', 24],
      ['c.pdf', 25],
    ] as const) {
      await pressUpload();
      expect(entries()).toEqual([]);
      sheets.chooseDate.mockResolvedValue(momentOf(2030, 11, day));
      await press('calendar-outline', name);
    }
    await pressUpload();
    const [first, second] = [await upload('a.pdf'), await upload('c.pdf')];
    expect(Object.keys(JSON.parse(first.request.body))).toEqual([
      ...['fileName', 'expDate', 'description', 'fileSize', 'source', 'configuration', 'fileContentBase64'],
    ]);
    expect(JSON.parse(first.request.body)).toMatchObject({
      expDate: momentOf(2030, 11, 24).toISOString(),
      fileSize: '5 Bytes',
    });
    await answer(second, '2');
    await answer(first, '1');
    expect(entries().map(({ name, guid, expDate }) => [name, guid, partsOf(expDate!).day])).toEqual([
      ['a.pdf', '1', 24],
      ['c.pdf', '2', 25],
    ]);
  });

  it.each([false, true])('mark a paper that has expired, unless it is only read: %s', async (disabled) => {
    const papers = [new Date(), momentOf(2020, 0), undefined].map((expDate, index) => {
      return { name: `${index}.pdf`, guid: `${index}`, downloadUrl: '', expDate };
    });
    await open(files('papers', 'Papers', { disabled }), papers);
    expect(rows().map((row) => row.matches('.is-failed'))).toEqual([false, !disabled, false]);
  });

  it.each([
    [0, 'n/a'],
    [1023, '1023 Bytes'],
    [1536, '1.5 KB'],
    [LIMIT, '4.0 MB'],
  ])('write a size of %i bytes as %s', (bytes, text) => expect(sizeText(bytes)).toBe(text));
});
