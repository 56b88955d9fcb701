#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "Core/Event.h"
#include "Stage/Controls/Control.h"

namespace Lark::Home {

// The column of the home page's sections. The first picture doesn't wait for them: they are made after it, one in each
// frame. While they load, each keeps the room that it had last time, so that late answers move nothing.
class HomeSections final : public Stage::Component {
public:
    static MemberTable const& Members();

    struct Section {
        std::string Template;
        bool IsInFirstPicture = false;

        static MemberTable const& Members();
    };

    Stage::ControlEvent<Stage::Node*> OnLateSection; // Has been made after Begin.

    void Begin(); // For each user, before the sections load.
    void StopReserving();
    void RememberHeights() const;

private:
    struct Slot {
        Handle<Stage::Node> Node;
        Handle<Stage::Node> Section; // None until it has been made.
        float Reserved = 0;
        std::optional<std::pair<float, bool>> Look; // The room that it keeps and whether it shows, as last applied.
    };

    void OnUpdate() override;
    void OnLateUpdate() override;

    void Make(std::size_t index);
    static bool Shows(Slot const& slot) { return slot.Section && slot.Section->IsSelfActive(); }

    std::vector<Section> _sections;
    Handle<Stage::Node> _slotTemplate;
    float _spacing = 24;

    std::vector<Slot> _slots;
    bool _isReserving = false;
    Subscription _firstPicture; // Until it is drawn.
    bool _hasBeenDrawn = false;
};

}
