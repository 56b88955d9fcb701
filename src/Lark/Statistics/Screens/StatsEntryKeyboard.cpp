#include "Lark/Statistics/Screens/StatsEntryKeyboard.h"

#include "Lark/Base/Services.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Statistics/Screens/ChoiceStatEntry.h"
#include "Lark/Statistics/Screens/StatButton.h"
#include "Lark/Statistics/Services/StatsAPI.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"
#include "Stage/Text/Terms.h"

namespace Lark::Statistics {

using namespace Stage;
using namespace Texts;

namespace {

bool IsMetric() { return Services::Need<Shell::CurrentUser>().Units.UseMetric(); }

void ShowSave(Toggle& toggle, bool isSaved, bool isPossible)
{
    toggle.SetIsOnWithoutNotify(isSaved && isPossible);
    toggle.SetInteractable(isPossible);
    toggle.GetNode()->GetComponentInParent<CanvasGroup>()->SetAlpha(isPossible ? 1 : 0.5f);
}

}

void StatsEntryKeyboard::OnCreate()
{
    for (int index = 0; auto const& counter : _counters) {
        auto const kind = StatCount(index++);
        counter->OnIncrease.Add(this, [this, kind] {
            _entry.Increase(kind);
            ShowValues();
        });
        counter->OnDecrease.Add(this, [this, kind] {
            _entry.Decrease(kind);
            ShowValues();
        });
    }
    _fairway->OnChosen.Add(this, [this](int choice) { _entry.Fairway = Game::FairwayHitType(choice); });
    _greenMiss->OnChosen.Add(this, [this](int choice) { _entry.GreenMiss = Game::GreenHitType(choice); });
    _puttLength->OnChosen.Add(this, [this](int choice) { _entry.FirstPuttLength = choice; });
    _upDownToggle->OnValueChanged.Add(this, [this](bool isOn) { _entry.UpAndDown = isOn; });
    _sandSaveToggle->OnValueChanged.Add(this, [this](bool isOn) { _entry.SandSave = isOn; });
    _language = Terms::OnLanguageChanged.Add([this] { ShowValues(); });
}

void StatsEntryKeyboard::Setup(Game::HoleScore const& score, int par, CollectedStats collected)
{
    _entry = HoleStatsEntry(score, par, collected);
    _offered = _entry.ToScore();

    auto const& ranges = IsMetric() ? StatsAPI::PuttLengthMetric : StatsAPI::PuttLengthImperial;
    for (size_t index = 0; index < ranges.size(); ++index)
        _puttLengthLabels.at(index)->SetText(std::string(ranges[index]));
    _puttLength->GetNode()->SetActive(collected.PuttLength);
    _fairway->SetBlocked(!_entry.HasFairway());
    SetPage(StatsEntryPage::FairwayStats);
}

std::optional<Game::HoleScore> StatsEntryKeyboard::Tapped() const
{
    auto const score = _entry.ToScore();
    return score == _offered ? std::nullopt : std::optional(score);
}

void StatsEntryKeyboard::NextClicked()
{
    if (_currentPage == StatsEntryPage::FairwayStats) {
        _asksForGreenMiss = _entry.Collected().GreenMiss && !_entry.HasHitGreen();
        if (_asksForGreenMiss && !IsLastPage())
            return SetPage(StatsEntryPage::GreenMiss);
    }
    if (_entry.Collected().Penalties && !IsLastPage())
        return SetPage(StatsEntryPage::PenaltyStats);
    OnEntered(_entry.ToScore());
}

void StatsEntryKeyboard::BackClicked()
{
    if (_currentPage == StatsEntryPage::FairwayStats)
        OnCancelled();
    else if (_currentPage == StatsEntryPage::PenaltyStats && _asksForGreenMiss)
        SetPage(StatsEntryPage::GreenMiss);
    else
        SetPage(StatsEntryPage::FairwayStats);
}

void StatsEntryKeyboard::SetPage(StatsEntryPage page)
{
    _currentPage = page;
    ShowValues();
    for (int index = 0; auto const& node : _pages)
        node->SetActive(StatsEntryPage(index++) == page);
}

bool StatsEntryKeyboard::IsLastPage() const
{
    if (_currentPage == StatsEntryPage::PenaltyStats || _entry.HasOnlyPutts())
        return true;
    auto const& collected = _entry.Collected();
    return !collected.Penalties && (_currentPage == StatsEntryPage::GreenMiss || !collected.GreenMiss);
}

void StatsEntryKeyboard::ShowValues()
{
    for (int index = 0; auto const& counter : _counters) {
        auto const kind = StatCount(index++);
        counter->Show(_entry.Count(kind), _entry.CanIncrease(kind));
    }
    _fairway->Show(int(_entry.Fairway));
    _greenMiss->Show(int(_entry.GreenMiss));
    _puttLength->Show(_entry.FirstPuttLength);
    _puttLengthTitle->SetText(ScriptLocalization::Get("StatsEntry_FirstPutt") + (IsMetric() ? " (m)" : " (ft)"));
    _puttLength->SetBlocked(_entry.Count(StatCount::Putts) == 0);
    ShowSave(*_upDownToggle, _entry.UpAndDown, _entry.Count(StatCount::Chips) > 0);
    ShowSave(*_sandSaveToggle, _entry.SandSave, _entry.Count(StatCount::Sands) > 0);
    _nextLabel->SetText(IsLastPage() ? ScriptLocalization::Get("Done") : ScriptLocalization::Get("Next"));
}

MemberTable const& StatsEntryKeyboard::Members()
{
    static auto const table = MemberTable::Of<StatsEntryKeyboard>({
        Field<&StatsEntryKeyboard::_pages>(),
        Field<&StatsEntryKeyboard::_counters>(),
        Field<&StatsEntryKeyboard::_fairway>(),
        Field<&StatsEntryKeyboard::_greenMiss>(),
        Field<&StatsEntryKeyboard::_puttLength>(),
        Field<&StatsEntryKeyboard::_puttLengthTitle>(),
        Field<&StatsEntryKeyboard::_puttLengthLabels>(),
        Field<&StatsEntryKeyboard::_upDownToggle>(),
        Field<&StatsEntryKeyboard::_sandSaveToggle>(),
        Field<&StatsEntryKeyboard::_nextLabel>(),
        Handler<&StatsEntryKeyboard::NextClicked>(),
        Handler<&StatsEntryKeyboard::BackClicked>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<StatsEntryKeyboard>("StatsEntryKeyboard");

}
