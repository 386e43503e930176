import { inject, Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import type { Directory } from '@capacitor/filesystem';
import { addNumberToFileName } from './file-names';
import { PlatformService } from './platform.service';

/** A folder of the phone, and the path of a file in it. */
interface FileLocation {
  directory: Directory;
  path: string;
}

@Injectable({ providedIn: 'root' })
export class FileDownloadService {
  private readonly platform = inject(PlatformService);
  /** The names of the files that are being downloaded. */
  private readonly pendingNames = new Set<string>();

  /**
   * Whether downloads are saved in the folder of the app, as on iOS. Android and web browsers save them in the
   * downloads folder.
   */
  get savesDownloadsToAppFolder(): boolean {
    return Capacitor.isNativePlatform() && this.platform.isIOS();
  }

  /** Whether the browser can save downloaded files. The browsers inside chat apps cannot. */
  get canSaveDownloads(): boolean {
    if (Capacitor.isNativePlatform()) return true;
    // Inside chat apps, browsers have no "Safari" in their user agent on iOS, and no `navigator.share` on Android.
    if (this.platform.isIOS()) return /Safari\//.test(navigator.userAgent);
    return !this.platform.isAndroid() || 'share' in navigator;
  }

  /**
   * Downloads a file to the documents of the app on iOS, and to the downloads folder on other devices. Adds a number to
   * the name if the file already exists. Resolves when the file is saved.
   */
  async download(url: string, fileName: string): Promise<void> {
    const absoluteUrl = new URL(url, document.baseURI).href;
    if (Capacitor.isNativePlatform()) await this.downloadToPhone(absoluteUrl, fileName);
    else await downloadInBrowser(absoluteUrl, fileName);
  }

  private async downloadToPhone(url: string, fileName: string): Promise<void> {
    const { Filesystem } = await import('@capacitor/filesystem');
    // Without the reservation, two downloads at the same time could write to the same file.
    const name = await this.reserveFileName(fileName);
    const location = await this.getDownloadLocation(name);
    try {
      await this.saveFile(url, location);
    } catch (error) {
      // Deletes the incomplete file, because the user could mistake it for a complete one.
      await Filesystem.deleteFile(location).catch(() => undefined);
      throw error;
    } finally {
      this.pendingNames.delete(name);
    }
  }

  /** Downloads a file to a location on the phone. Throws an error if the file has no content. */
  private async saveFile(url: string, location: FileLocation) {
    const { FileTransfer } = await import('@capacitor/file-transfer');
    const { Filesystem } = await import('@capacitor/filesystem');
    const { uri } = await Filesystem.getUri(location);
    // Android lists a file among the downloads only if the plugin gets its path instead of its URI.
    const path = this.platform.isIOS() ? uri : decodeURIComponent(uri.replace('file://', ''));
    await FileTransfer.downloadFile({ url, path });
    // A captive portal sends its sign-in page instead of the file.
    if (await isEmptyOrHtml(location)) throw new Error(NO_FILE_MESSAGE);
  }

  private async getDownloadLocation(name: string): Promise<FileLocation> {
    const { Directory } = await import('@capacitor/filesystem');
    return this.platform.isIOS()
      ? { directory: Directory.Documents, path: name }
      : { directory: Directory.ExternalStorage, path: `Download/${name}` };
  }

  private async fileExists(name: string): Promise<boolean> {
    const { Filesystem } = await import('@capacitor/filesystem');
    const location = await this.getDownloadLocation(name);
    return Filesystem.stat(location).then(
      () => true,
      () => false,
    );
  }

  /** Returns a file name that no other file or running download has, such as "letter (2).pdf", and reserves it. */
  private async reserveFileName(fileName: string): Promise<string> {
    let name = fileName;
    let count = 1;
    // `pendingNames` must be checked last, because a parallel download can reserve the name during the "await".
    while ((await this.fileExists(name)) || this.pendingNames.has(name)) {
      count++;
      name = addNumberToFileName(fileName, count);
    }
    this.pendingNames.add(name);
    return name;
  }

  /**
   * Asks for permission to write to the downloads folder, if it is needed. Resolves to whether the app may write there.
   */
  async requestStoragePermission(): Promise<boolean> {
    if (!Capacitor.isNativePlatform()) return true;
    const { Filesystem } = await import('@capacitor/filesystem');
    return (await Filesystem.requestPermissions()).publicStorage === 'granted';
  }
}

const NO_FILE_MESSAGE = 'The response is empty or an HTML page instead of the file.';
const EMPTY_OR_HTML = /^$|<!doctype html|<html[\s>]/i;
/** The number of bytes at the start of a file that the app checks for HTML. */
const CHECKED_LENGTH = 100;

/** Whether a downloaded file is empty or an HTML page, which a captive portal sends instead of the file. */
async function isEmptyOrHtml(location: FileLocation): Promise<boolean> {
  const { Filesystem } = await import('@capacitor/filesystem');
  try {
    const { data } = await Filesystem.readFile({ ...location, length: CHECKED_LENGTH });
    const startOfFile = atob(String(data));
    return EMPTY_OR_HTML.test(startOfFile);
  } catch {
    // If the phone does not let the app read the file, the user gets it without this check.
    return false;
  }
}

/** Downloads a file and saves it with a click on a temporary link. */
async function downloadInBrowser(url: string, fileName: string): Promise<void> {
  const response = await fetch(url);
  if (!response.ok) throw new Error(`The file could not be loaded (status ${response.status}).`);
  const content = await response.blob();
  // A captive portal sends its sign-in page instead of the file.
  const isHtml = content.type.startsWith('text/html');
  if (!content.size || isHtml) throw new Error(NO_FILE_MESSAGE);
  const link = document.createElement('a');
  link.href = URL.createObjectURL(content);
  link.download = fileName;
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
}
