import { HttpTestingController } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { provideTestServer } from '../../testing/server';
import { AssignmentProvider } from './assignment.provider';
import { AssignmentFilters } from './records';

const create = () => {
  TestBed.configureTestingModule({ providers: [provideTestServer()] });
  return {
    service: TestBed.inject(AssignmentProvider),
    server: TestBed.inject(HttpTestingController),
  };
};

it.each<[AssignmentFilters | undefined, string]>([
  [undefined, 'page=2&scope=all'],
  [
    { subject_id: [4, 9], batch_id: 3, submission_type: ['online'], status: ['accepted'] },
    'page=2&scope=all&subject_id[]=4&subject_id[]=9&submission_type=online&status[]=accepted',
  ],
  [
    { subject_id: [], batch_id: 3, submission_type: ['all'], status: ['all'] },
    'page=2&scope=all&batch_id=3',
  ],
  [{ subject_id: [], batch_id: null }, 'page=2&scope=all'],
])('requests a page of the list with the filters %o', (filters, expected) => {
  const { service, server } = create();
  service.getAssignments(2, 'all', filters).subscribe();
  const { request } = server.expectOne(({ url }) => url.endsWith('api/assignments'));
  expect(decodeURIComponent(request.params.toString())).toBe(expected);
});

it('loads a record to edit, also under a misspelt name, with a text for each additional field', async () => {
  const { service, server } = create();
  const config = firstValueFrom(service.getEditConfigs(7));
  server
    .expectOne(({ url }) => url.endsWith('api/assignments/7/edit'))
    .flush({
      schema: {
        duedate: { type: 'date_time' },
        additional_details: {
          items: [
            { id: 2, priority: 9 },
            { id: 1, priority: 1 },
          ],
        },
      },
      data: {
        assignnment: {
          id: 7,
          duedate: '2026-03-29 22:00:00',
          assignment_additional_details: [{ id: 2, additional_info: 'Room 12' }],
        },
      },
    });
  expect(await config).toMatchObject({
    id: 7,
    values: { duedate: '2026-03-29T22:00:00', additional_details: ['', 'Room 12'] },
    attachments: [],
  });
});
