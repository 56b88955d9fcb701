#include "Lark/Setup/Screens/Contests/ContestViewContestElement.h"

#include <algorithm>

#include <fmt/format.h>

#include "Device/Haptics.h"
#include "Lark/Controls/Layout/DropMenuComponent.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Setup/Screens/Contests/ContestTexts.h"
#include "Lark/Setup/Services/RoundChange.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Box.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Setup {

using Shell::ColorManager;

// The button of a hole. The screen that hears of a tap gives it its new state.
class ContestViewHoleElement final : public Stage::Component {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<ContestViewHoleElement>({
            Field<&ContestViewHoleElement::_holeNumber>(),
            Field<&ContestViewHoleElement::_background>(),
            Field<&ContestViewHoleElement::_button>(),
            Handler<&ContestViewHoleElement::OnClick_SelectHole>(),
        });
        return table;
    }

    int HoleNumber = 0;

    void Setup(Game::ContestType type, int holeNumber)
    {
        _type = type;
        HoleNumber = holeNumber;
        _holeNumber->SetText(std::to_string(holeNumber));
    }

    void ToggleState(ContestHoleState state)
    {
        bool const isAvailable = state == ContestHoleState::Available;
        _isSelected = state == ContestHoleState::Selected;
        _button->SetInteractable(isAvailable || _isSelected);
        _background->SetColor(ColorManager::GetColor(_isSelected ? "CVGREEN"
                : isAvailable                                    ? "SCORE_ENTRY_WHITE"
                                                                 : "SCORE_ENTRY_LIGHT_GRAY"));
        _background->SetBorderWidth(isAvailable ? 3 : 0);
        _holeNumber->SetColor(ColorManager::GetColor(isAvailable ? "CV_TEXT_DARK_GRAY" : "SCORE_ENTRY_WHITE"));
    }

private:
    void OnClick_SelectHole()
    {
        Device::IHaptic::Get().SetHaptic(Device::HapticType::Light);
        ContestEvents::OnContestHoleSelected(_type, HoleNumber, !_isSelected);
    }

    Handle<Stage::Label> _holeNumber;
    Handle<Stage::Box> _background;
    Handle<Stage::Button> _button;
    Game::ContestType _type = Game::ContestType::None;
    bool _isSelected = false;
};

void ContestViewContestElement::OnCreate()
{
    _opening = _dropMenu->OnLayoutChanged.Add([] { ContestEvents::OnContestHolesOpened(); });
}

void ContestViewContestElement::Setup(
    Game::EventRoundPtr const& round, Game::ContestType type, Courses::GameCourse const& course)
{
    ResetUI();
    _type = type;
    _contestName->SetText(ContestTexts::Name(type));
    _icon->SetIcon(ContestTexts::Icon(type));
    _measureToggleElement->SetActive(type != Game::ContestType::ClosestToPin);
    for (int const hole : GetHolesForContest(type, course, round->HolesType())) {
        auto* const node = Stage::PoolingExtensions::AddChildren(_holeElementsContainer.Get(), _holeElement.Get());
        _holeElements.emplace_back(node->GetComponent<ContestViewHoleElement>())->Setup(type, hole);
    }
    _noHoles->SetActive(_holeElements.empty());
    UpdateCurrentHoles(round);
}

void ContestViewContestElement::UpdateCurrentHoles(Game::EventRoundPtr const& round)
{
    _round = round;
    auto const contests = round->PlayedContests();
    auto const& holes = contests.GetHoles(_type);
    _selectedHolesText->SetText(
        holes.empty() ? Texts::ScriptLocalization::Get("NotSelected") : fmt::format("{}", fmt::join(holes, ", ")));
    _selectedHolesText->SetColor(ColorManager::GetColor(holes.empty() ? "CV_TEXT_GRAY" : "CVGREEN"));
    _measureToggle->SetIsOnWithoutNotify(round->Contests.IsMeasured(_type));
    for (auto const& element : _holeElements)
        element->ToggleState(GetContestHoleState(round->Contests, _type, element->HoleNumber));
}

void ContestViewContestElement::ResetUI()
{
    _round = nullptr;
    _dropMenu->ResetState();
    Stage::PoolingSystem::Release(_holeElements, /*clearList=*/true);
}

std::vector<int> ContestViewContestElement::GetHolesForContest(
    Game::ContestType type, Courses::GameCourse const& course, Game::HolesType holesType)
{
    size_t const end = std::min<size_t>(course.Holes.size(), holesType == Game::HolesType::Front9 ? 9 : 18);
    std::vector<int> holes;
    for (size_t index = holesType == Game::HolesType::Back9 ? 9 : 0; index < end && type != Game::ContestType::None;
        ++index) {
        auto const& hole = course.Holes[index];
        if (type == Game::ContestType::ClosestToPin ? hole.Par == 3 : hole.Par > 3)
            holes.push_back(hole.HoleNumber);
    }
    return holes;
}

ContestHoleState ContestViewContestElement::GetContestHoleState(
    Game::ContestConfig const& contests, Game::ContestType type, int hole)
{
    if (std::ranges::count(contests.GetHoles(type), hole) > 0)
        return ContestHoleState::Selected;
    return contests.GetByHole(hole).Type == Game::ContestType::None ? ContestHoleState::Available
                                                                    : ContestHoleState::Unavailable;
}

Task<> ContestViewContestElement::OnToggle_MeasureContestResults(bool isOn)
{
    Device::IHaptic::Get().SetHaptic(Device::HapticType::Light);
    co_await ChangeRound([type = _type, isOn](Game::GameEvent& game, Game::EventRoundPtr const& round) {
        auto& contests = round->Contests;
        (type == Game::ContestType::LongestDrive ? contests.MeasureResultsLongestDrive
                                                 : contests.MeasureResultsStraightestDrive) = isOn;
        game.OnPropertyChanged();
    });
    if (auto const round = GameSession::GameManager::CurrentRound(); round && _round)
        UpdateCurrentHoles(round);
}

MemberTable const& ContestViewContestElement::Members()
{
    static auto const table = MemberTable::Of<ContestViewContestElement>({
        Field<&ContestViewContestElement::_contestName>(),
        Field<&ContestViewContestElement::_selectedHolesText>(),
        Field<&ContestViewContestElement::_icon>(),
        Field<&ContestViewContestElement::_dropMenu>(),
        Field<&ContestViewContestElement::_holeElementsContainer>(),
        Field<&ContestViewContestElement::_holeElement>(),
        Field<&ContestViewContestElement::_noHoles>(),
        Field<&ContestViewContestElement::_measureToggleElement>(),
        Field<&ContestViewContestElement::_measureToggle>(),
        Handler<&ContestViewContestElement::OnToggle_MeasureContestResults>(),
    });
    return table;
}

static Stage::ComponentType const Registered[] = {
    Stage::ComponentType::Add<ContestViewHoleElement>("ContestViewHoleElement"),
    Stage::ComponentType::Add<ContestViewContestElement>("ContestViewContestElement"),
};

}
