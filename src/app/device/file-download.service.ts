import { inject, Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { withNumber } from './file-names';
import { PlatformService } from './platform.service';

@Injectable({ providedIn: 'root' })
export class FileDownloadService {
  private readonly platform = inject(PlatformService);
  /** The names that files on their way will have. */
  private readonly pendingNames = new Set<string>();

  /** Whether files lie in a folder of the app's own. A browser, also that of an iPhone, has its downloads. */
  get savesToAppFolder(): boolean {
    return Capacitor.isNativePlatform() && this.platform.isIOS();
  }

  /**
   * A chat shows pages in a browser of its own. That one saves no file which a page has fetched, and tells nobody so. Of
   * all browsers on phones it alone shares nothing, or, on an iPhone, does not call itself Safari.
   */
  get canSave(): boolean {
    if (Capacitor.isNativePlatform()) return true;
    if (this.platform.isIOS()) return /Safari\//.test(navigator.userAgent);
    return !this.platform.isAndroid() || 'share' in navigator;
  }

  /**
   * Saves what the address holds: on iOS in the app's documents, elsewhere in the device's downloads. Where a file of
   * the given name stands already, the new one gets a number. Ends when the file is there.
   */
  async download(address: string, fileName: string): Promise<void> {
    const url = new URL(address, document.baseURI).href;
    if (!Capacitor.isNativePlatform()) return downloadInBrowser(url, fileName);
    const [{ FileTransfer }, { Directory, Filesystem }] = await Promise.all([
      import('@capacitor/file-transfer'),
      import('@capacitor/filesystem'),
    ]);
    const toLocation = (name: string) =>
      this.platform.isIOS()
        ? { directory: Directory.Documents, path: name }
        : { directory: Directory.ExternalStorage, path: `Download/${name}` };
    const exists = (name: string) =>
      Filesystem.stat(toLocation(name)).then(
        () => true,
        () => false,
      );

    let name = fileName;
    for (let count = 2; (await exists(name)) || this.pendingNames.has(name); count++)
      name = withNumber(fileName, count);
    this.pendingNames.add(name);
    try {
      const { uri } = await Filesystem.getUri(toLocation(name));
      // Android shows a file among the downloads only when it is told by its path
      const path = this.platform.isIOS() ? uri : decodeURIComponent(uri.replace('file://', ''));
      await FileTransfer.downloadFile({ url, path });
      const firstBytes = await Filesystem.readFile({ ...toLocation(name), length: CHECKED_LENGTH }).catch(
        () => undefined,
      );
      if (firstBytes && EMPTY_OR_HTML.test(atob(String(firstBytes.data)))) throw new Error(NO_FILE_MESSAGE);
    } catch (error) {
      // half a file would pass for a whole one
      await Filesystem.deleteFile(toLocation(name)).catch(() => undefined);
      throw error;
    } finally {
      this.pendingNames.delete(name);
    }
  }

  /** Whether the app may write into the device's downloads. Where that is open, the person is asked. */
  async requestPermission(): Promise<boolean> {
    if (!Capacitor.isNativePlatform()) return true;
    const { Filesystem } = await import('@capacitor/filesystem');
    return (await Filesystem.requestPermissions()).publicStorage === 'granted';
  }
}

/**
 * An answer may be empty, and a gateway or a hotel's portal may send a page of its own. The phone does not tell what that
 * calls itself.
 */
const NO_FILE_MESSAGE = 'Nothing, or a web page, came in place of the file.';
const EMPTY_OR_HTML = /^$|<!doctype html|<html[\s>]/i;
/** So many bytes tell a page from a file. */
const CHECKED_LENGTH = 100;

async function downloadInBrowser(url: string, fileName: string): Promise<void> {
  const response = await fetch(url);
  if (!response.ok) throw new Error(`The file could not be read (${response.status}).`);
  const content = await response.blob();
  if (!content.size || content.type.startsWith('text/html')) throw new Error(NO_FILE_MESSAGE);
  const link = document.createElement('a');
  link.href = URL.createObjectURL(content);
  link.download = fileName;
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
}
