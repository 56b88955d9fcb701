/*
 * Tests the pieces that make up a round's summary and a golfer's history: stroke cards, the score
 * chart, played countries, team popups, the player's head and the sponsor's video. Most tests put
 * a single template on the canvas and feed it made-up data, while the last two play a round and
 * open the whole summary page. What counts is the text that can be seen, so the numbers are chosen
 * to make a wrong sum or rounding show up as another text.
 */
#include "Core/Format.h"
#include "Core/IOUtils.h"
#include "Core/MotionJpeg.h"
#include "Core/TemporaryFolder.h"
#include "Lark/GameSession/RoundTest.h"
#include "Lark/Results/BoardTest.h"
#include "Lark/Results/Screens/AfterRound/RoundSummarySponsorOverlay.h"
#include "Lark/Results/Screens/History/PlayedCountriesWidget.h"
#include "Lark/Results/Screens/PlayerWidget.h"
#include "Lark/Results/Screens/RoundSummaryScorecard.h"
#include "Lark/Results/Screens/TeamPlayersListPopup.h"
#include "Lark/Statistics/Screens/ScoreStatisticsChart.h"
#include "Stage/Drawing/Jpeg.h"
#include "Stage/Drawing/Texture.h"
#include "Stage/Node.h"
#include "Stage/Templates/Template.h"
#include "Stage/Text/Label.h"

#include <doctest/doctest.h>

using namespace Lark;
using namespace Lark::Results;
using GameSession::RoundTest;
using Stage::Templates::Instantiate;

TEST_CASE_FIXTURE(RoundTest, "A back-nine card has holes 10 to 18, and sums only the statistics that were entered")
{
    Game::Scorecard card{.HolesType = Game::HolesType::Back9, .InPar = 36};
    Game::HoleScores scores;
    for (int index = 0; index < 3; ++index) {
        card.Holes[std::size_t(index)] = Game::ScorecardHole{.Par = 4, .ToPar = 37, .Score = "41"};
        auto const& score = scores.emplace_back(std::make_shared<Game::HoleScore>());
        score->HoleNumber = 10 + index;
        score->Strokes = 41;
        // The putts of the second hole were not entered, which is stored as -1. The sum has to be
        // 20 + 13 = 33; adding the -1 as well would give 32.
        score->Putts = std::array{20, -1, 13}[std::size_t(index)];
        score->InitialStroke = Game::FairwayHitType(index);
    }
    Instantiate<RoundSummaryScorecard>("UI/Results/StrokeCard", Canvas())->Refresh(card, scores, {}, Me);
    // The text is passed on as the message, so that a failure names the one that is missing.
    for (auto const* const text : {"18", "41", "33", "1/2", "0/3"})
        CHECK_MESSAGE(Shows(text), text);
    CHECK(!Shows("Chips"));
    CHECK(!FindNode("Front"));
}

TEST_CASE_FIXTURE(RoundTest, "The score chart rounds halves to even, and hides results that nobody had")
{
    Statistics::StatsObject stats;
    // Of these 200 results, the 5 birdies are 2.5 percent and show as 2%, where rounding up would
    // give 3%. The single eagle is 0.5 percent and shows as 1%, and the 194 pars are exactly 97%.
    stats.Eagles = 1;
    stats.Birdies = 5;
    stats.Pars = 194;
    Instantiate<Statistics::ScoreStatisticsChart>("UI/Results/ScoreChart", Canvas())->Setup(stats);
    CHECK(Shows("1%"));
    CHECK(Shows("2%"));
    CHECK(Shows("97%"));
    CHECK(!Shows("Bogey"));
}

TEST_CASE_FIXTURE(RoundTest, "The played countries show nothing of the former golfer when the next one's fail")
{
    Open("/notifications");
    auto const widget = Instantiate<PlayedCountriesWidget>("UI/Results/History/PlayedCountries", Canvas());
    widget->Load(Me, /*forceRefresh=*/false);
    Settle();
    // Without this check the last one would prove nothing, since a widget that never had a flag
    // would pass it too.
    CHECK(FindNode("Flags/Flag"));

    Server.Disconnect();
    widget->Load(Server.UserId("henrik.sandell"), /*forceRefresh=*/false);
    Settle();
    CHECK(!FindNode("Flags/Flag"));
}

TEST_CASE_FIXTURE(RoundTest, "The played countries count only those that have no flag")
{
    Open("/notifications");
    auto const widget = Instantiate<PlayedCountriesWidget>("UI/Results/History/PlayedCountries", Canvas());
    // Has the server answer with one entry for each code, loads the widget again and returns the
    // text of its counter. The refresh is forced because the same user is loaded twice with
    // different answers.
    auto const moreText = [&](std::vector<std::string> const& codes) {
        std::string countries;
        for (auto const& code : codes)
            countries += (countries.empty() ? "" : ",") + (R"({"CountryCode":")" + code + R"("})");
        Server.Replace("GET gamestats", R"({"CountryStats":[)" + countries + "]}");
        widget->Load(/*userId=*/999999, /*forceRefresh=*/true); // Without played courses.
        Settle();
        CHECK(FindNode("Flags/Flag"));
        return widget->GetNode()->Find("MoreCountries")->GetComponent<Stage::Label>()->Text();
    };
    CHECK(moreText({"SE", "FI"}) == "");
    // Four of the six countries are shown as flags, which leaves two to count. With two countries
    // there is nothing left over, and the text is empty.
    CHECK(moreText({"SE", "FI", "DE", "ES", "PT", "NO"}) == "+2");
}

TEST_CASE_FIXTURE(RoundTest, "The popup of two teams lists the players of both")
{
    Start(Game::GameFormat::StrokePlayIndividual, 3);
    auto const player = [&](std::size_t index) { return Current->GetPlayer(Ids[index]); };
    TeamPlayersListPopup::Open("Early birds", {player(1)}, "Night owls", {player(2)});
    for (auto const* const text : {"Early birds", "Guest 1", "Night owls", "Guest 2"})
        CHECK(Sees(text));
    // The first popup has to go before the next is checked, or its "Guest 2" could still be found.
    Tap("Close");

    TeamPlayersListPopup::Open("Early birds", {player(1)});
    CHECK(Sees("Guest 1"));
    CHECK(!Shows("Guest 2"));
}

TEST_CASE_FIXTURE(BoardTest, "The popup of a team shows its name as written, and its handicap without mark-up")
{
    Begin({.Format = Game::GameFormat::StrokePlayScramble2Man, .Players = 2, .UseHandicaps = true});
    Server.Disconnect();
    // The name is set on the game in memory while the network is off. Its tags must come out as
    // plain characters, while the handicap's own colour tag must not be readable.
    Current->GetTeamByUserId(Me)->SetName("<i>Early</i> birds");
    OpenBoard();
    TapNode("Head");
    Tap("icon:group");
    CHECK(Sees("Close"));
    CHECK(Shows("<i>Early</i> birds (HCP"));
    CHECK(!Shows("<color"));
}

TEST_CASE_FIXTURE(RoundTest, "The head of edited scores changes the player's tee, and not the handicap")
{
    Start(Game::GameFormat::StrokePlayIndividual, 1);
    Current->UpdateGroupPlayer(Current->GetPlayer(Me), Group()->Id(), -5.4, Handicaps::WHSRoundStatus::NONE, 0);
    auto const teeboxId = [&] { return Group()->GetPlayer(Me).TeeboxId; };
    auto const before = teeboxId();
    auto const teeboxes = Current->GetCourseByRoundId(Round()->Id())->Teeboxes;
    // Picks the second tee if the player has the first, and the first otherwise, so the choice
    // always changes something.
    auto const other = teeboxes.at(teeboxes.front().Id == before ? 1 : 0);
    Instantiate<PlayerWidget>("UI/Results/PlayerWidget", Canvas())
        ->UpdateWidget(*Current, *Round(), *Group(), Me, /*isPlayer=*/true);
    TapNode("Tee");
    Tap(other.Name);
    Tap("Choose");
    Settle();
    CHECK(teeboxId() == other.Id);
    CHECK(Group()->GetPlayer(Me).Hcp == -5.4);
}

TEST_CASE_FIXTURE(RoundTest, "A sponsor's video is cut off after four seconds, and an unreadable one is skipped")
{
    Testing::TemporaryFolder const folder;
    auto const path = folder.Path + "/sponsor.mp4";
    Stage::Texture const picture(8, 8, std::vector<uint32_t>(64, 0xff00ff00), /*isReadable=*/true);
    IOUtils::FileWrite(path, MotionJpeg::Write(8, 8, {{Stage::Jpeg::Encode(picture, 80), 60000}}));
    auto const overlay = Instantiate<RoundSummarySponsorOverlay>("UI/Results/AfterRound/SponsorVideo", Canvas());

    auto const playing = overlay->Run(path);
    // The four seconds are measured from the moment the picture appears, since opening the file
    // takes time of its own. The overlay must still run after 4 seconds and be done after 5.5.
    REQUIRE(WaitUntil([&] { return FindNode("VideoPicture") != nullptr; }));
    Wait(4);
    CHECK(!overlay->IsComplete());
    Wait(1.5f);
    CHECK(overlay->IsComplete());

    IOUtils::FileWrite(path, "not a video");
    auto const failing = overlay->Run(path);
    // The same overlay is run again, so the completion of the first run must have been reset by
    // now. The unreadable file then completes it without a picture.
    CHECK(!overlay->IsComplete());
    CHECK(WaitUntil([&] { return overlay->IsComplete(); }));
}

TEST_CASE_FIXTURE(BoardTest, "The wide card has its titles once, and the totals of both nines after their sums")
{
    Begin({.Players = 1});
    Enter(0, 1, 18, 5);
    // One putt on each hole of the front nine makes 9 and two on each of the back nine make 18, so
    // the back band ends its putts with 2, 18 and 27. The strokes end with 5, 45 and 90 in the
    // same way.
    for (auto const& score : Current->GetHoleScoresByUserId(Round()->Id(), Me))
        score->Putts = score->HoleNumber <= 9 ? 1 : 2;
    Open(Format::Text("/roundsummarystatistics/{0}/round/{1}/primary", Me, Round()->Id()));
    Settle();

    CHECK(TextsOf(FindNode("StrokeCard/Titles")) == "Hole|SI|Par|Score|Putts|FW|GIR");
    CHECK(TextsOf(FindNode("Band/Front")).starts_with("1|2|3|4|5|6|7|8|9|Out|"));
    auto const back = TextsOf(FindNode("Band/Back"));
    CHECK(back.starts_with("10|11|12|13|14|15|16|17|18|In|Total|"));
    CHECK(back.find("|5|45|90|2|") != std::string::npos);
    CHECK(back.find("|2|18|27|") != std::string::npos);
}

TEST_CASE_FIXTURE(BoardTest, "A ball picked up isn't a missed green on the summary's card")
{
    Begin({.Players = 1});
    Enter(0, 1, 17, 5);
    Enter(0, 18, 18, 0);
    // A hole with no strokes counts as picked up and gets no putts. On the others, 5 strokes with
    // 2 putts mean the green was reached with the third, which is in regulation on a par five
    // only.
    for (auto const& score : Current->GetHoleScoresByUserId(Round()->Id(), Me))
        score->Putts = score->Strokes > 0 ? 2 : -1;
    Open(Format::Text("/roundsummarystatistics/{0}/round/{1}/primary", Me, Round()->Id()));
    Settle();
    CHECK(TextsOf(FindNode("Band/Front")).ends_with("2/9")); // On the par fives.
    // Hole 18 drops out of the count instead of being a miss: 8 holes on the back nine and 17 in
    // total.
    CHECK(TextsOf(FindNode("Band/Back")).ends_with("2/8|4/17"));
}
