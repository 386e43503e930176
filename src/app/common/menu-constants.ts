import { updated, version } from '../../../package.json';
import { settings } from '../settings';

const { root, english, arabic } = settings.liveChat;
const liveChat = (access: string) => `${root}/overlay-widget?param=${access},agent_online,notchat,,overlay`;

/** What the menu needs of the app's constants. It comes with the first page, and the others need not. */
export const menuConstants = {
  liveChatEnglish: liveChat(english),
  liveChatArabic: liveChat(arabic),
  /** The date of the last update, as the menu shows it. */
  date: updated,
  version,
};
