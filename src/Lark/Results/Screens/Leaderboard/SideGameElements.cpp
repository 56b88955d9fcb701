/*
 * Fills standings lists with pooled rows: one kind of contest hole by hole, and the points of an
 * extra game in a bottom sheet. Both lists add their lines through AddRow and share
 * ContestListPlayerElement as the row for a player. Each call hands the old children of the list
 * back to the pool before adding new ones, so Setup and Open can be repeated on the same
 * component.
 */
#include "Lark/Results/Screens/Leaderboard/SideGameElements.h"

#include "Core/Format.h"
#include "Lark/Ads/Services/AdsAPI.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Labels/TextElement.h"
#include "Lark/Controls/Overlays/BottomSheet.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Game/Model/Wording/GameLocalizationExtensions.h"
#include "Lark/Media/Screens/MediaCacheImage.h"
#include "Lark/Results/Screens/Cards/ScorecardRows.h"
#include "Lark/Setup/Model/ContestLeaderboard.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Drawing/Box.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Results {

using namespace Stage;
using Lark::Game::ContestType;

namespace {

// The template is held by its component, but the pool works on nodes. So the node goes in, and the
// same component is looked up on the new child, ready for its Setup.
template<typename Row>
Row* AddRow(Handle<Node> const& parent, Handle<Row> const& rowTemplate)
{
    return PoolingExtensions::AddChildren(parent.Get(), rowTemplate->GetNode())->template GetComponent<Row>();
}

// Takes inches and leaves the unit to the current user's settings. A longest drive drops its
// decimals, and a closest to the pin is kept out of yards.
std::string DistanceText(double inches, ContestType type)
{
    return Services::Need<Shell::CurrentUser>().Units.InchesToString(inches,
        /*truncateDecimals=*/type == ContestType::LongestDrive, /*noYards=*/type == ContestType::ClosestToPin);
}

}

void ContestListPlayerElement::Setup(
    std::string_view position, std::string_view name, std::string_view value, bool isWinner)
{
    _position->SetText(ScorecardRows::Compact(position));
    _name->SetText(Texts::Outside(name));
    _name->SetStyleValue<&TextStyle::Weight>(isWinner ? 700 : 500);
    _value->SetText(value);
    // The background is made transparent rather than inactive. Setting it on each call matters
    // because a row from the pool may have been a winner before.
    _background->SetAlpha(isWinner ? 1 : 0);
}

void ContestListElement::Setup(Game::GameEvent const& game, Lark::Setup::ContestLeaderboard const& standings)
{
    auto const& config = standings.Config();
    PoolingSystem::ReleaseChildren(_rows.Get());
    // Switched both ways, so an element hidden for one round returns for the next that has the
    // contest.
    GetNode()->SetActive(config.HasContest(_type));
    for (int const hole : config.GetHoles(_type)) {
        AddRow(_rows, _holeHeaderElement)
            ->Setup(Format::Text("{0} {1}", Texts::ScriptLocalization::Get("LeaderboardScoreCardScript_6"), hole));
        // Serves twice: it highlights the first player listed for the hole, and if it is still
        // true after the loop, nobody was listed and the empty line is added. A result whose
        // player isn't in the game is skipped before the flag changes, so the highlight goes to
        // the next one shown.
        bool isFirst = true;
        for (auto const& result : standings.GetByHole(hole)) {
            auto const player = game.GetPlayer(result.PlayerId);
            if (!player)
                continue;
            // A negative value gives no text, while 0 still counts as a distance.
            auto const value = config.IsMeasured(_type) && result.Value >= 0 ? DistanceText(result.Value, _type) : "";
            AddRow(_rows, _listPlayerElement)
                ->Setup(result.Position, player->FullName(), value, std::exchange(isFirst, false));
        }
        if (isFirst)
            AddRow(_rows, _listPlayerElement)
                ->Setup("", Texts::ScriptLocalization::Get("Leaderboard_Empty"), "", /*isWinner=*/false);
    }
}

void ExtraGamesLeaderboard::Open(
    Game::GameEvent const& game, int64_t formatId, std::vector<Game::ExtraGamePlayerObject> const& players)
{
    // The placement is named after the format: format 7 asks for
    // "GameFormatExtraLeaderboardsLogo_7". Without an ad the image is hidden and keeps its old
    // picture.
    auto const ad =
        Services::Need<Ads::AdsAPI>().GetAd(Ads::FormatPlacement("GameFormatExtraLeaderboardsLogo_{0}", int(formatId)));
    _adImage->GetNode()->SetActive(ad.has_value());
    if (ad)
        _adImage->SetImage(ad->Url);

    PoolingSystem::ReleaseChildren(_rows.Get());
    float previous = 0;
    for (auto const& player : players) {
        // Puts a divider where a loser directly follows a winner. With 4, 1 and -5 it comes before
        // -5, when previous is 1. Since previous starts at 0, the first row never has one above
        // it. This relies on the order of the players passed in, as nothing is sorted here.
        if (std::exchange(previous, player.TotalPoints) > 0 && player.TotalPoints < 0)
            PoolingExtensions::AddChildren(_rows.Get(), _divider.Get());
        AddRow(_rows, _rowTemplate)
            ->Setup(player.Position, Game::GameLocalizationExtensions::GetPlayerName(&game, player.PlayerId, {}),
                Format::Number(player.TotalPoints, "0.#"), /*isWinner=*/false);
    }
    _sheet->Open();
}

MemberTable const& ContestListPlayerElement::Members()
{
    static auto const table = MemberTable::Of<ContestListPlayerElement>({
        Field<&ContestListPlayerElement::_position>(),
        Field<&ContestListPlayerElement::_name>(),
        Field<&ContestListPlayerElement::_value>(),
        Field<&ContestListPlayerElement::_background>(),
    });
    return table;
}

MemberTable const& ContestListElement::Members()
{
    // The kind of contest is a member too: nothing else in this class sets _type, which is None by
    // default.
    static auto const table = MemberTable::Of<ContestListElement>({
        Field<&ContestListElement::_type>(),
        Field<&ContestListElement::_rows>(),
        Field<&ContestListElement::_holeHeaderElement>(),
        Field<&ContestListElement::_listPlayerElement>(),
    });
    return table;
}

MemberTable const& ExtraGamesLeaderboard::Members()
{
    static auto const table = MemberTable::Of<ExtraGamesLeaderboard>({
        Field<&ExtraGamesLeaderboard::_sheet>(),
        Field<&ExtraGamesLeaderboard::_adImage>(),
        Field<&ExtraGamesLeaderboard::_rows>(),
        Field<&ExtraGamesLeaderboard::_divider>(),
        Field<&ExtraGamesLeaderboard::_rowTemplate>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<ContestListPlayerElement>("ContestListPlayerElement"),
    ComponentType::Add<ContestListElement>("ContestListElement"),
    ComponentType::Add<ExtraGamesLeaderboard>("ExtraGamesLeaderboard"),
};

}
