// @ts-check
import js from '@eslint/js';
import angular from 'angular-eslint';
import { defineConfig } from 'eslint/config';
import ts from 'typescript-eslint';

export default defineConfig(
  { ignores: ['dist/', '.angular/', 'public/', 'test-results/', 'playwright-report/', 'android/', 'ios/'] },
  {
    files: ['**/*.ts'],
    extends: [js.configs.recommended, ts.configs.recommended, angular.configs.tsRecommended],
    processor: angular.processInlineTemplates,
    rules: {
      '@angular-eslint/component-selector': ['error', { type: 'element', prefix: 'app', style: 'kebab-case' }],
      '@angular-eslint/directive-selector': ['error', { type: 'attribute', prefix: 'app', style: 'camelCase' }],
      '@angular-eslint/component-class-suffix': 'off',
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', varsIgnorePattern: '^_' }],
    },
  },
  {
    // the first pages load this code, and with the kit's common entry every part of the kit that any page uses
    files: [
      'src/app/app.config.ts',
      'src/app/{accounts,common,device,forms,home,shell}/**/*.ts',
      'src/app/info-pages/tutorial/**/*.ts',
    ],
    ignores: ['**/*.spec.ts'],
    rules: {
      'no-restricted-imports': [
        'error',
        { name: '@ionic/angular', message: 'Import from the entry of each part, such as "@ionic/angular/ion-button".' },
      ],
    },
  },
  {
    // the frame knows the pages; whoever imports from it would pull in the whole app
    files: ['src/app/*/**/*.ts'],
    ignores: ['src/app/shell/**'],
    rules: {
      'no-restricted-syntax': [
        'error',
        {
          selector:
            ':matches(ImportDeclaration, ExportNamedDeclaration, ExportAllDeclaration, ImportExpression)[source.value=/\\u002Fshell\\u002F/]',
          message: 'Nothing outside shell/ imports from it. What pages share stands in common/.',
        },
        {
          selector:
            ':matches(CallExpression[callee.property.name=/^[gs]et(FullYear|Month|Date|Day|Hours|Minutes)$/], NewExpression[callee.name=Date][arguments.length>1], ImportSpecifier[imported.name=/^(DatePipe|formatDate)$/])',
          message: 'The phone may be anywhere. Days and times of day are told by api/core/clock.ts.',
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
