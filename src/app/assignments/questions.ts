/** Questions for `CommonService.confirm`, before actions that can't be undone. */
export const PUBLISH_QUESTION = {
  header: 'assignment_details.are_you_sure_',
  message: 'assignment_details.this_action_cant_be_reversed',
  confirm: 'assignment_details.yes_publish',
  cancel: 'assignment_details.cancel',
};

/**
 * The values are text keys. The header and the cancel button use the same keys as
 * `PUBLISH_QUESTION`, so a changed text appears in both questions.
 */
export const COMPLETE_QUESTION = {
  header: 'assignment_details.are_you_sure_',
  message:
    'assignment_details.you_will_no_longer_be_able_to_perform_any_actions__on_the_assignments_marked_as_complete',
  confirm: 'assignment_details.yes',
  cancel: 'assignment_details.cancel',
};

/**
 * Its buttons use the general `button` keys, unlike the two questions above.
 */
export const DELETE_QUESTION = {
  header: 'assignments.are_you_sure',
  message: 'assignments.will_delete_permanently',
  confirm: 'button.ok',
  cancel: 'button.cancel',
};
