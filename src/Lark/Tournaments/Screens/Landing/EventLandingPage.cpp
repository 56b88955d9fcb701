#include "Lark/Tournaments/Screens/Landing/EventLandingPage.h"

#include "Core/Format.h"
#include "Lark/Chat/Screens/GameConversationButton.h"
#include "Lark/Controls/Labels/ExpandableTextField.h"
#include "Lark/Game/Model/EventBase.h"
#include "Lark/Game/Model/Operations/PlayedGroups.h"
#include "Lark/GameSession/Services/LostRound.h"
#include "Lark/Results/Screens/PlayerAvatarsComponent.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Model/PostParser.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Lark/Tournaments/Screens/Creation/TournamentCreatedOverlay.h"
#include "Lark/Tournaments/Screens/EventScreens.h"
#include "Lark/Tournaments/Screens/Landing/EventActionMenu.h"
#include "Lark/Tournaments/Screens/Landing/EventNameField.h"
#include "Lark/Tournaments/Screens/Landing/EventOrganizerElement.h"
#include "Lark/Tournaments/Services/UserTournamentUtils.h"
#include "Stage/Controls/Control.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Tournaments {

using Shell::ColorManager;
using Texts::ScriptLocalization::Get;

void EventLandingPage::Open(Game::EventBase const& event)
{
    int64_t const me = Shell::SignedInUserId();
    bool const isPlayer = event.HasPlayer(me);
    auto const previous = Shell::Router::History().GetPreviousEntry().Uri;
    bool const leaves = previous == "/landingpage" || (isPlayer && previous.empty());
    _leaveButton->SetActive(leaves);
    _backButton->SetActive(!leaves);
    _playerActionsButton->SetActive(isPlayer || event.IsCreator(me));
    _scrollRect->SetVerticalPosition(1);
    _loading->SetActive(false);
}

void EventLandingPage::Close()
{
    TournamentCreatedOverlay::CloseIfOpen();
    _landingPageActionMenu->ResetState();
    _playerActionsButton->SetActive(false);
    _loading->SetActive(true);
}

void EventLandingPage::Show(std::shared_ptr<Game::EventBase> const& event, bool canEdit, Progress const& progress,
    std::vector<RoundSummary> rounds)
{
    _conversationButton->Init(event);
    SetHeader(progress);
    _privateGameBadge->SetActive(event->IsPrivate());
    _name->Setup(event, canEdit);
    _organizer->Setup(*event);
    _landingPageActionMenu->Setup(event, canEdit);
    SetPlayers(*event);
    SetDescription(event->Description(), canEdit);
    PopulateRounds(std::move(rounds), canEdit);
}

void EventLandingPage::SetHeader(Progress const& progress)
{
    _liveMark->SetActive(progress.IsLive && !progress.IsFinished);
    if (progress.IsFinished)
        _status->SetText(Get("MRRoundStatus_Finished"));
    else if (progress.IsLive)
        _status->SetText(Get("MRRoundStatus_TournamentLive"));
    else if (progress.IsOpen && progress.DaysLeft < 0)
        _status->SetText(Get("MRRoundStatus_Open"));
    else if (progress.IsOpen || progress.DaysLeft < 1)
        _status->SetText(Get("MRRoundStatus_StartingToday"));
    else if (progress.DaysLeft > 1)
        _status->SetText(Get("MRRoundStatus_StartingInDays", "Starting in {0}", progress.DaysLeft));
    else
        _status->SetText(Get("MRRoundStatus_StartingTomorrow"));
}

void EventLandingPage::SetPlayers(Game::EventBase const& event)
{
    auto const players = Game::PlayedGroups::StillIn(event.GetPlayers());
    auto const count = std::ssize(players);
    _playerAvatarsComponent->SetAvatars(players);
    _playerCount->SetText(count > 1 ? Format::Text("{0}/{1}", count, event.PlayerLimit()) : "");
    _addPlayersButton->SetActive(count <= 1);
}

void EventLandingPage::SetDescription(std::string const& description, bool canEdit)
{
    _descriptionBlock->SetActive(canEdit || !description.empty());
    _descriptionPlaceholderButton->SetActive(description.empty());
    _editDescriptionButton->SetActive(canEdit);
    if (description.empty())
        _description->Init(Get("NoDescriptionSet"), ColorManager::GetColor("TEXT_LIGHTER_GRAY"));
    else
        _description->Init(Social::PostParser::ParseBody(description), ColorManager::GetColor("CV_TEXT_DARK_GRAY"));
}

// Rows are kept where they can be, so that an answer of the server doesn't take one from under the finger.
void EventLandingPage::PopulateRounds(std::vector<RoundSummary> rounds, bool canEdit)
{
    for (; _instantiated.size() > rounds.size(); _instantiated.pop_back())
        Stage::PoolingSystem::Release(_instantiated.back());
    for (size_t index = 0; index < rounds.size(); ++index) {
        if (index == _instantiated.size()) {
            auto const row = Stage::PoolingExtensions::AddChildren(_roundContentRoot.Get(), _roundElement->GetNode());
            _instantiated.emplace_back(row->GetComponent<LandingPageRoundElement>());
        }
        _instantiated[index]->Setup(std::move(rounds[index]), /*isFirst=*/index == 0);
    }
    _roundCard->SetActive(!rounds.empty());
    _addRoundButton->GetNode()->SetActive(canEdit);
    _addRoundButton->SetInteractable(std::ssize(rounds) < UserTournamentUtils::MaxRoundCount);
}

void EventLandingPage::OnClick_Previous() { EventScreens::GoBack(); }

void EventLandingPage::OnClick_Leave() { GameSession::GoHome(); }

void EventLandingPage::OnBackNavigationRequested()
{
    if (_leaveButton->IsSelfActive())
        OnClick_Leave();
    else
        OnClick_Previous();
}

void EventLandingPage::OnClick_PlayerActions() { _landingPageActionMenu->Open(); }

MemberTable const& EventLandingPage::Members()
{
    static auto const table = MemberTable::Of<EventLandingPage>({
        Field<&EventLandingPage::_loading>(),
        Field<&EventLandingPage::_scrollRect>(),
        Field<&EventLandingPage::_backButton>(),
        Field<&EventLandingPage::_leaveButton>(),
        Field<&EventLandingPage::_playerActionsButton>(),
        Field<&EventLandingPage::_landingPageActionMenu>(),
        Field<&EventLandingPage::_status>(),
        Field<&EventLandingPage::_liveMark>(),
        Field<&EventLandingPage::_privateGameBadge>(),
        Field<&EventLandingPage::_name>(),
        Field<&EventLandingPage::_organizer>(),
        Field<&EventLandingPage::_conversationButton>(),
        Field<&EventLandingPage::_descriptionBlock>(),
        Field<&EventLandingPage::_description>(),
        Field<&EventLandingPage::_descriptionPlaceholderButton>(),
        Field<&EventLandingPage::_editDescriptionButton>(),
        Field<&EventLandingPage::_playerCount>(),
        Field<&EventLandingPage::_addPlayersButton>(),
        Field<&EventLandingPage::_playerAvatarsComponent>(),
        Field<&EventLandingPage::_roundCard>(),
        Field<&EventLandingPage::_roundContentRoot>(),
        Field<&EventLandingPage::_roundElement>(),
        Field<&EventLandingPage::_addRoundButton>(),
        Handler<&EventLandingPage::OnClick_Previous>(),
        Handler<&EventLandingPage::OnClick_Leave>(),
        Handler<&EventLandingPage::OnClick_PlayerActions>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<EventLandingPage>("EventLandingPage");

}
