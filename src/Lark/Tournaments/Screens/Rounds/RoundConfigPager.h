#pragma once

#include <string>
#include <vector>

#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {
class Label;
}

namespace Lark::Tournaments {

enum class PageMove { None, Forward, Backward };

// Shows one page at a time under its title. Page and title leave to one side while the next come from the other.
class RoundConfigPager final : public Stage::Component {
public:
    static MemberTable const& Members();

    void SetPage(Stage::Node& page, std::string const& title, PageMove move);
    void SetSubtitle(std::string const& subtitle); // Without one the title stands in the middle.

private:
    void Place(float progress);

    std::vector<Handle<Stage::Label>> _titleTexts; // Two that take turns. The first has the present title.
    Handle<Stage::Label> _subtitle;
    Handle<Stage::Node> _page;
    Handle<Stage::Node> _formerPage;
    float _direction = 1;
    Stage::TweenSlot _transition;
};

}
