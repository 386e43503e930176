import { updated, version } from '../../../package.json';
import { settings } from '../settings';

const { root, english, arabic } = settings.liveChat;
const liveChat = (access: string) => `${root}/overlay-widget?param=${access},agent_online,notchat,,overlay`;

/** Constants for the side menu. They have their own file, because the side menu is part of the first download. */
export const menuConstants = {
  liveChatEnglish: liveChat(english),
  liveChatArabic: liveChat(arabic),
  /** Date of the latest app update. */
  date: updated,
  version,
};
