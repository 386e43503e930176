/*
 * Drives the form fields of the gallery page in a real browser and checks what a user sees, what
 * assistive technology gets and what value ends up in the form. Every test starts with
 * `openGallery`, which stores the language and theme before the page loads. Tests that depend on
 * the date fix the clock before that call. Typed, picked or uploaded input is then compared with
 * the field's own text, and in several tests with the JSON that the page prints in its `pre`
 * element. Pickers and dropdowns open in an `ion-modal`, so tests wait for its animation, focus or
 * disappearance before the next step.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, getAccessibilityViolations, test, waitForAnimations } from './fixtures';
import { typeOnPhone } from './form';

// The gallery is a page for developers that shows every form field. It is not part of the app.
test.use({ app: 'dist/gallery' });

/**
 * Resolves only when the form is visible. Callers can therefore use methods that do not wait, such
 * as `all()` or `evaluateAll()`, directly afterwards.
 */
const openGallery = async (page: Page, lang: string, theme: string) => {
  // An init script runs before the scripts of the page. Entries written after `goto` would come
  // too late for code that reads them at startup.
  await page.addInitScript(
    (values) => Object.entries(values).forEach(([key, value]) => localStorage.setItem(key, value)),
    { lang, theme, isRamdanApp: 'false' },
  );
  await page.goto('/');
  await expect(page.locator('form')).toBeVisible();
};

// Two pairs cover both languages and both themes without testing all four combinations.
for (const [lang, theme] of [
  ['ar', 'defaultTheme'],
  ['en', 'blackTheme'],
]) {
  test(`filled, read-only and invalid form fields have no accessibility violations (${lang}, ${theme})`, async ({
    page,
  }) => {
    // Triples the time limit, because the test runs three full-page axe scans one after the other.
    test.slow();
    await openGallery(page, lang, theme);
    for (const state of ['filled', 'locked', 'in error']) {
      await page.getByRole('button', { name: state }).click();
      // The second argument of `expect` names the state in the failure message, which would
      // otherwise not tell which round of the loop failed.
      expect(await getAccessibilityViolations(page, 'body'), state).toEqual([]);
    }
  });
}

test('read-only fields show their whole values on a small screen with large text', async ({ page }) => {
  await page.setViewportSize({ width: 320, height: 800 });
  await openGallery(page, 'en', 'defaultTheme');
  // Sets the class for large text directly on the root element, after the page has loaded, so no
  // stored setting is involved.
  await page.locator('html').evaluate(({ classList }) => classList.add('larg'));
  await page.getByRole('button', { name: 'locked' }).click();
  const lines = page.locator('.velmo-fact');
  await expect(lines.getByText('maryam.khalid@example.com')).toBeVisible();
  await expect(page.getByRole('textbox', { name: 'Email Address disabled' })).toBeDisabled();
  await expect(page.getByRole('radio')).toHaveCount(2);
  // `toBeHidden` also passes if the element does not exist, so the field may either hide these
  // texts or leave them out.
  for (const text of ['*', 'Upload File', 'Max size']) await expect(page.locator('form').getByText(text)).toBeHidden();
  // A text is cut off if its content is wider than its box. The extra pixel allows for rounding:
  // 201 in a box of 200 passes, 202 counts as truncated. Texts inside `.velmo-unseen` are left
  // out. `evaluateAll` does not wait and would return 0 for an empty list, so the visibility check
  // of the email address above has to come first.
  const truncatedCount = await lines
    .locator('bdi:not(.velmo-unseen *)')
    .evaluateAll((texts) => texts.filter(({ clientWidth, scrollWidth }) => scrollWidth > clientWidth + 1).length);
  expect(truncatedCount).toBe(0);
  // A difference of 0 means that the form does not scroll sideways at a width of 320 pixels.
  expect(await page.locator('form').evaluate(({ clientWidth, scrollWidth }) => scrollWidth - clientWidth)).toBe(0);
});

test('dropdowns and date pickers have no accessibility violations', async ({ page }) => {
  test.slow();
  await openGallery(page, 'ar', 'blackTheme');
  // Only the first two buttons are used; the destructuring drops the others.
  const [wheel, list] = await page.locator('app-choice-field button').all();
  const [day, hijriDay] = ['calendar', 'hijri-calendar'].map((type) => page.locator(`app-${type}-field button`).last());
  for (const [type, input] of Object.entries({ wheel, list, day, hijriDay })) {
    await input.click();
    await expect(page.locator('ion-modal')).toBeVisible();
    expect(await getAccessibilityViolations(page, 'ion-modal'), type).toEqual([]);
    await page.keyboard.press('Escape');
    // The next round clicks a field behind the modal and looks for `ion-modal` again, so the old
    // one must be gone first.
    await expect(page.locator('ion-modal')).toBeHidden();
  }
});

test('a user changes a date by scrolling the columns of the date picker', async ({ page }) => {
  // Fixes only the current date; timers keep running, so animations still end. With today on 21
  // December 2026, 1 December is in the past and the same day in 2027 is not.
  await page.clock.setFixedTime(new Date('2026-12-21T08:53:00+04:00'));
  await openGallery(page, 'en', 'defaultTheme');
  const field = page.locator('app-calendar-field button').first();
  const sheet = page.locator('ion-modal');
  const [day, month, year] = ['Day', 'Month', 'Year'].map((name) => sheet.getByRole('slider', { name }));
  const openSheet = async () => {
    await field.click();
    // The sheet slides in, so a Cancel button that is completely inside the viewport shows that it
    // has arrived. Clicks and drags before that could miss their target.
    await expect(sheet.getByRole('button', { name: 'Cancel' })).toBeInViewport({ ratio: 1 });
    await waitForAnimations(page);
  };
  // Drags from the centre of the target to a point measured from its top left corner. The pointer
  // therefore travels half the target's height less than `distance`: 280 pixels for a distance of
  // 300 and a height of 40. A negative distance drags upwards.
  const drag = async (target: Locator, distance: number) => {
    await target.hover();
    const { x, y } = (await target.boundingBox())!;
    await page.mouse.down();
    await page.mouse.move(x + 9, y + distance, { steps: 5 });
    await page.mouse.up();
    await waitForAnimations(page);
  };
  // Repeats the scrolling, because Chromium sometimes ignores the first wheel event after a sheet has opened.
  const scrollDayTo = (value: string, distance: number) =>
    expect(async () => {
      // Repeating is harmless, because callers pass distances far beyond the end of the column,
      // where scrolling stops at the first or last day. The short timeout leaves time for another
      // attempt.
      await day.hover();
      await page.mouse.wheel(0, distance);
      await expect(day).toHaveAttribute('aria-valuetext', value, { timeout: 2000 });
    }).toPass();
  await openSheet();

  // The user can select a past date, but not confirm it.
  await scrollDayTo('1', -5000);
  await sheet.getByRole('button', { name: 'Select' }).click();
  await expect(sheet.getByRole('alert')).toHaveText('Please choose a later day');
  // The refused confirmation must leave the sheet open and the selection unchanged.
  await expect(month).toHaveAttribute('aria-valuetext', 'December');
  // Moves the selection to 1 December 2027, which is allowed, so the message disappears without
  // another confirmation.
  await year.getByText('2027').click();
  await expect(sheet.getByRole('alert')).toBeEmpty();
  await scrollDayTo('31', 5000);
  // The day column stays on 31 although February has no such day. Confirming is refused with a
  // message instead of silently changing the day, so switching to March makes 31 valid again.
  await month.getByText('February').click();
  await sheet.getByRole('button', { name: 'Select' }).click();
  await expect(sheet.getByRole('alert')).toHaveText('Please choose an earlier day');
  await month.getByText('March').click();

  // Neither a drag on a column nor a short upward drag on the heading may close the sheet. The
  // date confirmed below also proves that the day is still 31.
  await drag(day, 300);
  await drag(sheet.getByRole('heading'), -50);
  await expect(sheet).toBeVisible();
  await month.press('Enter');
  await expect(field).toContainText('31/03/2027');

  await openSheet();
  // A long downward drag on the heading dismisses the sheet, unlike the two drags above.
  await drag(sheet.getByRole('heading'), 300);
  await expect(sheet).toHaveCount(0);

  // In landscape orientation, the picker shows fewer rows, but no row is cut off. The selected row stays the same.
  await openSheet();
  await page.setViewportSize({ width: 844, height: 390 });
  // The layout adapts some time after the viewport changes, so the height is polled before
  // anything is measured.
  await expect.poll(() => day.evaluate((column) => column.clientHeight)).toBeLessThan(200);
  await waitForAnimations(page);
  for (const [column, value] of [
    [day, '31'],
    [month, 'March'],
    [year, '2027'],
  ] as const)
    await expect(column).toHaveAttribute('aria-valuetext', value);
  // Divides the height of the column by the height of one row. A column of 120 pixels with rows of
  // 40 gives 3, and half a row cut off would give 2.5. The precision of 1 accepts a deviation of
  // less than 0.05.
  const rows = await day.evaluate((wheel) => wheel.clientHeight / wheel.firstElementChild!.clientHeight);
  expect(rows).toBeCloseTo(3, 1);
});

test('if only one option of a dropdown matches the search, the Confirm button selects it', async ({ page }) => {
  await openGallery(page, 'en', 'defaultTheme');
  const country = page.getByRole('button', { name: /^Country/ });
  const modal = page.locator('ion-modal');
  const openCountries = async () => {
    await country.click();
    // The modal takes the focus when its animation ends.
    await expect(modal).toBeFocused();
  };
  await openCountries();
  await modal.getByRole('searchbox').fill('249');
  // No option is clicked before this, so the value can only come from the single match for 249.
  await modal.getByRole('button', { name: 'Confirm' }).click();
  await expect(country).toHaveText('Country 249');

  // The Enter key of an on-screen keyboard moves the focus to the results, so that the keyboard closes.
  await openCountries();
  await modal.getByRole('searchbox').fill('Country 2');
  await page.keyboard.press('Enter');
  await expect(modal.getByRole('radio').first()).toBeFocused();
  // Without `exact`, the text would also match longer labels such as Country 250.
  await modal.getByText('Country 25', { exact: true }).click();
  await modal.getByRole('button', { name: 'Confirm' }).click();
  await expect(country).toHaveText('Country 25');
});

test('a date and a time can be typed column by column', async ({ page }) => {
  await openGallery(page, 'en', 'defaultTheme');
  // A date in May of next year is in the future whenever the test runs.
  const year = new Date().getFullYear() + 1;
  for (const [position, columns, expected] of [
    [0, ['12', 'May', `${year}`], `12/05/${year}`],
    [2, ['9', '5', 'PM'], '9:05 PM'],
  ] as const) {
    const field = page.locator('app-calendar-field button').nth(position);
    await field.click();
    // Keys typed before the first column has the focus would be lost.
    await expect(page.locator('ion-modal [role=slider]').first()).toBeFocused();
    for (const [index, text] of columns.entries()) {
      // The first column already has the focus, so Tab is pressed only between columns. For the
      // time this types 9, Tab, 5, Tab, PM, and the minute 5 is shown as 05.
      if (index > 0) await page.keyboard.press('Tab');
      await page.keyboard.type(text);
    }
    await page.keyboard.press('Enter');
    await expect(field).toHaveText(expected);
  }
});

test('the selected row of a picker is the submitted value, even if the user confirms while the column scrolls', async ({
  page,
}) => {
  await openGallery(page, 'en', 'defaultTheme');
  const field = page.locator('app-calendar-field button').first();
  const sheet = page.locator('ion-modal');
  // Starts on the first day of a month, because 29 February does not exist in the other years.
  const nextYear = String(new Date().getFullYear() + 1);
  await field.click();
  await sheet.getByRole('slider', { name: 'Day' }).getByText('1', { exact: true }).click();
  await sheet.getByRole('slider', { name: 'Year' }).getByText(nextYear).click();
  await sheet.getByRole('button', { name: 'Select' }).click();
  await expect(sheet).toHaveCount(0);
  // A short, a medium and a long scroll, so that the confirmation meets the column at different
  // stages of its movement.
  for (const distance of [200, 1200, 3000]) {
    await field.click();
    await waitForAnimations(page);
    // Scrolls smoothly, like a swipe, and confirms before the column stops.
    const selectedYear = await sheet.getByRole('slider', { name: 'Year' }).evaluate(async (column, top) => {
      column.scrollBy({ top, behavior: 'smooth' });
      // Long enough for the scrolling to begin, short enough that it has not ended. Waiting,
      // clicking and reading happen in one browser call, because separate Playwright calls would
      // add delays in which the column could stop.
      await new Promise((resolve) => setTimeout(resolve, 120));
      const confirm = document.querySelector<HTMLElement>('ion-modal .buttons ion-button')!;
      confirm.click();
      // Read directly after the click, so this is the row that was highlighted at the moment of
      // confirmation. The field must show the same year.
      return column.querySelector('.is-chosen')!.textContent;
    }, distance);
    await expect(sheet).toHaveCount(0);
    await expect(field).toContainText(`/${selectedYear}`);
  }
});

test('the file field replaces a failed upload when the user selects the file again', async ({ page, backOffice }) => {
  await openGallery(page, 'en', 'defaultTheme');
  const field = page.locator('app-file-field');
  const row = (name: string) => field.locator('.velmo-file', { hasText: name });
  // All files claim to be PDFs and contain just their own name, so the refusal of `letter.docx`
  // cannot come from the MIME type.
  const selectFiles = (...names: string[]) =>
    field
      .locator('input[type=file]')
      .setInputFiles(names.map((name) => ({ name, mimeType: 'application/pdf', buffer: Buffer.from(name) })));

  // Replaces only the next upload response, so the second upload of `lost.pdf` succeeds.
  await backOffice.mockResponse('DocumentsClient.upload', 'serverError');
  await selectFiles('lost.pdf');
  await expect(row('lost.pdf')).toContainText('please upload again');

  await selectFiles('passport.pdf', 'letter.docx', 'صورة الهوية.png', 'lost.pdf');
  await expect(row('letter.docx')).toContainText('Invalid file Type');
  for (const name of ['passport.pdf', 'صورة الهوية.png', 'lost.pdf'])
    await expect(row(name).getByRole('button', { name: 'Download' })).toBeVisible();
  expect(await getAccessibilityViolations(page, 'app-file-field')).toEqual([]);

  await row('passport.pdf').getByRole('button', { name: 'Remove' }).click();
  // Four files were selected and one was removed. A leftover row of the failed upload would make
  // this 4.
  await expect(field.locator('.velmo-file')).toHaveCount(3);
  // The row can disappear before the back office has received the call, so the list of calls is
  // polled.
  await expect.poll(() => backOffice.getCalls('DocumentsClient.deleteAttachment')).toHaveLength(1);
});

test('a user uploads files by dragging them onto the file field', async ({ page }) => {
  await openGallery(page, 'en', 'defaultTheme');
  // Dispatches a drag event with a text and optional files, and returns whether the field has
  // handled it. `dispatchEvent` returns false if a listener called `preventDefault`, hence the
  // negation. The `DataTransfer` is created in the browser because it cannot be passed there from
  // Node.
  const drag = (type: string, names: string[] = []) =>
    page.getByRole('button', { name: 'Upload File' }).evaluate(
      (input, [type, ...names]) => {
        const dataTransfer = new DataTransfer();
        dataTransfer.setData('text/plain', 'a word');
        for (const name of names) dataTransfer.items.add(new File([name], name));
        return !input.dispatchEvent(new DragEvent(type, { bubbles: true, cancelable: true, dataTransfer }));
      },
      [type, ...names],
    );
  const files = ['scan.pdf', 'program.exe'];
  // Dragged text alone must be left to the browser, so neither event is cancelled. With files,
  // both must be: cancelling `dragover` is what permits a drop.
  expect([await drag('dragover'), await drag('drop')]).toEqual([false, false]);
  expect([await drag('dragover', files), await drag('drop', files)]).toEqual([true, true]);
  const rows = page.locator('app-file-field .velmo-file');
  await expect(rows.getByRole('button', { name: 'Download File as Pdf button scan.pdf' })).toBeVisible();
  await expect(rows.last()).toContainText('Invalid file Type');
});

test('a user selects a suggested location with the keyboard and moves the marker on the map', async ({ page }) => {
  await openGallery(page, 'en', 'defaultTheme');
  const search = page.getByRole('textbox', { name: 'Place Of Execution' });
  await search.pressSequentially('al ain');
  await expect(page.getByRole('button', { name: 'Al Ain' })).toHaveCount(2);
  expect(await getAccessibilityViolations(page, 'app-google-map-field')).toEqual([]);
  // Moves from the text field to the suggestions with Tab alone. After the selection, the focus
  // must return to the text field.
  await page.keyboard.press('Tab');
  await page.keyboard.press('Tab');
  await page.keyboard.press('Enter');
  await expect(search).toHaveValue('Al Mutarad, Al Ain');
  await expect(search).toBeFocused();
  await expect(page.locator('pre')).toContainText(/"lat": \d+/);

  const marker = page.getByRole('button', { name: 'Marker' });
  // Each key press moves the marker a little to the north, until the address below it changes.
  for (let step = 0; step < 20; step++) await marker.press('ArrowUp');
  await expect(search).toHaveValue('Al Jimi, Al Ain');
  // Leaves room in the viewport for the downward drag of 240 pixels.
  await marker.evaluate((element) => element.scrollIntoView({ block: 'center' }));
  await marker.hover();
  await page.mouse.down();
  const { x, y } = (await marker.boundingBox())!;
  await page.mouse.move(x, y + 240, { steps: 3 });
  await page.mouse.up();
  await expect(search).toHaveValue('Al Mutarad, Al Ain');
});

test('the map field keeps the text of a phone keyboard, and the house number when the marker moves', async ({
  page,
}) => {
  await openGallery(page, 'en', 'defaultTheme');
  const place = page.getByRole('textbox', { name: 'Place Of Execution' });
  await typeOnPhone(place, 'Al Jimi');
  // The space after the word must survive while the user is still typing.
  await expect(place).toHaveValue('Al Jimi ');
  await page.getByRole('button', { name: 'Al Jimi, Al Ain' }).click();
  await expect(place).toHaveValue('Al Jimi, Al Ain');

  await place.press('End');
  // `insertText` sends input without key events, as phone keyboards often do, and adds whole words
  // at once.
  for (const word of [', Villa ', '12 ']) await page.keyboard.insertText(word);
  const marker = page.getByRole('button', { name: 'Marker' });
  for (let step = 0; step < 20; step++) await marker.press('ArrowDown');
  await expect(page.locator('pre')).toContainText(/"lat": 24\.1\d+/);
  // The moved marker is still in Al Jimi. The address is kept together with the added house
  // number, and only the trailing space is gone.
  await expect(place).toHaveValue('Al Jimi, Al Ain, Villa 12');
});

test('the map field suggests places only while the user is in the field', async ({ page }) => {
  await openGallery(page, 'en', 'defaultTheme');
  const place = page.getByRole('textbox', { name: 'Place Of Execution' });
  const [karama, jimi] = ['Al Karama', 'Al Jimi'].map((name) => page.getByRole('button', { name }));
  await place.focus();
  await page.keyboard.insertText('Al ');
  await expect(karama).toBeVisible();

  // Types and leaves the field at once, because suggestions load 200 ms after the last input.
  await place.evaluate((input: HTMLInputElement) => {
    // Turns "Al " into "Al Jimi ". Input and blur happen in the same browser call, so no
    // suggestion can load between them.
    input.value += 'Jimi ';
    input.dispatchEvent(new Event('input', { bubbles: true }));
    input.blur();
  });
  // Longer than the field needs to load suggestions.
  await page.waitForTimeout(600);
  // A check for absence passes immediately, so it proves something only after the wait above.
  await expect(jimi).toHaveCount(0);
  await expect(karama, 'the fields below do not move').toBeVisible();
  // Returning to the field is enough to load suggestions for the text that is already there.
  await place.focus();
  await expect(jimi).toBeVisible();
});

test('a text field formats its text only when it loses the focus, not while the user types', async ({ page }) => {
  await openGallery(page, 'en', 'defaultTheme');
  const entries: [label: string, typed: string, normalized: string][] = [
    ['Name', 'Abu Dhabi ', 'Abu Dhabi'],
    ['Email Address', 'name@example.info ', 'name@example.info'],
    ['Mobile Number', '+971 50 123 4567', '00971501234567'],
    ['Annual Budget', '٥٠٠٠٫٥', '5000.5'],
  ];
  for (const [label, typed, normalized] of entries) {
    const input = page.getByRole('textbox', { name: label }).first();
    await input.focus();
    // Types the first characters last, like a user who has forgotten them. The cursor must not jump.
    await page.keyboard.insertText(typed.slice(3));
    // The number +971 50 123 4567 is first inserted without "+97", which then follows at the
    // start, one character at a time. If the field moved the cursor to the end after an input, the
    // characters would land in the wrong places.
    await input.press('Home');
    for (const character of typed.slice(0, 3)) await page.keyboard.insertText(character);
    await expect(input).toHaveValue(typed);
    // Tab takes the focus away, which triggers the formatting: "+" becomes "00", spaces around the
    // text disappear and Arabic digits become Western ones.
    await input.press('Tab');
    await expect(input).toHaveValue(normalized);
    await expect(input).toHaveAttribute('aria-invalid', 'false');
  }
  // The form must hold the normalized values too, not just display them.
  expect(JSON.parse((await page.locator('pre').textContent())!)).toMatchObject({
    name: 'Abu Dhabi',
    email: 'name@example.info',
    mobile: '00971501234567',
    budget: '5000.5',
  });
});

test('a multi-line text field grows while the user types, so that the whole text is visible', async ({ page }) => {
  await openGallery(page, 'en', 'defaultTheme');
  for (const label of ['Question', 'Request Description']) {
    const input = page.getByRole('textbox', { name: label });
    const heights = () => input.evaluate(({ clientHeight, scrollHeight }) => [clientHeight, scrollHeight]);
    const [initialHeight] = await heights();
    await input.fill('The air conditioning is out of order, and nobody has answered 12-34 yet. '.repeat(5));
    await expect.poll(async () => (await heights())[0]).toBeGreaterThan(initialHeight * 1.5);
    const [height, contentHeight] = await heights();
    // Equal heights mean that no line is hidden and the field needs no scroll bar.
    expect(contentHeight).toBe(height);
  }
  // Continues in the field that the loop filled last, Request Description, which must not accept
  // line breaks. Changing the order of the labels would send the key to the other field.
  await page.keyboard.press('Enter');
  await expect(page.getByRole('textbox', { name: 'Request Description' })).not.toHaveValue(/\n/);
});

test('a focused field keeps its text and cursor while the user looks at another browser tab', async ({
  browserName,
  page,
}) => {
  test.skip(browserName === 'webkit', 'Playwright always gives the focus to WebKit pages');
  test.slow();
  await openGallery(page, 'en', 'defaultTheme');
  if (browserName === 'chromium') {
    // By default, Playwright pretends that every page has the focus.
    const session = await page.context().newCDPSession(page);
    await session.send('Emulation.setFocusEmulationEnabled', { enabled: false });
  }
  const otherTab = await page.context().newPage();
  const focusTab = async (browserTab: Page) => {
    await browserTab.bringToFront();
    // Always asks the app's page: it must have the focus if it is the tab in front, and must have
    // lost it otherwise. Without this check, the test could switch back before the page has
    // noticed the change.
    await expect.poll(() => page.evaluate(() => document.hasFocus())).toBe(browserTab === page);
  };
  // These texts end with spaces or line breaks, or contain a number, so formatting them on leaving
  // the tab would change them visibly.
  for (const [label, typed] of [
    ['Name', 'Is it meant: '],
    ['Question', 'Dear all,\n\n'],
    ['Mobile Number', '+971 50 '],
  ]) {
    await test.step(label, async () => {
      await focusTab(page);
      const input = page.locator(`[aria-label^="${label}"]:is(input, textarea)`).first();
      const state = () => input.evaluate((input: HTMLInputElement) => [input.value, input.selectionStart]);
      await input.fill('');
      await input.pressSequentially(typed);
      await input.press('ArrowLeft');
      await focusTab(otherTab);
      await focusTab(page);
      // ArrowLeft has put the cursor before the last character. For "+971 50 " with its 8
      // characters the position is 7, and a cursor reset to the end would give 8.
      expect(await state()).toEqual([typed, typed.length - 1]);
    });
  }
});

test('a text field accepts text from an autofill tool that dispatches only a change event', async ({ page }) => {
  await openGallery(page, 'en', 'defaultTheme');
  await page
    .getByRole('textbox', { name: 'Name' })
    .first()
    .evaluate((input: HTMLInputElement) => {
      // Setting the value in a script fires no event, so the change event below is the only signal
      // that the field gets. It must also trim the spaces.
      input.value = ' Maryam ';
      input.dispatchEvent(new Event('change', { bubbles: true }));
    });
  await expect(page.locator('pre')).toContainText('"name": "Maryam"');
});

test('a user fills in every type of form field in Arabic', async ({ page }) => {
  await page.clock.setFixedTime(new Date('2026-12-24T10:30:00+04:00'));
  await openGallery(page, 'ar', 'defaultTheme');
  const field = (type: string, position = 0) => page.locator(`app-${type}-field`).nth(position);
  const modal = page.locator('ion-modal');
  // Opens a field's modal, selects a value, confirms and waits until the modal is closed. Without
  // `selectValue`, it confirms whatever the modal has preselected.
  const selectInModal = async (
    type: string,
    selectValue: () => Promise<unknown> = async () => undefined,
    position = 0,
  ) => {
    await field(type, position).getByRole('button').click();
    await selectValue();
    await modal.getByRole('button', { name: /^(اختر|تأكيد)$/ }).click();
    await expect(modal).toBeHidden();
  };

  await page.getByLabel('الاسم').first().fill('مريم');
  await page.getByLabel('رقم الهوية الإماراتية').pressSequentially('784198712345671');
  await page.getByLabel('الميزانية السنوية').fill('12500');

  await selectInModal('choice', () => modal.getByText('Evening').click());
  await selectInModal(
    'choice',
    async () => {
      const search = modal.getByRole('searchbox', { name: 'بحث' });
      await search.fill('nowhere');
      await modal.getByRole('button', { name: 'مسح بحث' }).click();
      await expect(search).toBeFocused();
      // The search has to ignore the invisible right-to-left mark, upper and lower case and the
      // order of the words.
      await search.fill('\u200F25 COUNTRY');
      await expect(modal.getByRole('radio')).toHaveCount(4);
      await modal.getByLabel('Country 250').check();
    },
    1,
  );
  await selectInModal(
    'choice',
    async () => {
      await modal.getByLabel('Monday').check();
      // Selecting every day clears and disables the single days, so the form below contains just
      // one entry in `days`.
      await modal.getByLabel('Every day').check();
      await expect(modal.getByLabel('Monday')).toBeDisabled();
      await expect(modal.getByLabel('Monday')).not.toBeChecked();
    },
    2,
  );
  await expect(page.getByRole('radio')).toHaveCount(2);
  await page.getByRole('radio').first().check();
  // Accepts the preselected date, which is the fixed current day.
  await selectInModal('calendar');
  await selectInModal(
    'calendar',
    async () => {
      const minute = modal.getByRole('slider').nth(1);
      await expect(minute).toBeVisible();
      await waitForAnimations(page);
      await minute.hover();
      // A small scroll to minute 01. The result is 10:01 in the Emirates, which the form stores as
      // 06:01 UTC.
      await page.mouse.wheel(0, 50);
      await expect(minute).toHaveAttribute('aria-valuetext', '01');
    },
    2,
  );
  await page.getByRole('checkbox').check();

  const visitors = page.locator('app-repeat-section');
  const addVisitorButton = visitors.getByRole('button', { name: '+' });
  // One row exists at the start, so three clicks make four, the number at which the button
  // disappears.
  for (let rows = 1; rows < 4; rows++) await addVisitorButton.click();
  await expect(addVisitorButton).toBeHidden();
  await visitors.getByRole('textbox').last().fill('خالد');
  // Removes the first row. The name typed into the fourth row must move up with it, to the third
  // of the remaining rows.
  await visitors.getByRole('button').first().click();
  await expect(addVisitorButton).toBeVisible();

  // `toMatchObject` ignores additional properties, but arrays must have the same length. The test
  // therefore fails if a removed visitor or a cleared day is still in the form.
  expect(JSON.parse((await page.locator('pre').textContent())!)).toMatchObject({
    name: 'مريم',
    identity: '784-1987-1234567-1',
    budget: '12500',
    period: 266990001,
    country: { value: 249, label: 'Country 250' },
    days: [{ value: '8' }],
    source: '2',
    date: '2026-12-24T08:00:00.000Z',
    time: '2026-12-24T06:01:00.000Z',
    terms: true,
    visitors: [{}, {}, { visitor: 'خالد' }],
  });
  await expect(field('calendar')).toContainText('24/12/2026');
  await expect(field('calendar', 2)).toContainText('10:01 ص');
});
