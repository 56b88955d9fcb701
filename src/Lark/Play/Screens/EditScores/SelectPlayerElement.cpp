#include "Lark/Play/Screens/EditScores/SelectPlayerElement.h"

#include <utility>

#include "Lark/Api/Model/UserObject.h"
#include "Lark/Api/UserObjectExtensions.h"
#include "Lark/Base/Services.h"
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/Game/Model/Wording/GameLocalizationExtensions.h"
#include "Lark/Handicaps/Model/Handicap.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Setup/Model/GameHelper.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Play {

using namespace Stage;

namespace {

std::string GetHomeClubName(Game::Player const& player)
{
    if (player.HomeClubId == -1)
        return Texts::ScriptLocalization::Get("NoHomeClubName");
    auto const course = Services::Need<Courses::CourseAPI>().GetByClubId(std::to_string(player.HomeClubId));
    return course ? course->ClubName : "";
}

std::string Describe(std::string const& clubName, double hcp)
{
    auto const handicap = "HCP " + Handicaps::Handicap::HcpToUserString(float(hcp), "N1");
    return clubName.empty() ? handicap : handicap + " | " + clubName;
}

}

void SelectPlayerElement::Setup(Api::UserObject const& user, Callback onSelected)
{
    Show(user.UserId, user.FullName(), Describe(Api::UserObjectExtensions::GetHomeClubName(user), user.Hcp),
        std::move(onSelected));
    _avatar->GetNode()->SetActive(true);
    _avatar->Setup(&user);
}

void SelectPlayerElement::Setup(Game::Player const& player, Callback onSelected)
{
    Show(player.UserId, player.FullName(), Describe(GetHomeClubName(player), player.Hcp), std::move(onSelected));
    _avatar->GetNode()->SetActive(true);
    _avatar->Setup(&player);
}

void SelectPlayerElement::Setup(
    Game::GameEvent const& game, int64_t roundId, Game::Team const& team, Callback onSelected)
{
    Show(team.Id, Game::GameLocalizationExtensions::GetLocalizedName(&team),
        Setup::GameHelper::BuildSubtitleForCombinedTeamGame(
            &game, roundId, &team, /*includeHandicap=*/false, /*isPrimary=*/true),
        std::move(onSelected));
    _avatar->GetNode()->SetActive(false);
}

void SelectPlayerElement::SetSelection(bool isSelected)
{
    _selectIcon->SetColor(Shell::ColorManager::GetColor(isSelected ? "CVGREEN" : "SCORE_ENTRY_LIGHT_GRAY"));
}

void SelectPlayerElement::Show(int64_t id, std::string const& name, std::string const& subtitle, Callback onSelected)
{
    _id = id;
    _name->SetText(Texts::Outside(name));
    _subTitle->SetText(Texts::Outside(subtitle));
    _onSelected = std::move(onSelected);
}

// On a copy, as the callback may set this row up again.
void SelectPlayerElement::OnClickSelectPlayer()
{
    if (auto const onSelected = _onSelected)
        onSelected(_id);
}

MemberTable const& SelectPlayerElement::Members()
{
    static auto const table = MemberTable::Of<SelectPlayerElement>({
        Field<&SelectPlayerElement::_name>(),
        Field<&SelectPlayerElement::_subTitle>(),
        Field<&SelectPlayerElement::_avatar>(),
        Field<&SelectPlayerElement::_selectIcon>(),
        Handler<&SelectPlayerElement::OnClickSelectPlayer>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<SelectPlayerElement>("SelectPlayerElement");

}
