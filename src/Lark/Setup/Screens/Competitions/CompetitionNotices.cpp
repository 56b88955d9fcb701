#include "Lark/Setup/Screens/Competitions/CompetitionNotices.h"

#include <utility>

#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Media/Screens/MediaCacheImage.h"
#include "Lark/Setup/Screens/Formats/GameFormatListElement.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Navigation/URL.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Setup {

using Shell::AppCanvas;

void WeeklyCompetitionEndOverlay::Open(CompetitionInfo const& competition, Played played, std::function<void()> onClose)
{
    auto& overlay = *AppCanvas::Instance()->OpenResourceToView<WeeklyCompetitionEndOverlay>(
        "UI/Elements/WeeklyCompetitionEndOverlay");
    bool const hasLeaderboard = !competition.LeaderboardUrl.empty();
    overlay._leaderboardUrl = competition.LeaderboardUrl;
    overlay._onClose = std::move(onClose);
    overlay._competitionNameText->SetText(Texts::Outside(competition.Name));
    overlay._message->SetTerm(played == Played::SomeHoles ? "CompetitionFinished_HolesMissing"
            : hasLeaderboard                              ? "CompetitionFinished_Leaderboard_Message"
                                                          : "CompetitionFinished_Description_No_Leaderboard");
    overlay._confirmButtonText->SetTerm(hasLeaderboard ? "CompetitionFinished_ViewLeaderboard" : "Continue");
    overlay._closeButton->SetActive(hasLeaderboard);
    ShowOrHide(*overlay._coverImage, competition.CoverImageUrl);
    ShowOrHide(*overlay._logoImage, competition.LogoImageUrl);
}

void WeeklyCompetitionEndOverlay::OnClick_Confirm()
{
    if (!_leaderboardUrl.empty())
        Shell::URL::Open(_leaderboardUrl);
    OnClick_Close();
}

void WeeklyCompetitionEndOverlay::OnClick_Close()
{
    auto const callback = std::exchange(_onClose, {});
    Stage::PoolingSystem::Release(this);
    if (callback)
        callback();
}

// Beside the button that covers a setting: a tap tells that the competition has fixed it.
class CompetitionInputBlockButton final : public Stage::Component {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<CompetitionInputBlockButton>({
            Handler<&CompetitionInputBlockButton::OnClick_ExplainLock>(),
        });
        return table;
    }

private:
    void OnClick_ExplainLock()
    {
        if (GameSession::GameManager::Current()->Competition.IsActive())
            AppCanvas::Instance()->OpenResourceToView("UI/Elements/CompetitionGameSettingLockNotification");
    }
};

MemberTable const& WeeklyCompetitionEndOverlay::Members()
{
    static auto const table = MemberTable::Of<WeeklyCompetitionEndOverlay>({
        Field<&WeeklyCompetitionEndOverlay::_competitionNameText>(),
        Field<&WeeklyCompetitionEndOverlay::_message>(),
        Field<&WeeklyCompetitionEndOverlay::_coverImage>(),
        Field<&WeeklyCompetitionEndOverlay::_logoImage>(),
        Field<&WeeklyCompetitionEndOverlay::_confirmButtonText>(),
        Field<&WeeklyCompetitionEndOverlay::_closeButton>(),
        Handler<&WeeklyCompetitionEndOverlay::OnClick_Confirm>(),
        Handler<&WeeklyCompetitionEndOverlay::OnClick_Close>(),
    });
    return table;
}

static Stage::ComponentType const Registered[] = {
    Stage::ComponentType::Add<CompetitionInputBlockButton>("CompetitionInputBlockButton"),
    Stage::ComponentType::Add<WeeklyCompetitionEndOverlay>("WeeklyCompetitionEndOverlay"),
};

}
