/*
 * Loads suggested players into a horizontal row of pooled cards, and closes the row when the load
 * fails or finds nobody. Setup passes the answer to ShowCards, which either refreshes the follow
 * buttons or rebuilds the cards, depending on _shownIds. A hidden card reports back through
 * OnCardHidden, and the last one to go shrinks the row until Close switches it off and tells the
 * owner.
 */
#include "Lark/Social/Screens/Stars/StarsSuggestionHorizontalScrollerWidget.h"

#include <algorithm>
#include <string>
#include <utility>

#include "Lark/Base/Services.h"
#include "Lark/Social/Screens/Stars/StarsSuggestionProfileCardElement.h"
#include "Lark/Social/Services/SuggestionAPI.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Tween.h"

namespace Lark::Social {

using namespace Stage;
using Texts::ScriptLocalization::Get;

Task<> StarsSuggestionHorizontalScrollerWidget::Setup(StarsRowOptions options)
{
    // Stored before the wait, because Close reads OnClose from here whichever way the load ends.
    _options = std::move(options);
    _header->Setup(Get("Stars_Title"), "/findusers/stars");
    auto const stars = co_await _load.Only(Services::Need<SuggestionAPI>().GetStarSuggestions(
        SuggestionAPI::StarUserSuggestionType::UserSuggestions, _options.ForceRefresh));
    if (stars.HasError() || stars.Value().empty()) {
        Close();
        co_return;
    }
    // The row may be bound again while it is still shrinking. The tween has to stop before height
    // and alpha are restored, or it would go on shrinking the row and then close it.
    _closing.Kill();
    _layoutElement->SetGiven(1, _startingHeight);
    _canvasGroup->SetAlpha(1);
    GetNode()->SetActive(true);
    ShowCards(stars.Value());
}

// A list binds its rows again and again. The same players keep their cards, and the row its position.
void StarsSuggestionHorizontalScrollerWidget::ShowCards(std::vector<Api::User> const& stars)
{
    std::vector<int64_t> ids;
    // Of 45 players the first 30 are kept. Those past the limit play no part in the comparison
    // below, so a change among them rebuilds nothing.
    for (std::size_t i = 0; i < std::min(stars.size(), MaxStarsToShow); ++i)
        ids.push_back(stars[i].Id);
    // The order counts as well: the same players in another order are built anew.
    if (ids == _shownIds)
        return UpdateStars();
    _shownIds = std::move(ids);
    PoolingSystem::ReleaseChildren(_contentTransform.Get());
    _starSuggestionScrollSnapper->Reset(_profileCardWidth);
    for (std::size_t i = 0; i < _shownIds.size(); ++i) {
        auto const card = PoolingExtensions::AddChildren(_contentTransform.Get(), _prefab.Get());
        card->SetName("StarsProfileCard_" + std::to_string(i));
        card->GetComponent<StarsSuggestionProfileCardElement>()->Setup(
            _layoutFormat, stars[i], _starSuggestionScrollSnapper.Get(), [this] { OnCardHidden(); });
    }
}

void StarsSuggestionHorizontalScrollerWidget::UpdateStars()
{
    // Inactive cards are included, so the buttons are right when those cards show again.
    for (auto const card :
        _contentTransform->GetComponentsInChildren<StarsSuggestionProfileCardElement>(/*includesInactive=*/true))
        card->UpdateStatus();
}

void StarsSuggestionHorizontalScrollerWidget::OnCardHidden()
{
    // One card is missing now, so the next ShowCards has to rebuild. An empty list ensures that,
    // since Setup lets no empty answer through to ShowCards.
    _shownIds.clear();
    // The card has left the content node before it calls this, so any children found here are
    // other cards.
    if (!_contentTransform->Children().empty())
        return;
    if (_options.SkipAnimation)
        return Close();
    // At share 0.5 the default height of 858 is down to 429 and the alpha is 0.5.
    _closing = Tweens::Value(1.f, 0.f, _animationTime,
        [this](float share) {
            _layoutElement->SetGiven(1, _startingHeight * share);
            _canvasGroup->SetAlpha(share);
        })
                   ->SetEase(Ease::OutCubic)
                   ->SetOwner(this)
                   ->OnComplete([this] { Close(); });
}

void StarsSuggestionHorizontalScrollerWidget::Close()
{
    // An answer still on its way would otherwise switch the closed row on again.
    _load.Cancel();
    GetNode()->SetActive(false);
    // The callback is copied, so it survives even if it calls Setup and thereby replaces _options.
    if (auto const onClose = _options.OnClose)
        onClose();
}

MemberTable const& StarsSuggestionHorizontalScrollerWidget::Members()
{
    static auto const table = MemberTable::Of<StarsSuggestionHorizontalScrollerWidget>({
        Field<&StarsSuggestionHorizontalScrollerWidget::_header>(),
        Field<&StarsSuggestionHorizontalScrollerWidget::_contentTransform>(),
        Field<&StarsSuggestionHorizontalScrollerWidget::_prefab>(),
        Field<&StarsSuggestionHorizontalScrollerWidget::_starSuggestionScrollSnapper>(),
        Field<&StarsSuggestionHorizontalScrollerWidget::_layoutElement>(),
        Field<&StarsSuggestionHorizontalScrollerWidget::_canvasGroup>(),
        Field<&StarsSuggestionHorizontalScrollerWidget::_layoutFormat>(),
        Field<&StarsSuggestionHorizontalScrollerWidget::_profileCardWidth>(),
        Field<&StarsSuggestionHorizontalScrollerWidget::_startingHeight>(),
        Field<&StarsSuggestionHorizontalScrollerWidget::_animationTime>(),
    });
    return table;
}

static auto const Registered =
    ComponentType::Add<StarsSuggestionHorizontalScrollerWidget>("StarsSuggestionHorizontalScrollerWidget");

}
