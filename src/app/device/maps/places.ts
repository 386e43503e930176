/*
 * Holds a fixed list of places in the United Arab Emirates with their coordinates and their
 * English and Arabic names. The list is plain data built once when the module loads, and its order
 * matters: where labels would overlap on the drawn map, the earlier place keeps its name.
 */
import { DevicePosition } from '../position.service';

/**
 * Extends the device position, so an entry can be passed wherever a position is expected.
 */
export interface KnownPlace extends DevicePosition {
  /**
   * The local name comes first, then a comma and the city or emirate. The map label is the text
   * before the first comma, so "Deira, Dubai" is shown as "Deira".
   */
  en: string;
  /**
   * Has the same order as the English name but uses the Arabic comma, at which the label is split
   * too.
   */
  ar: string;
}

/**
 * Takes latitude before longitude, the reverse of the longitude-first points that the map drawing
 * uses. Both are plain numbers, so the compiler wouldn't notice swapped values.
 */
const createPlace = (latitude: number, longitude: number, en: string, ar: string): KnownPlace => ({
  latitude,
  longitude,
  en,
  ar,
});

/** The places that the app finds without Google Maps. */
export const places: KnownPlace[] = [
  createPlace(25.271, 55.307, 'Deira, Dubai', 'ديرة، دبي'),
  createPlace(25.255, 55.297, 'Bur Dubai, Dubai', 'بر دبي، دبي'),
  createPlace(25.204, 55.243, 'Jumeirah, Dubai', 'جميرا، دبي'),
  createPlace(25.152, 55.206, 'Umm Suqeim, Dubai', 'أم سقيم، دبي'),
  createPlace(25.248, 55.303, 'Al Karama, Dubai', 'الكرامة، دبي'),
  createPlace(25.222, 55.275, 'Al Satwa, Dubai', 'السطوة، دبي'),
  createPlace(25.112, 55.2, 'Al Barsha, Dubai', 'البرشاء، دبي'),
  createPlace(25.134, 55.24, 'Al Quoz, Dubai', 'القوز، دبي'),
  createPlace(25.305, 55.344, 'Al Mamzar, Dubai', 'الممزر، دبي'),
  createPlace(25.271, 55.378, 'Al Qusais, Dubai', 'القصيص، دبي'),
  createPlace(25.228, 55.392, 'Al Rashidiya, Dubai', 'الراشدية، دبي'),
  createPlace(25.222, 55.42, 'Mirdif, Dubai', 'مردف، دبي'),
  createPlace(25.19, 55.41, 'Al Warqa, Dubai', 'الورقاء، دبي'),
  createPlace(25.243, 55.47, 'Al Khawaneej, Dubai', 'الخوانيج، دبي'),
  createPlace(25.155, 55.345, 'Nad Al Sheba, Dubai', 'ند الشبا، دبي'),
  createPlace(25.0, 55.1, 'Jebel Ali, Dubai', 'جبل علي، دبي'),
  createPlace(24.8, 56.12, 'Hatta, Dubai', 'حتا، دبي'),
  createPlace(24.468, 54.349, 'Al Khalidiya, Abu Dhabi', 'الخالدية، أبوظبي'),
  createPlace(24.437, 54.392, 'Al Mushrif, Abu Dhabi', 'المشرف، أبوظبي'),
  createPlace(24.355, 54.5, 'Musaffah, Abu Dhabi', 'مصفح، أبوظبي'),
  createPlace(24.335, 54.548, 'Mohammed bin Zayed City, Abu Dhabi', 'مدينة محمد بن زايد، أبوظبي'),
  createPlace(24.42, 54.58, 'Khalifa City, Abu Dhabi', 'مدينة خليفة، أبوظبي'),
  createPlace(24.53, 54.68, 'Al Shahama, Abu Dhabi', 'الشهامة، أبوظبي'),
  createPlace(24.245, 55.74, 'Al Jimi, Al Ain', 'الجيمي، العين'),
  createPlace(24.19, 55.76, 'Al Mutarad, Al Ain', 'المعترض، العين'),
  createPlace(23.655, 53.7, 'Madinat Zayed, Al Dhafra', 'مدينة زايد، الظفرة'),
  createPlace(25.328, 55.386, 'Al Majaz, Sharjah', 'المجاز، الشارقة'),
  createPlace(25.345, 55.402, 'Al Qasimia, Sharjah', 'القاسمية، الشارقة'),
  createPlace(25.303, 55.462, 'Muwaileh, Sharjah', 'مويلح، الشارقة'),
  createPlace(25.288, 55.88, 'Al Dhaid, Sharjah', 'الذيد، الشارقة'),
  createPlace(25.339, 56.348, 'Khor Fakkan, Sharjah', 'خورفكان، الشارقة'),
  createPlace(25.06, 56.345, 'Kalba, Sharjah', 'كلباء، الشارقة'),
  createPlace(25.385, 55.46, 'Al Nuaimiya, Ajman', 'النعيمية، عجمان'),
  createPlace(25.413, 55.505, 'Al Jurf, Ajman', 'الجرف، عجمان'),
  createPlace(25.552, 55.56, 'Al Salamah, Umm Al Quwain', 'السلمة، أم القيوين'),
  createPlace(25.69, 55.8, 'Al Hamra, Ras Al Khaimah', 'الحمرا، رأس الخيمة'),
  createPlace(25.785, 55.965, 'Al Nakheel, Ras Al Khaimah', 'النخيل، رأس الخيمة'),
  createPlace(25.128, 56.33, 'City Centre, Fujairah', 'وسط المدينة، الفجيرة'),
  createPlace(25.594, 56.26, 'Dibba, Fujairah', 'دبا، الفجيرة'),
];
