#include "Lark/Social/Model/Reactions.h"

#include "Core/MemberTable.h"

namespace Lark::Social {

std::string ReactionTypes::EmojiOf(std::string_view type)
{
    static constexpr std::pair<std::string_view, char const*> all[] = {
        {Like, "👍"}, {Clap, "👏"}, {Lit, "🔥"}, {Heart, "❤️"}, {Laugh, "😂"}, {Monkey, "🙈"}, {Poop, "💩"}};
    for (auto const& [name, emoji] : all) {
        if (name == type)
            return emoji;
    }
    return {};
}

MemberTable const& AggregateData::Members()
{
    static auto const table = MemberTable::Of<AggregateData>({
        Field<&AggregateData::Count>(),
    });
    return table;
}

MemberTable const& AggregateViewer::Members()
{
    static auto const table = MemberTable::Of<AggregateViewer>({
        Field<&AggregateViewer::Id>(),
        Field<&AggregateViewer::Reactions>(),
    });
    return table;
}

MemberTable const& Aggregate::Members()
{
    static auto const table = MemberTable::Of<Aggregate>({
        Field<&Aggregate::Key>(),
        Field<&Aggregate::Reactions>(),
        Field<&Aggregate::Viewer>(),
    });
    return table;
}

MemberTable const& Reactor::Members()
{
    static auto const table = MemberTable::Of<Reactor, Api::User>({
        Field<&Reactor::Reactions>(),
    });
    return table;
}

}
