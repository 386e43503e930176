import { TestBed } from '@angular/core/testing';
import { TypedTexts } from './typed-texts';

it('marks what is not in the language around it, also when a text changes', async () => {
  document.documentElement.lang = 'en';
  document.body.innerHTML = '';
  TestBed.inject(TypedTexts).start();
  document.body.innerHTML = '<h2>Mosque</h2><p>مسجد النور<bdi>Noor</bdi></p><b>M-12:30</b><i>Mosque مسجد</i>';
  const marks = () => [...document.body.querySelectorAll<HTMLElement>('*')].map(({ lang }) => lang);
  await vi.waitFor(() => expect(marks()).toEqual(['', 'ar', 'en', '', '']));
  document.querySelector('h2')!.firstChild!.nodeValue = 'مسجد';
  await vi.waitFor(() => expect(marks()[0]).toBe('ar'));
});
