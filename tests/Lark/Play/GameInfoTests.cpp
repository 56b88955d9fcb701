/*
 * Checks what the info page of a game shows and where its buttons lead. Both tests start a round,
 * open the page by the round's id, and then change the course or the round underneath it to see
 * that the page follows.
 */
#include "Device/Links.h"
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"
#include "Lark/GameSession/RoundTest.h"
#include "Lark/Texts/Globalization.h"

using namespace Lark;
using namespace Lark::GameSession;

TEST_CASE_FIXTURE(RoundTest, "The info of a game names its course and players, and leads to the course")
{
    Start(Game::GameFormat::StrokePlayIndividual, 2);
    Open("/gameinfo/" + std::to_string(Round()->Id()));
    CHECK(Sees("Guest 1"));
    CHECK(Shows(Current->Courses.front()->ClubName));
    CHECK(!Shows("Tournament page"));
    CHECK(!Shows("Website of the game"));

    Tap("Directions");
    Settle();
    CHECK(Phone<Device::SimulatedLinks>().Opened.size() == 1);

    // Emptied after Directions has had its turn, so that the map is asked for a course without a
    // position.
    Services::Need<Courses::CourseAPI>().GetById(Round()->CourseId())->Geolocation = {};
    Tap("Course map");
    CHECK(Sees("Course doesn't have GPS coordinates"));
}

TEST_CASE_FIXTURE(RoundTest, "The info of a game follows its organiser, who plays later, and on a simulator")
{
    Start(Game::GameFormat::StrokePlayIndividual, 1);
    Open("/gameinfo/" + std::to_string(Round()->Id()));
    Settle();
    CHECK(!Shows("SIM"));
    Round()->SetIsSimulator(true);
    CHECK(Sees("SIM"));
    // The expected text is made from the date that the call returns, not from the one passed in.
    auto const date = Game::GameTimeUtils::SetDateForRound(*Current, Round(), DateTime(2999, 6, 4));
    CHECK(Sees(Texts::Globalization::ToLocalizedDateTime(date)));
}
