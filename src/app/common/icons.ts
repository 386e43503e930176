import { addIcons } from 'ionicons';
import * as symbols from './symbols';

// the app registers them as it starts, and so do its tests
addIcons(symbols);
