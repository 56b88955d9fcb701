#include "Device/Preferences.h"
#include "Lark/Controls/Layout/IHomeWidget.h"
#include "Lark/GameSession/Services/PostRoundUtils.h"
#include "Lark/Handicaps/Screens/Linking/HCPSuggestionOverlay.h"
#include "Lark/Results/Services/UserRoundsService.h"
#include "Lark/Shell/Prompts/ActionQueue.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Screens/HomeSuggestions.h"
#include "Lark/Storage/MemoryCache.h"
#include "Stage/Component.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Handicaps {

using namespace Stage;

namespace {

bool IsInRound()
{
    auto const rounds =
        Services::Need<Results::UserRoundsService>().GamesAPI.OngoingRoundsNoFetch(Shell::SignedInUserId());
    return rounds && !rounds->empty();
}

}

// On the home page: suggests linking when the golfer comes back to it and no other prompt has its turn.
class HCPSuggestionPrompt final : public Component, public Controls::IHomeWidget {
    void OnHomeOpened(Visit const& visit) override
    {
        // What is asked after a round is queued in a moment.
        bool const isAfterRound = Storage::MemoryCache::Has(GameSession::PostRoundUtils::PostRoundGameKey);
        if (visit.HasLoaded && !isAfterRound && !IsInRound() && !Shell::ActionQueue::IsRunning()
            && !Device::Preferences::Get().HasKey(Social::SkipHomePromptsKey))
            HCPSuggestionOverlay::TryOpen();
    }
};

static auto const Registered = ComponentType::Add<HCPSuggestionPrompt>("HCPSuggestionPrompt");

}
