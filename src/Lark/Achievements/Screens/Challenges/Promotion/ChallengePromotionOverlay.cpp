/*
 * Runs the promotion overlay from opening to closing. Setup makes one page for each challenge and
 * picks the page to start on. A join flips the logo of the current page, the end of that flip
 * starts AnimateNextPage, and this moves on or, on the last page, closes through OnClick_Skip.
 * Closing slides the overlay out, follows the route if there is one and releases the overlay. The
 * id of a page left for its details travels through the memory cache to the next Setup.
 */
#include "Lark/Achievements/Screens/Challenges/Promotion/ChallengePromotionOverlay.h"

#include <algorithm>

#include "Core/TaskUtils.h"
#include "Lark/Achievements/Screens/AchievementScreens.h"
#include "Lark/Achievements/Screens/Challenges/ChallengeScreens.h"
#include "Lark/Achievements/Screens/Challenges/Joining/JoinChallenge.h"
#include "Lark/Achievements/Screens/Challenges/Promotion/ChallengePromoElement.h"
#include "Lark/Controls/Tabs/UIPagingComponent.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Storage/MemoryCache.h"
#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Graphic.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"
#include "Stage/Tween.h"

namespace Lark::Achievements {

using namespace Stage;
using Shell::Router;

namespace {

constexpr char StartPageKey[] = "chPromoPageId";

}

void ChallengePromotionOverlay::Open(ChallengeList promos, std::string routeTo)
{
    // Later code dereferences each entry, so nulls go before the emptiness check; a list of nulls
    // alone opens nothing.
    std::erase(promos, nullptr);
    if (promos.empty())
        return;
    Shell::AppCanvas::Instance()
        ->OpenResourceToView<ChallengePromotionOverlay>(
            "UI/Elements/ChallengePromotionOverlay", /*ignoreStatusBarAndSafeArea=*/true)
        ->Setup(std::move(promos), std::move(routeTo));
}

void ChallengePromotionOverlay::Setup(ChallengeList promos, std::string routeTo)
{
    // An instance can be reused, so a slide still running and the old pages are cleared first.
    _closing.Kill();
    _promos = std::move(promos);
    _routeTo = std::move(routeTo);
    PoolingSystem::Release(_promoElements, /*clearList=*/true);
    auto const startId = Storage::MemoryCache::Consume<std::string>(StartPageKey);
    int startPage = 0;
    for (auto const& challenge : _promos) {
        // The size before the push is this page's index: a match on the third challenge gives 2.
        // Without a match the first page opens.
        if (challenge->Id == startId)
            startPage = int(_promoElements.size());
        _promoElements.push_back(AddCopy(_contentRoot, _challengePromoElement));
        _promoElements.back()->Setup(*challenge, [this] { TaskUtils::Forget(AnimateNextPage()); });
    }
    // Comes after the pages are added and before SetPage, so that the pager knows the page exists.
    _pager->RefreshPageCount();
    _pager->SetPage(startPage);
}

std::size_t ChallengePromotionOverlay::Page() const
{
    // Keeps the index valid if the pager reports a page outside the list: with 3 promos, 3 becomes
    // 2 and -1 becomes 0.
    return std::size_t(std::clamp(_pager->CurrentPage, 0, int(_promos.size()) - 1));
}

void ChallengePromotionOverlay::SetJoinButton()
{
    // Page needs at least one promo, so this guard comes first.
    if (_promos.empty())
        return;
    bool const isEnabled = !_promos[Page()]->HasJoined;
    _joinButton->SetInteractable(isEnabled);
    _joinText->SetTerm(isEnabled ? "ChPromoView_Join" : "ChPromoView_Joined");
    _joinButtonBackground->SetColor(Shell::ColorManager::GetColor(isEnabled ? "CVGREEN" : "SOCIAL_ELEM_GRAY"));
}

Task<> ChallengePromotionOverlay::OnClick_Join()
{
    // The join may finish after the overlay has closed, so the handle is checked before use.
    return JoinChallenge(_promos[Page()], [self = Handle<ChallengePromotionOverlay>(this)](ChallengePtr const& joined) {
        if (self && self->IsActiveAndEnabled())
            self->OnJoined(joined);
    });
}

void ChallengePromotionOverlay::OnJoined(ChallengePtr const& challenge)
{
    SetJoinButton();
    // The golfer may have turned the page meanwhile; only the joined challenge's own page flips.
    if (_promos[Page()] == challenge)
        _promoElements[Page()]->FlipLogo(/*backside=*/true);
}

Task<> ChallengePromotionOverlay::AnimateNextPage()
{
    co_await _pause.Only(TaskUtils::SafeDelay(500));
    if (_pager->IsLastPage())
        OnClick_Skip();
    else
        _pager->NextPage();
}

void ChallengePromotionOverlay::OnClick_Info()
{
    auto const id = _promos[Page()]->Id;
    Storage::MemoryCache::Set(StartPageKey, id);
    // A slide left running would still follow the route when it ended.
    _closing.Kill();
    Release([id] { OpenChallengeDetails(id); });
}

void ChallengePromotionOverlay::OnClick_Skip()
{
    // A second tap, or the end of a pause, must not restart the slide.
    if (_closing.IsActive())
        return;
    _closing = Tweens::LocalY(_rect.Get(), -GetNode()->Height(), _closingSlidingTime)
                   ->SetEase(Ease::OutCubic)
                   ->OnComplete([this] {
                       if (!IsActiveAndEnabled()) // The back key has closed it.
                           return;
                       if (!_routeTo.empty())
                           Router::Next(_routeTo);
                       Release();
                   });
}

MemberTable const& ChallengePromotionOverlay::Members()
{
    static auto const table = MemberTable::Of<ChallengePromotionOverlay, SlideOverlay>({
        Field<&ChallengePromotionOverlay::_contentRoot>(),
        Field<&ChallengePromotionOverlay::_challengePromoElement>(),
        Field<&ChallengePromotionOverlay::_pager>(),
        Field<&ChallengePromotionOverlay::_joinButtonBackground>(),
        Field<&ChallengePromotionOverlay::_joinButton>(),
        Field<&ChallengePromotionOverlay::_joinText>(),
        Field<&ChallengePromotionOverlay::_rect>(),
        Field<&ChallengePromotionOverlay::_closingSlidingTime>(),
        Handler<&ChallengePromotionOverlay::SetJoinButton>(),
        Handler<&ChallengePromotionOverlay::OnClick_Join>(),
        Handler<&ChallengePromotionOverlay::OnClick_Info>(),
        Handler<&ChallengePromotionOverlay::OnClick_Skip>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ChallengePromotionOverlay>("ChallengePromotionOverlay");

}
