/*
 * Offers one of two requests to the golfer on a card and shows whether it has been sent. Setup
 * picks the kind once and keeps it in _follows, which from then on decides the colour, the words
 * and the action that goes out. A click draws the sent state first and then waits for the answer,
 * and only an error draws the button as unsent again.
 */
#include "Lark/Play/Screens/Players/PlayerCardCommunityButton.h"

#include "Core/TaskUtils.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Social/Services/Relationships.h"
#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Play {

using namespace Social;

void PlayerCardCommunityButton::Setup(Api::UserObjectPtr const& user, std::string source)
{
    _user = user;
    _source = std::move(source);
    // Following takes precedence: a golfer who could be both followed and befriended gets the
    // follow button, and IsFriendable then isn't asked at all.
    _follows = CommunityAPI::IsFollowable(user.get());
    GetNode()->SetActive(_follows || CommunityAPI::IsFriendable(user.get()));
    Show(/*isSent=*/false);
}

void PlayerCardCommunityButton::Hide()
{
    _load.Cancel();
    GetNode()->SetActive(false);
}

void PlayerCardCommunityButton::Show(bool isSent)
{
    auto const color = Shell::ColorManager::GetColor(_follows ? "CVBLUE" : "CVGREEN");
    auto const white = Stage::Color::White();
    GetComponent<Stage::Button>()->SetInteractable(!isSent);
    // The two states swap colours: white on a coloured plate before, coloured on a white plate
    // after. The border keeps the colour in both, so the white plate still has an outline.
    _plate->SetColor(isSent ? white : color);
    _plate->SetBorderColor(color);
    _icon->SetIcon(isSent ? "check" : "person_add");
    _icon->SetColor(isSent ? color : white);
    _text->SetColor(isSent ? color : white);
    if (_follows)
        _text->SetTerm(isSent ? "Following" : "Follow");
    else
        _text->SetTerm(isSent ? "PlayerCard_FriendRequestSent" : "SendFriendRequest");
}

void PlayerCardCommunityButton::OnClick_Send() { TaskUtils::Forget(Send()); }

Task<> PlayerCardCommunityButton::Send()
{
    // This also disables the button, so a second click can't send the request again while the
    // first is under way.
    Show(/*isSent=*/true);
    auto const action = _follows ? RelationshipAction::Follow : RelationshipAction::Request;
    auto const changed = co_await _load.Only(Social::Relationships::Change(action, _user, _source));
    if (changed.HasError())
        Show(/*isSent=*/false);
}

MemberTable const& PlayerCardCommunityButton::Members()
{
    static auto const table = MemberTable::Of<PlayerCardCommunityButton>({
        Field<&PlayerCardCommunityButton::_plate>(),
        Field<&PlayerCardCommunityButton::_icon>(),
        Field<&PlayerCardCommunityButton::_text>(),
        Handler<&PlayerCardCommunityButton::OnClick_Send>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<PlayerCardCommunityButton>("PlayerCardCommunityButton");

}
