/*
 * Fills the profile card and chooses its greeting. Setup takes the user and SetExtraData the
 * friend count, which may come later; as Setup clears the count when the user changes, the extras
 * must follow it. A greeting is chosen when another user appears. Its term and expiry are stored
 * in AppData, so that the same one can be shown until it runs out, and the time of the last visit
 * stored there tells how long the user was away.
 */
#include "Lark/Home/Screens/LandingPageProfileWidget.h"

#include <random>

#include "Core/CollectionExtensions.h"
#include "Core/Text.h"
#include "Device/Clock.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Handicaps/Model/Handicap.h"
#include "Lark/Media/Screens/MediaCacheImage.h"
#include "Lark/Media/Screens/Qr/UserQRCodeOverlay.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Social/Screens/FriendAvatarList.h"
#include "Lark/Storage/AppData.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Home {

using namespace Stage;
using Shell::Router;
using Texts::ScriptLocalization::Get;

namespace {

constexpr char LastSeenKey[] = "LastSeen";
constexpr char GreetingExpirationTimeKey[] = "GreetingExpirationTime";
constexpr char LastGreetingKey[] = "LastGreetingKey";

constexpr int MorningStartTime = 5; // Hours.
constexpr int MorningEndTime = 10;
constexpr int EveningStartTime = 20;

// Lower bounds of the absences, in days. The lists are named by roughly where their range ends: 5
// to under 15 days uses _away14Keys, under 31 _away30Keys, under 180 _away180Keys, and from 180 on
// _awayMoreThan180Keys.
constexpr int FiveDays = 5;
constexpr int TwoWeeksInDays = 15;
constexpr int OneMonthInDays = 31;
constexpr int SixMonthsInDays = 180;

}

void LandingPageProfileWidget::Setup(Api::UserObjectPtr const& user)
{
    if (!user) {
        ClearUI();
        return;
    }
    // Only another user clears the card and gets a greeting. A refresh of the same one updates the
    // fields in place, without flicker or a new greeting. The comparison needs the old _user, so
    // it is replaced afterwards.
    if (!_user || _user->UserId != user->UserId) {
        ClearUI();
        SetWelcomeText(user->RegisterDate);
    }
    _user = user;
    _avatar->Setup(user);
    _friendAvatarList->PopulateWithFriends(user->UserId, /*requiredAmount=*/1, /*repopulate=*/false);
    if (user->HasCoverImg)
        _cover->SetImage(user->CoverImgUrl);
    else
        _cover->Clear();
    // A blank first name falls back to the last name.
    _nameObject->SetText(Texts::Outside(Text::IsBlank(user->FirstName()) ? user->LastName() : user->FirstName()));
    _hcp->SetText(Handicaps::Handicap::HcpToUserString(user->Hcp, "N1"));
}

void LandingPageProfileWidget::ClearUI()
{
    // Forgetting the user makes the next Setup treat whoever comes as new.
    _user.reset();
    _avatar->Clear();
    _friendAvatarList->Hide();
    _cover->Clear();
    _nameObject->SetText("");
    _hcp->SetText("");
    // Until SetExtraData brings the count, the card shows a dash in place of a number rather than
    // saying that there are no friends.
    _friendsCount->SetText("-");
    SceneNodeExtensions::SetActiveIfNeeded(_hasFriendsElement, true);
    SceneNodeExtensions::SetActiveIfNeeded(_noFriendsElement, false);
}

void LandingPageProfileWidget::SetExtraData(Api::UserExtraProperties const& props)
{
    auto const count = props.FriendsCount;
    _friendsCount->SetText(count == 1 ? Get("Home_OneFriend") : Get("Home_Friends", "{0} friends", count));
    // One of the two shows at a time: the first from one friend on, the second at 0.
    SceneNodeExtensions::SetActiveIfNeeded(_hasFriendsElement, count > 0);
    SceneNodeExtensions::SetActiveIfNeeded(_noFriendsElement, count < 1);
}

void LandingPageProfileWidget::Reset() { ClearUI(); }

void LandingPageProfileWidget::SetWelcomeText(DateTime userCreated)
{
    auto& data = Services::Need<Storage::AppData>();
    auto const now = Device::Clock::Get().LocalNow();
    // An account less than a day old goes before all else, even a stored greeting that still
    // holds. Returning here also leaves the last visit unwritten.
    if (userCreated > now.AddDays(-1)) {
        SetInfoText(_newUserKeys, now.AddDays(1));
        return;
    }
    // Read before it is renewed at the end, or each absence would be zero.
    auto const lastSeen = data.Get<DateTime>(LastSeenKey);
    auto const isAwayFor = [&](int days) { return lastSeen <= now.AddDays(-days); };
    auto const today = now - now.TimeOfDay();
    // A greeting that still holds wins, then a long absence, then the hour. Absences are tested
    // from the longest down: 20 days fails 180 and 31 but passes 15, so _away30Keys is used.
    // Morning greetings end at 10:00 and evening ones at midnight; a basic one chosen at 19:50
    // lasts until 20:20, which delays the evening one. Hours before 5 count as neither.
    if (data.Get<DateTime>(GreetingExpirationTimeKey) >= now)
        SetInfoText(data.Get<std::string>(LastGreetingKey));
    else if (lastSeen != DateTime() && isAwayFor(FiveDays))
        SetInfoText(isAwayFor(SixMonthsInDays) ? _awayMoreThan180Keys
                : isAwayFor(OneMonthInDays)    ? _away180Keys
                : isAwayFor(TwoWeeksInDays)    ? _away30Keys
                                               : _away14Keys,
            now.AddHours(1));
    else if (now.Hour() >= MorningStartTime && now.Hour() < MorningEndTime)
        SetInfoText(_morningKeys, today.AddHours(MorningEndTime));
    else if (now.Hour() >= EveningStartTime)
        SetInfoText(_eveningKeys, today.AddDays(1));
    else
        SetInfoText(_basicGreetingKeys, now.AddMinutes(30));
    // Written at most once an hour. A time in the future, as after the clock was set back, is
    // replaced at once, and so is the empty time of a first visit.
    if (lastSeen <= now.AddHours(-1) || lastSeen > now) // Absence counts in days, and a write waits for the disk.
        data.Set(LastSeenKey, now);
}

void LandingPageProfileWidget::SetInfoText(std::string const& key) { _infoObject->SetTerm(key); }

void LandingPageProfileWidget::SetInfoText(std::vector<std::string> const& keys, DateTime expirationTime)
{
    // Without terms the former text stays. The range below also needs this, as 0 - 1 would wrap to
    // a huge index.
    if (keys.empty())
        return;
    // Both bounds are included, hence the size less one.
    std::uniform_int_distribution<size_t> any(0, keys.size() - 1);
    auto const& key = keys[any(CollectionExtensions::RandomNumbers())];
    auto& data = Services::Need<Storage::AppData>();
    // Term and expiry belong together: SetWelcomeText shows this term again while the expiry lies
    // ahead. The term is kept rather than its text, which depends on the language.
    data.Set(LastGreetingKey, key);
    data.Set(GreetingExpirationTimeKey, expirationTime);
    SetInfoText(key);
}

void LandingPageProfileWidget::OnClick_Friends()
{
    // The route needs the user's ID, so a cleared card does nothing.
    if (!_user)
        return;
    Analytics::Log("FriendsButton", {{"source", "LandingPageProfileWidget"}});
    Router::Next("/profile/" + std::to_string(_user->UserId) + "/community/full/friends");
}

void LandingPageProfileWidget::OnClick_Search()
{
    Analytics::Log("FindUsersButton", {{"source", "LandingPageProfileWidget"}});
    Router::Next("/findusers", /*ignoreIfAlreadyOpen=*/true);
}

void LandingPageProfileWidget::OnClick_OpenQRCode() { Media::UserQRCodeOverlay::Show(); }

MemberTable const& LandingPageProfileWidget::Members()
{
    static auto const table = MemberTable::Of<LandingPageProfileWidget>({
        Field<&LandingPageProfileWidget::_avatar>(),
        Field<&LandingPageProfileWidget::_cover>(),
        Field<&LandingPageProfileWidget::_nameObject>(),
        Field<&LandingPageProfileWidget::_infoObject>(),
        Field<&LandingPageProfileWidget::_friendsCount>(),
        Field<&LandingPageProfileWidget::_friendAvatarList>(),
        Field<&LandingPageProfileWidget::_hcp>(),
        Field<&LandingPageProfileWidget::_hasFriendsElement>(),
        Field<&LandingPageProfileWidget::_noFriendsElement>(),
        Field<&LandingPageProfileWidget::_newUserKeys>(),
        Field<&LandingPageProfileWidget::_away14Keys>(),
        Field<&LandingPageProfileWidget::_away30Keys>(),
        Field<&LandingPageProfileWidget::_away180Keys>(),
        Field<&LandingPageProfileWidget::_awayMoreThan180Keys>(),
        Field<&LandingPageProfileWidget::_morningKeys>(),
        Field<&LandingPageProfileWidget::_eveningKeys>(),
        Field<&LandingPageProfileWidget::_basicGreetingKeys>(),
        Handler<&LandingPageProfileWidget::OnClick_Friends>(),
        Handler<&LandingPageProfileWidget::OnClick_Search>(),
        Handler<&LandingPageProfileWidget::OnClick_OpenQRCode>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<LandingPageProfileWidget>("LandingPageProfileWidget");

}
