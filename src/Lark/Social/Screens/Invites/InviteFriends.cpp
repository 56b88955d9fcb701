/*
 * Lets the user invite friends from a button and from a card on the home page that can be closed
 * for good. The button attaches itself to the Button on its own node when created and shares text
 * taken from the settings. The card keeps its dismissal in the device's preferences, which Load
 * reads to show or hide it. Closing writes that key first and animates afterwards, and _closing
 * tells Load to leave the card alone meanwhile.
 */
#include <cstdint>
#include <string>

#include "Core/TaskUtils.h"
#include "Device/Preferences.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Layout/IHomeWidget.h"
#include "Lark/Media/Services/SharingService.h"
#include "Lark/Settings/AppSettingsService.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Component.h"
#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Tween.h"
#include "Stage/TweenSlot.h"

namespace Lark::Social {

using namespace Stage;
using Texts::ScriptLocalization::Get;

// Makes the button on its node share a link to Lark.
class InviteFriendsButton final : public Component {
public:
    static MemberTable const& Members();

private:
    void OnCreate() override { GetComponent<Button>()->OnClick.Add(this, &InviteFriendsButton::Share); }

    void Share()
    {
        // Looked up at each click, so a changed setting reaches a button that already exists.
        auto const text = Services::Need<Settings::AppSettingsService>().GetString(
            "InviteFriendsShareText", Services::Need<AppConfig>().LinkSettings.ProductSite);
        TaskUtils::Forget(
            Media::SharingService::Share(text, "invite_friends", {.Subject = Get("InviteFriends_EmailSubject")}));
        // The share isn't awaited, so this counts attempts, finished or not.
        Analytics::Log("InviteFriendsShare", {{"Source", _eventSource}});
    }

    std::string _eventSource = "Unspecified"; // Where the button is, for analytics.
};

// The invitation on the home page. Once closed, it never shows on this device again.
class InviteFriendsWidget final : public Component, public Controls::IHomeWidget {
public:
    static MemberTable const& Members();

    void Load(int64_t /*userId*/, bool /*forceRefresh*/) override
    {
        // The key is already stored while the card is closing, so without this test a reload would
        // hide it in the middle of the animation.
        if (!_closing.IsActive())
            GetNode()->SetActive(!Device::Preferences::Get().HasKey(IsDismissedKey));
    }

private:
    static constexpr char IsDismissedKey[] = "InviteFriendsWidget_Dismissed";

    void OnClick_Close()
    {
        Analytics::Log("InviteFriendsWidget_Hide");
        // Stored and saved before the animation starts, so the choice holds even if the app ends
        // before it is over.
        Device::Preferences::Get().SetInt(IsDismissedKey, 1);
        Device::Preferences::Get().Save();
        // Keeps a second click from starting the closing again.
        _contentFadeGroup->IsInteractable = false;
        auto const fade = Tweens::Value(1.f, 0.f, _animationDuration, [this](float progress) {
            _contentFadeGroup->SetAlpha(progress);
            // Goes from 1 down to _targetScale: with 0.8, halfway gives 0.8 + 0.2 * 0.5 = 0.9.
            _contentFadeGroup->GetNode()->SetLocalScale(_targetScale + (1 - _targetScale) * progress);
        });
        // Runs after the fade, when the content is invisible, and gives back its room on the page.
        auto const shrink = Tweens::Value(GetNode()->Height(), 0.f, _animationDuration,
            [this](float height) { _layoutElement->SetGiven(1, height); });
        _closing = Tweens::NewSequence()
                       ->Append(fade->SetEase(Ease::OutCubic))
                       ->Append(shrink->SetEase(Ease::OutCubic))
                       ->SetOwner(this)
                       ->OnComplete([this] { GetNode()->SetActive(false); });
    }

    Handle<LayoutElement> _layoutElement;
    Handle<CanvasGroup> _contentFadeGroup;
    float _animationDuration = 0.24f;
    float _targetScale = 0.8f;
    TweenSlot _closing;
};

MemberTable const& InviteFriendsButton::Members()
{
    static auto const table = MemberTable::Of<InviteFriendsButton>({
        Field<&InviteFriendsButton::_eventSource>(),
    });
    return table;
}

MemberTable const& InviteFriendsWidget::Members()
{
    static auto const table = MemberTable::Of<InviteFriendsWidget>({
        Field<&InviteFriendsWidget::_layoutElement>(),
        Field<&InviteFriendsWidget::_contentFadeGroup>(),
        Field<&InviteFriendsWidget::_animationDuration>(),
        Field<&InviteFriendsWidget::_targetScale>(),
        Handler<&InviteFriendsWidget::OnClick_Close>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<InviteFriendsButton>("InviteFriendsButton"),
    ComponentType::Add<InviteFriendsWidget>("InviteFriendsWidget"),
};

}
