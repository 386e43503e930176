import { expect, test } from './fixtures';
import { Form } from './form';

const FATWA = '/services/forms/1/1/request-personal-fatwa';

test('after 15 minutes without activity, only the visible form keeps the input of a visitor', async ({
  backOffice,
  page,
}) => {
  await page.clock.install();
  await backOffice.openApp(page, FATWA, { language: 'en' });
  const form = new Form(page);
  await form.fill({ Question: 'Is this private?' });
  await page.clock.fastForward('15:00');
  await expect(form.field('Question')).toHaveValue(/private/);
  await page.getByRole('link', { name: 'logo' }).last().click();
  await expect(page).toHaveURL(/#\/home$/);
  await page.clock.fastForward('15:00');
  await page.goBack();
  await expect(form.field('Question')).toHaveValue('');
});
