#pragma once

#include "Core/DateTime.h"
#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Statistics/Model/StatsFilter.h"
#include "Lark/Statistics/Screens/Filter/StatsOptionList.h"
#include "Lark/Controls/Overlays/SheetOverlay.h"

#include <functional>
#include <string_view>
#include <vector>

namespace Lark::Stage {
class Label;
class Toggle;
}

namespace Lark::Statistics {

class StatsDateSelection;

// A golfer, and which of their rounds count.
struct FilteredPlayer {
    Api::UserObjectPtr User;
    StatsFilter Filter;
};

// Edits the filter of one golfer, or those of two side by side. However it is closed, it hands them back.
class StatsFilterOverlay final : public Controls::SheetOverlay {
public:
    static MemberTable const& Members();

    using Players = std::vector<FilteredPlayer>;

    static StatsFilterOverlay* Open(Players players, std::function<void(Players const&)> onClose);

    void OnBackNavigationRequested() override;

private:
    void OnClosing() override;
    void UpdateUI();
    void UpdateGeneralUI();
    void Update2PlayersUI();
    StatsFilter& FilterOf(int player) { return _players.at(size_t(player)).Filter; }
    void OpenDatePicker(std::string_view titleTerm, DateTime preset, void (StatsFilterOverlay::*onSelected)(DateTime));
    void OpenSeasonList(int player);
    Task<Result<StatsOptionList::Options>> FetchCourses(int player);
    Task<Result<StatsOptionList::Options>> FetchSeasons(int player);

    void OnRoundCountSet(int rounds, int player);
    void OnSeasonSet(int season, int player);
    void OnStartDateSelected(DateTime firstDay);
    void OnEndDateSelected(DateTime lastDay);

    void OnClick_SelectHoles(int index);
    void OnClick_OpenCourseList(int player);
    void OnClick_OpenRoundsList(int player);
    void OnClick_OpenCategoryList(int player);
    void OnClick_OpenCategoryValue(int player);
    void OnClick_OpenStartDate();
    void OnClick_OpenEndDate();
    void OnClick_ResetFilters();

    std::vector<Handle<Stage::Toggle>> _holesSelection;
    Handle<Stage::Node> _onePlayerView;
    Handle<Stage::Label> _courseText;
    Handle<Stage::Label> _roundCount;
    Handle<Stage::Label> _startDate;
    Handle<Stage::Label> _endDate;

    Handle<Stage::Node> _twoPlayerView;
    std::vector<Handle<Stage::Label>> _names;
    std::vector<Handle<Stage::Label>> _courseTexts;
    std::vector<Handle<Stage::Label>> _categoryNames;
    std::vector<Handle<Stage::Label>> _categoryValues;

    Handle<StatsOptionList> _options;
    Handle<StatsDateSelection> _dateSelection;

    Players _players;
    std::function<void(Players const&)> _onClose;
};

}
