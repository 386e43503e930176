/*
 * Holds the text about the department as a sequence of blocks for each language. The page turns
 * every block into a card, in the order of the array: first the title, then the paragraphs, then
 * the list. All strings are plain text that the page interpolates, so markup in them would be
 * displayed literally.
 */
import { Language } from '../../common/language.service';

/**
 * One card on the page. Only the paragraphs are required; the page leaves out the heading or the
 * list when the field is missing.
 */
interface Block {
  /**
   * Missing in the last block of each language, which closes the text without a heading of its
   * own.
   */
  title?: string;
  /**
   * Each string becomes a separate paragraph, so a single paragraph still needs an array. An empty
   * array would give a card without paragraphs.
   */
  descriptions: string[];
  /**
   * Shown as an ordered list below the paragraphs. The browser adds the numbers, so the items must
   * not contain any. The sentence that introduces the objectives says that there are five, so
   * adding or removing an item means changing that sentence in both languages.
   */
  list?: string[];
}

/**
 * Both languages have seven blocks in the same order, but the division within a block may differ:
 * the tasks take three paragraphs in Arabic and five in English. Compare the meaning rather than
 * the positions when you change one language.
 */
export const AboutUsContent: Record<Language, Block[]> = {
  ar: [
    { title: 'الرؤية', descriptions: ['مجتمع يعيش دينه بعلم ورحمة وتسامح.'] },
    {
      title: 'الرسالة',
      descriptions: [
        'نرعى الحياة الدينية وننظم العمل الخيري في كارسا: مساجد مفتوحة يُعتنى بها، وفتاوى موثوقة، وتعليم راسخ للقرآن الكريم، وخدمات يسهل على الجميع استخدامها.',
      ],
    },
    {
      title: 'القيم',
      descriptions: ['الإخلاص، والوسطية، والعدل، والشفافية، والعمل بروح الفريق، والعناية بكل من يقصدنا.'],
    },
    {
      title: 'نبذة تاريخية',
      descriptions: [
        'بدأت الدائرة برعاية مساجد كارسا، ثم تولت على مر السنين الإرشاد الديني ومراكز تحفيظ القرآن الكريم وترخيص الجمعيات الخيرية والمؤسسات الإسلامية. وهي تقدم خدماتها اليوم إلكترونيًا أيضًا، ومنها ما يقدمه هذا التطبيق.',
      ],
    },
    {
      title: 'المهام',
      descriptions: [
        'بناء المساجد وصيانتها والإشراف عليها، وتعيين العاملين فيها وتدريبهم.',
        'إصدار الفتاوى، وتقديم الإرشاد الديني والأسري، وإدارة مراكز تحفيظ القرآن الكريم ودوراتها ومسابقاتها.',
        'ترخيص الجمعيات الخيرية والمؤسسات الإسلامية ومراكز التحفيظ والإشراف على عملها، وإصدار تصاريح الفعاليات الدينية والخيرية وتصاريح نشر المواد الإسلامية وطباعتها.',
      ],
    },
    {
      title: 'الأهداف',
      descriptions: ['تعمل الدائرة على تحقيق رسالتها من خلال خمسة أهداف:'],
      list: [
        'ترسيخ الوسطية والتسامح في المجتمع.',
        'العناية بالمساجد وبمن يخدمها.',
        'تنشئة جيل يحفظ القرآن الكريم ويعمل به.',
        'تنظيم العمل الخيري حتى يصل كل تبرع إلى مستحقيه.',
        'تقديم خدمات سهلة وسريعة ومتاحة للجميع.',
      ],
    },
    { descriptions: ['بهذه الأهداف تسترشد الدائرة في كل أعمالها، مع شركائها في الحكومة والمجتمع.'] },
  ],
  en: [
    { title: 'Vision', descriptions: ['A society that lives its faith with knowledge, mercy and tolerance.'] },
    {
      title: 'Mission',
      descriptions: [
        'We care for religious life and regulate charitable work in Karsa: with mosques that are open and well kept, fatwas that can be relied on, sound teaching of the Quran, and services that are easy for everybody to use.',
      ],
    },
    {
      title: 'Values',
      descriptions: ['Sincerity, moderation, justice, transparency, teamwork, and care for everyone who turns to us.'],
    },
    {
      title: 'Brief history',
      descriptions: [
        'The department began by looking after the mosques of Karsa. Over the years it took on religious guidance, the Quran memorization centres, and the licensing of charities and Islamic institutions. Today it offers its services online as well, among them those of this app.',
      ],
    },
    {
      title: 'Tasks',
      descriptions: [
        'Building, maintaining and supervising mosques, and appointing and training the people who work in them.',
        'Issuing fatwas, and offering religious guidance and family counselling.',
        'Running Quran memorization centres, with their courses and competitions.',
        'Licensing charities, Islamic institutions and memorization centres, and supervising their work.',
        'Issuing permits for religious and charitable events, and for publishing and printing Islamic materials.',
      ],
    },
    {
      title: 'Objectives',
      descriptions: ['The department fulfils its mission through five objectives:'],
      list: [
        'To strengthen moderation and tolerance in society.',
        'To care for the mosques and those who serve in them.',
        'To raise a generation that knows the Quran and lives by it.',
        'To organise charitable work so that every donation reaches those it is meant for.',
        'To offer services that are simple, fast and open to everybody.',
      ],
    },
    {
      descriptions: [
        'These objectives guide the department in all its work, together with its partners in government and society.',
      ],
    },
  ],
};
