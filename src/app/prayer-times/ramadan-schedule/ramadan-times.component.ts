/*
 * Turns the Ramadan times of one city into timetable cells, with the start and the end of the fast
 * marked. The city alone selects the data, so the date fields and the filter for today stay empty.
 */
import { Component } from '@angular/core';
import { PrayerTimeRamadanTimeItem } from '../../api/prayer-time';
import { Cell, TimetableTab } from '../timetable-tab';
import { TimetableComponent } from '../timetable.component';

/** When the fast begins and ends on each day of Ramadan, with the prayer times. */
@Component({
  selector: 'app-ramadan-times',
  imports: [TimetableComponent],
  template: `<app-timetable [tab]="this" />`,
})
export class RamadanTimesComponent extends TimetableTab<PrayerTimeRamadanTimeItem> {
  protected read(city: string) {
    return this.client.ramadanTimesFromLink(city);
  }

  protected dateFields() {
    return [];
  }

  protected today() {
    return {};
  }

  dateOf({ gregDate }: Partial<PrayerTimeRamadanTimeItem>) {
    return gregDate;
  }

  cells(row: Partial<PrayerTimeRamadanTimeItem>): Cell[] {
    // Cells are unmarked unless the third argument says otherwise, so only imsak and maghrib pass
    // true.
    const time = (caption: string, moment: Date | undefined, marked = false) => ({
      caption: `prayerTime.${caption}`,
      text: this.writeTime(moment),
      marked,
    });
    // The day of Ramadan is the part before the first slash: "1/9/1446" gives "1". Without a Hijri
    // date the text is undefined, but the cell stays, so the columns keep their positions.
    return [
      { caption: 'prayerTime.ramadan', text: row.ramadanDate?.split('/')[0] },
      { caption: 'prayerTime.day', text: this.write(row.gregDate, { weekday: 'long' }) },
      {
        caption: 'prayerTime.greg',
        text: this.write(row.gregDate, { day: '2-digit', month: 'long', year: 'numeric' }),
      },
      time('imsak', row.fasting, true),
      time('fajr', row.fajr),
      time('sunrise', row.sunrise),
      time('duhurPray', row.dhuhr),
      time('asr', row.asr),
      time('maghrib', row.maghrib, true),
      time('isha', row.isha),
    ];
  }
}
