#include "Lark/Tournaments/Screens/Landing/EventOnboarding.h"

#include "Core/Log.h"
#include "Core/TaskUtils.h"
#include "Lark/Controls/Overlays/PageTour.h"
#include "Lark/Shell/TriggersAPI.h"
#include "Stage/Controls/ScrollView.h"

namespace Lark::Tournaments {

using Stage::Node;
namespace TriggerKeys = Shell::TriggerKeys;

namespace {

Controls::PageTour::Step Explain(Node const& page, char const* part, char const* titleTerm, char const* textTerm)
{
    auto const target = page.FindDeep(part);
    if (!target) // The tour goes on without this step.
        Log::Error(std::string("EventOnboarding: The page has no part ") + part);
    return {.Target = target, .TextTerm = textTerm, .TitleTerm = titleTerm};
}

Controls::PageTour::Step ExplainPlayers(Node const& page)
{
    return Explain(
        page, "Players", "Onboarding_UserTournament_Players_Title", "Onboarding_UserTournament_Players_Text");
}

void ShowOnce(Node const& page, std::string_view trigger, std::vector<Controls::PageTour::Step> steps)
{
    if (!Shell::TriggersAPI::HasTrigger(trigger))
        return;
    Controls::PageTour::Show({.Scroll = page.FindDeep("Scroll")->GetComponent<Stage::ScrollView>(),
        .Steps = std::move(steps),
        .StartDelay = 500});
    TaskUtils::Forget(Shell::TriggersAPI::ConsumeTrigger(std::string(trigger)));
}

}

void MultiroundLandingOnboarding::TryShow(Node const& page, bool hasTeams)
{
    std::vector steps{ExplainPlayers(page)};
    if (hasTeams)
        steps.push_back(
            Explain(page, "Teams", "Onboarding_UserTournament_Teams_Title", "Onboarding_UserTournament_Teams_Text"));
    steps.push_back(
        Explain(page, "Rounds", "Onboarding_UserTournament_Rounds_Title", "Onboarding_UserTournament_Rounds_Text"));
    ShowOnce(
        page, hasTeams ? TriggerKeys::UserTournamentTeams : TriggerKeys::UserTournamentIndividual, std::move(steps));
}

void RvBLandingOnboarding::TryShow(Node const& page)
{
    ShowOnce(page, TriggerKeys::RedvsBlue,
        {ExplainPlayers(page),
            Explain(page, "Teams", "Onboarding_RedvsBlue_Teams_Title", "Onboarding_RedvsBlue_Teams_Text"),
            Explain(page, "Rounds", "Onboarding_RedvsBlue_Rounds_Title", "Onboarding_RedvsBlue_Rounds_Text")});
}

}
