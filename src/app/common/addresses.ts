import { settings } from '../settings';
import { clean } from './entries';

const LEADS_ON = /^(?:https?|mailto|sms|tel|whatsapp):./i;
/** "www.example.org/form.pdf", unlike "form.pdf" and "sara@example.org". */
const HOST = /^(?![^/?#]+\.(?:aspx?|docx?|html?|jpe?g|pdf|png|xlsx?)$)[^\s/?#@:]+\.[a-z]{2,}(?=[/?#:]|$)/i;

/**
 * Where a web address leads that somebody has typed; nothing for "none" or a dash. People leave out the protocol, and the
 * department the name of its own site: for both a browser would look within the app.
 */
export function addressOf(typed?: string | null): string | undefined {
  const text = clean(typed ?? '')
    .replace(/^(?=\/\/)/, 'https:')
    .replace(/^[./]+(?=\w)/, settings.website);
  const address = HOST.test(text) ? `https://${text}` : text;
  try {
    // Arabic letters in an address are more than iOS 16 can read
    const readable = address.replace(/[^!-~]+/g, encodeURIComponent);
    new URL(readable);
    return LEADS_ON.test(readable) ? readable : undefined;
  } catch {
    return undefined;
  }
}
