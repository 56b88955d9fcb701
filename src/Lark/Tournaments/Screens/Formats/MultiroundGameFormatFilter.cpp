#include "Lark/Tournaments/Screens/Formats/MultiroundGameFormatFilter.h"

#include "Lark/Setup/Services/FormatChoice.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Tournaments {

void MultiroundGameFormatFilter::Setup(Game::EventRound const& round, bool isPrimary, OnFilterSelected callback)
{
    _formats = Setup::FormatChoice::GetPossible(round, isPrimary, Game::EventType::None);
    _callback = std::move(callback);
}

void MultiroundGameFormatFilter::OnClick_SelectFilter(int filter)
{
    auto formats = _formats;
    std::erase_if(
        formats, [&](int64_t id) { return Setup::FormatChoice::GetSection(id) != Game::PlayersMode(filter); });
    if (auto const callback = _callback)
        callback(formats);
}

MemberTable const& MultiroundGameFormatFilter::Members()
{
    static auto const table = MemberTable::Of<MultiroundGameFormatFilter>({
        Handler<&MultiroundGameFormatFilter::OnClick_SelectFilter>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<MultiroundGameFormatFilter>("MultiroundGameFormatFilter");

}
