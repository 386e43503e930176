import { settings } from '../settings';
import { cleanText } from './input-normalization';

const SUPPORTED_PROTOCOL = /^(?:https?|mailto|sms|tel|whatsapp):./i;
/** Matches URLs without a protocol, such as "www.example.org/form.pdf", but no file names or email addresses. */
const STARTS_WITH_HOST = /^(?![^/?#]+\.(?:aspx?|docx?|html?|jpe?g|pdf|png|xlsx?)$)[^\s/?#@:]+\.[a-z]{2,}(?=[/?#:]|$)/i;

/** Matches spaces and all characters outside ASCII, such as Arabic letters. */
const UNENCODED_CHARACTERS = /[^!-~]+/g;

/** Converts a typed web address to a complete URL. Returns `undefined` for invalid text, such as "none". */
export function toWebUrl(rawUrl?: string | null): string | undefined {
  const url = addProtocolAndHost(cleanText(rawUrl ?? ''));
  if (!SUPPORTED_PROTOCOL.test(url)) return undefined;
  try {
    // iOS 16 cannot parse URLs that contain Arabic letters.
    const encodedUrl = url.replace(UNENCODED_CHARACTERS, encodeURIComponent);
    // Throws an error if the URL is invalid.
    new URL(encodedUrl);
    return encodedUrl;
  } catch {
    return undefined;
  }
}

/**
 * Adds the protocol to addresses such as "www.example.org", and the department's website to paths such as "/page".
 * Other text stays unchanged.
 */
function addProtocolAndHost(url: string): string {
  if (url.startsWith('//')) return `https:${url}`;
  const isPath = /^[./]+\w/.test(url);
  // The URL of the website ends with a slash.
  if (isPath) return settings.website + url.replace(/^[./]+/, '');
  const lacksProtocol = STARTS_WITH_HOST.test(url);
  return lacksProtocol ? `https://${url}` : url;
}
