#include "Lark/Setup/Screens/Competitions/TallisGameReload.h"

#include <string>

#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Device/Clock.h"
#include "Lark/Base/Services.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameRouting.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/LatestLoad.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Setup {

namespace GameManager = GameSession::GameManager;
namespace PoolingSystem = Stage::PoolingSystem;
using GameSession::GameIdType;
using GameSession::GameService;
using Texts::ScriptLocalization::Get;

// Covers the current game while its organiser keeps the round closed.
class TallisGameReloadOverlay final : public Stage::Component {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<TallisGameReloadOverlay>({
            Field<&TallisGameReloadOverlay::_tournamentName>(),
            Field<&TallisGameReloadOverlay::_courseName>(),
            Field<&TallisGameReloadOverlay::_information>(),
            Field<&TallisGameReloadOverlay::_refreshButton>(),
            Handler<&TallisGameReloadOverlay::OnClick_RefreshTournamentData>(),
            Handler<&TallisGameReloadOverlay::OnClick_ExitGame>(),
        });
        return table;
    }

    static void CloseShown()
    {
        if (_shown && _shown->IsActiveAndEnabled())
            PoolingSystem::Release(_shown);
    }

private:
    void OnEnable() override
    {
        if (_shown.Get() != this) // Every load of a closed round opens one.
            CloseShown();
        _shown = Handle<TallisGameReloadOverlay>(this);

        auto const& game = GameManager::Current();
        _eventId = game->Id();
        _roundId = GameManager::CurrentRoundId();
        auto const course = game->GetCourseByRoundId(_roundId);
        _tournamentName->SetText(Texts::Outside(game->Name()));
        _courseName->SetText(course ? Texts::Outside(course->Name) : "--");
        _information->SetText(Get("TallisGameReloadInfo_Closed"));
        _refreshButton->SetInteractable(true);
    }

    Task<> OnClick_RefreshTournamentData()
    {
        auto& games = Services::Need<GameService>();
        auto const game = co_await _load.Only(games.GameAPI.LoadById(std::to_string(_eventId), GameIdType::Event));
        if (game.HasError()) {
            game.Error()->Log("TallisGameReloadOverlay :: Couldn't load game data");
            _information->SetText(Texts::ScriptLocalization::FormatMessage(game.Error(), /*includeExtraInfo=*/false));
            co_return;
        }
        auto const round = game.Value() ? game.Value()->GetRoundById(_roundId) : nullptr;
        if (!round) {
            _information->SetText(Get("TallisGameReloadInfo_MissingData"));
            _refreshButton->SetInteractable(false);
        } else if (!round->IsConfigured || round->GenericConfig.IsScoringDisabled) {
            _information->SetText(Format::Text("{0}<br>{1} {2}", Get("TallisGameReloadInfo_TournamentClosed"),
                Get("LastUpdated"), Texts::Globalization::ToLocalizedTime(Device::Clock::Get().LocalNow())));
        } else {
            PoolingSystem::Release(this);
            GameManager::Load(game.Value(), _roundId, {.RouteToGame = true});
            games.Routing.RouteToEnterScore();
        }
    }

    void OnClick_ExitGame()
    {
        PoolingSystem::Release(this);
        TaskUtils::Forget(GameManager::Exit({.RouteToLandingPage = true}));
    }

    Handle<Stage::Label> _tournamentName;
    Handle<Stage::Label> _courseName;
    Handle<Stage::Label> _information;
    Handle<Stage::Button> _refreshButton;
    int64_t _eventId = 0;
    int64_t _roundId = 0;
    Stage::LatestLoad _load{this};
    static inline Handle<TallisGameReloadOverlay> _shown;
};

void CloseTallisGameReloadOverlay() { TallisGameReloadOverlay::CloseShown(); }

// Offers to fetch the current round again.
class TallisGameReloadNotification final : public Stage::Component {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<TallisGameReloadNotification>({
            Handler<&TallisGameReloadNotification::OnClick_ReloadGame>(),
        });
        return table;
    }

private:
    Task<> OnClick_ReloadGame()
    {
        Shell::LoadingIndicator::Scope const loading;
        auto const game = co_await GameManager::LoadById(
            std::to_string(GameManager::CurrentRoundId()), GameIdType::Round, {.RouteToGame = true});
        if (game.HasError()) {
            Shell::PopupManager::Error(game.Error());
            Services::Need<GameService>().Analytics.Error(game.Error());
        }
        PoolingSystem::Release(this);
    }
};

static Stage::ComponentType const Registered[] = {
    Stage::ComponentType::Add<TallisGameReloadOverlay>("TallisGameReloadOverlay"),
    Stage::ComponentType::Add<TallisGameReloadNotification>("TallisGameReloadNotification"),
};

}
