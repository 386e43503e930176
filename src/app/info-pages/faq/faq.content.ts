/*
 * Holds the questions and answers of the FAQ page in Arabic and English, grouped into sections.
 * Small helpers build the HTML for lists, telephone links and links to the contact page, and the
 * answers call them while the module loads. Numbers come from the contact settings and the opening
 * hours from the content of the contact page, so these facts are maintained in one place for both
 * pages. The result is constant data; choosing the language is left to the page that displays it.
 */
import { Language } from '../../common/language.service';
import { settings } from '../../settings';
import { workingHours } from '../contact-us/contact-us.content';

/**
 * A group of questions under one heading. Both languages have the same four sections, with 10, 3,
 * 6 and 2 questions, 21 in all. Nothing in the type enforces this match, so a question added to
 * one language has to be added to the other by hand.
 */
interface Section {
  /**
   * Position of the section as a string, from '1' to '4'. The Arabic and English versions of a
   * section have the same ID.
   */
  id: string;
  /**
   * Heading of the section. The FAQ page inserts it by interpolation, as it does with the text of
   * each question, so markup in either would appear literally on the screen. Formatting belongs in
   * the answers.
   */
  section: string;
  /** Questions in this section, with their answers as HTML. */
  children: { Question: string; Answer: string }[];
}

/**
 * Read once, when the module loads, and then copied into the finished answers. A changed number in
 * the settings reaches both languages without an edit of the texts below, but a change at run time
 * would not alter answers that are already built. The helpers insert these values into HTML as
 * they are, so they have to be plain text without characters that are special in HTML.
 */
const { telephone, fax, postOfficeBox, callCentre } = settings.contact;

/**
 * Wraps each item in an li element and puts them all into one ul element: two items give one list
 * with two bullets, and a call without items gives an empty list. The explicit join with an empty
 * string matters, because an array placed directly in a template string is joined with commas,
 * which would show up between the bullets. Items are not escaped. That lets them contain the links
 * made by the two helpers below, but a literal ampersand or angle bracket has to be written as an
 * HTML entity.
 */
const list = (...items: string[]) => `<ul>${items.map((item) => `<li>${item}</li>`).join('')}</ul>`;
/**
 * Uses the number twice, unchanged: as the target of the tel link and as the visible text. For
 * +971-4-321-0010 the target is tel:+971-4-321-0010, hyphens included, and the reader sees the
 * same number. Any spacing or punctuation added to a number for readability thus also ends up in
 * the link.
 */
const phoneLink = (number: string) => `<a href="tel:${number}">${number}</a>`;
/**
 * Makes an ordinary anchor with a hash address, because the answers are HTML strings. Angular does
 * not compile directives in HTML that is inserted at run time, so a routerLink attribute would
 * have no effect here. The path is repeated as text and has to be changed by hand if the route of
 * the contact page changes. The caller passes the link text, since it differs by language.
 */
const contactPageLink = (name: string) => `<a href="#/contact-us">${name}</a>`;

/**
 * The Record type requires an entry for every language, so a missing one fails to compile. The
 * constants and helpers above have to stay before this object: the answers call them while it is
 * being built, and using a const before its declaration throws an error. Question numbers are part
 * of the text and run on across the sections, so section 2 starts at 11 and section 3 at 14. A
 * question inserted in the middle means renumbering all later ones in both languages. Where an
 * answer combines paragraphs with a list, they stand side by side, because HTML does not allow a
 * list inside a paragraph.
 */
export const FaqContent: Record<Language, Section[]> = {
  ar: [
    {
      id: '1',
      section: 'الخدمات',
      children: [
        {
          Question: '1. كيف أقدم على إحدى خدمات الدائرة؟',
          Answer:
            'افتح «الخدمات»، واختر فئتك ثم مجموعة الخدمات، واقرأ تفاصيل الخدمة، ثم انقر على «التقديم على الخدمة». تتطلب معظم الخدمات تسجيل الدخول أولًا.',
        },
        {
          Question: '2. كيف أتابع طلبًا قدمته؟',
          Answer: list(
            'إذا كان لديك حساب: افتح «حسابي»، وستجد كل طلب وحالته.',
            'إذا لم يكن لديك حساب: اختر «الاستعلام عن طلباتك» من القائمة، وأدخل رقم هاتفك ورمز التحقق الذي نرسله إليك.',
          ),
        },
        {
          Question: '3. كيف أحصل على معلومات عن الإسلام؟',
          Answer:
            '<p>تقدم الدائرة هذه المعلومات بالطرق الآتية:</p>' +
            list(
              `من خلال خدمة ${contactPageLink('اتصل بنا')}.`,
              `بالاتصال على الرقم الموحد ${phoneLink(callCentre)}.`,
              'بزيارة أحد مكاتب الدائرة أو مراكزها.',
            ) +
            '<p>يتوجه المسلمون بأسئلتهم إلى المفتين من خلال طلب الفتوى، ويتوجه غير المسلمين إلى مركز بيلفار أو مركز كوينبي للتعريف بالثقافة الإسلامية.</p>',
        },
        {
          Question: '4. كيف أطلب فتوى؟',
          Answer:
            'ابحث أولًا في «أرشيف الفتاوى»، فقد تجد فيه جواب سؤالك. وإن لم تجده فقدّم «طلب فتوى للاستخدام الشخصي» من «الخدمات».',
        },
        {
          Question: '5. كيف ألتحق بحلقات تحفيظ القرآن الكريم؟',
          Answer:
            'تجد الحلقات وأماكنها في القائمة ضمن الخدمات المعلوماتية، ويمكنك التسجيل في مراكز تولفان من «الخدمات»، لنفسك أو لأبنائك.',
        },
        {
          Question: '6. كيف تستقبل الدائرة الشكاوى المتعلقة بالمساجد؟',
          Answer:
            '<p>تستقبل الدائرة الشكاوى بالطرق الآتية:</p>' +
            list(
              `من خلال صفحة ${contactPageLink('اتصل بنا')}.`,
              'بالحضور الشخصي إلى أحد مكاتب الدائرة.',
              `بالاتصال على الهاتف ${phoneLink(telephone)}.`,
              `بالفاكس على الرقم ${phoneLink(fax)}.`,
              `بالبريد على صندوق البريد ${postOfficeBox}، كارسا.`,
            ) +
            `<p>وللحالات الطارئة اتصل على الرقم المجاني ${phoneLink(callCentre)}.</p>`,
        },
        {
          Question: '7. كيف أتبرع لمسجد؟',
          Answer:
            'قدّم «طلب تبرع عيني للمساجد» من «الخدمات». يمكنك أن تختار المسجد الذي تريد التبرع له، أو تترك الاختيار للدائرة.',
        },
        {
          Question: '8. أسلمت حديثًا، كيف أحصل على شهادة إشهار الإسلام؟',
          Answer: 'قدم طلب إصدار الشهادة من «الخدمات» وأرفق المستندات المطلوبة. تجد قائمتها في تفاصيل الخدمة.',
        },
        {
          Question: '9. كيف تحصل جمعية خيرية على تصريح لإقامة فعالية؟',
          Answer:
            'سجل الدخول بحساب الجمعية، وقدم طلب إقامة فعالية خيرية من «الخدمات». وبعد انتهاء الفعالية افتح الطلب من «حسابي» وأضف الإيرادات والتقرير المالي.',
        },
        {
          Question: '10. أعادت الدائرة طلبي إليّ، ماذا أفعل؟',
          Answer:
            'افتح الطلب من «حسابي». تجد ملاحظة الدائرة في أعلى النموذج؛ عدّل ما يلزم ثم انقر على «تقديم الطلب» مرة أخرى.',
        },
      ],
    },
    {
      id: '2',
      section: 'معلومات الاتصال',
      children: [
        { Question: '11. ما أوقات عمل الدائرة؟', Answer: workingHours.ar },
        {
          Question: '12. ما رقم مركز الاتصال؟',
          Answer: `الرقم الموحد لجميع المكاتب هو ${phoneLink(callCentre)}، ويعمل مركز الاتصال على مدار الساعة.`,
        },
        {
          Question: '13. هل توجد خريطة لموقع الدائرة؟',
          Answer: `نعم، تجد خريطة الموقع في صفحة ${contactPageLink('اتصل بنا')}.`,
        },
      ],
    },
    {
      id: '3',
      section: 'استفسارات عامة',
      children: [
        {
          Question: '14. هل أحتاج إلى حساب لاستخدام التطبيق؟',
          Answer:
            'لا تحتاج إلى حساب لقراءة المعلومات والبحث عن المساجد ومواقيت الصلاة. أما معظم الخدمات فتتطلب تسجيل الدخول، بالبريد الإلكتروني وكلمة المرور أو بالهوية الرقمية.',
        },
        {
          Question: '15. نسيت كلمة المرور، ماذا أفعل؟',
          Answer:
            'افتح صفحة تسجيل الدخول واختر «نسيت كلمة المرور؟»، ثم أدخل بريدك الإلكتروني لنرسل إليك رابطًا لتعيين كلمة مرور جديدة.',
        },
        {
          Question: '16. ما حجم المرفقات المسموح به؟',
          Answer: 'لا يتجاوز حجم كل مرفق 4 ميجابايت. وتجد أنواع الملفات المقبولة بجانب اسم كل مرفق في النموذج.',
        },
        {
          Question: '17. كيف أغير لغة التطبيق؟',
          Answer: 'افتح القائمة ثم «الإعدادات»، واختر اللغة العربية أو الإنجليزية.',
        },
        {
          Question: '18. كيف أكبّر حجم الخط أو أشغّل الوضع الليلي؟',
          Answer: 'تجد حجم الخط والوضع الليلي في «الإعدادات» أيضًا. ويمكن أن يتبع التطبيق إعدادات جهازك.',
        },
        {
          Question: '19. أين أجد مواقيت الصلاة؟',
          Answer: 'في القائمة ضمن الخدمات المعلوماتية. وتجد هناك أيضًا التقويم الهجري وتحويل التاريخ والمناسبات.',
        },
      ],
    },
    {
      id: '4',
      section: 'عام',
      children: [
        {
          Question: '20. ماذا يقدم التطبيق في شهر رمضان؟',
          Answer: 'يقدم التطبيق في رمضان واجهة خاصة بفعاليات الشهر، وقراء المساجد، والمركز الإعلامي.',
        },
        {
          Question: '21. كيف أرسل ملاحظاتي إلى الدائرة؟',
          Answer: `نرحب بملاحظاتك من خلال أي من قنوات التواصل، ومنها صفحة ${contactPageLink('اتصل بنا')}. ويجيب مركز الاتصال والخدمات عن أسئلتك الأخرى.`,
        },
      ],
    },
  ],
  en: [
    {
      id: '1',
      section: 'Services',
      children: [
        {
          Question: '1. How do I apply for one of the department’s services?',
          Answer:
            'Open “E-Services”, choose who you are and then a group of services, read the details of the service and tap “Apply for a service”. For most services you sign in first.',
        },
        {
          Question: '2. How do I follow a request that I have sent?',
          Answer: list(
            'With an account: open “My Account”, which shows every request with its status.',
            'Without an account: choose “Query your requests” in the menu, and enter your telephone number and the code that we send you.',
          ),
        },
        {
          Question: '3. How can I get information about Islam?',
          Answer:
            '<p>The department provides it in these ways:</p>' +
            list(
              `through the service ${contactPageLink('Contact Us')};`,
              `by telephone, on the common number ${phoneLink(callCentre)};`,
              'in person, at any of its offices and centers.',
            ),
        },
        {
          Question: '4. How do I ask for a fatwa?',
          Answer:
            'Search the “Fatwa Archive” first: your question may have been answered already. If not, apply for a personal fatwa under “E-Services”.',
        },
        {
          Question: '5. How do I join a Quran memorization circle?',
          Answer:
            'The menu lists the circles and their places under “Informative Services”. You register at the Tolvane centers under “E-Services”, and can register your children too.',
        },
        {
          Question: '6. How does the department receive complaints about mosques?',
          Answer:
            '<p>You can complain in these ways:</p>' +
            list(
              `on the page ${contactPageLink('Contact Us')};`,
              'in person, at any office of the department;',
              `by telephone: ${phoneLink(telephone)};`,
              `by fax: ${phoneLink(fax)}.`,
            ),
        },
        {
          Question: '7. How do I donate to a mosque?',
          Answer:
            'Apply for a donation to a mosque under “E-Services”. You can choose the mosque, or leave the choice to the department.',
        },
        {
          Question: '8. I have embraced Islam. How do I get the certificate?',
          Answer:
            'Apply for the certificate declaring Islam under “E-Services” and attach the documents that the details of the service list.',
        },
        {
          Question: '9. How does a charity get a permit to hold an event?',
          Answer:
            'Sign in with the charity’s account and apply for the event under “E-Services”. When the event is over, open the request from “My Account” and add the revenues and the financial report.',
        },
        {
          Question: '10. The department has returned my request. What do I do?',
          Answer:
            'Open the request from “My Account”. The department’s comment stands above the form: correct what it asks for and submit the request again.',
        },
      ],
    },
    {
      id: '2',
      section: 'Contact information',
      children: [
        { Question: '11. When is the department open?', Answer: workingHours.en },
        {
          Question: '12. What is the number of the call center?',
          Answer: `The common number of all offices is ${phoneLink(callCentre)}. It answers around the clock.`,
        },
        {
          Question: '13. Is there a map that shows where the department is?',
          Answer: `Yes, you find it on the page ${contactPageLink('Contact Us')}.`,
        },
      ],
    },
    {
      id: '3',
      section: 'General inquiries',
      children: [
        {
          Question: '14. Do I need an account to use the app?',
          Answer:
            'Not for reading, and not for finding mosques and prayer times. For most services you sign in, with your e-mail address and password or with your digital identity.',
        },
        {
          Question: '15. I have forgotten my password. What do I do?',
          Answer:
            'Choose “Forgot Password” on the sign-in page and enter your e-mail address. We send you a link with which you set a new one.',
        },
        {
          Question: '16. How large may an attachment be?',
          Answer: 'Up to 4 MB each. The types of files that are accepted stand beside the name of each attachment.',
        },
        {
          Question: '17. How do I change the language of the app?',
          Answer: 'Open the menu, then “Settings”, and choose Arabic or English.',
        },
        {
          Question: '18. How do I enlarge the text or turn on the night mode?',
          Answer: 'Both stand in “Settings” too. The app can also follow the settings of your device.',
        },
        {
          Question: '19. Where do I find the prayer times?',
          Answer:
            'In the menu, under “Informative Services”. The same page has the Hijri calendar, converters of dates, and the occasions of the year.',
        },
      ],
    },
    {
      id: '4',
      section: 'General',
      children: [
        {
          Question: '20. What does the app offer in Ramadan?',
          Answer: 'A look of its own for the events of the month, the reciters of the mosques and the media center.',
        },
        {
          Question: '21. How do I send my comments to the department?',
          Answer: `They are welcome through every channel, such as the page ${contactPageLink('Contact Us')}.`,
        },
      ],
    },
  ],
};
