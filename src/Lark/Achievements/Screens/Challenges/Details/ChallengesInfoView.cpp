/*
 * Shows a challenge's description as pairs of header and text rows, and lets the user leave the
 * challenge. Opening the page starts a fetch by id; once that succeeds, the challenge is stored
 * and PopulateContent builds the rows, the leave button and the floating header from it. Leaving
 * runs in a free coroutine that works on its own copies of the challenge and the callback, so it
 * does not depend on the view. The rows are pooled copies, which are given back on closing and
 * before each rebuild.
 */
#include <string>
#include <vector>

#include "Core/Task.h"
#include "Core/TaskUtils.h"
#include "Lark/Achievements/Model/Challenge.h"
#include "Lark/Achievements/Screens/AchievementScreens.h"
#include "Lark/Achievements/Screens/Challenges/ChallengeScreens.h"
#include "Lark/Achievements/Screens/Challenges/Details/LeaveChallengeButton.h"
#include "Lark/Achievements/Services/ChallengesAPI.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Labels/TextElement.h"
#include "Lark/Controls/Lists/FloatingHeader.h"
#include "Lark/Controls/Lists/PageState.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Storage/MemoryCache.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/LatestLoad.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Achievements {

using namespace Stage;
using Shell::PopupManager;
using Shell::Router;
using Texts::Outside;
using Texts::ScriptLocalization::Get;

// The rules of a challenge, and the way to leave it.
class ChallengesInfoView final : public Shell::ViewBase {
public:
    static MemberTable const& Members();

private:
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override;
    void OnClose(bool) override { ClearRows(); }
    void OnLateUpdate() override { _floatingHeader->UpdateElement(); }
    Task<> FetchChallenge(std::string id);
    void PopulateContent();
    void AddSection(std::string const& header, std::string const& text);
    void ClearRows();
    Task<> LeaveChallengeButtonClicked();
    void OnClick_Back() { Router::PreviousOrDefault(); }

    Handle<Node> _content;
    Handle<LeaveChallengeButton> _leaveButton;
    Handle<Controls::TextElement> _headerPrefab;
    Handle<Controls::TextElement> _textPrefab;
    Handle<ScrollView> _scrollRect;
    Handle<Controls::FloatingHeader> _floatingHeader;
    Handle<Controls::PageState> _state;

    // Set by a successful fetch. PopulateContent and the leave handler use it without a check, so
    // they must not run before that.
    ChallengePtr _challenge;
    ChallengeCallback _leaveCallBack;
    // AddSection appends to both lists together, so a header and its text share an index. The
    // headers are also handed to the floating header.
    std::vector<Handle<Controls::TextElement>> _headers;
    std::vector<Handle<Controls::TextElement>> _texts;
    LatestLoad _load{this};
};

namespace {

// Goes on when the page is closed meanwhile.
Task<> LeaveChallenge(ChallengePtr challenge, ChallengeCallback onLeft)
{
    // The parameters are passed by value, so the coroutine holds them itself while the request
    // runs and reads nothing from the view afterwards.
    auto const error = co_await Services::Need<ChallengesAPI>().Leave(Shell::SignedInUserId(), challenge);
    if (error) {
        ShowAndReport(error, "ChallengeInfoView::LeaveChallenge: ");
        co_return;
    }
    // The local count changes only after the request has succeeded, and before the callback, which
    // therefore sees the new number: 12 participants become 11.
    --challenge->ParticipantCount;
    if (onLeft)
        onLeft(challenge);
}

}

void ChallengesInfoView::OnOpen(Shell::ViewContext const& context, bool isPrevious)
{
    // When isPrevious is set, the callback from the earlier opening stays in place instead of
    // being looked up again.
    if (!isPrevious)
        _leaveCallBack = Storage::MemoryCache::Consume<ChallengeCallback>(context.GetParamOrDefault("callbackdatakey"));
    // OnOpen is not a coroutine and cannot wait, so the fetch runs detached and shows its outcome
    // through _state.
    TaskUtils::Forget(FetchChallenge(context.GetParam("challengeid")));
}

Task<> ChallengesInfoView::FetchChallenge(std::string id)
{
    _state->ShowLoading();
    auto const challenge = co_await _load.Only(Services::Need<ChallengesAPI>().Get(id));
    // An answer without an error can still hold no challenge. It has no error of its own to show,
    // so ChallengeInvalid is used for that case.
    if (challenge.HasError() || !challenge.Value())
        co_return _state->ShowFailed(challenge.HasError() ? challenge.Error() : Error::ChallengeInvalid());
    _challenge = challenge.Value();
    PopulateContent();
}

void ChallengesInfoView::PopulateContent()
{
    // Without this a second fetch would add its rows below the earlier ones, and the leftover
    // headers would keep the fallback below from being chosen.
    ClearRows();
    for (auto const& section : _challenge->Details.DescriptionSections)
        AddSection(Outside(Get(section.Header, section.Header)), section.Text);
    // A challenge without sections gets a single one, made of its enlarged name and its
    // description, or the short description if the full one is empty. With two sections there are
    // two headers and this is skipped.
    if (_headers.empty()) {
        auto const& text = _challenge->Description.empty() ? _challenge->ShortDescription : _challenge->Description;
        AddSection(Get("Details"), "<size=140%>" + Outside(_challenge->Name) + "</size>\n\n" + text);
    }
    // The opt-out form is meant for a challenge that is still running; one that has ended gets the
    // ordinary leave form even if OptOut is set.
    _leaveButton->Setup(/*useOptOutUI=*/_challenge->OptOut && !_challenge->HasEnded());
    _leaveButton->GetNode()->SetActive(_challenge->HasJoined);
    // This comes after the rows are added, so that rows under the same parent do not end up behind
    // the button.
    _leaveButton->GetNode()->SetAsLastSibling();
    _content->SetAnchoredY(0);
    // The floating header needs the complete list of headers, so it is set up after the last
    // AddSection.
    _floatingHeader->Setup(_headers, _scrollRect.Get());
    _state->ShowContent();
}

void ChallengesInfoView::AddSection(std::string const& header, std::string const& text)
{
    _headers.push_back(AddCopy(_content, _headerPrefab));
    _headers.back()->Setup(header);
    _texts.push_back(AddCopy(_content, _textPrefab));
    _texts.back()->Setup(text);
}

void ChallengesInfoView::ClearRows()
{
    // The floating header was set up with these header rows, so it lets go of them before they
    // return to the pool.
    _floatingHeader->Clear();
    PoolingSystem::Release(_headers, /*clearList=*/true);
    PoolingSystem::Release(_texts, /*clearList=*/true);
}

Task<> ChallengesInfoView::LeaveChallengeButtonClicked()
{
    auto const question = Get("LeaveChallenge_ConfirmationText");
    // For a challenge that has ended, the question gets a second line that says so.
    bool const isConfirmed = co_await _load.Only(PopupManager::Confirm(
        Get("Confirm"), _challenge->HasEnded() ? question + "\n" + Get("LeaveChallenge_Ended") : question));
    if (!isConfirmed)
        co_return;
    // LeaveChallenge shows its own error and returns normally, so this point is reached after a
    // failure too. HasJoined, not the end of the wait, decides whether the button stays visible.
    co_await _load.Only(LeaveChallenge(_challenge, _leaveCallBack));
    _leaveButton->GetNode()->SetActive(_challenge->HasJoined);
}

MemberTable const& ChallengesInfoView::Members()
{
    static auto const table = MemberTable::Of<ChallengesInfoView, ViewBase>({
        Field<&ChallengesInfoView::_content>(),
        Field<&ChallengesInfoView::_leaveButton>(),
        Field<&ChallengesInfoView::_headerPrefab>(),
        Field<&ChallengesInfoView::_textPrefab>(),
        Field<&ChallengesInfoView::_scrollRect>(),
        Field<&ChallengesInfoView::_floatingHeader>(),
        Field<&ChallengesInfoView::_state>(),
        Handler<&ChallengesInfoView::LeaveChallengeButtonClicked>(),
        Handler<&ChallengesInfoView::OnClick_Back>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ChallengesInfoView>("ChallengesInfoView");

}
