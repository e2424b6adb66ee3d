import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { map, Observable } from 'rxjs';
import { assertData } from '../../core/http/reply';
import { Id, Model } from '../../core/models/model';
import { AppSettings } from '../../core/settings/app-settings';

export class Photo extends Model {
  declare photoUrl: string;
  declare photoUrlThumb: string;
  declare description?: string;
}

/** An album in the list of albums, or an open album with one page of its photos. */
export class Album extends Model {
  // Fields in the list of albums.
  declare id: Id;
  declare name: string;
  declare lastImage?: string;
  declare totalPhotos: number;

  // Fields of an open album.
  declare albumName: string;
  declare totalImages: number;
  declare photos?: Photo[];

  constructor(record?: object) {
    super(record, { photos: Photo });
  }
}

export class AlbumList extends Model {
  declare albums?: Album[];

  constructor(reply?: object) {
    super(reply, { albums: Album });
  }
}

/** The school's photos. */
@Service()
export class GalleryService {
  private readonly http = inject(HttpClient);
  private readonly url = `${AppSettings.APP_API_URL}api/galleries`;

  loadAlbums(page: number): Observable<AlbumList> {
    return this.http
      .get<object>(this.url, { params: { page } })
      .pipe(map((reply) => new AlbumList(reply)));
  }

  loadPhotos(albumId: Id, page: number): Observable<Album> {
    return this.http
      .get<object>(`${this.url}/${encodeURIComponent(albumId)}/show_album`, { params: { page } })
      .pipe(
        map(assertData('photos', 'album_name', 'total_images')),
        map((reply) => new Album(reply)),
      );
  }
}
