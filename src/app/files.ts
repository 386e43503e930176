import menu from '../../public/assets/menu/menu.json' with { loader: 'file' };
import ar from '../../public/assets/i18n/ar.json' with { loader: 'file' };
import en from '../../public/assets/i18n/en.json' with { loader: 'file' };

/** The addresses of the texts in each language and of the menu. The build lets them change with what the files hold. */
export const files = { ar, en, menu } as unknown as Record<string, string>;
