import { HttpTestingController } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { provideTestServer } from '../../../testing/server';
import { SchoolService } from './school.service';

describe('SchoolService', () => {
  const codesAfter = async (answer: (server: HttpTestingController) => void) => {
    TestBed.configureTestingModule({ providers: [provideTestServer()] });
    const reply = TestBed.inject(SchoolService).getLocales();
    await vi.waitFor(() => answer(TestBed.inject(HttpTestingController)));
    return (await reply).locales?.map(({ code }) => code);
  };
  const asked = (server: HttpTestingController) => server.expectOne(() => true);

  it('offers the server’s languages that the build can speak, in the server’s order', async () => {
    const locales = ['fr', 'ar', 'en'].map((code) => ({ code }));
    expect(await codesAfter((server) => asked(server).flush({ locales }))).toEqual(['ar', 'en']);
  });

  it('offers English when the server cannot be asked', async () => {
    expect(await codesAfter((server) => asked(server).error(new ProgressEvent('error')))).toEqual([
      'en',
    ]);
  });
});
