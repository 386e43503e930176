import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';

@Injectable({ providedIn: 'root' })
export class PrintService {
  /** Hands a piece of markup to the system's printer. */
  async print(markup: string): Promise<void> {
    const html = `<!doctype html><meta charset="utf-8"><style>@page { size: portrait }</style>${markup}`;
    if (!Capacitor.isNativePlatform()) return printInBrowser(html);
    const { Printer } = await import('@capgo/capacitor-printer');
    await Printer.printHtml({ html });
  }
}

/** A phone draws the pages again for other paper, long after it has told that they are printed. */
let lastFrame: HTMLIFrameElement | undefined;

function printInBrowser(html: string): void {
  lastFrame?.remove();
  const frame = (lastFrame = document.createElement('iframe'));
  frame.hidden = true;
  frame.srcdoc = html;
  frame.onload = () => frame.contentWindow?.print();
  document.body.append(frame);
}
