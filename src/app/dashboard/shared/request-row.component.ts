import { Component, computed, inject, input } from '@angular/core';
import { formatUaeDate } from '../../api/core/uae-time';
import { CommonService } from '../../common/common.service';
import { Submission } from './submission';

/** Shows the status, number, date and service of a submitted request or ticket. */
@Component({
  selector: 'app-request-row',
  template: `
    <span class="velmo-request-line">
      <span><span class="velmo-dot" [class]="color()"></span>{{ request().statusReason?.label }}</span>
    </span>
    <span class="velmo-request-line">
      <bdi dir="ltr" class="velmo-pill" role="img" [class]="color()" [attr.aria-label]="spokenNumber()">{{
        request().requestNumber
      }}</bdi>
      <bdi dir="ltr" class="velmo-muted">{{ formatUaeDate(request().submissionDate, 'DD-MM-YYYY') }}</bdi>
    </span>
    <span class="velmo-card-title">{{ request().serviceName }}</span>
  `,
})
export class RequestRowComponent {
  private readonly commonService = inject(CommonService);

  protected readonly formatUaeDate = formatUaeDate;

  readonly request = input.required<Submission>();
  readonly color = computed(() => this.commonService.getServiceColor(String(this.request().statusReason?.value)));
  /** Request number without dashes, because screen readers would read out each dash. */
  readonly spokenNumber = computed(() => this.request().requestNumber?.replaceAll('-', ''));
}
