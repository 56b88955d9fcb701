/*
 * Runs the rating prompt as a small state machine. Open shows the first question; agreeing leads
 * to RateApp, declining to Feedback, and the choice made there closes the prompt. SetState moves
 * the old texts to a second set of labels and slides the new ones in. Close logs both choices,
 * fades out and gives the component back to the pool, after which others may hear of it through
 * OnClosed.
 */
#include "Lark/Shell/Prompts/RateAppNotification.h"

#include <array>

#include "Core/MemberTable.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/URL.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Node.h"
#include "Stage/PoolingSystem.h"
#include "Stage/StateAnimator.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Shell {

using namespace Stage;

namespace {

struct StateTexts {
    char const* Animation;
    char const* TitleTerm;
    char const* BodyTerm;
    char const* AgreeTerm;
    char const* DeclineTerm;
};

// Indexed by the number of the State, so the rows must stay in the order Initial, Feedback,
// RateApp.
constexpr std::array<StateTexts, 3> TextsOfStates = {{
    {"ratingPromptInit", "RateApp_InitialQuestion", "", "RateApp_Yes", "RateApp_NotReally"},
    {"ratingPromptUnhappy", "RateApp_SorryToHear", "RateApp_MindProvidingFeedback", "RateApp_GiveFeedback", "Close"},
    {"ratingPromptHappy", "RateApp_HappyToHear", "RateApp_LoveRating", "RateApp_SubmitRating", "Close"},
}};

constexpr char SupportRequestRoute[] = "/quenlow";

}

void RateAppNotification::Open()
{
    auto const canvas = AppCanvas::Instance();
    auto const prompt = canvas ? canvas->OpenResourceToView<RateAppNotification>(
                                     "UI/Elements/RateAppNotification", /*ignoreStatusBarAndSafeArea=*/true)
                               : nullptr;
    if (!prompt)
        return;
    // Close clears this flag and does nothing when it finds it cleared, so an instance that was
    // used before needs it set again.
    prompt->_group->BlocksPointers = true;
    prompt->SetState(State::Initial);
}

void RateAppNotification::SetState(State state)
{
    _state = state;
    if (state == State::Initial) {
        ShowState();
        _oldContent->SetActive(false);
        // Undoes what an earlier use has moved or hidden: a slide changes x, and leaving the first
        // question hides the back button.
        _content->SetAnchoredPosition({0, _content->AnchoredPosition().Y});
        _backButtonGroup->GetNode()->SetActive(true);
        _backButtonGroup->SetAlpha(1);
        // Starts unseen and at 0.8 of its size unless set otherwise, then fades and grows in over
        // the same time.
        _group->SetAlpha(0);
        _fade = Tweens::Fade(_group.Get(), 1, _contentAnimationTime);
        _popup->SetLocalScale(_startScale);
        _growth = Tweens::Scale(_popup.Get(), _endScale, _contentAnimationTime);
        return;
    }
    // The back button belongs to the first question only. It is switched off after the fade, not
    // before, so that the fade can be seen.
    _backFade = Tweens::Fade(_backButtonGroup.Get(), 0, _contentAnimationTime)->OnComplete([this] {
        _backButtonGroup->GetNode()->SetActive(false);
    });
    // Must come before ShowState, which overwrites both labels.
    _oldTitle->SetText(_title->Text());
    _oldBody->SetText(_body->Text());
    _oldContent->SetActive(true);
    ShowState();
    _slide = Tweens::Value(0, 1, _contentAnimationTime,
        [this](float share) {
            // Only x moves. At a share of 0.5 the old content is at -540 and the new one at 540;
            // at 1 they are at -1080 and 0. OutBack runs past 1 before it settles, so at 1.1 the
            // new content is at -108 for a moment.
            auto const place = [](Node& node, float x) { node.SetAnchoredPosition({x, node.AnchoredPosition().Y}); };
            place(*_oldContent, -SlideWidth * share);
            place(*_content, SlideWidth * (1 - share));
        })
                 ->SetOwner(this)
                 ->SetEase(Ease::OutBack, _overshoot)
                 ->OnComplete([this] { _oldContent->SetActive(false); });
}

void RateAppNotification::ShowState()
{
    auto const& texts = TextsOfStates[size_t(_state)];
    _graphic->Play(texts.Animation);
    _title->SetTerm(texts.TitleTerm);
    _body->SetTerm(texts.BodyTerm);
    _agree->SetTerm(texts.AgreeTerm);
    _decline->SetTerm(texts.DeclineTerm);
}

void RateAppNotification::OnClick_Agree()
{
    switch (_state) {
    case State::Initial:
        SetState(State::RateApp);
        break;
    case State::Feedback:
        // The support page comes next, so OnClosed isn't raised and no further prompt is called
        // for on top of it.
        Close("no", "yes", /*tellOthers=*/false);
        Router::Next(SupportRequestRoute);
        break;
    case State::RateApp:
        URL::OpenStorePage();
        Close("yes", "yes");
        break;
    }
}

void RateAppNotification::OnClick_Decline()
{
    // The first answer isn't stored but follows from the state: Feedback is reached only by "no"
    // and RateApp only by "yes".
    if (_state == State::Initial)
        SetState(State::Feedback);
    else
        Close(_state == State::Feedback ? "no" : "yes", "no");
}

// Serves the Android back button too. Both choices are logged as "ignore" in any state, even if
// the first question was answered.
void RateAppNotification::OnClick_Dismiss() { Close("ignore", "ignore"); }

// BlocksPointers doubles as the sign that the prompt is still open. The first call clears it and
// goes on; a later one returns before anything is logged or released twice.
void RateAppNotification::Close(std::string_view firstChoice, std::string_view secondChoice, bool tellOthers)
{
    // A second tap while it fades out means nothing.
    if (!std::exchange(_group->BlocksPointers, false))
        return;
    Analytics::Log("RateApp", {{"firstChoice", firstChoice}, {"secondChoice", secondChoice}});
    // The release waits for the end of the fade, as the component is still drawn until then.
    // Listeners of OnClosed run after it.
    _fade = Tweens::Fade(_group.Get(), 0, _contentAnimationTime)->OnComplete([this, tellOthers] {
        PoolingSystem::Release(this);
        if (tellOthers)
            OnClosed();
    });
}

MemberTable const& RateAppNotification::Members()
{
    static auto const table = MemberTable::Of<RateAppNotification>({
        Field<&RateAppNotification::_group>(),
        Field<&RateAppNotification::_backButtonGroup>(),
        Field<&RateAppNotification::_popup>(),
        Field<&RateAppNotification::_content>(),
        Field<&RateAppNotification::_oldContent>(),
        Field<&RateAppNotification::_graphic>(),
        Field<&RateAppNotification::_title>(),
        Field<&RateAppNotification::_body>(),
        Field<&RateAppNotification::_oldTitle>(),
        Field<&RateAppNotification::_oldBody>(),
        Field<&RateAppNotification::_agree>(),
        Field<&RateAppNotification::_decline>(),
        Field<&RateAppNotification::_contentAnimationTime>(),
        Field<&RateAppNotification::_overshoot>(),
        Field<&RateAppNotification::_startScale>(),
        Field<&RateAppNotification::_endScale>(),
        Handler<&RateAppNotification::OnClick_Agree>(),
        Handler<&RateAppNotification::OnClick_Decline>(),
        Handler<&RateAppNotification::OnClick_Dismiss>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<RateAppNotification>("RateAppNotification");

}
