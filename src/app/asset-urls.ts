// @ts-expect-error TypeScript cannot import text files. The import adds the licence of the font to the build.
import typeface from '../../node_modules/@fontsource/ibm-plex-sans-arabic/LICENSE' with { loader: 'file' };
import ar from '../../public/assets/i18n/ar.json' with { loader: 'file' };
import en from '../../public/assets/i18n/en.json' with { loader: 'file' };
import menu from '../../public/assets/menu/menu.json' with { loader: 'file' };

/**
 * URLs of the translations by language, and of other static files. The build adds a hash of the content to each URL.
 */
export const assetUrls = { ar, en, menu, typeface } as unknown as Record<string, string>;
