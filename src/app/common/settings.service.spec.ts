import { TestBed } from '@angular/core/testing';
import { SettingsService } from './settings.service';

it('a page in the dark theme is printed in the light theme, and is dark again afterwards', () => {
  const settings = TestBed.inject(SettingsService);
  if (settings.themeColor.value !== 'blackTheme') settings.toggleTheme();
  // Some browsers fire this event again when the user changes the paper size in the print dialog.
  for (const _ of [1, 2]) window.dispatchEvent(new Event('beforeprint'));
  expect(settings.getSelectedThemeDetails()).toBe('defaultTheme');
  window.dispatchEvent(new Event('afterprint'));
  expect(settings.getSelectedThemeDetails()).toBe('blackTheme');
  localStorage.clear();
});
