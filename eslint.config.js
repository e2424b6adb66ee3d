import js from '@eslint/js';
import angular from 'angular-eslint';
import { defineConfig, globalIgnores } from 'eslint/config';
import { readdirSync } from 'node:fs';
import ts from 'typescript-eslint';

const features = readdirSync(new URL('src/app', import.meta.url)).filter((one) => one !== 'core');

const ionicByPath = {
  regex: '^@ionic/angular$',
  message:
    "Import each piece by its own path ('@ionic/angular/ion-item'): the short form loads them all at the start.",
};
const pagesOfOthers = (feature) => ({
  regex: `/(${features.filter((one) => one !== feature).join('|')})/.*\\.page$`,
  message: "Another feature's page is opened by its address. Services may be shared.",
});
const featuresFromCore = {
  regex: `/(${features.join('|')})/`,
  message: 'The core stands below the features and knows none of them.',
};
const mayNotImport = (...patterns) => ({ 'no-restricted-imports': ['error', { patterns }] });

// The view is drawn anew for signals only: a plain field that changes would silently stay as it was.
const unseenField = {
  selector:
    "ClassDeclaration:has(Decorator[expression.callee.name='Component']) > ClassBody > PropertyDefinition:not([readonly=true], [accessibility='private'])",
  message: 'What a template reads is readonly: a signal if it changes.',
};
const trustedMarkup = {
  selector: 'CallExpression[callee.property.name=/^bypassSecurityTrust/]',
  message: 'Server markup is cleaned and trusted in core/filters alone.',
};

export default defineConfig(
  globalIgnores(['dist', '.angular', 'android', 'ios', 'src/index.html']),
  {
    files: ['**/*.{ts,js,mjs}'],
    extends: [js.configs.recommended, ts.configs.recommendedTypeChecked],
    languageOptions: { parserOptions: { projectService: true } },
    rules: {
      'no-empty-pattern': ['error', { allowObjectPatternsAsParameters: true }],
      '@typescript-eslint/unbound-method': 'off',
      '@typescript-eslint/no-empty-function': 'off',
      '@typescript-eslint/no-unused-vars': [
        'error',
        { argsIgnorePattern: '^_', ignoreRestSiblings: true },
      ],
    },
  },
  {
    files: ['**/*.{js,mjs}'],
    extends: [ts.configs.disableTypeChecked],
    rules: { 'no-undef': 'off' },
  },
  {
    files: ['src/**/*.ts'],
    extends: [angular.configs.tsRecommended],
    processor: angular.processInlineTemplates,
    rules: {
      '@angular-eslint/no-uncalled-signals': 'error',
      '@angular-eslint/use-lifecycle-interface': 'off',
      '@angular-eslint/directive-selector': 'off',
      '@angular-eslint/component-selector': 'off',
      'no-restricted-syntax': ['error', unseenField, trustedMarkup],
      ...mayNotImport(ionicByPath),
    },
  },
  {
    files: ['src/**/*.html'],
    extends: [angular.configs.templateRecommended, angular.configs.templateAccessibility],
  },
  { files: ['src/app/core/**/*.ts'], rules: mayNotImport(ionicByPath, featuresFromCore) },
  ...features.map((feature) => ({
    files: [`src/app/${feature}/**/*.ts`],
    rules: mayNotImport(ionicByPath, pagesOfOthers(feature)),
  })),
  {
    files: ['src/app/core/filters/**/*.ts'],
    rules: { 'no-restricted-syntax': ['error', unseenField] },
  },
);
