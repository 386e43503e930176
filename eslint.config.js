// @ts-check
import js from '@eslint/js';
import angular from 'angular-eslint';
import { defineConfig } from 'eslint/config';
import ts from 'typescript-eslint';

/**
 * Forbids date functions that depend on the time zone of the phone, because the app shows all dates in the time zone of
 * the Emirates.
 */
const phoneTimeZoneRules = [
  {
    selector:
      ':matches(CallExpression[callee.property.name=/^[gs]et(FullYear|Month|Date|Day|Hours|Minutes)$/], NewExpression[callee.name=Date][arguments.length>1])',
    message:
      'This function uses the time zone of the phone. Use getUaeDateParts or createUaeDate from api/core/uae-time.ts.',
  },
  {
    selector:
      ':matches(CallExpression[callee.property.name=/^to(Locale)?(Date|Time)String$/], ImportSpecifier[imported.name=/^(DatePipe|formatDate)$/], [callee.property.name=DateTimeFormat]:not(:has(Property[key.name=timeZone])))',
    message:
      'This function uses the time zone of the phone. Use formatUaeDate from api/core/uae-time.ts or formatDateParts from forms/dates.ts.',
  },
  {
    selector: 'CallExpression[callee.object.callee.property.name=toISOString][arguments.0.raw=/^(0|.T.)$/]',
    message: 'This is the date in UTC. Use formatUaeDate(date, "YYYY-MM-DD") from api/core/uae-time.ts.',
  },
];

export default defineConfig(
  { ignores: ['dist/', '.angular/', 'public/', 'test-results/', 'playwright-report/', 'android/', 'ios/'] },
  {
    files: ['**/*.ts'],
    extends: [js.configs.recommended, ts.configs.recommended, angular.configs.tsRecommended],
    processor: angular.processInlineTemplates,
    languageOptions: { parserOptions: { projectService: true, tsconfigRootDir: import.meta.dirname } },
    rules: {
      '@angular-eslint/component-selector': ['error', { type: 'element', prefix: 'app', style: 'kebab-case' }],
      '@angular-eslint/directive-selector': ['error', { type: 'attribute', prefix: 'app', style: 'camelCase' }],
      '@angular-eslint/component-class-suffix': 'off',
      // A condition without "await" is always true, because a Promise is truthy.
      '@typescript-eslint/no-misused-promises': ['error', { checksVoidReturn: false }],
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', varsIgnorePattern: '^_' }],
    },
  },
  {
    // This code is loaded at the start of the app. The common entry of Ionic would add all Ionic components to the
    // first download.
    files: [
      'src/app/app.config.ts',
      'src/app/{accounts,common,device,forms,home,shell}/**/*.ts',
      'src/app/info-pages/tutorial/**/*.ts',
    ],
    ignores: ['**/*.spec.ts'],
    rules: {
      'no-restricted-imports': [
        'error',
        {
          name: '@ionic/angular',
          message: 'Import each Ionic component from its own entry, for example "@ionic/angular/ion-button".',
        },
      ],
    },
  },
  { files: ['src/**/*.ts'], rules: { 'no-restricted-syntax': ['error', ...phoneTimeZoneRules] } },
  {
    // The shell imports all pages. A page that imports from the shell would therefore load the whole app.
    files: ['src/app/*/**/*.ts'],
    ignores: ['src/app/shell/**'],
    rules: {
      'no-restricted-syntax': [
        'error',
        ...phoneTimeZoneRules,
        {
          selector:
            ':matches(ImportDeclaration, ExportNamedDeclaration, ExportAllDeclaration, ImportExpression)[source.value=/\\u002Fshell\\u002F/]',
          message: 'Only shell/ may import from shell/. Move code that pages share to common/.',
        },
      ],
    },
  },
  {
    files: ['**/*.html'],
    extends: [angular.configs.templateRecommended, angular.configs.templateAccessibility],
  },
  {
    files: ['**/*.mjs', '**/*.js'],
    extends: [js.configs.recommended],
    languageOptions: {
      globals: { process: 'readonly', console: 'readonly', URL: 'readonly', setTimeout: 'readonly', fetch: 'readonly' },
    },
  },
);
