#include "Lark/Account/Screens/Profile/ProfileEventCard.h"

#include "Core/Format.h"
#include "Lark/Base/TimeService.h"
#include "Lark/Media/Screens/MediaCacheImage.h"
#include "Lark/Setup/Screens/Competitions/TallisNotices.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Account {

namespace {

std::string LocalDay(DateTime time)
{
    return Texts::Globalization::ToLocalizedDate(TimezoneUtils::ToZone(time, TimezoneUtils::DeviceZone()), "d");
}

void ShowPicture(Media::MediaCacheImage& picture, std::string const& url)
{
    picture.Clear();
    if (!url.empty())
        picture.SetImage(url);
}

}

void ProfileEventCard::Setup(Api::UserEvent const& event)
{
    _event = event;
    _title->SetText(event.Name.empty() ? "Unknown" : Texts::Outside(event.Name));
    _subtitle->SetText(event.Subtitle.empty()
            ? Texts::ScriptLocalization::Find(Format::Text("GameFormat_{0}_Title", event.PrimaryGame)).value_or("")
            : Texts::Outside(event.Subtitle));
    auto const firstDay = LocalDay(event.Date);
    auto const lastDay = LocalDay(event.EndDate);
    _date->SetText(firstDay == lastDay ? firstDay : firstDay + " - " + lastDay);
    _participantsText->SetText(event.MaxPlayerCount == 0
            ? std::to_string(event.PlayerCount)
            : Format::Text("{0}/{1}", event.PlayerCount, event.MaxPlayerCount));
    ShowPicture(*_backgroundImage, event.CoverURL);
    ShowPicture(*_logoImage, event.LogoURL);
}

void ProfileEventCard::OnClick_OpenInfo()
{
    Shell::AppCanvas::Instance()
        ->OpenResourceToView<Setup::TallisGameInfo>("UI/Elements/TallisGameInfo", /*ignoreStatusBarAndSafeArea=*/true)
        ->Setup(_event, _subtitle->Text() + "\n" + _date->Text());
}

MemberTable const& ProfileEventCard::Members()
{
    static auto const table = MemberTable::Of<ProfileEventCard>({
        Field<&ProfileEventCard::_backgroundImage>(),
        Field<&ProfileEventCard::_logoImage>(),
        Field<&ProfileEventCard::_title>(),
        Field<&ProfileEventCard::_subtitle>(),
        Field<&ProfileEventCard::_date>(),
        Field<&ProfileEventCard::_participantsText>(),
        Handler<&ProfileEventCard::OnClick_OpenInfo>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<ProfileEventCard>("ProfileEventCard");

}
