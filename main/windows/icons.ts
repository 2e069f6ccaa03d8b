import { type NativeImage, nativeImage, type ResizeOptions } from 'electron'
import { appFilePath } from '../appFiles.ts'
import appIconFile from './appIcon.png?no-inline'

const MENU_ICON_SIZE: ResizeOptions = { height: 16, quality: 'best' }

/** `source` is a data address, or a path in the folder of the main process's code. */
export function pngToNativeImage(
  source: string,
  resize: ResizeOptions | false = MENU_ICON_SIZE,
): NativeImage {
  const image = source.startsWith('data:')
    ? nativeImage.createFromDataURL(source)
    : nativeImage.createFromPath(appFilePath('main', source))
  return resize ? image.resize(resize) : image
}

/** The picture is drawn from renderer/main_window/icon.svg. */
export const appIcon = pngToNativeImage(appIconFile, false)
