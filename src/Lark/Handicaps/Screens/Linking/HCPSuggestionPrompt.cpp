#include "Device/Preferences.h"
#include "Lark/Social/Screens/HomeSuggestions.h"
#include "Lark/Handicaps/Screens/Linking/HCPSuggestionOverlay.h"
#include "Lark/Home/Screens/IHomeWidget.h"
#include "Lark/Shell/Prompts/ActionQueue.h"
#include "Stage/Component.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Handicaps {

using namespace Stage;

// On the home page: suggests linking when the golfer comes back to it and no other prompt has its turn.
class HCPSuggestionPrompt final : public Component, public Home::IHomeWidget {
    void OnHomeOpened(Visit const& visit) override
    {
        if (visit.HasLoaded && !Shell::ActionQueue::IsRunning()
            && !Device::Preferences::Get().HasKey(Social::SkipHomePromptsKey))
            HCPSuggestionOverlay::TryOpen();
    }
};

static auto const Registered = ComponentType::Add<HCPSuggestionPrompt>("HCPSuggestionPrompt");

}
