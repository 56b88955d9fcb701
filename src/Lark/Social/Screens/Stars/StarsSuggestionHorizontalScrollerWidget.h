/*
 * Declares the row and the options its owner passes in. Two fields link one Setup to the next:
 * _shownIds tells whether the cards can stay, and _closing holds the shrinking that a new Setup
 * has to stop.
 */
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "Core/Task.h"
#include "Lark/Api/Model/User.h"
#include "Lark/Controls/Lists/ListRows.h"
#include "Lark/Social/Screens/Stars/StarSuggestionScrollSnapper.h"
#include "Lark/Social/Screens/Stars/StarsSuggestionProfileCardElement.h"
#include "Stage/Component.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/LatestLoad.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/TweenSlot.h"

namespace Lark::Social {

struct StarsRowOptions {
    bool ForceRefresh = false;
    bool SkipAnimation = false; // Of closing.
    // Called at the end of Close, so also after a failed or empty load. It may be left empty.
    std::function<void()> OnClose;
};

// A row of featured players, on the home page, in the feed and in the search: UI/Social/Stars/Row. It closes when there
// is nobody to suggest.
class StarsSuggestionHorizontalScrollerWidget final : public Stage::Component {
public:
    static constexpr std::size_t MaxStarsToShow = 30;

    static MemberTable const& Members();

    Task<> Setup(StarsRowOptions options);
    void UpdateStars(); // Their follow buttons.
    void Close();

private:
    void ShowCards(std::vector<Api::User> const& stars);
    void OnCardHidden();

    Handle<Controls::ListHeader> _header;
    Handle<Stage::Node> _contentTransform;
    Handle<Stage::Node> _prefab;
    Handle<StarSuggestionScrollSnapper> _starSuggestionScrollSnapper;
    Handle<Stage::LayoutElement> _layoutElement;
    Handle<Stage::CanvasGroup> _canvasGroup;
    LayoutFormat _layoutFormat = LayoutFormat::ExpandedClubAndHandicap;
    float _profileCardWidth = 524;
    // The full height, which Setup restores and the closing scales down to 0.
    float _startingHeight = 858;
    float _animationTime = 0.24f;

    StarsRowOptions _options;
    // In the order of the cards, at most MaxStarsToShow. It is emptied as soon as one card is
    // hidden, to force a rebuild.
    std::vector<int64_t> _shownIds;
    Stage::TweenSlot _closing;
    Stage::LatestLoad _load{this, Stage::LatestLoad::Until::Released};
};

}
