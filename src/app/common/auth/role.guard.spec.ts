import { TestBed } from '@angular/core/testing';
import { ActivatedRouteSnapshot, provideRouter, Router, RouterStateSnapshot } from '@angular/router';
import { AccountOrContactInfo } from '../../api/auth';
import { CommonService } from '../common.service';
import { DialogService } from '../dialog/dialog.service';
import { AuthService } from './auth.service';
import { RoleGuard } from './role.guard';
import { UserRole } from './user-role';

const { Anonymous, Charity, Individual, Individual_Donor, SpecialCategory } = UserRole;
const zakat = '/auth/dashboard/official-parties/requesting-the-disbursement-zakat/7/update';
const account = (role: UserRole, isDonor = false) =>
  AccountOrContactInfo.fromJS({ role: { value: String(role) }, contact: { isDonor } });

describe('RoleGuard', () => {
  const dialogs = { showError: vi.fn(async () => undefined) };
  const openNextPage = vi.fn();

  const checkAccess = async (
    who: AccountOrContactInfo | null | 'visitor' | 'refused' | 'known',
    roles?: UserRole[],
    url = '/services/forms',
  ) => {
    TestBed.configureTestingModule({
      providers: [
        provideRouter([]),
        { provide: DialogService, useValue: dialogs },
        { provide: CommonService, useValue: { openNextPage } },
        {
          provide: AuthService,
          useValue: {
            user: { value: who === 'visitor' ? null : {} },
            token: who === 'refused' ? null : {},
            contact: { value: who === 'known' ? account(Individual) : null },
            waitForContact: async () =>
              who === 'known' ? new Promise(() => undefined) : who === 'refused' ? null : who,
            isRoleMatch: AuthService.prototype.isRoleMatch,
          },
        },
      ],
    });
    TestBed.inject(Router).navigated = who !== null && who !== 'refused';
    const route = { firstChild: { data: { roles } } } as unknown as ActivatedRouteSnapshot;
    const result = await TestBed.inject(RoleGuard).canActivate(route, { url } as RouterStateSnapshot);
    return typeof result === 'boolean' ? result : result.toString();
  };

  it.each([
    { case: 'a visitor where visitors may enter', who: 'visitor' as const, roles: [Anonymous, Individual], is: true },
    {
      case: 'a visitor elsewhere',
      who: 'visitor' as const,
      roles: [Individual],
      is: '/sign-in?Source=%2Fservices%2Fforms',
    },
    { case: 'a role that is listed', who: account(Individual), roles: [Charity, Individual], is: true },
    { case: 'a role that is not', who: account(Charity), roles: [Anonymous, Individual], is: false },
    { case: 'somebody known whose record is read anew', who: 'known' as const, roles: [Individual], is: true },
    { case: 'everybody where no roles are listed', who: account(Charity), is: true },
    { case: 'an account without a role', who: new AccountOrContactInfo(), roles: [Charity], is: true },
    { case: 'an account that cannot be read', who: null, roles: [Charity], is: '/home' },
    { case: 'a sign-in that is refused', who: 'refused' as const, is: '/sign-in?Source=%2Fservices%2Fforms' },
    { case: 'a donor by his mark', who: account(Individual, true), roles: [Individual_Donor], is: true },
    { case: 'a person without the mark', who: account(Individual), roles: [Individual_Donor], is: false },
    { case: 'the special category by name', who: account(SpecialCategory), roles: [SpecialCategory], is: true },
    { case: 'the special category where no roles are listed', who: account(SpecialCategory), is: false },
    { case: 'the special category at its own requests', who: account(SpecialCategory), url: zakat, is: true },
  ])('decides on $case', async ({ who, roles, url, is }) => {
    expect(await checkAccess(who, roles, url)).toBe(is);
  });

  it('tells who is refused, and then leads home', async () => {
    await checkAccess(account(Charity), [Individual]);
    expect(dialogs.showError).toHaveBeenCalledWith('forms.notifications.submit.permissionDenied');
    expect(openNextPage).toHaveBeenCalledWith('/home');
  });
});
