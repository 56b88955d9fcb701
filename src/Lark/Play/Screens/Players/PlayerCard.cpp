/*
 * Shows one player of a game or of a parent event, and lets a permitted user change the handicap
 * and the tee or remove the player. Open fetches the card, and Setup checks the options,
 * subscribes to changes and fills the card in stages, first from the event's own record and then
 * from a loaded profile. The options kept in _card are the shared state: OnEventChanged swaps in
 * the new objects and UpdateUI redraws from them. The loads, the keypad and the confirmation
 * finish later, when the card may already have been closed.
 */
#include "Lark/Play/Screens/Players/PlayerCard.h"

#include "Core/TaskUtils.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Api/UserObjectExtensions.h"
#include "Lark/Controls/Input/Pickers/HcpInputKeyboard.h"
#include "Lark/Courses/Model/TeeName.h"
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/Game/Model/Formats/GameFormatSettings.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GamePermissions.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Handicaps/Screens/Own/HandicapInput.h"
#include "Lark/Handicaps/Services/WHSGameUtils.h"
#include "Lark/Media/Screens/MediaCacheImage.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Play/Screens/Players/PlayerCardCommunityButton.h"
#include "Lark/Setup/Screens/TeeboxUtils.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/Node.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

#include <algorithm>

namespace Lark::Play {

using namespace Game;
using namespace GameSession;
using Handicaps::Handicap;
using Handicaps::HandicapInput;
using Handicaps::WHSGameUtils;
using Handicaps::WHSRoundStatus;
using Shell::PopupManager;
using Texts::Outside;
using Texts::ScriptLocalization::Get;
using enum PlayerCardType;

namespace {

GameService& Games() { return Services::Need<GameService>(); }
Api::UserAPI& Users() { return Services::Need<Api::UserAPI>(); }

std::string IndexText(double hcp) { return Handicap::HcpToUserString(float(hcp), "N1"); }

// Shows the row that the label is in, or hides it if there is no text.
void ShowInRow(Stage::Label& label, std::string const& text)
{
    label.SetText(text);
    label.GetNode()->Parent()->SetActive(!text.empty());
}

}

void PlayerCard::Open(PlayerCardOptions options)
{
    auto const card = Shell::AppCanvas::Instance()->OpenResourceToView<PlayerCard>(
        "UI/Elements/PlayerCard", /*ignoreStatusBarAndSafeArea=*/true);
    // Any navigation closes the card. The subscription is stored before Setup runs, because Setup
    // may close the card at once, and OnDisable has to find it in order to end it.
    card->_navigation =
        Shell::Router::History().OnHistoryUpdated.Add([card](auto const&, bool) { card->OnClick_Close(); });
    card->Setup(std::move(options));
}

// Without this, a card back in the pool would go on reacting to game changes and navigation.
void PlayerCard::OnDisable()
{
    _changes.End();
    _navigation.End();
}

void PlayerCard::Setup(PlayerCardOptions options)
{
    _card = std::move(options);
    // A reused card can still have the load, the typed text, the border and the button of its last
    // player. They are cleared before the checks, which may return early.
    _load.Cancel();
    _typedHandicap.reset();
    _hcpSelectBorder->SetActive(false);
    _communityButton->Hide();
    if (!_card.Player)
        return HandleErrorAndClose(Error::InvalidPlayer()->SetMessage(Get("PlayerCard_NoPlayer")));
    if (!_card.Event)
        return HandleErrorAndClose(Error::InvalidGame());
    // Comes after the check of the player, whose id GroupEntry reads.
    if (_card.Type == GroupSetup && !GroupEntry().IsValid())
        return HandleErrorAndClose(Error::InvalidPlayer());

    // A parent event reports its changes through a service of its own. It passes no round, so
    // OnEventChanged leaves the card's round as it is.
    if (_card.Type == RvB) {
        _changes = Games().RvBService.OnSuperGameChanged.Add(
            [this](SuperGameEventPtr const& parent) { OnEventChanged(parent, nullptr); });
    } else {
        _changes = GameManager::OnGameChanged().Add(
            [this](GameEventPtr const& game, EventRoundPtr const& round, auto const&) { OnEventChanged(game, round); });
    }
    // Drawn from the event's record first, so the card is filled while the loads still run.
    SetCardData(nullptr);
    UpdateUI();
    Games().Analytics.Log(Source() + "_EditPlayer");
    TaskUtils::Forget(LoadOrganizer());
    // For a temporary player no profile is fetched, and the community button stays hidden.
    if (!_card.Player->IsTemporary)
        TaskUtils::Forget(LoadProfile());
}

// Without a group this is a default entry, so Setup and UpdateGameHcpTexts ask IsValid before they
// rely on it.
PlayerRef PlayerCard::GroupEntry() const
{
    return _card.Group ? _card.Group->GetPlayer(_card.Player->UserId) : PlayerRef();
}

std::string PlayerCard::Source() const
{
    // Indexed by the value of the type, so the order has to match PlayerCardType and a new type
    // needs a name here. GroupSetup gives "GroupSetupPlayerCard".
    constexpr char const* Names[] = {"None", "Multiround", "GroupSetup", "RvB", "RvbRound"};
    return Names[int(_card.Type)] + std::string("PlayerCard");
}

// A parent event has its own permission. Elsewhere the card is locked without a game, without the
// right to edit its groups, or once the player has joined the competition, which locks it even for
// those who may edit.
bool PlayerCard::IsLocked() const
{
    if (_card.Type == RvB)
        return !GamePermissions::IsAllowedToEditAppTournament(AsParent());
    auto const game = AsGame();
    return !game || !GamePermissions::IsAllowedToEditGameGroups(game)
        || game->Competition.IsJoined(_card.Player->UserId);
}

// ---- Loading

Task<> PlayerCard::LoadOrganizer()
{
    // Only a locked card names the organiser, so an editable one needs no fetch.
    if (!IsLocked())
        co_return;
    (void)co_await _load.Also(Users().GetByID(_card.Event->CreatorId));
    // Reads the creator again without a fetch. If the request failed and no user is at hand, the
    // text without a name stays.
    UpdateGameLockedElement();
}

// In the set-up the card shows the game's own record of the player, and needs the profile only for its button. Without a
// profile every card keeps that record, so that an organiser can also edit players without a network.
Task<> PlayerCard::LoadProfile()
{
    bool const showsProfile = _card.Type != GroupSetup;
    // A profile that is already at hand shows first, and the forced refresh below replaces it. If
    // there is none, the null keeps the game's record.
    if (showsProfile)
        SetCardData(Users().GetByIDNoFetch(_card.Player->UserId));
    auto const profile = co_await _load.Also(Users().GetByID(_card.Player->UserId, /*forceRefresh=*/showsProfile));
    // On a failure what already shows stays, and the community button remains hidden.
    if (profile.HasError() || !profile.Value())
        co_return;
    if (showsProfile)
        SetCardData(profile.Value());
    _communityButton->Setup(profile.Value(), Source());
}

// Takes over the new objects after a change, so that later edits do not work on old ones. If the
// event no longer has the player, the change is only logged and the card stays as it is.
void PlayerCard::OnEventChanged(std::shared_ptr<EventBase> const& event, EventRoundPtr const& round)
{
    auto const player = event ? event->GetPlayer(_card.Player->UserId) : nullptr;
    if (!player)
        return Games().Analytics.Log(Source() + "::OnGameChanged:: Player is null.");
    _card.Event = event;
    _card.Player = player;
    // A card opened without a round does not gain one here, which would turn its tournament
    // handicap into a round handicap.
    if (_card.Round && round)
        _card.Round = round;
    // The player may be in another group by now. If none is found, the old group stays.
    if (auto const game = AsGame(); game && _card.Group && _card.Round) {
        if (auto const group = game->GetGroupByUserId(_card.Round->Id(), player->UserId))
            _card.Group = group;
    }
    UpdateUI();
}

void PlayerCard::Report(ErrorPtr const& error) const
{
    // An error that already names its source keeps it; the card fills in its own name only when
    // there is none.
    if (error->Source.empty())
        error->SetSource(Source());
    PopupManager::Error(error);
    Games().Analytics.Error(error);
}

void PlayerCard::HandleErrorAndClose(ErrorPtr const& error)
{
    Report(error);
    OnClick_Close();
}

// ---- Showing

void PlayerCard::SetCardData(Api::UserObjectPtr const& profile)
{
    // With a profile, the avatar, cover, club and handicap index come from it. The name and the
    // star are the event player's in either case.
    auto const& player = *_card.Player;
    if (profile)
        _avatar->Setup(profile);
    else
        _avatar->Setup(_card.Player);
    _userName->SetText(Outside(player.FullName()));
    _favoriteUserStarIcon->SetActive(Social::CommunityAPI::IsFavorite(player.UserId));

    // A temporary player gets no cover. Clear is needed because a reused card could still show the
    // last player's picture.
    if (auto const& cover = profile ? profile->CoverImgUrl : player.CoverImgUrl; !cover.empty() && !player.IsTemporary)
        _userCoverImage->SetImage(cover);
    else
        _userCoverImage->Clear();

    std::string club;
    if (profile)
        club = Api::UserObjectExtensions::GetHomeClubName(*profile);
    else if (auto const course = Services::Need<Courses::CourseAPI>().GetByClubId(std::to_string(player.HomeClubId)))
        club = course->ClubName;
    _userDetailsText->SetText(
        "HCP " + IndexText(profile ? profile->Hcp : player.Hcp) + (club.empty() ? "" : " | " + Outside(club)));
}

void PlayerCard::UpdateUI()
{
    bool const mayEdit = !IsLocked();
    bool const isSetup = _card.Type == GroupSetup;
    bool const playsForHandicap =
        isSetup && WHSGameUtils::IsPlayingHCPRound(AsGame(), _card.Player->UserId, GameManager::CurrentRoundId());
    // Only a team player's card outside the group set-up goes without a close button.
    bool const hasClose = isSetup || !_card.IsTeamPlayer;
    // An RvB card can offer removal without a callback; the others need OnRemove. In the set-up a
    // player in a handicap round cannot be removed, and elsewhere the card also needs a close
    // button and no group. A multiround card with OnRemove but opened from a group therefore hides
    // the button.
    bool const isRemovable =
        _card.Type == RvB || (_card.OnRemove && (isSetup ? !playsForHandicap : hasClose && !_card.Group));

    _teeboxButton->SetInteractable(mayEdit);
    // In the set-up the handicap is fixed while the player plays a handicap round, even for
    // somebody who may edit.
    _handicapButton->SetInteractable(mayEdit && !playsForHandicap);
    _removePlayerButton->SetActive(mayEdit && isRemovable);
    _closeButton->SetActive(hasClose);
    _closeButtonText->SetTerm(mayEdit ? "PlayerCard_SaveChanges" : "Close");
    _backgroundDimmer->SetActive(hasClose || _card.Type == RvB);
    UpdateGameHcpTexts();
    UpdateTeeboxText();
    UpdateGameLockedElement();
    SetBadgeState();
}

void PlayerCard::UpdateGameHcpTexts()
{
    auto const entry = GroupEntry();
    auto const& round = _card.Round;
    bool const isSetup = _card.Type == GroupSetup;
    bool const isOfRound = entry.IsValid() && round;
    _handicapTitle->SetTerm(isSetup ? "PlayerCard_Handicap" : isOfRound ? "RoundHandicap" : "TournamentHandicap");
    // Text from an open keypad comes first, so a game change in the meantime does not overwrite
    // what is being typed. After that the group's entry goes before the event's player.
    _handicapIndexValue->SetText(_typedHandicap.value_or(IndexText(entry.IsValid() ? entry.Hcp : _card.Player->Hcp)));

    // Takes the getter as a function pointer to serve both games. An empty result hides the row:
    // that is so for NoSide, and outside the set-up for formats that show no individual handicaps.
    auto const playingHcp = [&](int64_t format, int (*get)(PlayerRef const&)) {
        bool const isShown = format != Game::GameFormat::NoSide
            && (isSetup || Game::GameFormatSettings::ShowIndividualHandicaps(format));
        return isShown ? Handicap::PlayingHcpToString(float(get(entry))) : "";
    };
    // Playing handicaps belong to a round, so without a valid entry and a round both rows are
    // hidden.
    ShowInRow(
        *_primaryHandicap, isOfRound ? playingHcp(round->PrimaryGame(), &PlayerExtensions::PlayingHcpPrimary) : "");
    ShowInRow(
        *_sideHandicap, isOfRound ? playingHcp(round->SecondaryGame(), &PlayerExtensions::PlayingHcpSecondary) : "");
}

void PlayerCard::UpdateTeeboxText()
{
    auto const game = AsGame();
    // The tee belongs to a group in a game, so the button is hidden on cards for a parent event or
    // for the tournament handicap.
    _teeboxButton->GetNode()->SetActive(game && _card.Group && !_card.SetsTournamentHandicap);
    auto const course = game ? game->GetCourseByRoundId(GameManager::CurrentRoundId()) : nullptr;
    auto const name = course ? Courses::TeeName(course->GetTeeboxById(GroupEntry().TeeboxId).Name) : "";
    // Without a course or a tee name the button falls back to the general word.
    _teeboxName->SetText(name.empty() ? Get("Teebox") : Outside(name));
}

void PlayerCard::UpdateGameLockedElement()
{
    // An empty text hides the whole row. The last case also covers the time before LoadOrganizer
    // has its answer, after which this method runs again.
    if (!IsLocked())
        ShowInRow(*_gameLockedText, "");
    else if (auto const creator = Users().GetByIDNoFetch(_card.Event->CreatorId))
        ShowInRow(*_gameLockedText, Get("PlayerCard_EditGame_CreatorOnly", "{0}", Outside(creator->FullName())));
    else
        ShowInRow(*_gameLockedText, Get("PlayerCard_EditGame_CreatorOnly_Unknown"));
}

void PlayerCard::SetBadgeState()
{
    auto const game = AsGame();
    auto const status =
        Handicaps::WHSGameUtils::GetHCPStatus(game, _card.Player->UserId, _card.Group ? _card.Group->Id() : 0);
    // Only the set-up shows a badge. The competition is tested first, so it wins for a player who
    // is in a handicap round as well.
    if (_card.Type != GroupSetup || !game)
        ShowInRow(*_badge, "");
    else if (game->Competition.IsJoined(_card.Player->UserId))
        ShowInRow(*_badge, Get("PlayerCard_InCompetition"));
    else
        ShowInRow(*_badge, status == WHSRoundStatus::NONE ? "" : Get("PlayerCard_InHandicapRound"));
}

// ---- Editing

void PlayerCard::OnClick_SelectTeebox()
{
    Setup::TeeboxUtils::SelectTeebox(AsGame(), GameManager::CurrentRoundId(), _card.Group, _card.Player,
        /*includePlayerHandicap=*/false, /*onTeeboxSelected=*/{});
}

void PlayerCard::OnClick_EditGameHCP()
{
    Games().Analytics.Log(Source() + "_EditGameHcp", {{"playerId", _card.Player->UserId}});
    _hcpSelectBorder->SetActive(true);
    // The keypad may report after the card is gone, so the callbacks hold handles and test them
    // instead of capturing a bare `this`.
    auto const onInputChanged = [self = Handle(this)](std::string const& text) {
        if (!self)
            return;
        // Typing changes only the card. The game gets the value when the keypad closes.
        self->_typedHandicap = text;
        self->_handicapIndexValue->SetText(text);
    };
    auto const onClosed = [self = Handle(this)] {
        if (self)
            self->OnKeyboardClosed();
    };
    Controls::HcpInputKeyboard::Show(
        Handicap::ValidateUserString(_handicapIndexValue->Text()), onInputChanged, onClosed);
}

// An edit ends the player's handicap round, so a keypad that was only looked at changes nothing.
void PlayerCard::OnKeyboardClosed()
{
    _hcpSelectBorder->SetActive(false);
    // Taken and cleared in one step: the redraw below then shows the stored index instead of the
    // typed text, and the next look at the keypad starts without an edit.
    auto const typed = std::exchange(_typedHandicap, std::nullopt);
    if (!typed)
        return;
    // An RvB card, or one without a group that is meant for the tournament handicap, changes the
    // player's handicap for the whole event; the rest of the method changes it for one group.
    if (_card.Type == RvB || (!_card.Group && _card.SetsTournamentHandicap))
        return TaskUtils::Forget(ChangeTournamentHandicap(*typed));

    // Text that cannot be read gives no value. The game is then left alone, and the last line puts
    // the old index back.
    auto const hcp = HandicapInput::Read(*typed);
    if (auto const game = AsGame(); hcp && game && _card.Group) {
        // A card for a round of an RvB event has its own update. The others also pass the status
        // NONE, which ends the handicap round.
        if (_card.Type == RvbRound)
            game->UpdateInternalPlayer(_card.Player, _card.Group->Id(), hcp->ToDecimal());
        else
            game->UpdateGroupPlayer(
                _card.Player, _card.Group->Id(), hcp->ToDecimal(), WHSRoundStatus::NONE, /*teeboxId=*/0);
    }
    UpdateGameHcpTexts();
}

// Takes the text by value, because the coroutine runs on after the caller's own copy is gone.
Task<> PlayerCard::ChangeTournamentHandicap(std::string typed)
{
    auto const hcp = HandicapInput::Read(typed);
    auto const handicap = hcp ? hcp->ToServerString() : "";
    auto const userId = _card.Player->UserId;
    // AsGame is null for a parent event, which then goes to its own service.
    auto const request = AsGame() ? GameManager::RefreshHandicap(AsGame(), userId, handicap)
                                  : Games().RvBService.RefreshHandicap(AsParent(), userId, handicap);
    if (auto const error = co_await request)
        Report(error);
}

// What the two terms of the question begin with; empty if there is nothing to ask.
std::string PlayerCard::RemovalQuestion() const
{
    auto const game = AsGame();
    auto const userId = _card.Player->UserId;
    // Here the card belongs to a parent event, where only a player with a team is worth a
    // question.
    if (!game)
        return _card.Player->SuperTeam.Id != 0 ? "RvBRemovePlayer" : "";
    // Tested before the groups, since a player can be in a team and in a group, and the first
    // match words the question.
    if (auto const& formats = game->RoundTemplate; formats && game->GetTeamByUserId(userId)
        && Game::GameFormatSettings::IsTeamGame({formats->PrimaryGame(), formats->SecondaryGame()}))
        return "RemoveTeamPlayer";
    bool const isGrouped =
        std::ranges::any_of(game->GetGroups(), [&](auto const& group) { return group->HasPlayer(userId); });
    return isGrouped ? "RemoveGroupPlayer" : "";
}

Task<> PlayerCard::OnClick_RemovePlayer()
{
    // The group set-up removes without asking.
    if (auto const question = RemovalQuestion(); _card.Type != GroupSetup && !question.empty()) {
        bool const isConfirmed = co_await _load.Also(
            PopupManager::Confirm(Get(question + "_ConfirmPopup_Title"), Get(question + "_ConfirmPopup_Text")));
        if (!isConfirmed)
            co_return;
    }
    // Copied because closing releases the card to the pool, where another Setup may replace _card
    // before OnRemove is done with it.
    auto const card = _card;
    // In the group set-up nothing is deleted here; the removal is left to OnRemove.
    if (auto const parent = AsParent())
        parent->DeletePlayer(card.Player->UserId);
    else if (card.Type != GroupSetup)
        AsGame()->DeletePlayer(card.Player->UserId);
    // Closed before the callback, so that OnRemove can open another card without this one in the
    // way.
    OnClick_Close();
    if (card.OnRemove)
        card.OnRemove(card.Player);
}

void PlayerCard::OnClick_Close() { Stage::PoolingSystem::Release(this); }

MemberTable const& PlayerCard::Members()
{
    static auto const table = MemberTable::Of<PlayerCard>({
        Field<&PlayerCard::_backgroundDimmer>(),
        Field<&PlayerCard::_userCoverImage>(),
        Field<&PlayerCard::_avatar>(),
        Field<&PlayerCard::_userName>(),
        Field<&PlayerCard::_favoriteUserStarIcon>(),
        Field<&PlayerCard::_userDetailsText>(),
        Field<&PlayerCard::_badge>(),
        Field<&PlayerCard::_communityButton>(),
        Field<&PlayerCard::_teeboxButton>(),
        Field<&PlayerCard::_teeboxName>(),
        Field<&PlayerCard::_handicapButton>(),
        Field<&PlayerCard::_handicapTitle>(),
        Field<&PlayerCard::_handicapIndexValue>(),
        Field<&PlayerCard::_primaryHandicap>(),
        Field<&PlayerCard::_sideHandicap>(),
        Field<&PlayerCard::_hcpSelectBorder>(),
        Field<&PlayerCard::_gameLockedText>(),
        Field<&PlayerCard::_removePlayerButton>(),
        Field<&PlayerCard::_closeButton>(),
        Field<&PlayerCard::_closeButtonText>(),
        Handler<&PlayerCard::OnClick_SelectTeebox>(),
        Handler<&PlayerCard::OnClick_EditGameHCP>(),
        Handler<&PlayerCard::OnClick_RemovePlayer>(),
        Handler<&PlayerCard::OnClick_Close>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<PlayerCard>("PlayerCard");

}
