/*
 * Looks up the layout for a page type and draws its blocks from top to bottom. A layout mixes
 * single blocks, which are plain style objects, with list items of three blocks, and the template
 * tells them apart with `toListItem()`. The small helper functions build the repeated parts once,
 * when the module loads. A missing or unknown type has no layout, so nothing is shown.
 */
import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/**
 * CSS properties of one grey block, which the template binds as a whole to `[style]`.
 */
type Block = Readonly<Record<string, string>>;
/** Placeholder of a list item: three grey blocks for an image and two lines of text. */
type ListItem = readonly Block[];

const iconCss: Block = { width: '24px', height: '24px', marginBottom: '20px' };
const labelCss: Block = { width: '20%', height: '10px', marginBottom: '5px' };
const inputCss: Block = { height: '42px', marginBottom: '10px' };
const btnCss: Block = { height: '40px', marginTop: '30px' };
/**
 * The negative margin cancels the 16px side padding of the layouts that use this line, so it
 * reaches both edges.
 */
const borderCss: Block = { height: '3px', marginInline: '-16px' };
const informationCss: Block = { height: '17px', marginBottom: '15px' };
/**
 * Has no bottom margin, unlike the lines above it, because the button that follows brings its own
 * margin of 30px.
 */
const lastLine: Block = { height: '17px' };
/**
 * Is 330px wide and centered, but shrinks with a narrower container.
 */
const banner: Block = { width: '330px', maxWidth: '100%', height: '350px', marginInline: 'auto' };
const card: Block = { height: '84px', marginBottom: '15px', borderRadius: '10px' };
const chart: Block = { height: '250px' };
/**
 * The order matters: the template puts the first block at the side, and the second and third below
 * each other next to it.
 */
const contact: ListItem = [
  { width: '5rem', height: '5rem', borderRadius: '50%' },
  { width: '200px', height: '15px', marginBottom: '10px', borderRadius: '0' },
  { width: '170px', height: '15px', borderRadius: '0' },
];
/**
 * Belongs to a layout with `areGroups`, where the card class replaces the `entry` class and its
 * fixed height.
 */
const group: ListItem = [
  { borderRadius: '0' },
  { height: '15px', margin: '14px 12px 0' },
  { width: '40%', height: '15px', margin: '8px 12px 14px' },
];

type Layout = readonly (Block | ListItem)[];
/**
 * `flat()` removes only one level, so a list item stays together as an array. For example, 4
 * repeats of a contact and a line give 8 entries, not 16. The repeated entries are the same
 * objects, which is why the template tracks them by index.
 */
const repeatBlocks = (count: number, ...blocks: Layout): Layout => Array.from({ length: count }, () => blocks).flat();
/**
 * Gives two blocks for each field, so 5 fields become 10 blocks.
 */
const createFields = (count: number) => repeatBlocks(count, labelCss, inputCss);

/** The grey blocks of the placeholder for each page layout, from top to bottom. */
const LAYOUTS: Record<string, { space?: string; blocks: Layout; areGroups?: true }> = {
  form: { space: '16px 0', blocks: [iconCss, ...createFields(5), btnCss] },
  'form-with-banner': { space: '16px 16px 0', blocks: [...createFields(5), btnCss] },
  homepage: { space: '16px 0', blocks: [banner] },
  services: { space: '16px 0', blocks: repeatBlocks(5, card) },
  events: { blocks: repeatBlocks(5, card) },
  card: { blocks: [card] },
  'media-center': { blocks: repeatBlocks(5, card) },
  requests: { space: '16px 16px 0', blocks: repeatBlocks(4, ...createFields(1), borderCss) },
  allRequests: {
    space: '16px 16px 0',
    blocks: [...repeatBlocks(3, ...createFields(1), borderCss), ...createFields(3), borderCss],
  },
  chart: { space: '0 16px', blocks: [chart] },
  contact: { space: '0 16px', blocks: repeatBlocks(4, contact, borderCss) },
  information: { space: '0 16px', blocks: [...repeatBlocks(10, informationCss), lastLine, btnCss] },
  eservices: { blocks: repeatBlocks(5, group), areGroups: true },
  'ramdan-information': { space: '0 16px', blocks: repeatBlocks(5, informationCss) },
};

/** Displays grey blocks in the layout of a page while the page data is loading. */
@Component({
  selector: 'app-skeleton-loader',
  imports: [TranslatePipe],
  template: `
    @if (layout(); as layout) {
      <div
        role="status"
        [class.velmo-groups]="layout.areGroups"
        [style.padding]="layout.space"
        [attr.aria-label]="'ariaLabels.loading' | translate"
      >
        @for (block of layout.blocks; track $index) {
          @if (toListItem(block); as item) {
            <div [class]="layout.areGroups ? 'velmo-card' : 'entry'">
              <span class="velmo-skeleton" [style]="item[0]"></span>
              <div>
                <span class="velmo-skeleton" [style]="item[1]"></span>
                <span class="velmo-skeleton" [style]="item[2]"></span>
              </div>
            </div>
          } @else {
            <span class="velmo-skeleton" [style]="block"></span>
          }
        }
      </div>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    .entry {
      display: flex;
      gap: 10px;
      height: 80px;
      padding-block-start: 16px;
    }
  `,
})
export class SkeletonLoaderComponent {
  readonly type = input<string>();
  readonly layout = computed(() => LAYOUTS[this.type() ?? '']);

  toListItem(block: Block | ListItem): ListItem | undefined {
    return Array.isArray(block) ? block : undefined;
  }
}
