/*
 * Follows visitors through the fatwa archive, the Friday sermons and the electronic publications,
 * and checks what stays in place when they move between a list and its details. Responses are held
 * back at chosen moments to prove that the page stays usable while a request is pending. Recorded
 * calls show which filters, ratings and download counts were sent, and how often. Waiting for a
 * download or response starts before the action that triggers it, so that a fast event is not
 * missed.
 */
import { expect, leaveAndReturn, navigate, test } from './fixtures';
import { openFilter } from './form';

test('a visitor opens the category of a fatwa to find similar fatwas', async ({ backOffice, page }) => {
  // Turns each search into a pair of its body and its query string, so that one comparison covers
  // the filter and the page number.
  const searches = async () =>
    (await backOffice.getCalls('FatwaArchiveClient.filterFridayKhotba')).map(({ body, path }) => [
      body,
      path.split('?')[1],
    ]);
  await backOffice.openApp(page, '/fatwa-archive', { language: 'en' });
  await page.getByRole('link', { name: 'Praying seated when ill' }).click();
  await expect(page.getByText('After knee surgery I cannot stand.')).toBeVisible();
  const releaseSubCategories = await backOffice.delayResponse('LookupsClient.getMinorFatwaByMajorClassification');
  await page.getByRole('link', { name: 'Prayer', exact: true }).click();

  // Ionic can keep a page in the DOM after the user has moved on, so the locator is limited to the
  // visible archive.
  const archive = page.locator('app-fatwa-archive:visible');
  // A trial click waits until the link could be clicked, but does not click it. It proves that the
  // list is usable while the subcategories are still held back.
  await archive.getByRole('link', { name: 'Praying seated when ill' }).click({ trial: true });
  await releaseSubCategories();
  await expect(archive.getByRole('button', { name: 'Main Category' })).toContainText('Worship');
  await expect(archive.getByRole('button', { name: 'Sub Category' })).toContainText('Prayer');
  await expect(archive.getByRole('listitem')).toHaveCount(2);
  // Exactly one search is expected: the app must not search again when the names of the
  // subcategories arrive.
  expect(await searches()).toEqual([
    [{ classification: expect.any(String), minorClassification: expect.any(String) }, 'pageIndex=1&pageSize=10'],
  ]);

  await archive.getByRole('button', { name: 'Main Category' }).click();
  await page.locator('ion-modal').getByText('Family', { exact: true }).click();
  await page.getByRole('button', { name: 'Confirm' }).click();
  // "Prayer" belongs to the previous main category, so choosing another one has to empty this
  // field.
  await expect(archive.getByRole('button', { name: 'Sub Category' })).toContainText('Select');
  await archive.getByText('Search', { exact: true }).last().click();
  await expect(archive.getByText('The dowry belongs to the wife')).toBeVisible();

  await archive.getByText('Clear Filter').click();
  await expect(archive.getByText('1 / 2')).toBeVisible();
  await expect(
    archive.getByRole('button', { name: 'Sub Category' }),
    'the subcategory is disabled until the user selects a category',
  ).toBeDisabled();
  await archive.getByRole('button', { name: 'Next' }).click();
  await expect(archive.getByText('2 / 2')).toBeVisible();

  await navigate(page);
  await page.getByRole('link', { name: 'Worship', exact: true }).click();
  await archive.getByRole('button', { name: 'Sub Category' }).click();
  await expect(page.locator('ion-modal').getByText('Prayer', { exact: true })).toBeVisible();
  // A link to a main category sends an empty array for the subcategory, whereas the link to
  // "Prayer" above sent a string.
  expect((await searches()).at(-1)![0]).toEqual({ classification: expect.any(String), minorClassification: [] });
});

test('a link to a fatwa category selects it again, but a changed filter stays when the user navigates back', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/fatwa-archive', { language: 'en' });
  const archive = page.locator('app-fatwa-archive:visible');
  const category = archive.getByRole('button', { name: 'Main Category' });
  const openFatwa = () => archive.getByRole('link', { name: 'Praying seated when ill' }).click();
  // The second round follows the same link after the filter was cleared. It fails if the app
  // applies the category only the first time.
  for (const visit of ['first', 'second']) {
    await openFatwa();
    await page.getByRole('link', { name: 'Worship', exact: true }).click();
    await expect(category, `${visit} visit`).toContainText('Worship');
    await expect(category, `${visit} visit`).toBeInViewport();
    await archive.getByText('Clear Filter').click();
    await expect(category).toContainText('Select');
  }
  // This time the user returns without following a category link, so the cleared filter must
  // remain.
  await openFatwa();
  await navigate(page);
  await expect(archive.getByText('1 / 2')).toBeVisible();
  await expect(category).toContainText('Select');
});

test('a user copies the answer of a fatwa as plain text', async ({ backOffice, page }) => {
  await page.addInitScript(() => {
    // Stores the text on the window instead of the real clipboard, so no browser permission is
    // needed. `void` lets the promise resolve without a value, like that of the real method.
    const writeText = async (copiedText: string) => void Object.assign(window, { copiedText });
    Object.defineProperty(Navigator.prototype, 'clipboard', { get: () => ({ writeText }) });
  });
  await backOffice.mockResponse('FatwaArchiveClient.getElectronicPublicationById', {
    body: { answer: '<p>Pray <b>seated</b>.</p>' },
  });
  await backOffice.openApp(page, '/fatwa-archive/details/1', { language: 'en' });
  await page.getByRole('button', { name: 'Copy Text' }).click();
  await expect.poll(() => page.evaluate(() => (window as { copiedText?: string }).copiedText)).toBe('Pray seated.');
});

test('a visitor changes the font size of a sermon and downloads the sermon', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/friday-sermon', { language: 'en' });
  await openFilter(page);
  await page.getByLabel('Search', { exact: true }).fill('gift');
  await page.getByLabel('Search', { exact: true }).press('Enter');
  await expect(page.getByRole('listitem')).toHaveCount(1);
  // The text field is emptied before the reset, and the full first page of ten sermons has to come
  // back.
  await page.getByLabel('Search', { exact: true }).fill('');
  await page.getByText('Reset').click();
  await expect(page.getByRole('listitem')).toHaveCount(10);
  await expect(page.getByText('Reset'), 'the list starts at the top of the screen').not.toBeInViewport();
  await page.getByRole('button', { name: 'Next' }).click();
  // Remembers the date on the card, to check below that the details belong to the same sermon.
  const day = await page.getByRole('listitem').filter({ hasText: 'Gratitude' }).locator('bdi').last().textContent();
  // A tap on the stars opens the sermon, because the whole card is a link.
  const stars = page.getByRole('listitem').filter({ hasText: 'Gratitude' }).locator('app-stars ion-icon');
  // The link of the card may lie above the stars. `force` skips the check that the star itself
  // receives the click.
  await stars.first().click({ force: true });
  await expect(page.locator('app-friday-sermon-details').getByText(day!)).toBeVisible();

  const text = page.locator('app-friday-sermon-details .text');
  await page.getByRole('button', { name: 'Increase Font' }).click({ clickCount: 4, delay: 50 });
  await expect(text).toHaveCSS('font-size', '20px');
  const setRootFontSize = (size: string) =>
    page.evaluate((size) => (document.documentElement.style.fontSize = size), size);
  await setRootFontSize('125%');
  await page.getByRole('button', { name: 'Decrease Font' }).click();
  // With the usual browser default of 16px, 125% makes the root font 20px, so 38px is 1.9 times
  // the root size. A size fixed in pixels would not have grown.
  await expect(text, 'the font is one step smaller, and scales with the font size of the browser').toHaveCSS(
    'font-size',
    '38px',
  );
  await setRootFontSize('');
  await page.getByRole('button', { name: 'Increase Font' }).click();
  await page.getByLabel('Change Color').fill('#a8231b');
  // The same colour in decimal: a8 is 168, 23 is 35 and 1b is 27.
  await expect(text).toHaveCSS('color', 'rgb(168, 35, 27)');

  // The arrow key scrolls the table only if it can take the focus, which keyboard users need to
  // reach its hidden columns.
  await page.getByRole('table').focus();
  await page.keyboard.press('ArrowRight');
  await expect.poll(() => page.getByRole('table').evaluate(({ scrollLeft }) => scrollLeft)).toBeGreaterThan(0);

  const [file] = await Promise.all([page.waitForEvent('download'), page.getByText('Download File as Word').click()]);
  expect(file.suggestedFilename()).toBe('gratitude-en.doc');

  await leaveAndReturn(page);
  // Four steps up, one down and one up again leave four steps, so the size is 20px as before. It
  // must survive leaving the page.
  await expect(text).toHaveCSS('font-size', '20px');
  await page.locator('app-friday-sermon-details').getByRole('button', { name: 'Back' }).click();
  // Going back from the details must lead to the second page of the list, where the sermon was
  // opened.
  await expect(page.getByText('2 / 2')).toBeVisible();

  await page.getByRole('button', { name: 'Previous' }).click();
  await page.getByRole('link', { name: 'حق الجار' }).click();
  await expect(text, 'a sermon without a translation is in Arabic').toContainText('كف الأذى أول حقوق الجار');
  const [arabicFile] = await Promise.all([
    page.waitForEvent('download'),
    page.getByText('Download File as Word').click(),
  ]);
  expect(arabicFile.suggestedFilename()).toBe('the-rights-of-the-neighbour-ar.doc');
  // Counts the calls for the second page over the whole test, whichever client sent them.
  const getSecondPageCalls = async () =>
    (await backOffice.getCalls()).filter(({ path }) => path.includes('pageIndex=2'));
  await expect.poll(getSecondPageCalls).toHaveLength(2);
});

test('a visitor can download a second book while the first one is still loading', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/department-electronic-publication', { language: 'en' });
  const download = (title: string) =>
    page.getByRole('listitem').filter({ hasText: title }).getByText('Download', { exact: true }).click();
  let releaseFirstDownload = () => undefined as void;
  // The promise runs its callback at once, so the release function is already the real one when
  // the route below is registered.
  const firstDownloadReleased = new Promise<void>((resolve) => (releaseFirstDownload = resolve));
  let downloadCount = 0;
  await page.route(/media\/document$/, async (route) => {
    // Only fetch requests raise the counter, because && stops at the first false condition. The
    // first one sees 0 and waits. The next one sees 1 and continues immediately.
    if (route.request().resourceType() === 'fetch' && !downloadCount++) await firstDownloadReleased;
    await route.continue();
  });
  await download('Tajweed for beginners');
  await expect(page.locator('ion-toast')).toContainText('downloading');
  const [file] = await Promise.all([page.waitForEvent('download'), download('Stories of the prophets')]);
  expect(file.suggestedFilename()).toBe('stories-of-the-prophets.pdf');
  // Clicks the first book again while its download is still pending. The final count of two calls,
  // one for each title, shows that this click is not counted as another download.
  await download('Tajweed for beginners');
  // The array is evaluated from left to right, so the test is already waiting for the download
  // when the first request is released.
  const [delayedFile] = await Promise.all([page.waitForEvent('download'), releaseFirstDownload()]);
  expect(delayedFile.suggestedFilename()).toBe('tajweed-for-beginners.pdf');
  expect(await backOffice.getCalls('ElectronicPublicationClient.updateNumberOfDownload')).toHaveLength(2);
});

test('a visitor opens a book, rates it and downloads it', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/department-electronic-publication', { language: 'en' });
  const client = 'ElectronicPublicationClient';
  const details = page.locator('app-department-details').last();
  // Holds back the request that stores the new reader, so the old number, 137, must appear without
  // it.
  const releaseResponse = await backOffice.delayResponse(`${client}.updateNumberOfRead`);
  await page.getByRole('button', { name: 'Tajweed for beginners', exact: true }).click();
  await expect(
    details.getByText('137'),
    'the page does not wait until the new number of readers is stored',
  ).toBeVisible();
  await releaseResponse();
  await backOffice.mockResponse(`${client}.updateRating`, 'emptyBody');
  await details.getByRole('radio', { name: '4' }).click();
  // The second request for the book follows the rating. It brings the new number of readers, 138,
  // to the page.
  await expect.poll(() => backOffice.getCalls(`${client}.getElectronicPublicationById`)).toHaveLength(2);
  await expect(details.getByText('138')).toBeVisible();
  const [rating] = await backOffice.getCalls(`${client}.updateRating`);
  // toEqual also rejects additional properties, so the body consists of these four fields.
  expect(rating.body).toEqual({ id: expect.any(String), rate: 4, numberForSubmit: 10, totalForRate: 31 });
  await expect(details.getByRole('radio', { name: '4' })).toBeChecked();

  const [file] = await Promise.all([
    page.waitForEvent('download'),
    details.getByText('Download', { exact: true }).click(),
  ]);
  expect(file.suggestedFilename()).toBe('tajweed-for-beginners.pdf');
  await expect(details.getByText('42')).toBeVisible();
  await expect(details.getByText('Download', { exact: true })).toBeInViewport();

  const releaseRating = await backOffice.delayResponse(`${client}.updateRating`);
  // Starts waiting before the click, but is awaited only at the end, after the user has moved to
  // another book and the response has been released.
  const ratingResponse = page.waitForResponse(/updaterating/);
  await details.getByRole('radio', { name: '5' }).click();
  await details.getByRole('link', { name: 'Stories of the prophets' }).click();
  await expect(details.getByRole('heading', { name: 'Stories of the prophets' })).toBeVisible();
  await releaseRating();
  // Fails if the app has cancelled the API call, because the user has left the page.
  await ratingResponse;
});
