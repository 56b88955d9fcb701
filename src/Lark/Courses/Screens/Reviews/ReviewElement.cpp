#include "Lark/Courses/Screens/Reviews/ReviewElement.h"

#include <ranges>

#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Device/Clock.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Base/TimeService.h"
#include "Lark/Courses/Screens/Reviews/CourseReviewOverlay.h"
#include "Lark/Courses/Services/CountryAPI.h"
#include "Lark/Handicaps/Model/Handicap.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Courses {

using Texts::Globalization::ToLocalizedDate;
using Texts::ScriptLocalization::Get;

void ReviewElement::Setup(CourseReview const& review, std::function<void(int64_t)> onUserOptionsClicked)
{
    _reviewObject = review;
    _onUserOptionsClicked = std::move(onUserOptionsClicked);
    auto const& [author, rating] = _reviewObject;

    _nameText->SetText(author.Name.empty() ? "-" : Texts::Outside(author.Name));
    _avatarImage->Setup(author.AvatarUrl, author.Name, author.Id);
    auto const country = Services::Need<CountryAPI>().CountryById(author.CountryId);
    _flagImage->GetNode()->SetActive(country.has_value());
    _flagImage->Setup(country ? country->CountryCode : "");

    if (_setHcpDateFormat)
        TaskUtils::Forget(SetHcpAndDate());
    else
        _dateText->SetText(GetLocalizedTimeForReview(
            DateTime::FromUnixSeconds(double(rating.CreatedAt)), Device::Clock::Get().UtcNow()));

    if (_stars)
        _stars->SetStarAmount(rating.Overall);
    if (_commentText) {
        _commentText->GetNode()->SetActive(!rating.Comment.empty());
        _commentText->SetText(Texts::Outside(rating.Comment));
    }
    if (_overallRatingNumberText)
        _overallRatingNumberText->SetText(Format::Number(rating.Overall, "0.0"));
    if (_categoryElement)
        _categoryElement->Setup(rating.Ratings, /*showTitle=*/true);
    if (_tagRoot)
        SetTags();
}

void ReviewElement::SetTags()
{
    constexpr int MaxTagCount = 6;
    auto tags = _reviewObject.Review.Chips;
    std::erase_if(tags, [](std::string const& tag) { return !CourseReviewUtils::IsTag(tag); });
    Stage::PoolingSystem::ReleaseChildren(_tagRoot.Get());
    _tagRoot->SetActive(!tags.empty());
    for (auto const& tag : tags | std::views::take(MaxTagCount)) {
        Stage::PoolingExtensions::AddChildren(_tagRoot.Get(), _tagTemplate.Get())
            ->Find("Label")
            ->GetComponent<Stage::Label>()
            ->SetText(Texts::Outside(CourseReviewUtils::TagText(tag)));
    }
}

Task<> ReviewElement::SetHcpAndDate()
{
    auto const createdAt = _reviewObject.Review.CreatedAt;
    auto const localTime =
        TimezoneUtils::ToZone(DateTime::FromUnixSeconds(double(createdAt)), TimezoneUtils::DeviceZone());
    auto const date = createdAt > 0 ? ToLocalizedDate(localTime, "d") : "";
    _dateText->SetText(date);

    _author.Cancel();
    auto const authorId = _reviewObject.Author.Id;
    auto& users = Services::Need<Api::UserAPI>();
    auto user = authorId == Shell::SignedInUserId() ? Shell::SignedInUser() : users.GetByIDNoFetch(authorId);
    if (!user && authorId > 0) {
        auto const fetched = co_await _author.Only(users.GetByID(authorId, /*forceRefresh=*/true));
        user = fetched.HasError() ? nullptr : fetched.Value();
    }
    if (user)
        _dateText->SetText(
            "HCP " + Handicaps::Handicap::HcpToUserString(user->Hcp, "N1") + (date.empty() ? "" : " | " + date));
}

std::string ReviewElement::GetLocalizedTimeForReview(DateTime createdAt, DateTime now)
{
    auto const ago = [](int count, char const* one, char const* many) {
        return Get(count == 1 ? one : many, "", count);
    };
    auto const elapsed = now - createdAt;
    if (elapsed.TotalHours() < 1)
        return Get("JustNow");
    if (elapsed.Days() < 1)
        return ago(elapsed.Hours(), "HourAgo", "HoursAgo");
    if (elapsed.Days() < 7)
        return ago(elapsed.Days(), "DayAgo", "DaysAgo");
    if (elapsed.Days() < 30)
        return ago(elapsed.Days() / 7, "WeekAgo", "WeeksAgo");
    if (createdAt > now.AddMonths(-12))
        return ago(elapsed.Days() / 30, "MonthAgo", "MonthsAgo");
    return ToLocalizedDate(TimezoneUtils::ToZone(createdAt, TimezoneUtils::DeviceZone()), "d");
}

void ReviewElement::OnClick_OpenProfile()
{
    if (_reviewObject.Author.Id != Shell::SignedInUserId())
        Shell::Router::Next(Format::Text("/profile/{0}", _reviewObject.Author.Id));
}

void ReviewElement::OnClick_OpenReview() { CourseReviewOverlay::Show(_reviewObject); }

MemberTable const& ReviewElement::Members()
{
    static auto const table = MemberTable::Of<ReviewElement>({
        Field<&ReviewElement::_nameText>(),
        Field<&ReviewElement::_dateText>(),
        Field<&ReviewElement::_avatarImage>(),
        Field<&ReviewElement::_flagImage>(),
        Field<&ReviewElement::_setHcpDateFormat>(),
        Field<&ReviewElement::_stars>().Optional(),
        Field<&ReviewElement::_commentText>().Optional(),
        Field<&ReviewElement::_overallRatingNumberText>().Optional(),
        Field<&ReviewElement::_categoryElement>().Optional(),
        Field<&ReviewElement::_tagRoot>().Optional(),
        Field<&ReviewElement::_tagTemplate>().Optional(),
        Handler<&ReviewElement::OnClick_OpenProfile>(),
        Handler<&ReviewElement::OnClick_OpenReview>(),
        Handler<&ReviewElement::OnClick_OpenOptionsOverlay>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<ReviewElement>("ReviewElement");

}
