/*
 * Shows one shared popup and completes a task with the id of the button that closed it. Show
 * translates a preset, applies the Android texts and passes it to Open, which ends the former
 * popup, fills the window and stores the pending answer. Close fades the window out and completes
 * that answer. Messages and yes-or-no questions use separate windows, and their results come
 * through the Answer class.
 */
#include "Lark/Shell/Prompts/PopupManager.h"

#include <algorithm>

#include "Core/Log.h"
#include "Core/MainLoop.h"
#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Device/Links.h"
#include "Device/SystemInfo.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Base/SessionErrors.h"
#include "Lark/Shell/DeviceManager.h"
#include "Lark/Shell/DynamicAdInputController.h"
#include "Lark/Shell/LogOut.h"
#include "Lark/Shell/Overlays/ConfirmationPopup.h"
#include "Lark/Shell/Overlays/OkPopup.h"
#include "Lark/Shell/Prompts/PopupPresets.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/FailureText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Drawing/Image.h"
#include "Stage/Input/Input.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Templates/Template.h"
#include "Stage/Text/Label.h"

namespace Lark::Shell {

using namespace Stage;

namespace {

constexpr float FadeSeconds = 0.12f;
constexpr float ScaleSeconds = 0.24f;
constexpr float StartScale = 0.94f;
constexpr int MessageMaxLength = 800;
constexpr Vec2 DefaultImageSize{420, 125};

// For popups that can't be shown: the task is complete from the start, so the caller can await it
// like any other.
Task<std::string> AnswerNow(std::string answer)
{
    TaskSource<std::string> const source;
    source.SetValue(std::move(answer));
    return source.GetTask();
}

// The texts are taken by value, because the task is forgotten and outlives the strings of its
// caller.
Task<> OfferSignIn(std::string title, std::string text)
{
    if (co_await PopupManager::Ok(title, text, Texts::ScriptLocalization::Get("Failure_SignIn")))
        co_await LogOut();
}

// Of a popup window. One that is taken away without an answer lets go of this, which counts as no.
class Answer {
public:
    void operator()(bool isConfirmed) const { _ending->Source.SetValue(isConfirmed); }
    Task<bool> GetTask() const { return _ending->Source.GetTask(); }

private:
    struct Ending {
        TaskSource<bool> Source;
        ~Ending()
        {
            // Posted, so that the asker doesn't continue in the middle of whatever drops the last
            // copy. The source is copied as the member is gone by then. This also runs after a
            // real answer, so the first value has to be the one that counts.
            MainLoop::Post([source = Source] { source.SetValue(false); });
        }
    };
    // Copies of the callback share one ending, so "no" is sent when the last of them goes, not
    // when the first does.
    std::shared_ptr<Ending> _ending = std::make_shared<Ending>();
};

}

// ---- For everybody

Task<std::string> PopupManager::Show(
    std::string_view presetId, std::initializer_list<Format::Argument> contentArguments)
{
    auto const preset = PopupPresets::Find(presetId);
    if (!preset) {
        Log::Error("There is no popup " + std::string(presetId));
        Hide();
        return AnswerNow(CancelId);
    }
    // Works on a copy, as the translations replace the keys in it and the preset has to keep them
    // for the next time.
    auto popup = *preset;
    for (auto const headline : {&popup.HeadlineText, &popup.AndroidHeadlineOverride})
        *headline = Texts::ScriptLocalization::Get(*headline);
    for (auto const content : {&popup.ContentText, &popup.AndroidContentOverride})
        *content = Texts::ScriptLocalization::InjectArgs(Texts::ScriptLocalization::Get(*content), contentArguments);
    for (auto& button : popup.Buttons)
        button.Label = Texts::ScriptLocalization::Get(button.Label);
    return Show(std::move(popup));
}

Task<std::string> PopupManager::Show(UIPopupPreset popup)
{
    if (Device::SystemInfo::Get().PlatformName() == "Android") {
        // An override of nothing but spaces counts as none, so the general text stays.
        if (!Text::IsBlank(popup.AndroidHeadlineOverride))
            popup.HeadlineText = popup.AndroidHeadlineOverride;
        if (!Text::IsBlank(popup.AndroidContentOverride))
            popup.ContentText = popup.AndroidContentOverride;
    }
    auto const manager = Instance();
    if (!manager || popup.HeadlineText.empty() || popup.Buttons.empty()) {
        // The open popup is closed even though no new one follows, and the caller gets its answer
        // at once instead of waiting for a window that never appears.
        Hide();
        return AnswerNow(CancelId);
    }
    return manager->Open(popup);
}

void PopupManager::Error(ErrorPtr const& error, bool devOnly)
{
    if (!error)
        return;
    bool const isSignedOut = Texts::Explain(error, Texts::FailedThing::Action).Cause == Texts::FailureCause::SignedOut;
    // With user id 0, a former session's error is still shown unless its cause is being signed
    // out.
    if (SessionErrors::IsOfFormerSession(*error) && (isSignedOut || SignedInUserId() != 0))
        return; // Whoever has the phone now didn't begin it, and whoever has gone knows that.
    auto const title = Texts::ScriptLocalization::FormatTitle(error);
    if (isSignedOut)
        TaskUtils::Forget(OfferSignIn(title, Texts::ScriptLocalization::FormatMessage(error, false)));
    else
        Error(title, Texts::ScriptLocalization::FormatMessage(error, true), devOnly);
}

void PopupManager::Error(std::string_view message, bool devOnly)
{
    Error(Texts::ScriptLocalization::Get("UIPopupScript_1"), message, devOnly);
}

void PopupManager::Error(std::string_view headline, std::string_view message, bool devOnly)
{
    if (devOnly && Api::APIRequest::GetServer() == ServerType::Production)
        return;
    // A text for developers is kept whole, while any other is truncated with the limit of 800.
    auto const text = devOnly ? std::string(message) : StringExtensions::Truncate(message, MessageMaxLength);
    OkPopup::Open(std::string(headline), text);
}

Task<bool> PopupManager::Ok(std::string const& headline, std::string const& content, std::string const& okText)
{
    // The local copy ends with this method. From then on the window's callback keeps the ending
    // alive, and dropping it completes the task with false.
    Answer const answer;
    OkPopup::Open(headline, content, okText, answer);
    return answer.GetTask();
}

Task<bool> PopupManager::Confirm(std::string const& headline, std::string const& content,
    std::string const& confirmText, std::string const& cancelText, bool isFullscreen)
{
    Answer const answer;
    ConfirmationPopup::Open(headline, content, confirmText, cancelText, answer, isFullscreen);
    return answer.GetTask();
}

void PopupManager::Hide()
{
    // Uses the handle rather than Instance(), so that hiding doesn't build a popup that was never
    // needed.
    if (_instance)
        _instance->Close(CancelId);
}

bool PopupManager::IsOpen() { return _instance && _instance->_canvas->IsEnabled(); }

// ---- The one popup

PopupManager* PopupManager::Instance()
{
    if (!_instance)
        _instance = Templates::Instantiate<PopupManager>("UI/Shell/PopupManager");
    return _instance.Get();
}

void PopupManager::OnCreate()
{
    // The template's colours are noted before any popup changes them. ShowTexts falls back on
    // them, or one popup's colours would remain in the next.
    _windowColor = _window->Color();
    _headlineColor = _headline->Color();
    _contentColor = _content->Color();
}

Task<std::string> PopupManager::Open(UIPopupPreset const& popup)
{
    // Whoever waits for the former popup hears of its end before it could close this one by mistake.
    if (auto const former = std::exchange(_answer, std::nullopt))
        former->SetValue(CancelId);
    TaskSource<std::string> const answer;
    // Completing the former answer can run its asker, which may call Open again before this line.
    // The answer of that inner popup is taken over here and completed only at the end, when this
    // popup is set up and a further Open can replace it properly.
    auto const former = std::exchange(_answer, answer); // That may have opened another one.
    ShowTexts(popup);
    RemoveButtons();
    for (auto const& button : popup.Buttons) {
        if (button.Id != NativeSettingsId || Device::Links::Get().HasSettings())
            AddButton(button, popup);
    }
    // Counts the buttons that were added, not those of the preset: "Cancel" with "NativeSettings"
    // leaves one button on a device without such settings.
    if (_buttons.size() == 1)
        PopupWindow::AnswerByReturn(_buttons.front()->GetComponent<Button>());

    // A fade-out that is still running would, on completion, disable the canvas and unregister the
    // disabler for the popup that is just opening.
    if (_fading)
        _fading->Kill();
    _canvas->SetEnabled(true);
    PopupWindow::CloseKeyboard(GetScene().GetInput());
    GetScene().GetInput().MarkAsOpened(GetNode());
    Shell::DynamicAdInputController::RegisterDisabler(this);
    _fading = Tweens::Fade(_fade.Get(), 1, FadeSeconds)->SetEase(Ease::Linear);
    _window->GetNode()->SetLocalScale(StartScale);
    Tweens::Scale(_window->GetNode(), 1, ScaleSeconds)->SetEase(Ease::OutCubic);
    if (former)
        former->SetValue(CancelId);
    return answer.GetTask();
}

void PopupManager::Close(std::string const& answer)
{
    // The canvas stays enabled during the fade-out, so a second press gets past this check. By
    // then _answer is empty, and nobody is answered twice.
    if (!_canvas->IsEnabled())
        return;
    // Lets go of the selection only if it is one of the popup's own buttons. A selection elsewhere
    // stays.
    if (auto& input = GetScene().GetInput();
        std::ranges::find(_buttons, input.Selected(), &Handle<Node>::Get) != _buttons.end())
        input.Select(nullptr);
    if (_fading)
        _fading->Kill();
    _fading = Tweens::Fade(_fade.Get(), 0, FadeSeconds)->SetEase(Ease::Linear)->OnComplete([this] {
        _canvas->SetEnabled(false);
        Shell::DynamicAdInputController::UnregisterDisabler(this);
    });
    // Comes last and empties _answer first, because the asker may open the next popup from inside
    // SetValue. That one must find the fade to kill, and its own answer must not be overwritten.
    if (auto const asker = std::exchange(_answer, std::nullopt))
        asker->SetValue(answer);
}

void PopupManager::ShowTexts(UIPopupPreset const& popup)
{
    _headline->SetText(popup.HeadlineText);
    _headline->SetColor(popup.TitleRGBA.value_or(_headlineColor));
    _content->SetText(popup.ContentText);
    _content->SetColor(popup.TextRGBA.value_or(_contentColor));
    _content->GetNode()->SetActive(!popup.ContentText.empty());
    _window->SetColor(popup.BackGroundRGBA.value_or(_windowColor));
    // The position is used as an index, so the template has to list its places in the order of the
    // enum. The button templates follow the same rule by style.
    _window->GetNode()->SetAnchoredPosition(_places[std::size_t(popup.PopupPosition)]->AnchoredPosition());
    _dimmer->SetAlpha(popup.Dimmer);

    auto const picture = popup.Image.empty() ? nullptr : Sprites::Load(popup.Image);
    auto const size = popup.PopupImageSizeOverride;
    // Switches the parent, so that whatever surrounds the picture disappears with it, also when
    // loading gives null.
    _image->GetNode()->Parent()->SetActive(picture != nullptr);
    _image->SetSprite(picture);
    _image->SetColor(popup.ImageRGBA);
    // Both sides must be positive: 300 by 0 falls back to 420 by 125.
    _image->GetNode()->SetSize(size.X > 0 && size.Y > 0 ? size : DefaultImageSize);
}

void PopupManager::AddButton(UIPopupButton const& button, UIPopupPreset const& popup)
{
    auto const node = PoolingSystem::Get(_buttonTemplates[std::size_t(button.Style)]);
    auto const control = node->GetComponent<Button>();
    // The node comes from the pool and may carry the listener of an earlier use, which would act
    // on the press too.
    control->OnClick.RemoveAll();
    // The id is copied, since the preset that the button belongs to may be gone when it is
    // pressed.
    control->OnClick.Add(this, [this, id = button.Id] {
        auto const device = id == NativeSettingsId ? Services::Get<DeviceManager>() : nullptr;
        if (device)
            device->OpenNativeSettings();
        Close(id);
    });
    if (auto const label = node->FindDeep("Label")) {
        auto const text = button.Label.empty() ? Texts::ScriptLocalization::Get("UIPopupScript_2") : button.Label;
        label->GetComponent<Label>()->SetText(text);
        if (button.Style == UIPopupButtonStyle::Cancel)
            Recolour(label->GetComponent<Label>(), popup.CancelTextRGBA);
    }
    if (button.Style == UIPopupButtonStyle::Secondary)
        Recolour(node->GetComponent<Box>(), popup.SecondaryBackGroundRGBA);
    node->SetName(button.Id);
    node->SetParent(button.Style == UIPopupButtonStyle::CancelTopRight ? _corner.Get() : _buttonContainer.Get());
    node->SetLocalScale(1);
    node->SetActive(true);
    _buttons.emplace_back(node);
}

// Until the button goes back to the pool, where others take it from.
void PopupManager::Recolour(Graphic* graphic, std::optional<Color> const& color)
{
    if (!graphic || !color)
        return;
    // The old colour has to be noted before the new one is set, as RemoveButtons restores it from
    // this list.
    _formerColors.emplace_back(graphic, graphic->Color());
    graphic->SetColor(*color);
}

// Called by the next Open and not by Close, so the buttons stay visible while the popup fades out.
void PopupManager::RemoveButtons()
{
    // Colours are restored while the buttons still belong to this popup. After the release another
    // user could already have them.
    for (auto const& [graphic, color] : std::exchange(_formerColors, {})) {
        if (graphic)
            graphic->SetColor(color);
    }
    for (auto const& button : _buttons) {
        if (button)
            button->GetComponent<Button>()->OnClick.RemoveAll();
    }
    PoolingSystem::Release(_buttons, true);
}

MemberTable const& PopupManager::Members()
{
    static auto const table = MemberTable::Of<PopupManager>({
        Field<&PopupManager::_canvas>(),
        Field<&PopupManager::_fade>(),
        Field<&PopupManager::_dimmer>(),
        Field<&PopupManager::_window>(),
        Field<&PopupManager::_places>(),
        Field<&PopupManager::_image>(),
        Field<&PopupManager::_headline>(),
        Field<&PopupManager::_content>(),
        Field<&PopupManager::_buttonContainer>(),
        Field<&PopupManager::_corner>(),
        Field<&PopupManager::_buttonTemplates>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<PopupManager>("PopupManager");

}
