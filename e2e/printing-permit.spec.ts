/*
 * Fills in the printing permit form as an organisation and checks both the messages on the page
 * and the body that reaches the API. One test creates a request, the other corrects a returned
 * one, where removing the stored article must take effect only on submission. The form object
 * finds fields by their labels, and the recorded calls are read after the success dialog, when the
 * request has been sent.
 */
import { expect, test } from './fixtures';
import { dialog, Form } from './form';

const API_CLIENT = 'RequestIssuanceOfPermitPublicationPrintingClient';
const slug = 'request-issuance-of-permit-for-publication-or-printing-of-islamic-materials';
const official = { as: 'official', language: 'en' } as const;

// Outside a test, this triples the timeout of each test in the file.
test.slow();

/**
 * The keys are the labels of the form fields. The list leaves out the pickers and the two fields
 * that the first test needs for its validation message.
 */
const article = {
  'Article Title': 'Mercy',
  Author: 'Ahmed',
  Detective: 'Khaled',
  Publisher: 'Harbour Press',
  'Year Of Publication': '2025',
  Measurement: 'A5',
  'Number of Pages': '120',
};

test('an official organisation requests a permit to print an article', async ({ backOffice, page }) => {
  await backOffice.openApp(page, `/services/forms/2/3/new-${slug}`, official);
  const form = new Form(page);
  await form.submit();
  await expect(page.getByText('Please fill at least one Scientific Article')).toBeVisible();
  await form.selectInPicker('Request Type', 'Printing');
  await form.selectInPicker('Article Type', 'Other');
  await form.fill(article);
  await form.selectInPicker('Language', 'Arabic');
  // Two required fields are still empty at this point, so the click must show a message instead of
  // adding the article.
  await form.clickButton('Add Scientific Article');
  await expect(page.getByText('Please fill fields necessary')).toBeVisible();
  await form.fill({ 'Other Article Type': 'Calendar', 'Place of publication / Emirate': 'Karsa' });
  await form.clickButton('Add Scientific Article');
  await expect(form.root.locator('app-rows')).toContainText('Harbour Press');
  await expect(page.getByText('You can add only 1')).toBeVisible();
  // The form accepts one article, so its input fields disappear once that article is added.
  await expect(form.field('Author')).toHaveCount(0);

  await form.root.getByRole('checkbox').click();
  await expect(form.root.getByRole('link', { name: 'view on map' })).toBeVisible();
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await backOffice.getCalls(`${API_CLIENT}.createOrModifyOrRenewRequest`);
  // Extra properties are ignored, but the arrays must have exactly these lengths. The number of
  // pages is sent as the text that was typed.
  expect(body).toMatchObject({
    authorMaterialType: 266990007,
    receivedByHand: true,
    scientificArticle: [{ id: 0, articleTitle: 'Mercy', language: 266990000, numberOfPages: '120', isNew: false }],
    documents: [],
  });
});

test('an official organisation replaces the article in a printing request that was returned for correction', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, `/auth/dashboard/${slug}/PRINTING-REJECTED/preview`, official);
  const form = new Form(page);
  await expect(form.root.getByText('Rejection Document')).toBeVisible();

  await backOffice.openApp(page, `/auth/dashboard/${slug}/PRINTING-RETURNED/update`, official);
  await form.root.locator('app-rows').getByRole('button').click();
  await dialog(page).getByRole('button', { name: 'Confirm' }).click();
  await expect(form.root.locator('app-rows dd')).toHaveCount(0);
  // Confirming the dialog removes the article only from the page. The count changes from 0 here to
  // 1 after submitting, so a user who leaves the form keeps the stored article.
  expect(await backOffice.getCalls(`${API_CLIENT}.deleteScientificArticlet`)).toHaveLength(0);
  await form.fill(article);
  await form.selectInPicker('Language', 'English');
  await form.clickButton('Add Scientific Article');
  await form.attachFiles('Copy Of The Quran', 'copy.pdf');
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  expect(await backOffice.getCalls(`${API_CLIENT}.deleteScientificArticlet`)).toHaveLength(1);
  const [{ body }] = await backOffice.getCalls(`${API_CLIENT}.reviewRequest`);
  expect(body).toMatchObject({
    scientificArticle: [{ articleTitle: 'Mercy', isNew: true }],
    documents: [expect.any(String)],
  });
  expect(body).not.toHaveProperty('mainRequestId');

  // A user can add only one article, but a stored request may contain more.
  const scientificArticle = ['Mercy', 'Hope'].map((articleTitle) => ({ articleTitle }));
  const values = { scientificArticle, receivedByHand: true };
  const number = await backOffice.createRequest(API_CLIENT, { account: 'official', state: 'returned', values });
  await backOffice.openApp(page, `/auth/dashboard/${slug}/${number}/update`, official);
  // Both stored articles must be shown, and their number must not block the submission.
  await expect(form.root.locator('app-rows .velmo-card')).toHaveCount(2);
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
});
