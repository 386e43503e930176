import { TestBed } from '@angular/core/testing';
import { Capacitor } from '@capacitor/core';
import { FileDownloadService } from './file-download.service';
import { PlatformService } from './platform.service';

type Options = Partial<Record<'url' | 'path' | 'directory', string>>;

const CAPTIVE_PORTAL_PAGE = '<html lang="ar"><title>Log in to the hotel';

/** Mocks the file system and download plugins of a phone on which some files already exist. */
async function mockFileSystem(isIOS: boolean, ...existingPaths: string[]) {
  const files = new Map(existingPaths.map((path) => [path, 'somebody else’s']));
  const methods: Record<string, (options: Options) => unknown> = {
    stat: ({ path }) => (files.has(path!) ? {} : Promise.reject(new Error('There is no such file.'))),
    getUri: ({ path }) => ({ uri: encodeURI(`file:///${path}`) }),
    deleteFile: ({ path }) => files.delete(path!),
    // Without a directory, Android 11 would ask for permission to read photos.
    readFile: ({ path, directory }) => ({ data: directory && btoa(files.get(path!)!) }),
    downloadFile: async ({ url, path }) => {
      const place = isIOS ? decodeURI(path!.replace('file://', '')) : path!;
      files.set(
        place.slice(1),
        { '/portal': CAPTIVE_PORTAL_PAGE, '/empty': '' }[new URL(url!).pathname] ?? new URL(url!).pathname,
      );
      await new Promise((resolve) => setTimeout(resolve));
      if (url!.endsWith('lost')) throw new Error('no connection');
    },
  };
  const promises = (...names: string[]) => names.map((name) => ({ name, rtype: 'promise' }));
  Object.assign(Capacitor, {
    PluginHeaders: [
      { name: 'Filesystem', methods: promises('stat', 'getUri', 'deleteFile', 'readFile') },
      { name: 'FileTransfer', methods: promises('downloadFile') },
    ],
    nativePromise: async (_plugin: string, method: string, options: Options) => methods[method](options),
  });
  // Importing the plugins replaces the platform, so the mock must come afterwards.
  await Promise.all([import('@capacitor/file-transfer'), import('@capacitor/filesystem')]);
  vi.spyOn(Capacitor, 'isNativePlatform').mockReturnValue(true);
  return files;
}

describe('FileDownloadService', () => {
  const createService = (isIOS: boolean) => {
    TestBed.configureTestingModule({
      providers: [{ provide: PlatformService, useValue: { isIOS: () => isIOS, isAndroid: () => !isIOS } }],
    });
    return TestBed.inject(FileDownloadService);
  };

  afterEach(() => vi.restoreAllMocks());

  it.each([
    ['Chrome on Android', false, true, 'Chrome/130 Mobile Safari/537.36', true],
    ['the browser of a chat app on Android', false, false, 'Version/4.0 Chrome/130 Mobile Safari/537.36', false],
    ['Firefox on an iPhone', true, true, 'FxiOS/130 Mobile/15E148 Safari/605.1.15', true],
    ['the browser of a chat app on an iPhone', true, true, 'Mobile/15E148 [FBAN/FBIOS]', false],
  ])('detects whether the browser can save files: %s', (_, isIOS, shares, userAgent, canSave) => {
    vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(userAgent);
    Object.assign(navigator, shares && { share: vi.fn() });
    expect(createService(isIOS).canSaveDownloads).toBe(canSave);
    Reflect.deleteProperty(navigator, 'share');
  });

  it.each([
    ['Android', 'Download/'],
    ['iOS', ''],
  ])(
    'keeps existing files, numbers parallel downloads with the same name and deletes failed downloads on %s',
    async (system, folder) => {
      const files = await mockFileSystem(system === 'iOS', `${folder}letter.pdf`);
      const service = createService(system === 'iOS');
      const names = ['letter.pdf', 'letter.pdf', 'a.b', 'README'];
      await Promise.all(names.map((name, index) => service.download(`/${index}`, name)));
      await expect(service.download('/lost', 'README')).rejects.toThrow('no connection');
      for (const address of ['/portal', '/empty'])
        await expect(service.download(address, 'README')).rejects.toThrow('instead of the file');
      await service.download('/again', 'README');
      expect(Object.fromEntries(files)).toEqual({
        [`${folder}letter.pdf`]: 'somebody else’s',
        [`${folder}letter (2).pdf`]: '/0',
        [`${folder}letter (3).pdf`]: '/1',
        [`${folder}a.b`]: '/2',
        [`${folder}README`]: '/3',
        [`${folder}README (2)`]: '/again',
      });
    },
  );
});
