import { inject, Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { PlatformService } from './platform.service';

@Injectable({ providedIn: 'root' })
export class FileDownloadService {
  private readonly platform = inject(PlatformService);

  /**
   * Saves what the address holds under the given name: on iOS in the app's documents, elsewhere in the device's
   * downloads. Ends when the file is there.
   */
  async download(address: string, fileName: string): Promise<void> {
    const url = new URL(address, document.baseURI).href;
    if (!Capacitor.isNativePlatform()) return downloadInBrowser(url, fileName);
    const [{ FileTransfer }, { Directory, Filesystem }] = await Promise.all([
      import('@capacitor/file-transfer'),
      import('@capacitor/filesystem'),
    ]);
    const { uri } = await Filesystem.getUri(
      this.platform.isIOS()
        ? { directory: Directory.Documents, path: fileName }
        : { directory: Directory.ExternalStorage, path: `Download/${fileName}` },
    );
    await FileTransfer.downloadFile({ url, path: uri });
  }

  /** Whether the app may write into the device's downloads. */
  async hasPermission(): Promise<boolean> {
    if (!Capacitor.isNativePlatform()) return true;
    const { Filesystem } = await import('@capacitor/filesystem');
    return (await Filesystem.checkPermissions()).publicStorage === 'granted';
  }

  async requestPermission(): Promise<void> {
    if (!Capacitor.isNativePlatform()) return;
    const { Filesystem } = await import('@capacitor/filesystem');
    await Filesystem.requestPermissions();
  }
}

async function downloadInBrowser(url: string, fileName: string): Promise<void> {
  const answer = await fetch(url);
  if (!answer.ok) throw new Error(`The file could not be read (${answer.status}).`);
  const link = document.createElement('a');
  link.href = URL.createObjectURL(await answer.blob());
  link.download = fileName;
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
}
