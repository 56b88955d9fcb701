#pragma once

#include "Lark/Api/Model/UserObject.h"
#include "Stage/Component.h"

namespace Lark::Media {

class MediaCacheImage;

}

namespace Lark::Stage {

class Label;

}

namespace Lark::Account {

// An event that a business organises: UI/Profile/EventCard.
class ProfileEventCard final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Api::UserEvent const& event);

private:
    void OnClick_OpenInfo();

    Handle<Media::MediaCacheImage> _backgroundImage;
    Handle<Media::MediaCacheImage> _logoImage;
    Handle<Stage::Label> _title;
    Handle<Stage::Label> _subtitle;
    Handle<Stage::Label> _date;
    Handle<Stage::Label> _participantsText;

    Api::UserEvent _event;
};

}
