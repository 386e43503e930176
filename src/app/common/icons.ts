import { addIcons } from 'ionicons';
import * as symbols from './used-icons';

// Registers the icons when this file is imported. The app and its tests import it at their start.
addIcons(symbols);
