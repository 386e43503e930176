import { updated, version } from '../../../package.json';
import { settings } from '../settings';

const { root, english, arabic } = settings.liveChat;
const liveChat = (access: string) => `${root}/overlay-widget?param=${access},agent_online,notchat,,overlay`;

/**
 * The constants that the side menu needs. They are separate from the other constants, because the menu is part of the
 * first download.
 */
export const menuConstants = {
  liveChatEnglish: liveChat(english),
  liveChatArabic: liveChat(arabic),
  /** Date of the latest app update. */
  date: updated,
  version,
};
