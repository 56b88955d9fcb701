/*
 * Marks which of two screens the bar stands on and switches to the other. _view says which screen
 * that is; the code here reads it but does not change it, and Members exposes it as a field.
 * OnEnable shows the indicator that matches it, and both click handlers end in Switch, which moves
 * through the router.
 */
#include "Core/EnumNames.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Stage/Component.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Play {

using Shell::Router;

enum class TopBarViewType { PLAYGOLF = 0, JOINCODE = 1 };

// The unnamed argument serves to pick this overload by its type. A new view type needs an entry in
// this table too.
EnumNames const& NamesOf(TopBarViewType)
{
    static EnumNames const names{{"PLAYGOLF", TopBarViewType::PLAYGOLF}, {"JOINCODE", TopBarViewType::JOINCODE}};
    return names;
}

// The two ways into a round, at the top of both of their screens: UI/Play/Rounds/TopBar.
class OpenRoundsTopBar final : public Stage::Component {
public:
    static MemberTable const& Members();

private:
    void OnEnable() override;
    void OnClick_PlayGolf() { Switch(TopBarViewType::PLAYGOLF, "/playgolfmenu"); }
    void OnClick_JoinGame() { Switch(TopBarViewType::JOINCODE, "/joingame"); }
    void Switch(TopBarViewType view, char const* route) const;

    TopBarViewType _view = TopBarViewType::PLAYGOLF;
    Handle<Stage::Node> _playGolfIndicator;
    Handle<Stage::Node> _joinGameIndicator;
};

void OpenRoundsTopBar::OnEnable()
{
    _playGolfIndicator->SetActive(_view == TopBarViewType::PLAYGOLF);
    _joinGameIndicator->SetActive(_view == TopBarViewType::JOINCODE);
}

// Going to and fro leaves no trail in the history.
void OpenRoundsTopBar::Switch(TopBarViewType view, char const* route) const
{
    // A click on the tab of the current screen does nothing.
    if (view == _view)
        return;
    // If /playgolfmenu lies just behind /joingame, a click on the former goes back instead of
    // adding a third entry. Testing the prefix also accepts an entry whose address goes on after
    // the route.
    if (Router::History().GetPreviousEntry().Uri.starts_with(route))
        Router::Previous();
    else
        Router::Next(route);
}

MemberTable const& OpenRoundsTopBar::Members()
{
    static auto const table = MemberTable::Of<OpenRoundsTopBar>({
        Field<&OpenRoundsTopBar::_view>(),
        Field<&OpenRoundsTopBar::_playGolfIndicator>(),
        Field<&OpenRoundsTopBar::_joinGameIndicator>(),
        Handler<&OpenRoundsTopBar::OnClick_PlayGolf>(),
        Handler<&OpenRoundsTopBar::OnClick_JoinGame>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<OpenRoundsTopBar>("OpenRoundsTopBar");

}
