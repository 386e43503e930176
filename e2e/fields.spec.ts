import AxeBuilder from '@axe-core/playwright';
import type { Page } from '@playwright/test';
import { expect, test } from './fixtures';

// the page for developers that shows every field; no part of the app
test.use({ app: 'dist/gallery' });

const open = async (page: Page, lang: string, theme: string) => {
  await page.addInitScript(
    (values) => Object.entries(values).forEach(([key, value]) => localStorage.setItem(key, value)),
    { lang, theme, isRamdanApp: 'false' },
  );
  await page.goto('/');
  await expect(page.locator('form')).toBeVisible();
};

const faults = async (page: Page, where: string) => {
  await page.waitForFunction(() => document.getAnimations().every(({ playState }) => playState !== 'running'));
  const { violations } = await new AxeBuilder({ page }).include(where).analyze();
  return violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html}`));
};

for (const [lang, theme] of [
  ['ar', 'defaultTheme'],
  ['en', 'blackTheme'],
]) {
  test(`every field can be used by everybody (${lang}, ${theme})`, async ({ page }) => {
    await open(page, lang, theme);
    for (const state of ['filled', 'locked', 'in error']) {
      await page.getByRole('button', { name: state }).click();
      expect(await faults(page, 'body'), state).toEqual([]);
    }
  });

  test(`every wheel and list can be used by everybody (${lang}, ${theme})`, async ({ page }) => {
    await open(page, lang, theme);
    for (const type of ['picker', 'dropdown', 'calendar', 'hijri-calendar']) {
      await page.locator(`app-${type}-field button`).last().click();
      await expect(page.locator('ion-modal')).toBeVisible();
      expect(await faults(page, 'ion-modal'), type).toEqual([]);
      await page.keyboard.press('Escape');
      await expect(page.locator('ion-modal')).toBeHidden();
    }
  });
}

test('files are sent as they are chosen, and none goes astray unseen', async ({ page, office }) => {
  await open(page, 'en', 'defaultTheme');
  const field = page.locator('app-file-field');
  const row = (name: string) => field.locator('.velmo-file', { hasText: name });
  const choose = (...names: string[]) =>
    field
      .locator('input[type=file]')
      .setInputFiles(names.map((name) => ({ name, mimeType: 'application/pdf', buffer: Buffer.from(name) })));

  await office.fault('DocumentsClient.upload', 'failed');
  await choose('lost.pdf');
  await expect(row('lost.pdf')).toContainText('please upload again');

  await choose('passport.pdf', 'letter.docx', 'صورة الهوية.png');
  await expect(row('letter.docx')).toContainText('Invalid file Type');
  for (const name of ['passport.pdf', 'صورة الهوية.png'])
    await expect(row(name).getByRole('button', { name: 'Download' })).toBeVisible();
  expect(await faults(page, 'app-file-field')).toEqual([]);

  await row('lost.pdf').getByRole('button', { name: 'Remove' }).click();
  await row('passport.pdf').getByRole('button', { name: 'Remove' }).click();
  await expect(field.locator('.velmo-file')).toHaveCount(2);
  expect(await office.calls('DocumentsClient.deleteAttachment')).toHaveLength(1);
});

test('a place is searched and chosen without a mouse', async ({ page }) => {
  await open(page, 'en', 'defaultTheme');
  const search = page.getByRole('combobox', { name: 'Place Of Execution' });
  await search.pressSequentially('al ain');
  await expect(page.getByRole('option')).toHaveCount(2);
  await search.press('ArrowDown');
  await search.press('ArrowDown');
  expect(await faults(page, 'app-google-map-field')).toEqual([]);
  await search.press('Enter');
  await expect(search).toHaveValue('Al Mutarad, Al Ain');

  const marker = page.getByRole('button', { name: 'Marker' });
  for (let step = 0; step < 20; step++) await marker.press('ArrowUp');
  await expect(search).toHaveValue('Al Jimi, Al Ain');
});
