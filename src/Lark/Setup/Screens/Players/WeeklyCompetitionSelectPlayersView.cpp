/*
 * Lets a group choose who plays in the competition before the round starts. The view sorts the
 * group's players into three sections by their status in the game and builds a row for each. A tap
 * on a row writes the opposite status to the current game and nothing else; the rows and the text
 * of the start button are worked out again when OnCurrentGameChanged runs.
 */
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/GameSession/Screens/GameView.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameRouting.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Setup {

using namespace Game;
using namespace GameSession;

// A player who is switched into or out of the current game's competition by a tap.
class CompetitionPlayerElement final : public Stage::Component {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<CompetitionPlayerElement>({
            Field<&CompetitionPlayerElement::_avatar>(),
            Field<&CompetitionPlayerElement::_name>(),
            Field<&CompetitionPlayerElement::_notJoinedText>(),
            Field<&CompetitionPlayerElement::_selectionIcon>(),
            Field<&CompetitionPlayerElement::_button>(),
            Handler<&CompetitionPlayerElement::OnClick_Toggle>(),
        });
        return table;
    }

    void Setup(PlayerPtr const& player, CompetitionStatus status)
    {
        // Only the id is kept, as the tap looks up the current game itself.
        _userId = player->UserId;
        _isJoined = status == CompetitionStatus::JOINED;
        // Being eligible is separate from having joined: ELIGIBLE and UNJOINED both give an empty
        // circle that can be tapped, JOINED a filled one, and UNELIGIBLE shows the text in place
        // of the icon.
        bool const isEligible = status != CompetitionStatus::UNELIGIBLE;
        _avatar->Setup(player);
        _name->SetText(Texts::Outside(player->FullName()));
        _notJoinedText->SetActive(!isEligible);
        _button->SetInteractable(isEligible);
        _selectionIcon->GetNode()->SetActive(isEligible);
        _selectionIcon->SetIcon(_isJoined ? "check_circle" : "radio_button_unchecked");
        _selectionIcon->SetColor(Shell::ColorManager::GetColor(_isJoined ? "CVGREEN" : "OUTLINE"));
    }

private:
    void OnClick_Toggle()
    {
        // Whoever has not joined, whether undecided or having left, is switched to JOINED.
        // UNELIGIBLE cannot come up here because Setup disables the button for it.
        auto const status = _isJoined ? CompetitionStatus::UNJOINED : CompetitionStatus::JOINED;
        // _isJoined is left alone, since it follows the status given to Setup. An error is only
        // logged, and the row goes on showing the former state.
        if (auto const error = GameManager::Current()->SetPlayerCompetitionState(_userId, status))
            error->DebugLog("WeeklyCompetitionSelectPlayersView::SetState: ");
    }

    Handle<Media::UserAvatar> _avatar;
    Handle<Stage::Label> _name;
    Handle<Stage::Node> _notJoinedText;
    Handle<Stage::Label> _selectionIcon;
    Handle<Stage::Button> _button;
    int64_t _userId = 0;
    // What the row shows, and so the state that the next tap reverses.
    bool _isJoined = false;
};

// Before the first hole: who of the group plays in the competition.
class WeeklyCompetitionSelectPlayersView final : public GameSession::GameView {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<WeeklyCompetitionSelectPlayersView, GameView>({
            Field<&WeeklyCompetitionSelectPlayersView::_list>(),
            Field<&WeeklyCompetitionSelectPlayersView::_playerElement>(),
            Field<&WeeklyCompetitionSelectPlayersView::_startText>(),
            Handler<&WeeklyCompetitionSelectPlayersView::OnClick_StartGame>(),
            Handler<&WeeklyCompetitionSelectPlayersView::OnClick_Back>(),
        });
        return table;
    }

private:
    void OnOpen(Shell::ViewContext const&, bool, GameEventPtr const& game, EventRoundPtr const& round,
        RoundGroupPtr const& group) override
    {
        // Opening takes the same path as a later change, so there is one place that builds the
        // list.
        OnCurrentGameChanged(game, round, group);
    }

    void OnCurrentGameChanged(GameEventPtr const& game, EventRoundPtr const&, RoundGroupPtr const& group) override
    {
        // Without a game or a group the list and the button's text stay as they are.
        if (!game || !group)
            return;
        Controls::RowList rows;
        // Takes two statuses because the middle section joins ELIGIBLE and UNJOINED; the other
        // sections pass the same one twice.
        auto const addSection = [&](std::string const& title, CompetitionStatus one, CompetitionStatus other) {
            for (auto const& entry : group->GetPlayers()) {
                auto const player = game->GetPlayer(entry.UserId);
                auto const status = game->Competition.GetStatus(entry.UserId);
                // An entry of the group whose player the game does not know is skipped.
                if (player && (status == one || status == other)) {
                    rows.AddHeader(title);
                    rows.Add(_playerElement, player, status);
                }
            }
        };
        using enum CompetitionStatus;
        using Texts::ScriptLocalization::Get;
        // The order of these calls is the order of the sections on the screen.
        addSection(Get("CompetitionPlayers_Selected"), JOINED, JOINED);
        addSection(Get("CompetitionPlayers_NotSelected"), ELIGIBLE, UNJOINED);
        addSection(Get("CompetitionPlayers_NotEligible"), UNELIGIBLE, UNELIGIBLE);
        _list->Show(std::move(rows));
        // One player who could join is enough: with two UNELIGIBLE and one UNJOINED the button has
        // the normal start text. Only if all are UNELIGIBLE does it offer to start without the
        // competition.
        bool const canAnybodyJoin = std::ranges::any_of(group->GetPlayers(),
            [&](auto const& entry) { return game->Competition.GetStatus(entry.UserId) != UNELIGIBLE; });
        _startText->SetTerm(canAnybodyJoin ? "Groups_StartRound" : "CompetitionPlayers_StartWithout");
    }

    // Replaces the rows on closing, so that the next opening does not begin with those of this
    // visit.
    void OnClose() override { _list->ShowLoading(); }
    // Nothing is saved here, as each tap has already written its choice to the game.
    void OnClick_StartGame() { Services::Need<GameService>().Routing.RouteToEnterScore(); }
    void OnClick_Back() { Shell::Router::PreviousOrDefault(); }

    Handle<Controls::ItemList> _list;
    Handle<CompetitionPlayerElement> _playerElement;
    Handle<Stage::Label> _startText;
};

// Initialising the array registers both types, the view and the row that it uses as a template.
static Stage::ComponentType const Registered[] = {
    Stage::ComponentType::Add<CompetitionPlayerElement>("CompetitionPlayerElement"),
    Stage::ComponentType::Add<WeeklyCompetitionSelectPlayersView>("WeeklyCompetitionSelectPlayersView"),
};

}
