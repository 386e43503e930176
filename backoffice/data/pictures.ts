/** Returns the SVG path of a star with eight points. `x` and `y` are its centre, and `r` is its radius. */

const drawStar = (x: number, y: number, r: number) => {
  // Sixteen corners alternate between tips at even positions and notches at odd ones, which gives
  // eight points.
  const corners = Array.from({ length: 16 }, (_, i) => {
    // With this ratio the edges line up as two equal squares, one turned by 45 degrees over the
    // other.
    const length = i % 2 ? r * 0.765 : r;
    // Steps of 22.5 degrees, clockwise from the top.
    const angle = (i * Math.PI) / 8;
    // The cosine is subtracted because y grows downwards in SVG. For a radius of 10 around 0, 0
    // the first two corners are "0.0 -10.0" and "2.9 -7.1".
    return `${(x + length * Math.sin(angle)).toFixed(1)} ${(y - length * Math.cos(angle)).toFixed(1)}`;
  });
  // Each star is a closed path that starts with an absolute move, so it can be joined to other
  // path data in one attribute.
  return `M${corners.join('L')}Z`;
};

/**
 * Centres run from 20 to 620, which leaves equal margins in a width of 640, and lie in the middle
 * of the band that is 64 high.
 */
const frieze = Array.from({ length: 11 }, (_, i) => drawStar(20 + i * 60, 32, 12)).join('');

/**
 * Without fill="none" SVG would fill the path in black, even an open one.
 */
const drawLine = (colour: string, width: number, path: string) =>
  `<path fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round" d="${path}"/>`;
/**
 * Later shapes cover earlier ones, so the order of joining matters. In drawLogo the star in the
 * background colour cuts the pale star down to a ring before the brass one goes on top.
 */
const drawShape = (colour: string, path: string) => `<path fill="${colour}" d="${path}"/>`;

/**
 * Names are matched to colours by position.
 */
const [dark, middle, pale, brass, white] = ['#175a63', '#3d7f88', '#a9c8cb', '#b98f3a', '#fff'];

/**
 * Stands on y = 0 with its centre at x = 0 and rises into negative y. The pale triangle fills the
 * corner that the white outline cuts off, as a fold.
 */
const sheet = drawShape(white, 'M-38 0V-96a6 6 0 0 1 6-6H22L38-86V0Z') + drawShape(pale, 'M22-102V-86H38Z');
/**
 * `x` is the centre and the feet are at y = 0. The shoulders reach up to -52 and the head spans
 * -58 to -86. A minus sign also separates two numbers in the path, so a positive y would need a
 * space before it.
 */
const person = (x: number, colour: string) =>
  drawShape(colour, `M${x - 22} 0V-30a22 22 0 0 1 44 0V0ZM${x - 14}-72a14 14 0 1 0 28 0a14 14 0 1 0-28 0Z`);

/**
 * All pictures share the origin of the sheet, at the bottom centre. drawServicePicture moves it to
 * 320, 374 and enlarges by 1.28, so a point at y = -50 lands at 310. The innermost arch is 184
 * wide, which leaves about 71 units on each side of the centre. In `people` the dark figure comes
 * after the other two because it overlaps both.
 */
const servicePictures = {
  document: sheet + drawLine(dark, 5, 'M-22-78H8M-22-62H22M-22-46H22') + drawShape(brass, drawStar(0, -20, 13)),
  certificate:
    sheet +
    drawLine(dark, 5, 'M-22-78H8M-22-62H22') +
    drawShape(brass, `${drawStar(0, -34, 16)}M-8-22V-4L0-10L8-4V-22Z`),
  book:
    drawLine(dark, 9, 'M-36 0L32-46M36 0L-32-46') +
    drawShape(white, 'M0-52C-16-66-40-70-58-66V-104C-40-108-16-104 0-90C16-104 40-108 58-104V-66C40-70 16-66 0-52Z') +
    drawLine(
      brass,
      4,
      'M0-88V-54M-44-90C-34-91-24-89-14-84M-44-78C-34-79-24-77-14-72M44-90C34-91 24-89 14-84M44-78C34-79 24-77 14-72',
    ),
  mosque:
    drawShape(dark, 'M-48 0V-34H48V0ZM50 0V-86L56-100L62-86V0Z') +
    drawShape(middle, 'M-34-34C-40-58-18-70 0-88C18-70 40-58 34-34Z') +
    drawShape(brass, drawStar(0, -98, 8)) +
    drawShape(
      '#f7e9c9',
      'M-10 0V-14C-10-20-4-24 0-26C4-24 10-20 10-14V0ZM-36 0V-11C-36-15-32-17-30-18C-28-17-24-15-24-11V0ZM24 0V-11C24-15 28-17 30-18C32-17 36-15 36-11V0Z',
    ),
  people: person(-30, middle) + person(30, middle) + person(0, dark) + drawShape(brass, drawStar(0, -102, 8)),
  event:
    drawShape(white, 'M-44 0V-84H44V0Z') +
    drawShape(dark, 'M-44-64V-90H44V-64Z') +
    drawLine(dark, 6, 'M-24-98V-84M24-98V-84') +
    drawShape(pale, 'M-32-52H-16V-38H-32ZM16-52H32V-38H16ZM-32-26H-16V-12H-32ZM16-26H32V-12H16Z') +
    drawShape(brass, drawStar(0, -32, 14)),
  compass:
    drawShape(white, 'M-46-50a46 46 0 1 0 92 0a46 46 0 1 0-92 0Z') +
    drawLine(dark, 6, 'M-46-50a46 46 0 1 0 92 0a46 46 0 1 0-92 0') +
    drawShape(brass, 'M0-88L12-50H-12Z') +
    drawShape(middle, 'M0-12L12-50H-12Z'),
  donation:
    drawShape(dark, 'M-46 0V-46H46V0Z') +
    drawShape(middle, 'M-52-46V-60H52V-46Z') +
    drawShape(pale, 'M-16-56H16V-50H-16Z') +
    drawShape(brass, drawStar(0, -84, 16)),
  travel:
    drawShape(dark, 'M-46 0V-62a8 8 0 0 1 8-8H38a8 8 0 0 1 8 8V0Z') +
    drawLine(middle, 8, 'M-18-72V-88H18V-72') +
    drawLine(pale, 5, 'M-26-66V-4M26-66V-4') +
    drawShape(brass, drawStar(0, -34, 12)),
  talk:
    drawShape(white, 'M-50-34V-92a8 8 0 0 1 8-8H42a8 8 0 0 1 8 8V-42a8 8 0 0 1-8 8H-10L-34-10V-34Z') +
    drawLine(dark, 5, 'M-30-80H30M-30-64H10') +
    drawShape(brass, drawStar(28, -54, 9)),
};

/**
 * Follows the keys above, so a new picture extends the type by itself. drawServicePicture accepts
 * a plain string instead and returns undefined for a name such as "unknown".
 */
export type PictureName = keyof typeof servicePictures;

/**
 * The result is relative, without a leading slash: "book" gives images/book.svg.
 */
export const getPictureUrl = (name: PictureName) => `images/${name}.svg`;

/** Creates the picture of a service as an SVG image. `viewBox` selects a part of the picture. */
export const drawServicePicture = (name: string, viewBox = '0 0 640 400') =>
  name in servicePictures
    ? `<svg xmlns="http://www.w3.org/2000/svg" viewBox="${viewBox}"><path fill="#dbe8e8" d="M0 0H640V400H0Z"/><path fill="#a9c8cb" opacity=".45" d="M0 0H640V64H0Z"/><path fill="#3d7f88" opacity=".35" d="${frieze}"/><g id="arch"><path fill="#a9c8cb" opacity=".8" d="M11 400V243C11 191.85 56 166.74 86 150C116 166.74 161 191.85 161 243V400Z"/><path fill="#dbe8e8" d="M31 400V256.2C31 218.69 64 200.28 86 188C108 200.28 141 218.69 141 256.2V400Z"/></g><use href="#arch" x="468"/><path fill="#175a63" d="M186 400V244.16C186 152.77 266.4 107.91 320 78C373.6 107.91 454 152.77 454 244.16V400Z"/><path fill="#3d7f88" d="M207 400V252.12C207 175.05 274.8 137.22 320 112C365.2 137.22 433 175.05 433 252.12V400Z"/><path fill="#f7e9c9" d="M228 400V260.08C228 197.34 283.2 166.53 320 146C356.8 166.53 412 197.34 412 260.08V400Z"/><path fill="#e3c27a" opacity=".55" d="M228 372H412V400H228Z"/><g transform="translate(320 374) scale(1.28)">${servicePictures[name as PictureName]}</g></svg>`
    : undefined;

/** Creates the logo of an organisation as an SVG image. */
export const drawLogo = (colour: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="-50 -50 100 100">${drawShape(colour, 'M-50-50H50V50H-50Z')}${drawShape(pale, drawStar(0, 0, 36))}${drawShape(colour, drawStar(0, 0, 22))}${drawShape(brass, drawStar(0, 0, 10))}</svg>`;

/** Creates the cover of a book as an SVG image. */
export const drawBookCover = (colour: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="-50 -70 100 140">${drawShape(colour, 'M-50-70H50V70H-50Z')}${drawLine(brass, 2, 'M-42-62H42V62H-42Z')}${drawShape(pale, drawStar(0, -8, 26))}${drawShape(colour, drawStar(0, -8, 15))}${drawLine(pale, 4, 'M-24 36H24M-14 46H14')}</svg>`;

/**
 * The view box ends at y = 0, where the figure stands, so the shoulders meet the lower edge and 14
 * units stay free above the head. A pale figure would vanish into the background.
 */
export const drawPortrait = (colour: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="-50 -100 100 100">${drawShape(pale, 'M-50-100H50V0H-50Z')}${person(0, colour)}</svg>`;

/** An image that is wider than a phone. Tests check that it does not make the article scroll sideways. */
export const articleBanner = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 1200 300">${drawShape(dark, 'M0 0H1200V300H0Z')}${[150, 450, 750, 1050].map((x) => drawShape(brass, drawStar(x, 150, 110))).join('')}</svg>`;
