import { TestBed } from '@angular/core/testing';
import { ActivatedRouteSnapshot, provideRouter, RouterStateSnapshot } from '@angular/router';
import { AccountOrContactInfo } from '../../api/auth';
import { CommonService } from '../common.service';
import { DialogService } from '../dialog/dialog.service';
import { AuthService } from './auth.service';
import { RoleGuard } from './role.guard';
import { UserRole } from './user-role';

const { Anonymous, Charity, Individual, Individual_Donor, SpecialCategory } = UserRole;
const zakatUrl = '/auth/dashboard/official-parties/requesting-the-disbursement-zakat/7/update';
const createAccount = (role: UserRole, isDonor = false) =>
  AccountOrContactInfo.fromJS({ role: { value: String(role) }, contact: { isDonor } });

describe('RoleGuard', () => {
  const dialogs = { showError: vi.fn(async () => undefined) };
  const openPage = vi.fn();

  const checkAccess = async (
    user: AccountOrContactInfo | null | 'visitor' | 'tokenRejected',
    roles?: UserRole[],
    url = '/services/forms',
  ) => {
    TestBed.configureTestingModule({
      providers: [
        provideRouter([]),
        { provide: DialogService, useValue: dialogs },
        { provide: CommonService, useValue: { openNextPage: openPage, replacePage: openPage } },
        {
          provide: AuthService,
          useValue: {
            token: user === 'visitor' || user === 'tokenRejected' ? null : {},
            waitForAccount: async () => (user === 'visitor' || user === 'tokenRejected' ? null : user),
            isRoleMatch: AuthService.prototype.isRoleMatch,
          },
        },
      ],
    });
    const route = { firstChild: { data: { roles } } } as unknown as ActivatedRouteSnapshot;
    const result = await TestBed.inject(RoleGuard).canActivate(route, { url } as RouterStateSnapshot);
    return typeof result === 'boolean' ? result : result.toString();
  };

  it.each([
    {
      case: 'a visitor may open a route for visitors',
      user: 'visitor' as const,
      roles: [Anonymous, Individual],
      expected: true,
    },
    {
      case: 'a visitor is sent to the sign-in page by any other route',
      user: 'visitor' as const,
      roles: [Individual],
      expected: '/sign-in?Source=%2Fservices%2Fforms',
    },
    {
      case: 'an account may open a route that lists its role',
      user: createAccount(Individual),
      roles: [Charity, Individual],
      expected: true,
    },
    {
      case: 'an account may not open a route without its role',
      user: createAccount(Charity),
      roles: [Anonymous, Individual],
      expected: false,
    },
    { case: 'a charity may open a route without roles', user: createAccount(Charity), expected: true },
    {
      case: 'an account without a role may open every route',
      user: new AccountOrContactInfo(),
      roles: [Charity],
      expected: true,
    },
    { case: 'every route opens if the account has failed to load', user: null, roles: [Charity], expected: true },
    {
      case: 'the sign-in page opens if the token was rejected',
      user: 'tokenRejected' as const,
      expected: '/sign-in?Source=%2Fservices%2Fforms',
    },
    {
      case: 'a donor may open a route for donors',
      user: createAccount(Individual, true),
      roles: [Individual_Donor],
      expected: true,
    },
    {
      case: 'an individual without the donor mark may not open a route for donors',
      user: createAccount(Individual),
      roles: [Individual_Donor],
      expected: false,
    },
    {
      case: 'the special category may open a route that lists it',
      user: createAccount(SpecialCategory),
      roles: [SpecialCategory],
      expected: true,
    },
    {
      case: 'the special category may not open a route without roles',
      user: createAccount(SpecialCategory),
      expected: false,
    },
    {
      case: 'the special category may always open its zakat requests',
      user: createAccount(SpecialCategory),
      url: zakatUrl,
      expected: true,
    },
  ])('checks the role of the account: $case', async ({ user, roles, url, expected }) => {
    expect(await checkAccess(user, roles, url)).toBe(expected);
  });

  it('shows an error if the account may not open the route, and then opens the home page', async () => {
    await checkAccess(createAccount(Charity), [Individual]);
    expect(dialogs.showError).toHaveBeenCalledWith('forms.notifications.submit.permissionDenied');
    expect(openPage).toHaveBeenCalledWith('/home');
  });
});
