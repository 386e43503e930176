import { settings } from '../settings';
import { cleanText } from './input-normalization';

const SUPPORTED_PROTOCOL = /^(?:https?|mailto|sms|tel|whatsapp):./i;
/** Matches URLs without a protocol, such as "www.example.org/form.pdf", but no file names or email addresses. */
const STARTS_WITH_HOST = /^(?![^/?#]+\.(?:aspx?|docx?|html?|jpe?g|pdf|png|xlsx?)$)[^\s/?#@:]+\.[a-z]{2,}(?=[/?#:]|$)/i;

/** Converts a typed web address to a complete URL. Returns `undefined` for invalid text, such as "none". */
export function toWebUrl(rawUrl?: string | null): string | undefined {
  const url = addProtocolAndHost(cleanText(rawUrl ?? ''));
  try {
    // iOS 16 cannot parse URLs that contain Arabic letters.
    const encodedUrl = url.replace(/[^!-~]+/g, encodeURIComponent);
    new URL(encodedUrl);
    return SUPPORTED_PROTOCOL.test(encodedUrl) ? encodedUrl : undefined;
  } catch {
    return undefined;
  }
}

function addProtocolAndHost(url: string): string {
  if (url.startsWith('//')) return `https:${url}`;
  // A path such as "/page" refers to the department's website.
  const isRelative = /^[./]+\w/.test(url);
  if (isRelative) return url.replace(/^[./]+/, settings.website);
  return STARTS_WITH_HOST.test(url) ? `https://${url}` : url;
}
