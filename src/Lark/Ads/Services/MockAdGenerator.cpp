/*
 * Appends four sponsor elements to the given game in place, one for each placement below, with
 * copies of one 128 by 128 picture.
 */
#include "Lark/Ads/Services/MockAdGenerator.h"

#include "Lark/Ads/Model/AdSpot.h"
#include "Lark/Ads/Model/PlacementLark.h"
#include "Lark/Game/Model/GameEvent.h"

namespace Lark::Ads {

void MockAdGenerator::AddMockSponsorAds(Game::GameEvent& game, std::string const& pictureUrl)
{
    AdFile file;
    file.Url = pictureUrl;
    file.Width = file.Height = 128;
    file.ClickthroughUrl = "https://sponsor.example/";
    // Nothing is cleared first, so a second run on the same game adds four more elements.
    auto const add = [&](PlacementLark placement, std::size_t count) {
        game.SponsorElements.push_back({EnumText(placement), std::vector(count, file)});
    };
    add(PlacementLark::appSponsorLogo, 1);
    add(PlacementLark::appSponsorGameInfo, 2);
    add(PlacementLark::appSponsorGameLeaderboard, 2);
    add(PlacementLark::appSponsorGameFeed, 5);
}

}
