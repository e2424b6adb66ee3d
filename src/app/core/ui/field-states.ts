import { provideSignalFormsConfig } from '@angular/forms/signals';
import { NG_STATUS_CLASSES } from '@angular/forms/signals/compat';

/**
 * Lets the UI kit's fields show the errors of a signal form (`errorText`), as soon as they are touched
 * or the form was submitted: `providers: [fieldStates]` in the component that holds the form.
 */
export const fieldStates = provideSignalFormsConfig({
  classes: {
    ...NG_STATUS_CLASSES,
    // Without this, the UI kit shows fields without an error in green, even if the password is wrong.
    'ng-valid': () => false,
    // The UI kit also sets these two, but only after an event in the field itself.
    'ion-invalid': ({ state }) => state().invalid(),
    'ion-touched': ({ state }) => state().touched(),
  },
});
