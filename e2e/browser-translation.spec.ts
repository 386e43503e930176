/*
 * Checks that the app keeps updating its text after something outside it has replaced the text
 * nodes it rendered. `translate` is installed once the form is visible, rewrites the text already
 * there and then follows later renders with a `MutationObserver`. The first test takes a form, the
 * search and a sermon through this and compares the shown text with `getTranslation`. The second
 * splits words into elements instead and drives one field through a series of error messages.
 */
import type { Page } from '@playwright/test';
import { expect, navigate, test } from './fixtures';

/** Returns the fake translation of a text: "Jordan" becomes "»Das Jordan«". */
const getTranslation = (text: string) => `»Das ${text}«`;

/**
 * Translates the page like a browser does, including text that the app renders later. Safari replaces each text node
 * with another text node. Other browsers replace it with a <font> element.
 */
const translate = (page: Page, isSafari: boolean) =>
  page.evaluate((isSafari) => {
    // In the Safari variant the inserted text has no font element around it, so this set is what
    // stops the observer from turning it into `»Das »Das Jordan««`.
    const translatedNodes = new WeakSet<Node>();
    const translateTexts = (node: Node) => {
      const textNodes = document.createNodeIterator(node, NodeFilter.SHOW_TEXT);
      // Collected first, because replacing nodes during the iteration would change the tree under
      // the iterator. A single added text node works too, since the iterator also returns its
      // root.
      const texts: Text[] = [];
      for (let text = textNodes.nextNode(); text; text = textNodes.nextNode()) texts.push(text as Text);
      for (const text of texts) {
        if (
          !text.data.trim() ||
          !text.isConnected ||
          translatedNodes.has(text) ||
          text.parentElement?.closest('font, style')
        )
          continue;
        const font = document.createElement('font');
        font.innerHTML = '<font></font>';
        // `getTranslation` does not exist inside `page.evaluate`, which runs in the browser, so
        // its format is repeated here.
        font.firstElementChild!.textContent = `»Das ${text.data.trim()}«`;
        // Browsers do not call `document.createTextNode()`, which the app has replaced. So the text node comes from
        // `textContent`.
        const translation = isSafari ? font.firstElementChild!.firstChild! : font;
        translatedNodes.add(translation);
        text.replaceWith(translation);
      }
    };
    translateTexts(document.body);
    document.documentElement.lang = 'de';
    const translateAddedNodes = (changes: MutationRecord[]) =>
      changes.forEach(({ addedNodes }) => addedNodes.forEach(translateTexts));
    // For 50 ms the new text stays untranslated, and the app can remove it again in that time,
    // hence the `isConnected` check. Inserted translations arrive here as well, but the checks
    // skip them, so the cycle ends.
    new MutationObserver((changes) => setTimeout(translateAddedNodes, 50, changes)).observe(document.body, {
      childList: true,
      subtree: true,
    });
  }, isSafari);

for (const browser of ['Safari', 'Chrome'])
  test(`the page still updates while the browser translates it (${browser})`, async ({ backOffice, page }) => {
    await backOffice.openApp(page, '/services/forms/1/1/request-personal-fatwa', { language: 'en' });
    // The label may be just a part of the text, so the same locator finds `Language` and later
    // `»Das Language«`.
    const field = (label: string) => page.locator('app-form-field', { hasText: label }).first();
    await expect(field('Language')).toBeVisible();
    await translate(page, browser === 'Safari');
    const language = field('Language').locator('button');
    for (const option of ['English', 'Arabic']) {
      await language.click();
      const picker = page.locator('ion-modal');
      await picker.getByText(option).click();
      await picker.getByText(getTranslation('Select')).click();
      // The picker keeps the focus until it has closed.
      await expect(picker).toHaveCount(0);
      await expect(language).toHaveText(getTranslation(option));
    }
    await field('Country').locator('button').click();
    const list = page.locator('app-pick-list');
    await expect(list.getByText(getTranslation('Jordan'))).toBeVisible();
    // `das` occurs in the translation but not in `Jordan`, so the search has to match the text on
    // the screen.
    await list.locator('input[type=search]').fill('das jord');
    await expect(list.locator('.velmo-choice')).toHaveText(getTranslation('Jordan'));
    await list.locator('ion-footer ion-button').click();
    await expect(list).toHaveCount(0);
    await expect(field('Country').locator('button')).toHaveText(getTranslation('Jordan'));

    const email = field('Email Address');
    await email.locator('input').fill('sara');
    await email.locator('input').blur();
    await expect(email.locator('.velmo-error')).toHaveText(/^».+«$/);
    await email.locator('input').fill('');
    await expect(email.locator('.velmo-error')).toHaveText(getTranslation('Required field'));
    await email.locator('input').fill('sara@example.com');
    await expect(email.locator('.velmo-error')).toHaveCount(0);

    // The observer lives in the document, so the checks from here on need a navigation that does
    // not reload the page.
    await navigate(page, '/search');
    const rows = page.locator('app-search .velmo-found');
    for (const name of ['Request Personal Fatwa', 'List of Mosque/Masjid and Find a Mosque/Masjid']) {
      await page.locator('app-search input').fill(name);
      await expect(rows.first()).toHaveText(getTranslation(name));
    }
    await rows.first().click();
    await expect(page).toHaveURL(/mosque/);

    await navigate(page, '/friday-sermon');
    await page.getByText(getTranslation('Mercy in our lives')).click();
    await page.getByText(getTranslation('Copy Text')).click();
    await expect(page.locator('ion-toast').last()).toHaveText(/^»Das .+«$/);
  });

test('error messages still update when a browser extension has changed the HTML of the page', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/services/forms/1/1/request-personal-fatwa', { language: 'en' });
  const email = page.locator('app-form-field', { hasText: 'Email Address' }).first();
  await expect(email).toBeVisible();
  await page.evaluate(() => {
    const wrapWords = (node: Node) => {
      if (!(node instanceof Text)) return node.childNodes.forEach(wrapWords);
      if (!node.data.trim() || !node.isConnected || node.parentElement!.closest('.marked')) return;
      const wrapper = Object.assign(document.createElement('span'), { className: 'marked' });
      // `Required field` becomes a bold `Re`, then `quired`, a bold `fi`, then `eld`. The text as
      // a whole stays the same, so `toHaveText` can still compare it.
      wrapper.innerHTML = node.data.replace(/(\w\w?)(\w*)/g, '<b>$1</b>$2');
      node.replaceWith(wrapper);
    };
    wrapWords(document.querySelector('app-request-form')!);
    // Unlike `translate`, this also sees text that the app changes inside an existing node. The
    // `.marked` check keeps the wrappers from being wrapped again.
    new MutationObserver((changes) =>
      changes.forEach(({ type, target, addedNodes }) =>
        (type === 'characterData' ? [target] : addedNodes).forEach(wrapWords),
      ),
    ).observe(document.body, { characterData: true, childList: true, subtree: true });
  });
  // The first error comes back at the end, so the field must show a message again that another one
  // has replaced.
  for (const [entry, error] of [
    ['sara', 'name@example.com'],
    ['', 'Required field'],
    ['sara', 'name@example.com'],
  ]) {
    await email.locator('input').fill(entry);
    await email.locator('input').blur();
    await expect(email.locator('.velmo-error')).toHaveText(error);
  }
});
