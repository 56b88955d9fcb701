#pragma once

#include <functional>

#include "Lark/Tournaments/Screens/Rounds/RoundConfigOverlay.h"

namespace Lark::Tournaments {

struct RoundConfigOptions {
    bool IsNewRound = false; // It leads through date, course, contests and summary, and sends the round at the end.
    bool UseTemplate = false; // Shows the tournament's template instead of the current round.
    std::function<void()> OnClose;
};

// Configures the current round of a user's tournament.
class MultiroundRoundConfig final : public RoundConfigOverlay {
public:
    static MemberTable const& Members();

    static void Open(RoundConfigPage first, RoundConfigOptions options = {});

private:
    std::string_view Name() const override { return "MultiroundRoundConfig"; }
    std::string GetTitle(Page const& page) const override;
    bool CanReplaceFormats() const override { return false; }
    void OpenConfigPage(Page page) override { SwitchTo(page, PageMove::Forward); }
    Task<> Proceed() override;
    void GoBack() override;
    Task<> OnConfirmCancel() override;
    void OnAbandoned() override;

    Buttons GetButtons(RoundConfigPage page) const;
    void SwitchTo(Page page, PageMove move);
    Task<> AddRound();
    void RemoveLocalRound();

    RoundConfigPage _former = RoundConfigPage::Date; // A page that was opened from the summary returns there.
};

}
