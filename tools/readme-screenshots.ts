// Creates the image at the top of the README from four screenshots of the built app:
// npx tsx tools/readme-screenshots.ts
import { chromium } from '@playwright/test';
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import sharp from 'sharp';
import { BackOffice } from '../e2e/fixtures';

/** The pages of the app in the image. The script takes a screenshot when the text in `shows` is visible. */
const screenshots = [
  { path: '/home', shows: 'تعرف على المزيد', language: 'ar', colorScheme: 'light' },
  { path: '/services/1', shows: 'Fatwa', language: 'en', colorScheme: 'light' },
  { path: '/prayer-time', shows: 'العصر', language: 'ar', colorScheme: 'dark', time: '2026-12-23T14:40+04:00' },
  { path: '/dashboard', shows: 'In Progress', language: 'en', colorScheme: 'dark', as: 'individual' },
] as const;
const [width, height, gap] = [390, 844, 30];

const server = spawn(process.execPath, ['--import', 'tsx', 'backoffice/main.ts', '--port', '0', '--app', 'dist/app'], {
  stdio: ['ignore', 'ignore', 'inherit', 'ipc'],
});
const [address] = (await once(server, 'message')) as [string];
const backOffice = new BackOffice(address);
const browser = await chromium.launch({ executablePath: process.env['CHROMIUM_PATH'] });

const createRoundedRectangle = (look: string) =>
  Buffer.from(
    `<svg width="${width}" height="${height}"><rect x="1" y="1" width="${width - 2}" height="${height - 2}" rx="28" ${look}/></svg>`,
  );
const pictures = [];
for (const { path, shows, language, colorScheme, ...more } of screenshots) {
  const page = await browser.newPage({ viewport: { width, height }, hasTouch: true, colorScheme });
  if ('time' in more) {
    await backOffice.runCommand('clock', more);
    await page.clock.install(more);
  }
  await backOffice.openApp(page, path, { language, ...more });
  await page.getByText(shows).filter({ visible: true }).first().waitFor();
  await page.waitForTimeout(2000);
  const input = await sharp(await page.screenshot())
    .composite([
      { input: createRoundedRectangle('fill="none" stroke="#8fa5a8" stroke-width="2"') },
      { input: createRoundedRectangle(''), blend: 'dest-in' },
    ])
    .png()
    .toBuffer();
  pictures.push({ input, left: pictures.length * (width + gap), top: 0 });
  await page.close();
}
await browser.close();
server.kill();

const canvas = {
  width: screenshots.length * (width + gap) - gap,
  height,
  channels: 4,
  background: 'transparent',
} as const;
await sharp({ create: canvas }).composite(pictures).webp({ quality: 80 }).toFile('docs/screens.webp');
