import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';

@Injectable({ providedIn: 'root' })
export class PrintService {
  /** Opens the print dialog of the system for an HTML text. */
  async print(content: string): Promise<void> {
    const html = `<!doctype html><meta charset="utf-8"><style>@page { size: portrait }</style>${content}`;
    if (!Capacitor.isNativePlatform()) return printInBrowser(html);
    const { Printer } = await import('@capgo/capacitor-printer');
    await Printer.printHtml({ html });
  }
}

/**
 * The iframe with the last printed page. It stays until the next print, because phones render it again when the user
 * changes the paper size.
 */
let lastIframe: HTMLIFrameElement | undefined;

function printInBrowser(html: string): void {
  lastIframe?.remove();
  const iframe = document.createElement('iframe');
  iframe.hidden = true;
  iframe.srcdoc = html;
  iframe.onload = () => iframe.contentWindow?.print();
  document.body.append(iframe);
  lastIframe = iframe;
}
