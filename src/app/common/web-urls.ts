import { settings } from '../settings';
import { cleanText } from './input-normalization';

const SUPPORTED_PROTOCOL = /^(?:https?|mailto|sms|tel|whatsapp):./i;
/** Matches URLs without a protocol, such as "www.example.org/form.pdf", but no file names or email addresses. */
const STARTS_WITH_HOST = /^(?![^/?#]+\.(?:aspx?|docx?|html?|jpe?g|pdf|png|xlsx?)$)[^\s/?#@:]+\.[a-z]{2,}(?=[/?#:]|$)/i;

/** Matches spaces and all characters outside ASCII, such as Arabic letters. */
const UNENCODED_CHARACTERS = /[^!-~]+/g;

/**
 * Converts a typed web address to a complete URL: "www.example.org" to "https://www.example.org". Returns `undefined` for
 * invalid text, such as "none".
 */
export function toWebUrl(rawUrl?: string | null): string | undefined {
  const url = addProtocolAndHost(cleanText(rawUrl ?? ''));
  // An invalid text still has no protocol.
  if (!SUPPORTED_PROTOCOL.test(url)) return undefined;
  try {
    // iOS 16 cannot parse URLs that contain Arabic letters.
    const encodedUrl = url.replace(UNENCODED_CHARACTERS, encodeURIComponent);
    // Throws an error if the URL is invalid.
    const { protocol } = new URL(encodedUrl);
    // `protocol` is in lower case. A typed URL can start with "Http://", because phones capitalize the first letter.
    return protocol + encodedUrl.slice(protocol.length);
  } catch {
    return undefined;
  }
}

/** Adds the missing parts to the start of a URL. Complete URLs and other text stay unchanged. */
function addProtocolAndHost(url: string): string {
  // "//example.org/page"
  if (url.startsWith('//')) return `https:${url}`;
  // "/page", "./page" or "../page" on the department's website, whose URL ends with a slash.
  const isPath = /^[./]+\w/.test(url);
  if (isPath) return settings.website + url.replace(/^[./]+/, '');
  // "www.example.org/page"
  const lacksProtocol = STARTS_WITH_HOST.test(url);
  return lacksProtocol ? `https://${url}` : url;
}
