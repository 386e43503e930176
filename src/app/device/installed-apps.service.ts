import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';

@Injectable({ providedIn: 'root' })
export class InstalledAppsService {
  /**
   * Whether another app is installed on the phone. `appId` is a URL scheme such as "name://" on iOS, and a package name
   * on Android.
   */
  async isInstalled(appId: string): Promise<boolean> {
    if (!Capacitor.isNativePlatform()) return false;
    const { AppLauncher } = await import('@capacitor/app-launcher');
    return (await AppLauncher.canOpenUrl({ url: appId })).value;
  }
}
