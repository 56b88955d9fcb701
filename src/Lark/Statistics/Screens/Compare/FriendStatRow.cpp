/*
 * Fills a leaderboard row for one golfer and opens the menu that picks a ranking. Setup decides
 * whether the entry is the signed-in user's and keeps the answer for ShowsOwn until the next
 * Setup.
 */
#include "Lark/Statistics/Screens/Compare/FriendStatRow.h"

#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Statistics/Screens/ChoiceMenu.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

#include <string>

namespace Lark::Statistics {

using namespace Stage;

void OpenRankingMenu(Component* owner, size_t current, std::function<void(size_t)> const& choose)
{
    ChoiceMenu menu(owner);
    // Each callback holds a copy of choose and of its index, as the loop and this call are over by
    // the time of a tap.
    for (size_t ranking = 0; ranking < FriendsRankings.size(); ++ranking)
        menu.Add(Texts::ScriptLocalization::Get(FriendsRankings[ranking].Term), ranking == current,
            [choose, ranking] { choose(ranking); });
    menu.Open();
}

bool FriendStatRow::IsOwn(GameSession::Leaderboard::Entry const& entry)
{
    // An entry without a user counts as somebody else's.
    return entry.User && entry.User->UserId == Shell::SignedInUserId();
}

void FriendStatRow::Setup(GameSession::Leaderboard::Entry const& entry)
{
    // Set before the texts, as show reads it to decide on bold.
    _showsOwn = IsOwn(entry);
    auto const show = [this](Handle<Label> const& label, std::string const& text) {
        label->SetText(_showsOwn ? "<b>" + text + "</b>" : text);
    };
    show(_position, entry.Position > 0 ? std::to_string(entry.Position) : "-");
    // Outside gets the bare name, and the bold tags are added after it, so they don't pass through
    // it.
    show(_name, entry.User && !entry.User->FullName().empty() ? Texts::Outside(entry.User->FullName()) : "-");
    show(_value, entry.ScoreString.empty() ? "N/A" : Texts::Outside(entry.ScoreString));
    _ownMark->SetActive(_showsOwn);
    _avatar->Setup(entry.User);
}

MemberTable const& FriendStatRow::Members()
{
    static auto const table = MemberTable::Of<FriendStatRow>({
        Field<&FriendStatRow::_position>(),
        Field<&FriendStatRow::_name>(),
        Field<&FriendStatRow::_value>(),
        Field<&FriendStatRow::_avatar>(),
        Field<&FriendStatRow::_ownMark>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<FriendStatRow>("FriendStatRow");

}
