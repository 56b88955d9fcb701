#include "Lark/Developers/Screens/CheatMenu.h"

#include <algorithm>
#include <csignal>
#include <set>
#include <stdexcept>
#include <utility>

#include <unistd.h>

#include "Core/Json.h"
#include "Core/Log.h"
#include "Core/MemberTable.h"
#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Device/Clipboard.h"
#include "Device/Lifecycle.h"
#include "Device/Preferences.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Model/PrivilegeObject.h"
#include "Lark/Api/Session.h"
#include "Lark/Api/UserObjectExtensions.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Developers/Screens/DeveloperFrameManager.h"
#include "Lark/Developers/Screens/LoginAsButton.h"
#include "Lark/Developers/Services/ScoreFiller.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Settings/ABTestManager.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Shell/Navigation/EscapeButtonHandler.h"
#include "Lark/Shell/TriggersAPI.h"
#include "Stage/Controls/Control.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Templates/Template.h"
#include "Stage/Text/InputField.h"
#include "Stage/Text/Label.h"

namespace Lark::Developers {

using namespace Stage;

namespace {

constexpr char VariantsKey[] = "kvpoverrides";
constexpr char PrivilegesKey[] = "privilegeoverrides";
constexpr char ProxyOnKey[] = "PROXY_ON";
constexpr char ProxyUriKey[] = "PROXY_URI";

std::vector<CheatMenuElement::Content>& Elements()
{
    static std::vector<CheatMenuElement::Content> elements = {{"Public Gateway", "Sends a ping message", "Ping",
        [](std::string const&) { TaskUtils::Forget(Api::APIRequest::GetPG("meta/v1/ping").Send()); }}};
    return elements;
}

struct Overrides {
    std::vector<CheatKVPElementContent> Variants;
    std::vector<std::string> Privileges;
    bool ClearsPrivileges = false;
};

Overrides& Chosen()
{
    static Overrides overrides;
    return overrides;
}

template<typename T>
std::vector<T> ReadList(char const* key)
{
    auto const text = Device::Preferences::Get().GetString(key);
    return text.empty() ? std::vector<T>() : Json::Read<std::vector<T>>(text).Default({});
}

// Volatile, so that no compiler sees what comes and makes something else of it.
int* volatile s_nowhere = nullptr;

int Recurse(int depth)
{
    int (*volatile next)(int) = Recurse;
    return next(depth + 1) + depth;
}

std::optional<TimeSpan> ReadSeconds(InputField const& field)
{
    auto const seconds = Text::ParseInt(field.Text());
    return seconds ? std::optional(TimeSpan::FromSeconds(*seconds)) : std::nullopt;
}

}

void CheatPrivilegeToggle::Setup(std::string_view name, bool isOn)
{
    _privilegeName = name;
    _toggleText->SetText(_privilegeName);
    _cheatToggle->SetIsOnWithoutNotify(isOn);
}

bool CheatPrivilegeToggle::IsOn() const { return _cheatToggle->IsOn(); }

void CheatKVPElement::Setup(CheatKVPElementContent const& content)
{
    _keyText->SetText(content.KeyText);
    _valueText->SetText(content.ValueText);
}

CheatKVPElementContent CheatKVPElement::Content() const { return {_keyText->Text(), _valueText->Text()}; }

void CheatKVPElement::Remove()
{
    Setup({});
    OnChanged();
    GetNode()->Destroy();
}

void CheatMenuElement::Setup(Content const& content)
{
    _titleText->SetText(content.Title);
    _elementText->SetText(content.Text);
    _buttonLabel->SetText(content.Button);
    _inputField->GetNode()->SetActive(content.HasField);
    _onClick = content.OnClick;
}

void CheatMenuElement::OnClick() { _onClick(_inputField->Text()); }

void CheatMenu::Show()
{
    Shell::EscapeButtonHandler::CloseDeveloperMenu = TryClose;
    if (_instance)
        _instance->GetNode()->SetActive(true);
    else
        _instance = Templates::Instantiate<CheatMenu>("UI/Developers/CheatMenu");
}

void CheatMenu::Close() { GetNode()->SetActive(false); }

bool CheatMenu::TryClose()
{
    if (!_instance || !_instance->GetNode()->IsSelfActive())
        return false;
    _instance->Close();
    return true;
}

void CheatMenu::AddElement(std::string title, std::string text, std::string button, std::function<void()> onClick)
{
    AddElement({std::move(title), std::move(text), std::move(button),
        [onClick = std::move(onClick)](std::string const&) { onClick(); }});
}

void CheatMenu::AddElement(CheatMenuElement::Content element)
{
    // One of an application that has ended knows services that have gone.
    std::erase_if(Elements(), [&](auto const& old) { return old.Title == element.Title && old.Text == element.Text; });
    Elements().push_back(std::move(element));
}

void CheatMenu::LoadOverrides()
{
    Chosen() = {ReadList<CheatKVPElementContent>(VariantsKey), ReadList<std::string>(PrivilegesKey)};
    auto& tests = Services::Need<Settings::ABTestManager>();
    for (auto const& [key, value] : Chosen().Variants)
        tests.AddOverride(key, value);
}

void CheatMenu::ForcePrivileges(Api::UserObject& user)
{
    if (Chosen().ClearsPrivileges)
        user.Privileges.clear();
    if (!Chosen().Privileges.empty())
        Api::UserObjectExtensions::TryInjectPrivileges(user, Chosen().Privileges);
}

void CheatMenu::OnCreate()
{
    _apiField->SetText(ServerTypeExtensions::LocalAPIServerUrl());
    _eventField->SetText(ServerTypeExtensions::LocalEventServerUrl());
    _gatewayField->SetText(ServerTypeExtensions::LocalPublicGatewayServerUrl());

    std::set<std::string> keys;
    auto const addVariant = [&](CheatKVPElementContent const& content) {
        if (keys.insert(content.KeyText).second)
            AddKVPElement(content);
    };
    for (auto const& content : Chosen().Variants)
        addVariant(content);
    auto& tests = Services::Need<Settings::ABTestManager>();
    for (auto const& [key, value] : tests.Defaults)
        addVariant({key, tests.GetString(key)});
    using namespace Api::PrivilegeName;
    for (auto const name : {Admin, Developer, Ambassador, SpecialUser, SpecialBusinessUser, BusinessUser,
             PublicCountryFeedpost, UserTournamentSupport}) {
        auto const row =
            Templates::Instantiate<CheatPrivilegeToggle>("UI/Developers/ToggleRow", _privilegeParent.Get());
        row->Setup(name, std::ranges::find(Chosen().Privileges, name) != Chosen().Privileges.end());
        _listeners += row->OnToggle.Add([this](CheatPrivilegeToggle&) { SaveOverrides(); });
        _privilegeToggles.emplace_back(row);
    }
    for (auto const& element : Elements())
        Templates::Instantiate<CheatMenuElement>("UI/Developers/MenuElement", _elementParent.Get())->Setup(element);
    for (auto const& tester : LoginAsButton::LoadTesters())
        Templates::Instantiate<LoginAsButton>("UI/Developers/LoginAsButton", _loginParent.Get())->Setup(*this, tester);
}

void CheatMenu::OnEnable()
{
    ShowTriggers();
    auto const& preferences = Device::Preferences::Get();
    _proxyField->SetText(preferences.GetString(ProxyUriKey, "http://10.0.2.2:9090"));
    ShowProxy(preferences.GetInt(ProxyOnKey) == 1);
}

void CheatMenu::OnClick_SetLocalServers()
{
    if (!_apiField->Text().empty())
        ServerTypeExtensions::SetLocalAPIServerUrl(_apiField->Text());
    if (!_eventField->Text().empty())
        ServerTypeExtensions::SetLocalEventServerUrl(_eventField->Text());
    if (!_gatewayField->Text().empty())
        ServerTypeExtensions::SetLocalPublicGatewayServerUrl(_gatewayField->Text());
}

void CheatMenu::OnClick_ToggleProxyServer()
{
    auto& preferences = Device::Preferences::Get();
    auto& config = Services::Need<AppConfig>();
    bool const wasOn = preferences.GetInt(ProxyOnKey) == 1;
    preferences.SetInt(ProxyOnKey, wasOn ? 0 : 1);
    if (!wasOn)
        preferences.SetString(ProxyUriKey, _proxyField->Text());
    std::optional<bool> isOn = !wasOn;
    if (!config.ApplyHTTPSettings()) {
        preferences.SetInt(ProxyOnKey, 0);
        config.ApplyHTTPSettings();
        isOn.reset();
    }
    preferences.Save();
    ShowProxy(isOn);
}

void CheatMenu::ShowProxy(std::optional<bool> isOn)
{
    _proxyText->SetText(!isOn ? "Not an address" : *isOn ? "On" : "Off");
    _proxyText->SetColor(Shell::ColorManager::GetColor(!isOn ? "CHART_RED" : *isOn ? "CVGREEN" : "CV_TEXT_GRAY"));
}

void CheatMenu::SetDebugTimeout() { Api::APIRequest::SetDebugTimeout(ReadSeconds(*_timeoutField)); }

void CheatMenu::SetDebugConnectionTimeout()
{
    Api::APIRequest::SetDebugConnectionTimeout(ReadSeconds(*_connectionTimeoutField));
}

void CheatMenu::CreateEmptyKVPElement() { AddKVPElement({}); }

void CheatMenu::AddKVPElement(CheatKVPElementContent const& content)
{
    auto const row = Templates::Instantiate<CheatKVPElement>("UI/Developers/KVPElement", _kvpParent.Get());
    row->Setup(content);
    _listeners += row->OnChanged.Add([this] { SaveOverrides(); });
    _kvpOverrides.emplace_back(row);
}

void CheatMenu::SaveOverrides()
{
    auto& chosen = Chosen();
    chosen.Variants.clear();
    std::set<std::string> keys;
    for (auto const& row : _kvpOverrides) {
        auto const content = row ? row->Content() : CheatKVPElementContent();
        if (content.KeyText.empty() || !keys.insert(content.KeyText).second)
            continue;
        chosen.Variants.push_back(content);
        Services::Need<Settings::ABTestManager>().AddOverride(content.KeyText, content.ValueText);
    }
    chosen.Privileges.clear();
    for (auto const& toggle : _privilegeToggles) {
        if (toggle->IsOn())
            chosen.Privileges.push_back(toggle->PrivilegeName());
    }
    auto& preferences = Device::Preferences::Get();
    preferences.SetString(VariantsKey, Json::Write(chosen.Variants));
    preferences.SetString(PrivilegesKey, Json::Write(chosen.Privileges));
    preferences.Save();
}

void CheatMenu::ToggleClearPrivileges(bool isOn) { Chosen().ClearsPrivileges = isOn; }

void CheatMenu::OnClick_OnboardingResetAll()
{
    Shell::TriggersAPI::SetDeveloperTriggers();
    ShowTriggers();
}

void CheatMenu::OnClick_LoadDeveloperTriggers()
{
    TaskUtils::Forget(Shell::TriggersAPI::LoadTriggersForDeveloper([menu = Handle<CheatMenu>(this)] {
        if (menu)
            menu->ShowTriggers();
    }));
}

void CheatMenu::ShowTriggers()
{
    while (_onboardingParent->ChildCount() > 0)
        _onboardingParent->Child(0)->DestroyNow();
    for (auto const& key : Shell::TriggerKeys::GetDeveloperList()) {
        auto const row =
            Templates::Instantiate<CheatPrivilegeToggle>("UI/Developers/ToggleRow", _onboardingParent.Get());
        row->Setup(key, Shell::TriggersAPI::HasTrigger(key));
        _listeners += row->OnToggle.Add([](CheatPrivilegeToggle& toggle) {
            if (toggle.IsOn())
                Shell::TriggersAPI::SetDeveloperTrigger(toggle.PrivilegeName());
            else
                Shell::TriggersAPI::RemoveDeveloperTrigger(toggle.PrivilegeName());
        });
    }
}

void CheatMenu::OnClick_Reboot() { TaskUtils::Forget(RebootAs(_accountField->Text(), _passwordField->Text())); }

Task<> CheatMenu::RebootAs(std::string account, std::string password)
{
    SaveOverrides();
    auto& session = Services::Need<Api::ISession>();
    (void)co_await session.LogOut();
    (void)co_await session.Login(account, password);
    Device::Lifecycle::Get().OnQuitRequested();
}

void CheatMenu::OnClick_AutoFillScores()
{
    if (auto const round = GameSession::GameManager::CurrentRound())
        ScoreFiller::Fill(*GameSession::GameManager::Current(), *round);
}

void CheatMenu::OnClick_DevFrameButton() { Services::Need<DeveloperFrameManager>().ToggleShow(); }

void CheatMenu::OnClick_CopyToClipboard()
{
    Device::Clipboard::Get().SetText(Services::Need<DeveloperFrameManager>().GetData());
}

void CheatMenu::OnClick_HardCrashButton(int type)
{
    switch (HardCrashType(type)) {
    case HardCrashType::NullReferenceException:
        Log::Info(std::to_string(*s_nowhere));
        break;
    case HardCrashType::StackOverflow:
        Recurse(0);
        break;
    case HardCrashType::InvalidMemoryAccess:
        s_nowhere[16] = 1;
        break;
    case HardCrashType::KillProcess:
        std::raise(SIGKILL);
        break;
    case HardCrashType::InfiniteLoop:
        for (;;)
            sleep(1);
    }
}

void CheatMenu::SoftCrash() { throw std::runtime_error("This is a soft crash."); }

MemberTable const& CheatPrivilegeToggle::Members()
{
    static auto const table = MemberTable::Of<CheatPrivilegeToggle>({
        Field<&CheatPrivilegeToggle::_cheatToggle>(),
        Field<&CheatPrivilegeToggle::_toggleText>(),
        Handler<&CheatPrivilegeToggle::OnValueChanged>(),
    });
    return table;
}

MemberTable const& CheatKVPElementContent::Members()
{
    static auto const table = MemberTable::Of<CheatKVPElementContent>({
        Field<&CheatKVPElementContent::KeyText>(),
        Field<&CheatKVPElementContent::ValueText>(),
    });
    return table;
}

MemberTable const& CheatKVPElement::Members()
{
    static auto const table = MemberTable::Of<CheatKVPElement>({
        Field<&CheatKVPElement::_keyText>(),
        Field<&CheatKVPElement::_valueText>(),
        Handler<&CheatKVPElement::OnEdited>(),
        Handler<&CheatKVPElement::Remove>(),
    });
    return table;
}

MemberTable const& CheatMenuElement::Members()
{
    static auto const table = MemberTable::Of<CheatMenuElement>({
        Field<&CheatMenuElement::_titleText>(),
        Field<&CheatMenuElement::_elementText>(),
        Field<&CheatMenuElement::_buttonLabel>(),
        Field<&CheatMenuElement::_inputField>(),
        Handler<&CheatMenuElement::OnClick>(),
    });
    return table;
}

MemberTable const& CheatMenu::Members()
{
    static auto const table = MemberTable::Of<CheatMenu>({
        Field<&CheatMenu::_apiField>(),
        Field<&CheatMenu::_eventField>(),
        Field<&CheatMenu::_gatewayField>(),
        Field<&CheatMenu::_proxyField>(),
        Field<&CheatMenu::_proxyText>(),
        Field<&CheatMenu::_timeoutField>(),
        Field<&CheatMenu::_connectionTimeoutField>(),
        Field<&CheatMenu::_accountField>(),
        Field<&CheatMenu::_passwordField>(),
        Field<&CheatMenu::_loginParent>(),
        Field<&CheatMenu::_kvpParent>(),
        Field<&CheatMenu::_privilegeParent>(),
        Field<&CheatMenu::_onboardingParent>(),
        Field<&CheatMenu::_elementParent>(),
        Handler<&CheatMenu::Close>(),
        Handler<&CheatMenu::OnClick_SetLocalServers>(),
        Handler<&CheatMenu::OnClick_ToggleProxyServer>(),
        Handler<&CheatMenu::SetDebugTimeout>(),
        Handler<&CheatMenu::SetDebugConnectionTimeout>(),
        Handler<&CheatMenu::CreateEmptyKVPElement>(),
        Handler<&CheatMenu::ToggleClearPrivileges>(),
        Handler<&CheatMenu::OnClick_OnboardingResetAll>(),
        Handler<&CheatMenu::OnClick_LoadDeveloperTriggers>(),
        Handler<&CheatMenu::OnClick_Reboot>(),
        Handler<&CheatMenu::OnClick_AutoFillScores>(),
        Handler<&CheatMenu::OnClick_DevFrameButton>(),
        Handler<&CheatMenu::OnClick_CopyToClipboard>(),
        Handler<&CheatMenu::OnVerifyScoresToggle>(),
        Handler<&CheatMenu::OnClick_HardCrashButton>(),
        Handler<&CheatMenu::SoftCrash>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<CheatPrivilegeToggle>("CheatPrivilegeToggle"),
    ComponentType::Add<CheatKVPElement>("CheatKVPElement"),
    ComponentType::Add<CheatMenuElement>("CheatMenuElement"),
    ComponentType::Add<CheatMenu>("CheatMenu"),
};

}
