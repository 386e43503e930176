import { settings } from '../settings';
import { cleanText } from './input-normalization';

const SUPPORTED_PROTOCOL = /^(?:https?|mailto|sms|tel|whatsapp):./i;
/** "www.example.org/form.pdf", unlike "form.pdf" and "sara@example.org". */
const STARTS_WITH_HOST = /^(?![^/?#]+\.(?:aspx?|docx?|html?|jpe?g|pdf|png|xlsx?)$)[^\s/?#@:]+\.[a-z]{2,}(?=[/?#:]|$)/i;

/**
 * Where a web address leads that somebody has typed; nothing for "none" or a dash. People leave out the protocol, and the
 * department the name of its own site: for both a browser would look within the app.
 */
export function toWebUrl(rawUrl?: string | null): string | undefined {
  const text = cleanText(rawUrl ?? '')
    .replace(/^(?=\/\/)/, 'https:')
    .replace(/^[./]+(?=\w)/, settings.website);
  const url = STARTS_WITH_HOST.test(text) ? `https://${text}` : text;
  try {
    // Arabic letters in an address are more than iOS 16 can read
    const encodedUrl = url.replace(/[^!-~]+/g, encodeURIComponent);
    new URL(encodedUrl);
    return SUPPORTED_PROTOCOL.test(encodedUrl) ? encodedUrl : undefined;
  } catch {
    return undefined;
  }
}
