/*
 * Puts the pixels of a loaded picture in place of the painted frames, while the painted camera
 * still decides when a frame is due.
 */
#include "App/PictureCamera.h"

#include "Stage/Drawing/Texture.h"

namespace Lark::App {

bool PictureCamera::Show(std::string const& path)
{
    auto const picture = Stage::Texture::Load(path, /*isReadable=*/true);
    // A file that can't be loaded leaves the former picture in use.
    if (picture)
        _picture = {picture->Width(), picture->Height(), picture->Pixels()};
    return picture != nullptr;
}

Device::CameraFrame const* PictureCamera::NextFrame()
{
    auto const painted = _painted->NextFrame(); // It sets the pace.
    return painted && !_picture.Pixels.empty() ? &_picture : painted;
}

}
