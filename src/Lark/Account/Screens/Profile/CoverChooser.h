#pragma once

#include <string>
#include <vector>

#include "Core/Task.h"
#include "Stage/Controls/Control.h"

namespace Lark::Media {

class DefaultCoverElement;
class MediaCacheImage;

}

namespace Lark::Account {

// Lets the user choose one of the covers that everybody can have.
class CoverChooser final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(); // Begins with the user's present cover.

private:
    void CoverSelected(std::string const& url);
    Task<> OnClick_SaveDefaultCoverPhoto();

    Handle<Media::MediaCacheImage> _currentChosenCover;
    std::vector<Handle<Media::DefaultCoverElement>> _defaultCoverElements;
    Stage::ControlEvent<> OnDone;

    std::string _chosenUrl;
};

}
