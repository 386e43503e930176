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
