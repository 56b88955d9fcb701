/*
 * Opens from a route that names an achievement type and a level, loads that achievement for the
 * signed-in user and draws it in an AchievementElement. Load checks and fetches, and Open turns
 * its result into the content or the failed state. Both buttons go through Capture, which dresses
 * the picture for its destination, takes it and restores the screen. Sharing passes the picture
 * straight to the sharing service, while posting leaves it in the memory cache for the page it
 * then opens. _type and _level are kept from the load so that both buttons can say what is being
 * shared.
 */
#include "Core/Error.h"
#include "Core/Format.h"
#include "Core/Task.h"
#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Lark/Achievements/Model/Achievement.h"
#include "Lark/Achievements/Screens/AchievementScreens.h"
#include "Lark/Achievements/Screens/Share/AchievementElement.h"
#include "Lark/Achievements/Services/AchievementsAPI.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Lists/PageState.h"
#include "Lark/Media/Model/MediaData.h"
#include "Lark/Media/Screens/MediaViewBridge.h"
#include "Lark/Media/Screens/Share/NodeCapture.h"
#include "Lark/Media/Services/SharingService.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Model/Post.h"
#include "Lark/Social/Model/PostSource.h"
#include "Lark/Social/Screens/Posts/PostUtils.h"
#include "Lark/Storage/MemoryCache.h"
#include "Stage/Drawing/Graphic.h"
#include "Stage/Drawing/Image.h"
#include "Stage/LatestLoad.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Achievements {

using namespace Stage;
using Shell::Router;

// Turns a level of one of the golfer's own achievements into a picture, for the share sheet or for a post.
class AchievementShareView final : public Shell::ViewBase {
public:
    static MemberTable const& Members();

private:
    // Open takes the context by value because it is a coroutine: a reference could dangle once
    // this call returns while the load is still waiting.
    void OnOpen(Shell::ViewContext const& context, bool) override { TaskUtils::Forget(Open(context)); }
    Task<> Open(Shell::ViewContext context);
    Task<ErrorPtr> Load(Shell::ViewContext context);
    TexturePtr Capture(Node& area);
    Task<> OnClick_Share();
    void OnClick_PostToFeed();
    void OnClick_Back() { Router::PreviousOrDefault(); }

    Handle<AchievementElement> _achievementElement;
    Handle<Node> _screenshotArea;
    Handle<Node> _screenshotAreaForPost; // Around the picture. Its frame shows only in the capture.
    Handle<Graphic> _postFrame;
    Handle<Controls::PageState> _state;

    AchievementType _type{};
    int _level = 0;
    LatestLoad _load{this};
};

// Failures from bad parameters, the request or a missing level all arrive here as one error, which
// is logged and shown in place of the content.
Task<> AchievementShareView::Open(Shell::ViewContext context)
{
    _state->ShowLoading();
    auto const error = co_await Load(std::move(context));
    if (!error) {
        _state->ShowContent();
        co_return;
    }
    Analytics::LogError(error);
    _state->ShowFailed(error);
}

// Both parameters are parsed before the request, so a malformed route fails without asking the
// server. A level of "abc" ends with "abc is not a number.", while a well-formed level that does
// not exist passes here and is refused by the element's Setup at the end.
Task<ErrorPtr> AchievementShareView::Load(Shell::ViewContext context)
{
    auto const levelText = context.GetParamOrDefault("level");
    auto const level = Text::ParseInt(levelText);
    if (!level)
        co_return Error::InvalidParameters()->SetMessage(levelText + " is not a number.");
    auto const typeText = context.GetParamOrDefault("achievementtype");
    auto const type = ParseAchievementType(typeText);
    if (!type)
        co_return Error::InvalidParameters()->SetMessage(
            Format::Text("No achievement found for achievementType {0}", typeText));
    auto const achievement =
        co_await _load.Only(Services::Need<AchievementsAPI>().GetUserAchievement(*type, Shell::SignedInUserId()));
    if (achievement.HasError())
        co_return achievement.Error();
    // Stored once the achievement has arrived, because the button handlers read these two fields
    // and not the route.
    _type = *type;
    _level = *level;
    co_return _achievementElement->Setup(achievement.Value(), _level);
}

// Null after a failure, of which the golfer has been told.
TexturePtr AchievementShareView::Capture(Node& area)
{
    // The area is recognised by its address, so callers must pass the node held by one of the two
    // handles. Any other node is treated as the plain share area.
    bool const isForPost = &area == _screenshotAreaForPost.Get();
    _postFrame->SetEnabled(isForPost);
    // A post gets the frame and rounded corners. The share sheet gets neither: the frame stays off
    // and the mask is lifted for the capture.
    _achievementElement->SetMask(isForPost);
    auto const picture = Media::CaptureNode(area);
    // The normal look, frame off and mask on, comes back before the result is checked, so a failed
    // capture does not leave the screen altered.
    _postFrame->SetEnabled(false);
    _achievementElement->SetMask(true);
    if (!picture)
        ShowAndReport(
            Error::MediaInvalid()->SetMessage("Screenshot failed for achievement share"), "AchievementShareView: ");
    return picture;
}

Task<> AchievementShareView::OnClick_Share()
{
    auto const picture = Capture(*_screenshotArea);
    if (!picture)
        co_return;
    // Logged after a successful capture but before the share call, so the event counts attempts to
    // share, not completed shares.
    Analytics::Log("ShareAchievement", {{"type", EnumText(_type)}, {"level", _level}});
    Media::SharingService::ShareOptions const options{
        .Images = {picture}, .OverrideShareType = "achievement", .FileName = "Achievement"};
    auto const sharing = Media::SharingService::Share("", "share_achievement", options);
    co_await sharing;
}

// The route below carries just the post source. The picture and what it shows travel through the
// memory cache, so the entries must be in place before the router moves on.
void AchievementShareView::OnClick_PostToFeed()
{
    namespace MemoryCache = Storage::MemoryCache;
    auto const picture = Capture(*_screenshotAreaForPost);
    if (!picture)
        return;
    // The level goes in as the numeric target and the achievement type as text beside it. Together
    // they identify what the post is about.
    MemoryCache::Set(Social::PostUtils::PostActionKey,
        Social::PostAction{
            .Target = _level, .Type = Social::PostActionTypes::ShareAchievement, .CustomTarget = EnumText(_type)});
    MemoryCache::Set(Media::MediaViewBridge::FeedPostMediaTextureKey, picture);
    MemoryCache::Set(Media::MediaViewBridge::FeedPostMediaTypeKey, Media::MediaType::Image);
    MemoryCache::Set(Media::MediaViewBridge::FeedPostMediaPathKey, "");
    Router::Next(Format::Text("/writepost/{0}/true", EnumText(Social::PostSource::SocialFeed)));
}

MemberTable const& AchievementShareView::Members()
{
    static auto const table = MemberTable::Of<AchievementShareView, ViewBase>({
        Field<&AchievementShareView::_achievementElement>(),
        Field<&AchievementShareView::_screenshotArea>(),
        Field<&AchievementShareView::_screenshotAreaForPost>(),
        Field<&AchievementShareView::_postFrame>(),
        Field<&AchievementShareView::_state>(),
        Handler<&AchievementShareView::OnClick_Share>(),
        Handler<&AchievementShareView::OnClick_PostToFeed>(),
        Handler<&AchievementShareView::OnClick_Back>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<AchievementShareView>("AchievementShareView");

}
