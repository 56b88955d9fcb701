#pragma once

#include "Core/Event.h"
#include "Stage/Component.h"

namespace Lark::Media {

class VideoPlayer;

}

namespace Lark::Results {

// Shows in a short video how a round is deleted.
class DeleteRoundPopup final : public Stage::Component {
public:
    static MemberTable const& Members();

    static void Open();

protected:
    void OnCreate() override;

private:
    void Play();
    void OnClick_Close();

    Handle<Media::VideoPlayer> _video;
    Subscription _ended;
};

}
