import js from '@eslint/js';
import angular from 'angular-eslint';
import { defineConfig, globalIgnores } from 'eslint/config';
import { readdirSync } from 'node:fs';
import ts from 'typescript-eslint';

const features = readdirSync(new URL('src/app', import.meta.url)).filter(
  (folder) => folder !== 'core',
);

const ionicByPath = {
  regex: '^@ionic/angular$',
  message:
    "Import each component by its own path ('@ionic/angular/ion-item'). '@ionic/angular' makes the app load all of them at its start.",
};
const pagesOfOtherFeatures = (feature) => ({
  regex: `/(${features.filter((other) => other !== feature).join('|')})/.*\\.page$`,
  message:
    "Don't import a page of another feature: open it by its address. You can import services.",
});
const featuresFromCore = {
  regex: `/(${features.join('|')})/`,
  message: 'The core must not import features.',
};
const mayNotImport = (...patterns) => ({ 'no-restricted-imports': ['error', { patterns }] });

// Angular updates the view only when a signal changes. It doesn't notice a change of a plain field.
const plainField = {
  selector:
    "ClassDeclaration:has(Decorator[expression.callee.name='Component']) > ClassBody > PropertyDefinition:not([readonly=true], [accessibility='private'])",
  message:
    'Fields that a template can read must be readonly. Use a signal for a value that changes.',
};
const trustedMarkup = {
  selector: 'CallExpression[callee.property.name=/^bypassSecurityTrust/]',
  message: 'Only core/filters may clean HTML from a server and mark it as safe.',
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
      'no-restricted-syntax': ['error', plainField, trustedMarkup],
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
    rules: mayNotImport(ionicByPath, pagesOfOtherFeatures(feature)),
  })),
  {
    files: ['src/app/core/filters/**/*.ts'],
    rules: { 'no-restricted-syntax': ['error', plainField] },
  },
);
