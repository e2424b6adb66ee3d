import { TestBed } from '@angular/core/testing';
import { AppFiles } from '../../core/platform/app-files';
import { TopicChildren } from '../topics';
import { SavedVideos } from './saved-videos';

describe('SavedVideos', () => {
  const files = new Set<string>();
  let videos: SavedVideos;
  const video = (id: number, folder = 'file:///app') => ({
    ...new TopicChildren({ id, name: `Lecture ${id}` }),
    localurl: `${folder}/${id}.mp4`,
    service: videos.service,
  });
  const idsOf = (learner: number) => videos.of(learner).map(({ id }) => id);

  beforeEach(() => {
    localStorage.clear();
    files.clear();
    TestBed.configureTestingModule({
      providers: [
        {
          provide: AppFiles,
          useValue: {
            has: (name: string) => Promise.resolve(files.has(name)),
            delete: (name: string) =>
              name === '9.mp4' ? Promise.reject(new Error('busy')) : void files.delete(name),
          },
        },
      ],
    });
    videos = TestBed.inject(SavedVideos);
  });

  it('keeps a file that another learner still uses, even after the app folder has moved', async () => {
    files.add('5.mp4');
    videos.add(1, video(5));
    videos.add(2, video(5, 'file:///app-after-an-update'));
    await videos.remove(1, video(5));
    expect([idsOf(1), idsOf(2), [...files]]).toEqual([[], [5], ['5.mp4']]);
    await videos.remove(2, video(5));
    expect([videos.isEmpty(), [...files]]).toEqual([true, []]);
  });

  it('removes videos without a file, but only for the given learner', async () => {
    files.add('6.mp4');
    for (const id of [5, 6, 7]) videos.add(1, video(id));
    videos.add(2, video(8));
    expect(await videos.dropMissing(1)).toBe(true);
    expect([idsOf(1), idsOf(2)]).toEqual([[6], [8]]);
  });

  it('separates learners of two services who have the same id', () => {
    const use = (address: string) => localStorage.setItem('vobly_learn_url', address);
    // An old entry, which has no `service`.
    localStorage.setItem('videos', JSON.stringify({ 1: [{ ...video(5), service: undefined }] }));
    use('https://learn.one.example/');
    expect(idsOf(1)).toEqual([5]);
    use('https://learn.two.example/');
    expect(idsOf(1)).toEqual([]);
    const name = videos.nameFor(video(5));
    videos.add(1, { ...video(5), localurl: `file:///app/${name}` });
    expect([idsOf(1), name]).toEqual([[5], '_learn_two_example_5.mp4']);
    use('https://learn.one.example/');
    expect(videos.of(1).map(({ localurl }) => localurl)).toEqual(['file:///app/5.mp4']);
  });

  it('keeps a video if its file cannot be deleted', async () => {
    videos.add(1, video(9));
    await expect(videos.remove(1, video(9))).rejects.toThrow('busy');
    expect(idsOf(1)).toEqual([9]);
  });
});
