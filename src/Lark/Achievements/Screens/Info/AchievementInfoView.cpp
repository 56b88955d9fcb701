/*
 * Shows one achievement, either with a page for each level or, when the signed-in golfer has a
 * level to collect, with that badge alone. OnOpen checks the parameters and starts Load, which
 * stores the achievement and has RefreshAchievement build the badges, while UpdateFields fills
 * texts, buttons and bar for the shown level. Collecting leads from the server's answer through
 * the badge's animation to OnCompleteCollectAnimation, which builds the pages again. Loading,
 * collecting and the delay after it all run through _load, which the closing animation cancels.
 */
#include <algorithm>
#include <cstdint>
#include <vector>

#include "Core/Format.h"
#include "Core/QueryUtils.h"
#include "Core/ScopeGuard.h"
#include "Core/StringExtensions.h"
#include "Core/Task.h"
#include "Core/TaskUtils.h"
#include "Lark/Achievements/Model/Achievement.h"
#include "Lark/Achievements/Model/AchievementsData.h"
#include "Lark/Achievements/Screens/AchievementScreens.h"
#include "Lark/Achievements/Screens/Effects/AchievementsProgressionBar.h"
#include "Lark/Achievements/Screens/Effects/UiParticles.h"
#include "Lark/Achievements/Screens/Info/AchievementIconElement.h"
#include "Lark/Achievements/Screens/Info/AchievementInfoViewEnlarged.h"
#include "Lark/Achievements/Services/AchievementsAPI.h"
#include "Lark/Base/Services.h"
#include "Lark/Base/TimeService.h"
#include "Lark/Controls/Lists/FailedPage.h"
#include "Lark/Controls/Tabs/UIPagingComponent.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/Globalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Effects/UIGradient.h"
#include "Stage/LatestLoad.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"
#include "Stage/Tween.h"
#include "Stage/TweenSlot.h"

namespace Lark::Achievements {

using namespace Stage;
using Shell::Router;

// One achievement of a golfer, level by level. Here a new level is collected.
class AchievementInfoView final : public Shell::ViewBase {
public:
    static MemberTable const& Members();

private:
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override;
    void OnClose(bool isRoutingBack) override;
    Task<> Load(AchievementType type);
    void RefreshAchievement(bool fromStart);
    void CreateAchievementIcon(AchievementLevel const& level);
    void UpdateFields(AchievementLevel const& level, bool fromStart);
    Task<> OnCompleteCollectAnimation();
    void OnChipClicked(int index);
    bool IsCurrentUser() const { return _userId == Shell::SignedInUserId(); }
    void OnLevelChanged();
    Task<> OnCollectClicked();
    void OnShareClicked();
    void OnViewRoundClicked();
    void PlayClosingAnimation();

    Handle<CanvasGroup> _canvasGroup;
    Handle<Button> _previousButton;
    Handle<Label> _headerText;
    Handle<Label> _levelText;
    Handle<Label> _titleText;
    Handle<Label> _descriptionText;
    Handle<Label> _annotationText;
    Handle<Node> _playButton;
    Handle<Node> _collectButton;
    Handle<Node> _shareButton;
    Handle<Node> _viewRoundButton;
    Handle<Node> _pagingIndicatorsContainer;
    Handle<AchievementsProgressionBar> _progressBar;
    Handle<Controls::UIPagingComponent> _pagingComponent;
    Handle<Node> _pagingContainer;
    Handle<AchievementIconElement> _iconElement;
    Handle<UIGradient> _background;
    Handle<UiParticles> _dustParticle;
    Handle<AchievementInfoViewEnlarged> _achievementInfoViewEnlarged;
    Handle<Node> _spinner;
    float _closingAnimationDuration = 0.5f;
    float _openingAnimationDuration = 0.5f;
    float _afterCollectAnimationDelay = 1;

    // In page order. They go back to the pool on every rebuild and on closing.
    std::vector<Handle<AchievementIconElement>> _achievementIconElements;
    Achievement _achievement;
    // A copy, so it stays valid when _achievement is replaced. Sharing, enlarging and viewing the
    // round act on it.
    AchievementLevel _shownLevel;
    // The golfer whose achievement is shown, who need not be the one signed in.
    int64_t _userId = 0;
    bool _isPaged = false; // Page i shows level i. Otherwise there is only the level to collect.
    TweenSlot _fade;
    LatestLoad _load{this};
};

void AchievementInfoView::OnOpen(Shell::ViewContext const& context, bool)
{
    auto const type = ParseAchievementType(context.GetParamOrDefault("achievementtype"));
    _userId = StringExtensions::AsLong(context.GetParamOrDefault("userid"));
    // Without a known type and a positive user id there is nothing to request, so the view goes
    // back before a load starts.
    if (AreAchievementsDisabled() || !type || _userId < 1) {
        Router::PreviousOrDefault();
        return;
    }
    // PlayClosingAnimation switches the button off, so it has to be switched on for the next
    // opening.
    _previousButton->SetInteractable(true);
    _achievementInfoViewEnlarged->Hide();
    TaskUtils::Forget(Load(*type));
}

void AchievementInfoView::OnClose(bool)
{
    _fade.Kill();
    _dustParticle->Clear();
    _isPaged = false;
    PoolingSystem::Release(_achievementIconElements, /*clearList=*/true);
}

Task<> AchievementInfoView::Load(AchievementType type)
{
    // Hidden until the answer is there, so nothing of an achievement shown before can be seen.
    _canvasGroup->GetNode()->SetActive(false);
    _spinner->SetActive(true);
    // Runs on every way out of the coroutine, so the failure branch needs no code of its own for
    // the spinner.
    ScopeGuard const hideSpinner(this, [this] { _spinner->SetActive(false); });
    auto const achievement = co_await _load.Only(Services::Need<AchievementsAPI>().GetUserAchievement(type, _userId));
    if (achievement.HasError()) {
        Controls::FailedPage::Cover(*this, achievement.Error());
        co_return;
    }
    _achievement = achievement.Value();
    ShowGradient(*_background, _achievement.Category);
    _titleText->SetText(_achievement.GetLocalizedTitle());
    auto const color = AchievementsData::Packaged().GetCategoryTextColor(_achievement.Category);
    _levelText->SetColor(color);
    _annotationText->SetColor(color);
    // Nothing is awaited between here and the alpha of 0 below, so the content does not appear in
    // full before it fades in.
    _canvasGroup->GetNode()->SetActive(true);
    RefreshAchievement(/*fromStart=*/true);
    _canvasGroup->SetAlpha(0);
    _fade = Tweens::Fade(_canvasGroup.Get(), 1, _openingAnimationDuration)->SetEase(Ease::InCubic);
}

void AchievementInfoView::RefreshAchievement(bool fromStart)
{
    // Makes OnLevelChanged ignore page changes while the badges are being replaced.
    _isPaged = false;
    PoolingSystem::Release(_achievementIconElements, /*clearList=*/true);
    // Only the golfer's own levels can be collected here. For anyone else this is null and the
    // pages are shown.
    auto const uncollected = IsCurrentUser() ? _achievement.TryGetHighestUncollectedLevel() : nullptr;
    if (uncollected) {
        CreateAchievementIcon(*uncollected);
    } else {
        // Stops at the first locked level. With two of five levels unlocked, the owner gets three
        // badges and other golfers see two.
        for (auto const& level : _achievement.Levels) {
            if (level.IsUnlocked() || IsCurrentUser()) // Golfers also see their own next level.
                CreateAchievementIcon(level);
            if (!level.IsUnlocked())
                break;
        }
    }
    int const count = int(_achievementIconElements.size());
    // Starts at the highest unlocked level, within the badges at hand. A lone badge to collect is
    // page 0 whatever its level is, and the inner max keeps the range valid when there are no
    // badges.
    int const page = std::clamp(_achievement.GetHighestUnlockedLevelIndex(), 0, std::max(count - 1, 0));
    for (int index = 0; auto const& icon : _achievementIconElements) {
        icon->TuneShine(count);
        // The neighbours slide in from their own side, while the badge of the current page stays
        // in place.
        if (index != page && IsCurrentUser())
            icon->AnimateIn(/*fromLeft=*/index < page);
        ++index;
    }
    // The paging has to know the new badges before one of them can be chosen as its page.
    _pagingComponent->RefreshPageCount();
    _pagingComponent->SetPage(page);
    _pagingIndicatorsContainer->SetActive(count > 1);
    // Set only after the page, so that a change reported by SetPage is ignored. The fields are
    // filled directly below.
    _isPaged = !uncollected;
    // The page is an index into the levels only when these are shown from the first on, so a level
    // to collect is passed by itself.
    UpdateFields(uncollected ? *uncollected : _achievement.Levels[std::size_t(page)], fromStart);
}

void AchievementInfoView::CreateAchievementIcon(AchievementLevel const& level)
{
    _achievementIconElements.push_back(AddCopy(_pagingContainer, _iconElement));
    _achievementIconElements.back()->Setup(
        _achievement, level, IsCurrentUser(), [this](int index) { OnChipClicked(index); });
}

void AchievementInfoView::UpdateFields(AchievementLevel const& level, bool fromStart)
{
    _shownLevel = level;
    // Nothing is left to do at this level. For another golfer that holds even if the level is not
    // collected.
    bool const isDone = !IsCurrentUser() || level.IsCollected();
    // A level without a date gets a default here, which the next line keeps out of the header.
    auto const unlockedAt = TimezoneUtils::ToZone(level.UnlockedAt.value_or(DateTime()), TimezoneUtils::DeviceZone());
    _headerText->SetText(isDone && level.UnlockedAt ? Texts::Globalization::ToLocalizedDate(unlockedAt, "d") : "");
    _levelText->SetText(_achievement.GetLocalizedLevel(level.Level));
    _descriptionText->SetText(_achievement.GetLocalizedDescription(&level));
    _annotationText->SetText(level.GetLocalizedRarity());
    _annotationText->GetNode()->SetActive(isDone);
    _shareButton->SetActive(isDone && IsCurrentUser());
    _viewRoundButton->SetActive(isDone && !level.Context.RoundId.empty());
    // The owner sees exactly one of three buttons: play for a locked level, collect for an
    // unlocked one, share for a collected one. Other golfers see none of them.
    _playButton->SetActive(!isDone && !level.IsUnlocked());
    _collectButton->SetActive(!isDone && level.IsUnlocked());

    auto const& data = AchievementsData::Packaged();
    // The bar is only for the owner's open levels, and only where the achievement counts progress.
    if (isDone || data.GetProgressType(_achievement.Type) != AchievementProgressType::Progression)
        return _progressBar->Hide();
    bool const isDescending = data.GetProgressionOrder(_achievement.Type) == AchievementProgressionOrder::Descending;
    // When the view opens, the bar waits until the content has faded in. Later changes fill it
    // without delay.
    _progressBar->Show(level.Progress, level.Target, isDescending, fromStart ? _openingAnimationDuration : 0);
}

void AchievementInfoView::OnLevelChanged()
{
    int const newPage = _pagingComponent->CurrentPage;
    // With a lone badge to collect, page 0 would be mistaken for the first level.
    if (!_isPaged || newPage >= std::ssize(_achievement.Levels))
        return;
    // Coming back to the level already shown must not fill the bar again.
    if (auto const& level = _achievement.Levels[std::size_t(newPage)]; level.Level != _shownLevel.Level)
        UpdateFields(level, /*fromStart=*/false);
}

// The badge turns only once the server has agreed.
Task<> AchievementInfoView::OnCollectClicked()
{
    auto const collected =
        co_await _load.Only(Services::Need<AchievementsAPI>().CollectAchievement(_achievement, _userId));
    // The button has not been touched yet, so the golfer can try again after a failure.
    if (collected.HasError()) {
        ShowAndReport(collected.Error(), "AchievementInfoView::OnCollectClicked: ");
        co_return;
    }
    // An answer without levels would leave nothing to show, so the loaded achievement is kept
    // then.
    if (!collected.Value().Levels.empty())
        _achievement = collected.Value();
    // Hidden at once, so collecting cannot be started again while the badge turns.
    _collectButton->SetActive(false);
    // A level to collect is shown alone, so the first badge is the right one.
    _achievementIconElements.front()->PlayAnimation([this] { TaskUtils::Forget(OnCompleteCollectAnimation()); });
}

Task<> AchievementInfoView::OnCompleteCollectAnimation()
{
    _dustParticle->Play();
    // The texts change to the collected level at once, though its badge stays alone until the
    // delay is over.
    UpdateFields(*_achievement.GetHighestCollectedLevel(), /*fromStart=*/false);
    // Leaves time for the dust before the other levels slide in. As the delay runs through _load,
    // closing the view can cancel it.
    co_await _load.Only(TaskUtils::SafeDelay(TimeSpan::FromSeconds(_afterCollectAnimationDelay)));
    RefreshAchievement(/*fromStart=*/false);
}

void AchievementInfoView::OnChipClicked(int index)
{
    // Only the badge of the current page can be enlarged, and one's own only once it is collected.
    // A lone badge to collect does not react.
    if (!_isPaged || index != _pagingComponent->CurrentPage || (IsCurrentUser() && !_shownLevel.IsCollected()))
        return;
    auto const place = _pagingContainer->Parent();
    float const size = _pagingContainer->Height();
    // Starts from the middle of the paging area, in world coordinates because the enlarged view
    // places itself elsewhere. The size is a square as high as the badges' container.
    _achievementInfoViewEnlarged->Show(AchievementsData::Packaged().GetSprite(_achievement.Type, _shownLevel.Level),
        place->ToWorld(place->LocalRect().Center()), {size, size});
}

void AchievementInfoView::OnShareClicked()
{
    Router::Next(Format::Text("/achievementshare/{0}/{1}", EnumText(_achievement.Type), _shownLevel.Level));
}

void AchievementInfoView::OnViewRoundClicked()
{
    // The round's id becomes a segment of the route, so characters such as a slash have to be
    // encoded.
    Router::Next(
        Format::Text("/roundsummaryview/{0}/{1}", QueryUtils::UrlEncode(_shownLevel.Context.RoundId), _userId));
}

void AchievementInfoView::PlayClosingAnimation()
{
    // Keeps a second press from starting the closing again during the fade.
    _previousButton->SetInteractable(false);
    // An answer that comes late must not change the content while it fades out.
    _load.Cancel();
    // The route changes only when the fade is complete, as the view would otherwise be gone before
    // it was seen.
    _fade = Tweens::Fade(_canvasGroup.Get(), 0, _closingAnimationDuration)->SetEase(Ease::OutCubic)->OnComplete([] {
        Router::PreviousOrDefault();
    });
}

MemberTable const& AchievementInfoView::Members()
{
    // Nothing in this class calls the handlers at the end of the table. They are reached by way of
    // it, so a new one has to be listed here too.
    static auto const table = MemberTable::Of<AchievementInfoView, ViewBase>({
        Field<&AchievementInfoView::_canvasGroup>(),
        Field<&AchievementInfoView::_previousButton>(),
        Field<&AchievementInfoView::_headerText>(),
        Field<&AchievementInfoView::_levelText>(),
        Field<&AchievementInfoView::_titleText>(),
        Field<&AchievementInfoView::_descriptionText>(),
        Field<&AchievementInfoView::_annotationText>(),
        Field<&AchievementInfoView::_playButton>(),
        Field<&AchievementInfoView::_collectButton>(),
        Field<&AchievementInfoView::_shareButton>(),
        Field<&AchievementInfoView::_viewRoundButton>(),
        Field<&AchievementInfoView::_pagingIndicatorsContainer>(),
        Field<&AchievementInfoView::_progressBar>(),
        Field<&AchievementInfoView::_pagingComponent>(),
        Field<&AchievementInfoView::_pagingContainer>(),
        Field<&AchievementInfoView::_iconElement>(),
        Field<&AchievementInfoView::_background>(),
        Field<&AchievementInfoView::_dustParticle>(),
        Field<&AchievementInfoView::_achievementInfoViewEnlarged>(),
        Field<&AchievementInfoView::_spinner>(),
        Field<&AchievementInfoView::_closingAnimationDuration>(),
        Field<&AchievementInfoView::_openingAnimationDuration>(),
        Field<&AchievementInfoView::_afterCollectAnimationDelay>(),
        Handler<&AchievementInfoView::OnLevelChanged>(),
        Handler<&AchievementInfoView::OnCollectClicked>(),
        Handler<&AchievementInfoView::OnShareClicked>(),
        Handler<&AchievementInfoView::OnViewRoundClicked>(),
        Handler<&AchievementInfoView::PlayClosingAnimation>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<AchievementInfoView>("AchievementInfoView");

}
