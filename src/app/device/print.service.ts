import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';

@Injectable({ providedIn: 'root' })
export class PrintService {
  /** Opens the print dialog of the system for an HTML text. */
  async print(html: string): Promise<void> {
    const page = `<!doctype html><meta charset="utf-8"><style>@page { size: portrait }</style>${html}`;
    if (!Capacitor.isNativePlatform()) return printInBrowser(page);
    const { Printer } = await import('@capgo/capacitor-printer');
    await Printer.printHtml({ html: page });
  }
}

/**
 * The iframe with the last printed page. It stays until the next print, because phones render it again when the user
 * changes the paper size.
 */
let lastIframe: HTMLIFrameElement | undefined;

/** Prints an HTML page from a hidden iframe, so that the app itself is not printed. */
function printInBrowser(html: string): void {
  lastIframe?.remove();
  const iframe = document.createElement('iframe');
  iframe.hidden = true;
  iframe.srcdoc = html;
  iframe.onload = () => iframe.contentWindow?.print();
  document.body.append(iframe);
  lastIframe = iframe;
}
