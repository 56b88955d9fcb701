#pragma once

#include "Core/Error.h"
#include "Core/Task.h"
#include "Lark/Shell/Services.h"
#include "Stage/Drawing/Texture.h"

namespace Lark::Account {

// Takes and sends the pictures of profiles. Without this service nobody is asked for one.
class IProfilePictures : public IAppService {
public:
    enum class Source { Gallery, Camera };

    // A square picture; none when the user gives up.
    virtual Task<Stage::TexturePtr> Choose(Source source) = 0;
    // Makes it the picture of the signed-in user. Failures are shown by the service.
    virtual Task<ErrorPtr> Upload(Stage::TexturePtr picture) = 0;
};

}
