#include "Lark/Setup/Screens/Contests/ContestPrompts.h"

#include <utility>

#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Setup/Screens/Contests/ContestTexts.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Setup {

void ContestLeaderComponent::Setup(Game::PlayerPtr const& player, std::string_view leadingResult)
{
    GetNode()->SetActive(player != nullptr);
    if (!player)
        return _leaderAvatar->Clear();
    _leaderAvatar->Setup(player);
    _leaderName->SetText(Texts::Outside(player->FullName()));
    _leadingResult->SetText(leadingResult);
}

void ContestCallToActionOverlay::Setup(Game::PlayerPtr const& leader, Game::ContestType type,
    std::function<void(bool)> callback, std::string_view leadingResult)
{
    _title->SetText(ContestTexts::Name(type));
    _icon->SetIcon(ContestTexts::Icon(type));
    _leaderComponent->Setup(leader, leadingResult);
    _callback = std::move(callback);
}

void ContestCallToActionOverlay::OnClick_EnterContestResults(bool shouldEnterResults)
{
    auto const callback = std::exchange(_callback, {});
    Stage::PoolingSystem::Release(this);
    if (callback)
        callback(shouldEnterResults);
}

void ContestHeadsUpOverlay::Open(Game::ContestType type, std::function<void()> callback)
{
    auto* const overlay =
        Shell::AppCanvas::Instance()->OpenResourceToView<ContestHeadsUpOverlay>("UI/Elements/ContestHeadsUpOverlay");
    overlay->_title->SetText(ContestTexts::Name(type));
    overlay->_icon->SetIcon(ContestTexts::Icon(type));
    overlay->_callback = std::move(callback);
}

void ContestHeadsUpOverlay::OnClick_Close() { Close(/*skipAnimation=*/false, _callback); }

MemberTable const& ContestLeaderComponent::Members()
{
    static auto const table = MemberTable::Of<ContestLeaderComponent>({
        Field<&ContestLeaderComponent::_leaderAvatar>(),
        Field<&ContestLeaderComponent::_leaderName>(),
        Field<&ContestLeaderComponent::_leadingResult>(),
    });
    return table;
}

MemberTable const& ContestCallToActionOverlay::Members()
{
    static auto const table = MemberTable::Of<ContestCallToActionOverlay>({
        Field<&ContestCallToActionOverlay::_title>(),
        Field<&ContestCallToActionOverlay::_icon>(),
        Field<&ContestCallToActionOverlay::_leaderComponent>(),
        Handler<&ContestCallToActionOverlay::OnClick_EnterContestResults>(),
    });
    return table;
}

MemberTable const& ContestHeadsUpOverlay::Members()
{
    static auto const table = MemberTable::Of<ContestHeadsUpOverlay, SlideOverlay>({
        Field<&ContestHeadsUpOverlay::_title>(),
        Field<&ContestHeadsUpOverlay::_icon>(),
        Handler<&ContestHeadsUpOverlay::OnClick_Close>(),
    });
    return table;
}

static Stage::ComponentType const Registered[] = {
    Stage::ComponentType::Add<ContestLeaderComponent>("ContestLeaderComponent"),
    Stage::ComponentType::Add<ContestCallToActionOverlay>("ContestCallToActionOverlay"),
    Stage::ComponentType::Add<ContestHeadsUpOverlay>("ContestHeadsUpOverlay"),
};

}
