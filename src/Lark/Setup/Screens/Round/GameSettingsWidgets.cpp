#include "Lark/Setup/Screens/Round/GameSettingsWidgets.h"

#include <algorithm>

#include "Core/Hub.h"
#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Lark/Game/Model/Formats/GameFormat.h"
#include "Lark/Game/Model/Formats/GameFormatSettings.h"
#include "Lark/Game/Model/Operations/GroupUtils.h"
#include "Lark/Game/Model/Wording/GameFormatLocalizer.h"
#include "Lark/Game/Model/Wording/GameLocalizationExtensions.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GamePermissions.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Media/Screens/MediaCacheImage.h"
#include "Lark/Setup/Screens/Formats/FormatChange.h"
#include "Lark/Setup/Screens/Formats/GameFormatListElement.h"
#include "Lark/Setup/Screens/Round/RoundDateComponent.h"
#include "Lark/Setup/Screens/Round/SetupErrors.h"
#include "Lark/Setup/Services/RoundChange.h"
#include "Lark/Setup/Services/NewGame.h"
#include "Lark/Shell/DeviceManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Controls/Control.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"
#include "Stage/Text/Label.h"
#include "Stage/TweenHelpers.h"

namespace Lark::Setup {

using namespace Game;
using namespace GameSession;
using Shell::PopupManager;
using Shell::Router;

namespace {

bool IsSideAllowed(int64_t primary, int64_t side)
{
    return std::ranges::count(GameFormatSettings::GetAvailableSideGameFormats(primary), side) > 0;
}

// Fills formats that aren't set.
void ValidateAndSetGameFormats(GameEvent& game, EventRoundPtr const& round)
{
    auto const user = Shell::SignedInUser();
    if (round->PrimaryGame() == 0 && round->SecondaryGame() == 0 && user && user->DefaultGameConfig.IsValid()) {
        game.SetFormat(round->Id(), /*isPrimary=*/true, *user->DefaultGameConfig.PrimaryConfig, /*init=*/false);
        game.SetFormat(round->Id(), /*isPrimary=*/false, *user->DefaultGameConfig.SecondaryConfig, /*init=*/false);
        return;
    }
    if (round->PrimaryGame() == 0)
        game.SetFormatWithDefaultOptions(round, /*primaryGame=*/true, GameFormat::StrokePlayIndividual);
    if (round->SecondaryGame() == 0) {
        bool const takesStableford = IsSideAllowed(round->PrimaryGame(), GameFormat::StablefordIndividual);
        game.SetFormatWithDefaultOptions(
            round, /*primaryGame=*/false, takesStableford ? GameFormat::StablefordIndividual : GameFormat::NoSide);
    }
}

bool IsUsingUserDefaultGameFormats(EventRound const& round)
{
    auto const user = Shell::SignedInUser();
    if (!user)
        return false;
    auto const usual = UsualFormats(*user);
    return usual.PrimaryConfig->Equals(&round.PrimaryConfig) && usual.SecondaryConfig->Equals(&round.SecondaryConfig);
}

}

// ---- EventCourseInfo

void EventCourseInfo::Setup(Courses::GameCoursePtr const& course)
{
    _clubName->SetText(course ? Texts::Outside(course->ClubName) : "-");
    _courseName->SetText(course ? Texts::Outside(course->Name) : "-");
}

MemberTable const& EventCourseInfo::Members()
{
    static auto const table = MemberTable::Of<EventCourseInfo>({
        Field<&EventCourseInfo::_clubName>(),
        Field<&EventCourseInfo::_courseName>(),
    });
    return table;
}

// ---- EventGeneralInfo

void EventGeneralInfo::Setup(GameEventPtr const& game, EventRoundPtr const& round)
{
    _game = game;
    if (!_name->IsSelected()) // An answer of the server leaves what is being typed.
        ShowName();
    _date->Init(game, round);
}

void EventGeneralInfo::ShowName()
{
    _name->SetText(_game ? GameLocalizationExtensions::GetDisplayName(*_game, nullptr) : "");
}

void EventGeneralInfo::OnGameNameChanged(std::string const& value)
{
    constexpr int minLength = 2;
    if (_game && GamePermissions::IsAllowedToEditGame(_game, {.ShowError = true}) && Text::Length(value) >= minLength)
        _game->SetName(value);
    ShowName();
}

MemberTable const& EventGeneralInfo::Members()
{
    static auto const table = MemberTable::Of<EventGeneralInfo>({
        Field<&EventGeneralInfo::_name>(),
        Field<&EventGeneralInfo::_date>(),
        Handler<&EventGeneralInfo::OnGameNameChanged>(),
    });
    return table;
}

// ---- EventGameFormatComponent

void EventGameFormatComponent::Setup(int64_t formatId, bool isPrimary, bool changesRequired)
{
    auto const sponsorUrl = GetSponsorUrl("GameSetupGameFormat_{0}_Icon", formatId);
    ShowOrHide(*_adIcon, sponsorUrl);
    ShowOrHide(*_advertiserLogo, GetSponsorUrl("GameFormat_{0}_AdvertiserLogo", formatId));
    auto const icon = GameFormatSettings::GetIcon(formatId);
    _icon->GetNode()->SetActive(sponsorUrl.empty() && !icon.empty());
    if (!icon.empty())
        _icon->SetIcon(icon);

    constexpr float small = 40, medium = 46, large = 52;
    _title->SetTerm(isPrimary ? "PrimaryGame" : "SideGame");
    _title->SetFontSize(changesRequired ? small : medium);
    _formatName->SetText(GameFormatLocalizer().GetGameSetupTitle(formatId));
    _formatName->SetFontSize(changesRequired ? medium : large);
    _changesRequiredElement->SetActive(changesRequired);
}

void EventGameFormatComponent::OnClick_SelectGameFormat(bool primary)
{
    if (!GamePermissions::IsAllowedToEditGame(GameManager::Current(), {.ShowError = true}))
        return;
    std::string const slot = primary ? "primary" : "side";
    Services::Need<GameService>().Analytics.Log("SelectGameFormatButton", {{"formatType", slot}});
    Router::Next("/gamesetup/gameformat/list/" + slot);
}

MemberTable const& EventGameFormatComponent::Members()
{
    static auto const table = MemberTable::Of<EventGameFormatComponent>({
        Field<&EventGameFormatComponent::_title>(),
        Field<&EventGameFormatComponent::_formatName>(),
        Field<&EventGameFormatComponent::_icon>(),
        Field<&EventGameFormatComponent::_adIcon>(),
        Field<&EventGameFormatComponent::_advertiserLogo>(),
        Field<&EventGameFormatComponent::_changesRequiredElement>(),
        Handler<&EventGameFormatComponent::OnClick_SelectGameFormat>(),
    });
    return table;
}

// ---- EventGameFormatsWidget

void EventGameFormatsWidget::OnCreate()
{
    Hub::Subscribe<GameFormatChangedMessage>(
        *this, [this](auto const&) { _defaultGameFormatsToggle->SetIsOnWithoutNotify(false); });
}

void EventGameFormatsWidget::OnDestroy() { Hub::Unsubscribe<GameFormatChangedMessage>(*this); }

void EventGameFormatsWidget::Setup(GameEventPtr const& game, EventRoundPtr const& round, bool isNewGame)
{
    if (!game || !round)
        return;
    ValidateAndSetGameFormats(*game, round);
    _game = game;
    _round = round;
    _isNewGame = isNewGame;
    if (!_swapAnimationInProgress)
        _swapSyncInProgress = false;
    ShowFormats();
}

void EventGameFormatsWidget::ShowFormats()
{
    auto const primary = _round->PrimaryGame();
    auto const side = _round->SecondaryGame();
    bool const hasSide = side != GameFormat::NoSide;
    bool const hasMisfit = !_isNewGame && !GroupUtils::IsRoundGroupsValidForGameFormats(*_game, _round);
    bool const primaryNeedsChanges =
        hasMisfit && !GroupUtils::IsRoundGroupsValidForGameFormat(*_game, _round, /*isPrimary=*/true);
    bool const sideNeedsChanges =
        hasMisfit && hasSide && !GroupUtils::IsRoundGroupsValidForGameFormat(*_game, _round, /*isPrimary=*/false);

    _inputLockLayer->SetActive(_game->Competition.IsActive());
    _naviButtonChangesIndicator->SetActive(primaryNeedsChanges || sideNeedsChanges);
    _primaryGameComponent->Setup(primary, /*isPrimary=*/true, primaryNeedsChanges);
    _sideGameComponent->Setup(side, /*isPrimary=*/false, sideNeedsChanges);
    _defaultGameFormatsElement->SetActive(!IsUsingUserDefaultGameFormats(*_round));
    _swapButton->GetNode()->SetActive(
        hasSide && IsSideAllowed(side, primary) && GamePermissions::IsAllowedToEditGame(_game));
}

bool EventGameFormatsWidget::ShouldSaveNewDefaultGameFormats() const { return _defaultGameFormatsToggle->IsOn(); }

void EventGameFormatsWidget::OnToggle_SaveDefaultGameFormats()
{
    Services::Need<Shell::DeviceManager>().SetHaptic(Shell::HapticType::Light);
}

void EventGameFormatsWidget::OnClick_OpenGameFormatInfo() { PopupManager::Show("OpenGameFormatInfo"); }

void EventGameFormatsWidget::OnClick_SwapGameFormats()
{
    if (_swapAnimationInProgress || _swapSyncInProgress)
        return;
    _swapAnimationInProgress = _swapSyncInProgress = true;
    static constexpr float halfDuration = 0.12f;
    auto const move = [this](float progress, bool) { MoveCards(progress); };
    Stage::TweenHelpers::To(0, 1, halfDuration, /*delay=*/0, move, GetNode(), Stage::Ease::InCubic, [this, move] {
        TaskUtils::Forget(SwapFormats());
        Stage::TweenHelpers::To(1, 0, halfDuration, /*delay=*/0, move, GetNode(), Stage::Ease::OutCubic,
            [this] { _swapAnimationInProgress = false; });
    });
}

// The cards rest at the upper and the lower edge of their parent.
void EventGameFormatsWidget::MoveCards(float progress)
{
    auto& upper = *_primaryGameComponent->GetNode();
    float const shift = progress * (upper.Parent()->Height() - upper.Height()) / 2;
    upper.SetAnchoredY(-shift);
    _sideGameComponent->GetNode()->SetAnchoredY(shift);
}

Task<> EventGameFormatsWidget::SwapFormats()
{
    bool const isChanged = co_await ChangeRound([](GameEvent&, EventRoundPtr const& round) {
        auto const primary = round->PrimaryConfig.Clone();
        round->SetGameFormatConfig(GameFormatConfig::Type::PrimaryGame, round->SecondaryConfig, /*ignoreEvent=*/true);
        round->SetGameFormatConfig(GameFormatConfig::Type::SecondaryGame, primary, /*ignoreEvent=*/true);
    });
    ShowFormats();
    if (isChanged)
        ReportUnsent(co_await GameManager::ForceIndependentSync(), "EventGameFormatsWidget", "SwapFormats");
    _swapSyncInProgress = false;
}

MemberTable const& EventGameFormatsWidget::Members()
{
    static auto const table = MemberTable::Of<EventGameFormatsWidget>({
        Field<&EventGameFormatsWidget::_primaryGameComponent>(),
        Field<&EventGameFormatsWidget::_sideGameComponent>(),
        Field<&EventGameFormatsWidget::_swapButton>(),
        Field<&EventGameFormatsWidget::_inputLockLayer>(),
        Field<&EventGameFormatsWidget::_naviButtonChangesIndicator>(),
        Field<&EventGameFormatsWidget::_defaultGameFormatsElement>(),
        Field<&EventGameFormatsWidget::_defaultGameFormatsToggle>(),
        Handler<&EventGameFormatsWidget::OnToggle_SaveDefaultGameFormats>(),
        Handler<&EventGameFormatsWidget::OnClick_SwapGameFormats>(),
        Handler<&EventGameFormatsWidget::OnClick_OpenGameFormatInfo>(),
    });
    return table;
}

// ---- EventContestsButton

void EventContestsButton::Setup(EventRound const& round)
{
    auto const contests = round.PlayedContests();
    auto const count = contests.ClosestToPin.size() + contests.LongestDrive.size() + contests.StraightestDrive.size();
    _count->SetText(count > 0 ? std::to_string(count) : "");
}

void EventContestsButton::OnClick_OpenContests() { Router::Next("/gamesetup/contests/setup"); }

MemberTable const& EventContestsButton::Members()
{
    static auto const table = MemberTable::Of<EventContestsButton>({
        Field<&EventContestsButton::_count>(),
        Handler<&EventContestsButton::OnClick_OpenContests>(),
    });
    return table;
}

static Stage::ComponentType const Registered[] = {
    Stage::ComponentType::Add<EventCourseInfo>("EventCourseInfo"),
    Stage::ComponentType::Add<EventGeneralInfo>("EventGeneralInfo"),
    Stage::ComponentType::Add<EventGameFormatComponent>("EventGameFormatComponent"),
    Stage::ComponentType::Add<EventGameFormatsWidget>("EventGameFormatsWidget"),
    Stage::ComponentType::Add<EventContestsButton>("EventContestsButton"),
};

}
