import { Component, computed, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, RouterLink, Routes } from '@angular/router';
import { IonContent, IonHeader, IonIcon, IonRouterLinkWithHref } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { map, of } from 'rxjs';
import { RequestsClient } from '../../api/requests';
import { SubRequestsClient, SubRequestsRecord } from '../../api/sub-requests';
import { AuthService } from '../../common/auth/auth.service';
import { UserRole } from '../../common/auth/user-role';
import { HeaderWithBackarrowComponent } from '../../common/chrome/header-with-backarrow.component';
import { CommonService } from '../../common/common.service';
import { LanguageService } from '../../common/language.service';
import { DataPage } from '../../common/page/data-page';
import { LoadedDirective } from '../../common/page/loaded.directive';
import { HtmlTextDirective } from '../../common/page/outside-text.directive';
import { SearchBoxComponent } from '../../common/page/search-box.component';
import { environment, settings } from '../../settings';
import { getAudienceTitle } from '../shared/audience-title';

/** ID of the service group for zakat. Only accounts with the role "special category" can see it. */
const ZAKAT_GROUP = 28;
/** ID of a service group that the app never shows. */
const HIDDEN_GROUP = 29;
/** ID of the service group for charitable events. Individuals can apply for only one of its services. */
const EVENT_GROUP = 17;
const EVENT_SERVICE_FOR_INDIVIDUALS = 50;

/** Page with the service groups for one target group, such as individuals, and a search for services. */
@Component({
  selector: 'app-cards',
  imports: [
    HeaderWithBackarrowComponent,
    IonContent,
    IonHeader,
    IonIcon,
    IonRouterLinkWithHref,
    LoadedDirective,
    HtmlTextDirective,
    RouterLink,
    SearchBoxComponent,
    TranslatePipe,
  ],
  templateUrl: './cards.page.html',
  styleUrl: './cards.page.css',
})
export class CardsPage extends DataPage {
  private readonly requests = inject(RequestsClient);
  private readonly subRequests = inject(SubRequestsClient);
  private readonly auth = inject(AuthService);
  private readonly commonService = inject(CommonService);
  private readonly language = inject(LanguageService);
  private readonly contact = toSignal(this.auth.contact);

  readonly idRequestTarget = inject(ActivatedRoute).snapshot.paramMap.get('idRequestTarget');
  readonly title = getAudienceTitle(this.translate, this.idRequestTarget);
  readonly searchKeywords = signal('');

  readonly groups = this.createLoader(() =>
    this.idRequestTarget ? this.requests.getRequests(this.idRequestTarget) : of([]),
  );
  readonly subServices = this.createSearchLoader((wordSearch: string) =>
    this.subRequests
      .filterSubRequests({ itemId: this.idRequestTarget, wordSearch })
      .pipe(map((services) => services?.filter((service) => this.canApply(service)))),
  );

  readonly requestGroupDetailsFilter = computed(() => {
    const groups = this.groups.value();
    const isSpecialCategory = String(this.contact()?.role?.value) === String(UserRole.SpecialCategory);
    if (isSpecialCategory) return groups;
    return groups?.filter(({ itemId }) => itemId !== ZAKAT_GROUP);
  });

  protected loadPageData() {
    this.groups.load();
    if (this.searchKeywords()) this.subServices.load(this.searchKeywords());
  }

  onSearchFilter(keywords: string) {
    this.searchKeywords.set(keywords);
    if (keywords) this.subServices.load(keywords);
    else this.clearSearch();
  }

  private clearSearch() {
    this.subServices.clear();
    this.liveAnnouncer.clearAnnouncement();
  }

  checkItems({ itemId }: { itemId?: number }) {
    return itemId !== HIDDEN_GROUP;
  }

  /** Whether users of this target group can apply for a service. */
  private canApply({ parentId, itemId }: SubRequestsRecord): boolean {
    const isForIndividuals = this.idRequestTarget === '1';
    return !isForIndividuals || parentId !== EVENT_GROUP || itemId === EVENT_SERVICE_FOR_INDIVIDUALS;
  }

  getServiceGroupImageUrl(imagePath?: string) {
    return imagePath ? environment.baseUrl + imagePath : 'assets/images/moc/default-image.svg';
  }

  getOldWebsiteLink() {
    return { link: settings.oldWebsite[this.language.getCurrentLang() === 'en' ? 'en' : 'ar'] };
  }

  onApplyClick({ parentId, itemUrl }: SubRequestsRecord) {
    const formUrl = ['/services/forms', this.idRequestTarget, parentId, itemUrl].filter(Boolean).join('/');
    const isSignedIn = !!this.auth.user.value;
    if (isSignedIn) this.commonService.openNextPage(formUrl);
    else this.commonService.openNextPage('/sign-in', { Source: formUrl });
  }
}

export const CardsPageModule: Routes = [{ path: '', component: CardsPage }];
