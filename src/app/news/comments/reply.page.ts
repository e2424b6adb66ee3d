import { Routes } from '@angular/router';
import { NotBuiltPage } from '../../shell/not-built.page';

export const ReplyModule: Routes = [{ path: '', component: NotBuiltPage }];
