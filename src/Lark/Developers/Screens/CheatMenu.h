#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Event.h"
#include "Core/Record.h"
#include "Core/Task.h"
#include "Stage/Color.h"
#include "Stage/Component.h"

namespace Lark::Api {
class UserObject;
}

namespace Lark::Stage {
class Box;
class InputField;
class Label;
class Toggle;
}

namespace Lark::Developers {

// A row with a switch: a privilege, or the tour of a screen.
class CheatPrivilegeToggle final : public Stage::Component {
public:
    void Setup(std::string_view name, bool isOn);
    std::string const& PrivilegeName() const { return _privilegeName; }
    bool IsOn() const;

    Event<CheatPrivilegeToggle&> OnToggle;

    static MemberTable const& Members();

private:
    void OnValueChanged(bool) { OnToggle(*this); }

    Handle<Stage::Toggle> _cheatToggle;
    Handle<Stage::Label> _toggleText;
    std::string _privilegeName;
};

struct CheatKVPElementContent {
    std::string KeyText;
    std::string ValueText;

    static MemberTable const& Members();
};

// A row that overrides the value of an A/B test.
class CheatKVPElement final : public Stage::Component {
public:
    void Setup(CheatKVPElementContent const& content);
    CheatKVPElementContent Content() const;

    Event<> OnChanged;

    void Remove();

    static MemberTable const& Members();

private:
    void OnEdited() { OnChanged(); }

    Handle<Stage::InputField> _keyText;
    Handle<Stage::InputField> _valueText;
};

// A row with a button for anything else, and a field if the button takes a text.
class CheatMenuElement final : public Stage::Component {
public:
    struct Content {
        std::string Title;
        std::string Text;
        std::string Button;
        std::function<void(std::string const& typed)> OnClick;
        bool HasField = false;
    };
    void Setup(Content const& content);

    static MemberTable const& Members();

private:
    void OnClick();

    Handle<Stage::Label> _titleText;
    Handle<Stage::Label> _elementText;
    Handle<Stage::Label> _buttonLabel;
    Handle<Stage::InputField> _inputField;
    std::function<void(std::string const&)> _onClick;
};

// The page for developers and testers. Ten taps on the version in the main menu show the frame, whose button opens it.
// All that it changes stays on this device.
class CheatMenu final : public Stage::Component {
public:
    static void Show();
    void Close();
    static bool TryClose(); // False when it isn't open.

    // Adds a row with a feature's own developer action. Call it at start-up.
    static void AddElement(std::string title, std::string text, std::string button, std::function<void()> onClick);
    static void AddElement(CheatMenuElement::Content element);
    static inline bool VerifyScores = false; // Scorecards are verified before they are sent, whatever the game says.

    // Restores the overrides saved by an earlier run.
    static void LoadOverrides();
    static void ForcePrivileges(Api::UserObject& user);

    enum class HardCrashType {
        NullReferenceException = 1,
        StackOverflow = 2,
        InvalidMemoryAccess = 3,
        KillProcess = 4,
        InfiniteLoop = 5,
    };

    void OnClick_SetLocalServers(); // Empty fields change nothing.
    void OnClick_ToggleProxyServer();
    void SetDebugTimeout();
    void SetDebugConnectionTimeout();
    void CreateEmptyKVPElement();
    void ToggleClearPrivileges(bool isOn);
    void OnClick_OnboardingResetAll();
    void OnClick_LoadDeveloperTriggers();
    void OnClick_Reboot();
    Task<> RebootAs(std::string account, std::string password); // Signs in and ends the program.
    void OnClick_AutoFillScores();
    void OnClick_DevFrameButton();
    void OnClick_CopyToClipboard();
    void OnVerifyScoresToggle(bool isOn) { VerifyScores = isOn; }
    void OnClick_HardCrashButton(int type);
    void SoftCrash();

    static MemberTable const& Members();

protected:
    void OnCreate() override;
    void OnEnable() override;

private:
    void AddKVPElement(CheatKVPElementContent const& content);
    void SaveOverrides();
    void ShowTriggers();
    void ShowProxy(std::optional<bool> isOn); // None: it failed.

    Handle<Stage::InputField> _apiField;
    Handle<Stage::InputField> _eventField;
    Handle<Stage::InputField> _gatewayField;
    Handle<Stage::InputField> _proxyField;
    Handle<Stage::Label> _proxyText;
    Handle<Stage::InputField> _timeoutField;
    Handle<Stage::InputField> _connectionTimeoutField;
    Handle<Stage::InputField> _accountField;
    Handle<Stage::InputField> _passwordField;
    Handle<Stage::Node> _loginParent;
    Handle<Stage::Node> _kvpParent;
    Handle<Stage::Node> _privilegeParent;
    Handle<Stage::Node> _onboardingParent;
    Handle<Stage::Node> _elementParent;

    std::vector<Handle<CheatKVPElement>> _kvpOverrides;
    std::vector<Handle<CheatPrivilegeToggle>> _privilegeToggles;
    Subscriptions _listeners;

    static inline Handle<CheatMenu> _instance;
};

}
