/** An entry of the side menu in `public/assets/menu/menu.json`. */
export interface MenuItem {
  /** Translation key of the label. */
  title: string;
  /** URL of a page or an external website. Empty for entries with children or an action. */
  url: string;
  hasChildren: boolean;
  children?: MenuItem[];
  /** Whether only signed-in users see the entry. */
  isAuth: boolean;
  /** Whether only visitors see the entry. */
  showInGLobalOnly?: boolean;
  /** Whether `url` is an external website. */
  isExternal: boolean;
  action?: 'openHappinessMeter' | 'shareApp' | 'openLiveChat';
  /** Key of another app in `settings.stores`. The menu entry opens this app in the app store. */
  openAppInStores?: 'prayerTimes' | 'mirrowen';
  /** URL of the icon in front of the label. */
  icon?: string;
}
