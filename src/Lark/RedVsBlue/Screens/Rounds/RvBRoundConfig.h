#pragma once

#include <functional>
#include <vector>

#include "Lark/Tournaments/Screens/Rounds/RoundConfigOverlay.h"

namespace Lark::Setup {
class GameFormatSections;
}

namespace Lark::RedVsBlue {

using Tournaments::RoundConfigPage;

struct RvBRoundConfigOptions {
    bool IsNewRound = false; // It leads through all pages, and adds the round to the event at the end.
    bool IsFirstRound = false; // New, but the event has it already. It can't be cancelled.
    std::function<void()> OnClose;
};

// Configures a round of a Red-vs-Blue event, and makes its game the current one. Edits are sent with Done.
class RvBRoundConfig final : public Tournaments::RoundConfigOverlay {
public:
    static MemberTable const& Members();

    static void Open(Game::GameEventPtr const& game, Game::EventRoundPtr const& round, RoundConfigPage first,
        RvBRoundConfigOptions options = {});

private:
    std::string_view Name() const override { return "RvBRoundConfig"; }
    Stage::Node& SetupPage(Page const& page) override;
    bool CanReplaceFormats() const override { return true; }
    void OpenConfigPage(Page page) override;
    Task<> Proceed() override;
    void GoBack() override;
    Task<> OnConfirmCancel() override;
    void OnClosed() override;

    bool HasSummary() const;
    Buttons GetButtons() const;
    void ShowLatest(Tournaments::PageMove move);
    void RemoveCurrentAndOpenPrevious();
    void ForgetFormatPages();
    void OnFormatSelected(bool isPrimary, int64_t formatId);
    Task<> ProceedInNewRound();
    Task<> Finish();
    Task<bool> Sync(std::string_view step);
    void Log(std::string_view event) const;

    Handle<Setup::GameFormatSections> _gameFormatList;
    std::vector<Page> _routeHistory; // Never empty while it is open.
};

}
