import { addIcons } from 'ionicons';
import * as symbols from './used-icons';

// the app registers them as it starts, and so do its tests
addIcons(symbols);
