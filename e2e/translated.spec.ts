/*
 * Checks that the app stays correct when a browser translation replaces its text nodes.
 * `translate` wraps every text in marks, so "Bank" becomes "»Bank«", and keeps doing so for added
 * nodes. The test then changes a form and a search and expects only current texts, each with its
 * marks.
 */
import type { Page } from '@playwright/test';
import { expect, test, turnTo } from './fixtures';

/** Translates the page as browsers do: a <font> takes the place of every text, also of those that come later. */
const translate = (page: Page) =>
  page.evaluate(() => {
    const renew = (node: Node) => {
      const walk = document.createNodeIterator(node, NodeFilter.SHOW_TEXT);
      const texts: Text[] = [];
      // The texts are collected first, because replacing nodes during the walk would change the
      // tree being walked.
      for (let text = walk.nextNode(); text; text = walk.nextNode()) texts.push(text as Text);
      for (const text of texts) {
        // The observer also reports the inserted `<font>` elements. Without this check they would
        // be translated again without end.
        if (!text.data.trim() || text.parentElement?.closest('font, style')) continue;
        const font = document.createElement('font');
        font.appendChild(document.createElement('font')).textContent = `»${text.data.trim()}«`;
        // The original node leaves the page, so a later write to it by the app would not be
        // visible.
        text.replaceWith(font);
      }
    };
    renew(document.body);
    const later = (changes: MutationRecord[]) => changes.forEach(({ addedNodes }) => addedNodes.forEach(renew));
    // The delay of 50 ms leaves the app's own text on the page for a moment, as `changes` is
    // handled later.
    new MutationObserver((changes) => setTimeout(later, 50, changes)).observe(document.body, {
      childList: true,
      subtree: true,
    });
  });

test('whoever has the page translated reads what is there now', async ({ office, page }) => {
  await office.open(page, '/services/forms/1/1/request-personal-fatwa', { language: 'en' });
  const field = (caption: string) => page.locator('app-form-field', { hasText: caption }).first();
  await expect(field('Language')).toBeVisible();
  await translate(page);
  const language = field('Language').locator('button');
  for (const choice of ['English', 'Arabic']) {
    await language.click();
    const sheet = page.locator('ion-modal');
    await sheet.getByText(choice).click();
    await sheet.getByText('»Select«').click();
    // until then it keeps the focus, and with it what is typed
    await expect(sheet).toHaveCount(0);
    // The full text must match, so a leftover "»English«" beside "»Arabic«" fails in the second
    // round.
    await expect(language).toHaveText(`»${choice}«`);
  }

  const email = field('Email Address');
  await email.locator('input').fill('sara');
  await email.locator('input').blur();
  // Both marks must enclose the message, so an untranslated rest before or after it fails.
  await expect(email.locator('.velmo-error')).toHaveText(/^».+«$/);
  await email.locator('input').fill('');
  await expect(email.locator('.velmo-error')).toHaveText('»Required field«');
  await email.locator('input').fill('sara@example.com');
  await expect(email.locator('.velmo-error')).toHaveCount(0);

  await turnTo(page, '/search');
  const rows = page.locator('app-search .velmo-found');
  for (const name of ['Request Personal Fatwa', 'List of Mosque/Masjid and Find a Mosque/Masjid']) {
    await page.locator('app-search input').fill(name);
    await expect(rows.first()).toHaveText(`»${name}«`);
  }
  await rows.first().click();
  await expect(page).toHaveURL(/mosque/);
});
