import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';

@Injectable({ providedIn: 'root' })
export class InstalledAppsService {
  /** Whether an app is on the phone: by its address scheme on iOS ("name://"), by its package name on Android. */
  async isInstalled(app: string): Promise<boolean> {
    if (!Capacitor.isNativePlatform()) return false;
    const { AppLauncher } = await import('@capacitor/app-launcher');
    return (await AppLauncher.canOpenUrl({ url: app })).value;
  }
}
