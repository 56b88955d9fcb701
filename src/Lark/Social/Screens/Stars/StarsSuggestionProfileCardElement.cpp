/*
 * Binds one player to a pooled card and handles following, hiding and opening the profile. Setup
 * first undoes what an earlier use left behind, then fills in the avatar and texts, and
 * UpdateStatus draws the follow button from what CommunityAPI knows. A follow draws the button
 * again and tells the snapper. Hiding runs a tween that ends with the card back in the pool and a
 * call to the owner.
 */
#include "Lark/Social/Screens/Stars/StarsSuggestionProfileCardElement.h"

#include <algorithm>
#include <string>
#include <utility>

#include "Core/Text.h"
#include "Device/Haptics.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Api/UserExtensions.h"
#include "Lark/Base/Services.h"
#include "Lark/Handicaps/Model/Handicap.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Model/CommunityList.h"
#include "Lark/Social/Services/Relationships.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Social/Services/SuggestionAPI.h"
#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Color.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Tween.h"

namespace Lark::Social {

using namespace Stage;
using Shell::ColorManager;
using Shell::Router;
using Shell::SignedInUserId;
using Texts::Outside;
using Texts::ScriptLocalization::Get;

void StarsSuggestionProfileCardElement::Setup(
    LayoutFormat layoutFormat, Api::User user, StarSuggestionScrollSnapper* snapper, std::function<void()> onIgnore)
{
    // Set both ways, because a pooled card may have been switched off by an earlier user with id
    // 0.
    GetNode()->SetActive(user.Id != 0);
    if (user.Id == 0)
        return Analytics::Log("StarsFollowProfileCardElement: User is null, cannot setup profile card.");
    _user = std::move(user);
    _scrollSnapper = snapper;
    _onIgnore = std::move(onIgnore);
    // A card that was hidden before comes back with no width, no alpha and no interaction. The
    // tween is stopped first, so that it cannot overwrite the reset.
    _hiding.Kill();
    ShowHiding(0);
    _canvasGroup->IsInteractable = true;
    // The end of the hiding calls _onIgnore without a test, so a card that has none must not offer
    // the button.
    _ignoreButton->SetActive(bool(_onIgnore));

    // The avatar gets the address of the card's own copy, so _user has to be filled before this.
    _userAvatar->Setup(&_user);
    ShowDetails(layoutFormat);
    UpdateStatus();
}

void StarsSuggestionProfileCardElement::ShowDetails(LayoutFormat layoutFormat)
{
    auto origin = Api::UserExtensions::GetHomeClubName(_user);
    // The country stands in only when the club name is blank and the user has a country.
    if (Text::IsBlank(origin) && _user.Country)
        origin = Texts::Globalization::ToLocalizedCountry(_user.Country->CountryCode, _user.Country->CountryName);
    _homeClubName->SetText(layoutFormat == LayoutFormat::None ? "" : Outside(origin));

    // Stays empty for LayoutFormat::None, and when the extras give an error, which clears the
    // figure of the card's earlier player.
    std::string figure;
    if (layoutFormat == LayoutFormat::ExpandedClubAndHandicap) {
        figure = Get("HCPAbbrv") + " " + Handicaps::Handicap::HcpToUserString(_user.Hcp, "N1");
    } else if (layoutFormat == LayoutFormat::ExpandedClubAndFollowers) {
        if (auto const extras = Services::Need<Api::UserAPI>().GetExtrasByIDNoFetch(_user.Id); !extras.HasError())
            figure = std::to_string(extras.Value().FollowersCount) + " " + Get("Followers");
    }
    _figureText->SetText(figure);
}

void StarsSuggestionProfileCardElement::UpdateStatus()
{
    // There are three cases. A friend sees "Following" on a disabled button, a followed player
    // sees "Following" on one that still works and unfollows, and anybody else sees "Follow".
    bool const isFriend = CommunityAPI::IsFriend(_user.Id);
    bool const isFollowable = !isFriend && !CommunityAPI::IsFollowed(_user.Id);
    _followButton->SetInteractable(!isFriend);
    _followPlate->SetColor(ColorManager::GetColor(isFollowable ? "CVBLUE" : "BACKGROUND_LIGHT_GRAY"));
    _followText->SetText(isFollowable ? Get("Follow") : Get("Following"));
    _followText->SetColor(isFollowable ? Color::White() : ColorManager::GetColor("INK_DEFAULT"));
}

Task<> StarsSuggestionProfileCardElement::OnClick_FollowUser()
{
    Device::IHaptic::Get().SetHaptic(Device::HapticType::Light);
    // Chosen before the wait, from the state the player saw when pressing.
    auto const action = CommunityAPI::IsFollowed(_user.Id) ? RelationshipAction::Unfollow : RelationshipAction::Follow;
    auto const answer = co_await _change.Only(Relationships::Change(
        action, Api::UserExtensions::ConvertToUserObject(_user), "StarsSuggestionProfileCardElement"));
    // Drawn again after a failure too, so the button shows what CommunityAPI holds by then.
    UpdateStatus();
    // An unfollow ends with IsFollowed false and does not reach the snapper.
    if (!answer.HasError() && answer.Value().IsFollowed && _scrollSnapper)
        _scrollSnapper->OnFollowed(*GetNode());
}

void StarsSuggestionProfileCardElement::OnClick_IgnoreSuggestion()
{
    // A second tap during the animation would start the hiding again. Setup turns interaction back
    // on when the card is reused.
    _canvasGroup->IsInteractable = false;
    Services::Need<SuggestionAPI>().AddHideStarSuggestionID(_user.Id);
    if (_scrollSnapper)
        _scrollSnapper->OnHiding(_animationTime);
    _hiding = Tweens::Value(0.f, 1.f, _animationTime, [this](float share) { ShowHiding(share); })
                  ->SetEase(Ease::OutCubic)
                  ->SetOwner(this)
                  ->OnComplete([this] {
                      // The callback is copied first, because after the release the card's fields
                      // may belong to its next use. The release precedes the call, because the row
                      // checks there whether any card is left.
                      auto const onIgnore = _onIgnore;
                      PoolingSystem::Release(this);
                      onIgnore();
                  });
}

// It fades first, and then closes its gap.
void StarsSuggestionProfileCardElement::ShowHiding(float share)
{
    // With the default 490 wide, 0.3 s in all and 0.1 s of fading, share 0.2 gives a width of 392
    // and an alpha of 0.4. From share 1/3 on the alpha is 0, while the width goes on from about
    // 327 to 0.
    _layoutElement->SetMinWidth(_minWidth * (1 - share));
    _canvasGroup->SetAlpha(1 - std::min(1.f, share * _animationTime / _fadeOutTime));
}

void StarsSuggestionProfileCardElement::OnClick_ViewProfile()
{
    // A tap on one's own card does nothing.
    if (_user.Id != SignedInUserId())
        Router::Next("/profile/" + std::to_string(_user.Id));
}

EnumNames const& NamesOf(LayoutFormat)
{
    using enum LayoutFormat;
    // A format added to the enum needs its pair here to have a name.
    static EnumNames const names{{"None", None}, {"ExpandedClubAndFollowers", ExpandedClubAndFollowers},
        {"ExpandedClubAndHandicap", ExpandedClubAndHandicap}};
    return names;
}

MemberTable const& StarsSuggestionProfileCardElement::Members()
{
    static auto const table = MemberTable::Of<StarsSuggestionProfileCardElement>({
        Field<&StarsSuggestionProfileCardElement::_userAvatar>(),
        Field<&StarsSuggestionProfileCardElement::_homeClubName>(),
        Field<&StarsSuggestionProfileCardElement::_figureText>(),
        Field<&StarsSuggestionProfileCardElement::_followButton>(),
        Field<&StarsSuggestionProfileCardElement::_followPlate>(),
        Field<&StarsSuggestionProfileCardElement::_followText>(),
        Field<&StarsSuggestionProfileCardElement::_ignoreButton>(),
        Field<&StarsSuggestionProfileCardElement::_layoutElement>(),
        Field<&StarsSuggestionProfileCardElement::_canvasGroup>(),
        Field<&StarsSuggestionProfileCardElement::_minWidth>(),
        Field<&StarsSuggestionProfileCardElement::_animationTime>(),
        Field<&StarsSuggestionProfileCardElement::_fadeOutTime>(),
        Handler<&StarsSuggestionProfileCardElement::OnClick_FollowUser>(),
        Handler<&StarsSuggestionProfileCardElement::OnClick_IgnoreSuggestion>(),
        Handler<&StarsSuggestionProfileCardElement::OnClick_ViewProfile>(),
    });
    return table;
}

static auto const Registered =
    ComponentType::Add<StarsSuggestionProfileCardElement>("StarsSuggestionProfileCardElement");

}
