#include "Lark/Controls/Input/UnsentText.h"

#include <utility>
#include <vector>

#include "Core/EnumNames.h"
#include "Core/Text.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Shell/FocusManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Storage/AppData.h"
#include "Stage/Text/InputField.h"

namespace Lark::Controls {

namespace {

std::vector<UnsentText*> s_open;

}

UnsentText::~UnsentText() { std::erase(s_open, this); }

static void SaveOpen()
{
    for (auto* const open : s_open)
        open->Save();
}

std::string UnsentText::KeyOf(std::string const& place)
{
    return Storage::AppData::OwnedKey(
        Shell::SignedInUserId(), EnumText(Api::APIRequest::GetServer()) + "/UnsentTexts/" + place);
}

void UnsentText::Open(Stage::InputField& field, std::string key)
{
    Close();
    _field = &field;
    _key = std::move(key);
    s_open.push_back(this);
    field.SetText(Load(_key));
    field.OnValueChanged.Add(this, &UnsentText::OnTyped);
    if (auto const focus = Services::Get<Shell::FocusManager>())
        _leavingApp = focus->OnFocus.Add([this](bool) { Save(); });
}

void UnsentText::Close()
{
    Save();
    _saving.Cancel();
    _leavingApp.End();
    if (_field)
        _field->OnValueChanged.Remove(this, &UnsentText::OnTyped);
    _field = nullptr;
    _key.clear();
    std::erase(s_open, this);
}

void UnsentText::OnTyped()
{
    _saving.Do([this] { Save(); });
}

void UnsentText::Save()
{
    if (_field)
        Store(_key, _field->Text());
}

std::string UnsentText::Load(std::string const& key)
{
    auto const data = Services::Get<Storage::AppData>();
    return data ? data->Get<std::string>(key) : "";
}

void UnsentText::Store(std::string const& key, std::string const& text)
{
    auto const data = Services::Get<Storage::AppData>();
    if (!data || text == Load(key))
        return;
    if (Text::IsBlank(text))
        data->Remove({key});
    else
        data->Set(key, text);
}

void UnsentText::Move(std::string const& from, std::string const& to, std::string const& text)
{
    if (auto const data = Services::Get<Storage::AppData>())
        data->Set({{to, text}, {from, std::string()}});
}

Task<ErrorPtr> UnsentText::DropOnceSent(std::string key, Task<ErrorPtr> sending)
{
    SaveOpen();
    auto const error = co_await sending;
    if (!error)
        Replace(key, "");
    co_return error;
}

void UnsentText::PutBack(std::string const& from, std::string const& to)
{
    SaveOpen();
    auto text = Load(from);
    if (text.empty())
        return;
    if (auto const typedSince = Load(to); !typedSince.empty())
        text += " " + typedSince;
    Move(from, to, text);
    Replace(to, text);
}

void UnsentText::Replace(std::string const& key, std::string const& text)
{
    Store(key, text);
    for (auto* const open : std::vector(s_open)) {
        if (open->_key == key && open->_field)
            open->_field->SetText(text);
    }
}

}
