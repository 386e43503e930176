import { TestBed } from '@angular/core/testing';
import { SettingsService } from './settings.service';

it('prints a dark page on white paper, and shows it dark again', () => {
  const settings = TestBed.inject(SettingsService);
  if (settings.themeColor.value !== 'blackTheme') settings.toggleTheme();
  // whoever changes the paper meanwhile may cause a second one
  for (const _ of [1, 2]) window.dispatchEvent(new Event('beforeprint'));
  expect(settings.getSelectedThemeDetails()).toBe('defaultTheme');
  window.dispatchEvent(new Event('afterprint'));
  expect(settings.getSelectedThemeDetails()).toBe('blackTheme');
  localStorage.clear();
});
