#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Error.h"
#include "Core/Format.h"
#include "Core/Task.h"
#include "Lark/Shell/Prompts/UIPopup.h"
#include "Stage/Component.h"
#include "Stage/Tween.h"

namespace Lark::Stage {

class Box;
class Canvas;
class CanvasGroup;
class Graphic;
class Image;
class Label;

}

namespace Lark::Shell {

// Shows popups above everything else. Pressing a button closes the popup and returns that button's id:
//
//     auto const answer = co_await PopupManager::Show("LeaveGameConfirmation");
//     if (answer != "Confirm")
//         co_return;
//
// Every popup gets exactly one answer. If it is closed by the back key or by another popup, the answer is "Cancel".
class PopupManager : public Stage::Component {
public:
    static constexpr char CancelId[] = "Cancel";
    static constexpr char NativeSettingsId[] = "NativeSettings"; // Opens the device's settings for Lark, too.

    // A preset of resources/Popups.json. One that doesn't exist shows nothing and closes what is open.
    static Task<std::string> Show(
        std::string_view presetId, std::initializer_list<Format::Argument> contentArguments = {});
    // Takes translated texts. Without a headline or a button nothing is shown.
    static Task<std::string> Show(UIPopupPreset popup);

    // Shows an error to the user; null shows nothing. With devOnly it isn't shown in production.
    static void Error(ErrorPtr const& error, bool devOnly = false);
    static void Error(std::string_view message, bool devOnly = false);
    static void Error(std::string_view headline, std::string_view message, bool devOnly = false);

    // Separate popups for a message or a question. True for the first button.
    static Task<bool> Ok(std::string const& headline, std::string const& content, std::string const& okText = {});
    static Task<bool> Confirm(std::string const& headline, std::string const& content,
        std::string const& confirmText = {}, std::string const& cancelText = {}, bool isFullscreen = false);

    static void Hide();
    static bool IsOpen(); // Until it has faded out.

    static MemberTable const& Members();

protected:
    void OnCreate() override;

private:
    static PopupManager* Instance(); // Null without its template.

    Task<std::string> Open(UIPopupPreset const& popup);
    void Close(std::string const& answer);
    void ShowTexts(UIPopupPreset const& popup);
    void AddButton(UIPopupButton const& button, UIPopupPreset const& popup);
    void Recolour(Stage::Graphic* graphic, std::optional<Stage::Color> const& color);
    void RemoveButtons();

    Handle<Stage::Canvas> _canvas;
    Handle<Stage::CanvasGroup> _fade;
    Handle<Stage::Box> _dimmer;
    Handle<Stage::Box> _window;
    std::vector<Handle<Stage::Node>> _places; // Of the window, by UIPopupPosition.
    Handle<Stage::Image> _image;
    Handle<Stage::Label> _headline;
    Handle<Stage::Label> _content;
    Handle<Stage::Node> _buttonContainer;
    Handle<Stage::Node> _corner;
    std::vector<Handle<Stage::Node>> _buttonTemplates; // By UIPopupButtonStyle.

    std::vector<Handle<Stage::Node>> _buttons;
    std::vector<std::pair<Handle<Stage::Graphic>, Stage::Color>> _formerColors; // Of buttons with colours of the popup.
    std::optional<TaskSource<std::string>> _answer; // The open popup's pending answer.
    Stage::TweenPtr _fading;
    Stage::Color _windowColor;
    Stage::Color _headlineColor;
    Stage::Color _contentColor;
    static inline Handle<PopupManager> _instance;
};

}
