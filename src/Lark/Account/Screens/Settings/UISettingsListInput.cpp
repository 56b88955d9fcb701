/*
 * Shows one choice from the user's record and opens the page on which it is changed. The entry's
 * key decides in each step which field is meant. A click opens a list or picker page, whose answer
 * comes back through a callback or event to one of the selection methods. These change the record
 * directly, without SetSetting, and then call Save, which sends it and raises the refresh that
 * updates this row and the others.
 */
#include <algorithm>

#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Lark/Account/Screens/Choosing/ListSelectView.h"
#include "Lark/Account/Screens/Choosing/SelectGolfClub.h"
#include "Lark/Account/Screens/Choosing/SelectStateViewController.h"
#include "Lark/Account/Screens/Settings/SettingsKeys.h"
#include "Lark/Account/Screens/Settings/UISettingsInput.h"
#include "Lark/Api/UserObjectExtensions.h"
#include "Lark/Courses/Services/CountryAPI.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/WhileSignedIn.h"
#include "Lark/Storage/MemoryCache.h"
#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Account {

using Shell::Router;
using Texts::Globalization::ToLocalizedCountry;
using Texts::ScriptLocalization::Get;

// A value that is chosen on a page of its own and sent at once: the language, country, state or home club, by the
// entry's key. It is never read-only.
class UISettingsListInput final : public SettingsInputBase {
public:
    static MemberTable const& Members();

    using SettingsInputBase::Init;
    void Init(Settings::SettingConfig const& config) override;

private:
    void OnUserRefresh() override;
    void UpdateInputText(Api::UserObject const& user);

    void OnClick_Choose();
    void ChooseCountry();
    void ChooseLanguage();
    Task<> OnCountrySelected(Courses::CountryObject country);
    void OnStateSelected(std::optional<Courses::State> const& state);
    void OnClubSelected(Courses::ClubObjectPtr const& club);
    void OnLanguageSelected(std::string const& language);
    void Save();

    Handle<Stage::Label> _input;

    // Copied for each entry, but read only for the language.
    std::vector<Settings::SettingDataValue> _values;
    // Waits for the pick on the state or club page. One is enough, since a row has one key.
    Subscription _picking;
};

namespace {

// The route carries only the key, so the options travel through the memory cache. They are stored
// before the page opens, which needs them there.
void OpenList(std::string const& key, ListSelectView::Options options)
{
    Storage::MemoryCache::Set(key, std::optional(std::move(options)));
    Router::Next("/listselect/" + key);
}

}

void UISettingsListInput::Init(Settings::SettingConfig const& config)
{
    SettingsInputBase::Init(config);
    _values = config.DataValues;
    // OnUserRefresh may return without writing anything, so text from an earlier use is cleared
    // first.
    _input->SetText("");
    OnUserRefresh();
}

void UISettingsListInput::OnUserRefresh()
{
    auto const user = CurrentUser().User();
    if (!user || !GetNode()->Parent())
        return;
    // The row for the state is there only if the user's country is known and has states. As Save
    // raises a refresh, choosing another country shows or hides it at once.
    if (_key == SettingsKeys::State) {
        auto const country = Services::Need<Courses::CountryAPI>().CountryById(user->CountryId);
        GetNode()->SetActive(country && !country->States.empty());
    }
    UpdateInputText(*user);
}

void UISettingsListInput::UpdateInputText(Api::UserObject const& user)
{
    // A name from the record is shown as it is, as outside text; if it is empty, the given term is
    // shown instead. A user without a state thus sees the text of "UISettingsListInputScript_1".
    auto const show = [this](std::string const& name, char const* termWithout) {
        if (name.empty())
            _input->SetTerm(termWithout);
        else
            _input->SetText(Texts::Outside(name));
    };
    if (_key == SettingsKeys::Language) {
        // The name stays empty here, so that the term of the language is used. A saved language
        // that isn't among the values gives an empty term.
        auto const value = std::ranges::find(_values, user.Language, &Settings::SettingDataValue::Reference);
        show("", value == _values.end() ? "" : value->LabelTerm.c_str());
    } else if (_key == SettingsKeys::Country) {
        show(ToLocalizedCountry(user.CountryCode, user.Country), "");
    } else if (_key == SettingsKeys::State) {
        show(user.State, "UISettingsListInputScript_1");
    } else if (_key == SettingsKeys::Club) {
        show(Api::UserObjectExtensions::GetHomeClubName(user), "NoHomeClubName");
    }
}

void UISettingsListInput::OnClick_Choose()
{
    auto const user = CurrentUser().User();
    if (!user)
        return;
    auto const countryId = std::to_string(user->CountryId);
    if (_key == SettingsKeys::Language) {
        ChooseLanguage();
    } else if (_key == SettingsKeys::Country) {
        ChooseCountry();
    } else if (_key == SettingsKeys::State) {
        // Subscribed before the page opens, so that no pick is missed. The event belongs to the
        // page's class and not to one opening of it, which is why the handler ends the
        // subscription.
        _picking =
            SelectStateViewController::OnListElementClicked.Add([this](auto const& state) { OnStateSelected(state); });
        Router::Next("/login/register/selectstate/" + countryId);
    } else if (_key == SettingsKeys::Club) {
        _picking = SelectGolfClub::OnListElementClicked.Add([this](auto const& club) { OnClubSelected(club); });
        Router::Next("/settings/selectclub/" + countryId);
    }
}

void UISettingsListInput::ChooseCountry()
{
    ListSelectView::Options options{.Title = Get("SelectCountryView_1")};
    for (auto const& country : Services::Need<Courses::CountryAPI>().CountryList()) {
        // Countries with an underscore in their name are left out: "A_B" would not be listed, "A
        // B" would.
        if (country.CountryName.find('_') == std::string::npos)
            options.Data.push_back(
                {.Name = ToLocalizedCountry(country.CountryCode, country.CountryName), .Data = country});
    }
    // The cast must name the very type that was stored in Data, here the whole country, or
    // any_cast throws.
    options.CallBack = [this](std::any const& data) {
        TaskUtils::Forget(OnCountrySelected(std::any_cast<Courses::CountryObject>(data)));
    };
    OpenList("settingscountryselect", std::move(options));
}

void UISettingsListInput::ChooseLanguage()
{
    ListSelectView::Options options{.Title = Get("Language_01"), .IsOrderedData = true, .Search = false};
    // Get translates the name for display, while the reference is what comes back and is saved.
    for (auto const& value : _values)
        options.Data.push_back({.Name = Get(value.LabelTerm), .Data = value.Reference});
    options.CallBack = [this](std::any const& data) { OnLanguageSelected(std::any_cast<std::string>(data)); };
    OpenList("settingslanguage", std::move(options));
}

// A handicap account belongs to the federation of one country, so it is unlinked first.
Task<> UISettingsListInput::OnCountrySelected(Courses::CountryObject country)
{
    // Picking the present country again must end here, or it would unlink the handicap account for
    // nothing.
    if (!CurrentUser().User() || CurrentUser().User()->CountryId == country.CountryId)
        co_return;
    Shell::LoadingIndicator::Scope const loading({.ForceShow = true, .PreventInput = true});
    auto& handicaps = Services::Need<Handicaps::WHSService>();
    // If unlinking fails, the record is still untouched and the old country stays.
    if (auto const error = co_await Shell::WhileSignedIn(handicaps.Manager.Logout())) {
        error->DebugLog("UISettingsListInput::OnCountrySelected: ");
        handicaps.Analytics.LogError(error);
        Shell::PopupManager::Error(error);
        co_return;
    }
    // Fetched again after the wait, during which the user may have signed out.
    auto const user = CurrentUser().User();
    if (!user)
        co_return;
    user->Country = country.CountryName;
    user->CountryId = country.CountryId;
    user->CountryCode = country.CountryCode;
    // The old state belongs to the old country. Clearing both fields lets the row for the state
    // ask for a new one.
    user->State.clear();
    user->StateId = 0;
    Save();
}

void UISettingsListInput::OnStateSelected(std::optional<Courses::State> const& state)
{
    // Ended before the tests, so that a pick that changes nothing also ends the wait.
    _picking.End();
    auto const user = CurrentUser().User();
    if (!state || !user || user->StateId == state->StateId)
        return;
    user->State = state->StateName;
    user->StateId = state->StateId;
    Save();
}

void UISettingsListInput::OnClubSelected(Courses::ClubObjectPtr const& club)
{
    _picking.End();
    auto const user = CurrentUser().User();
    // The club has its id as text and the record as a number, so "123" is compared as 123.
    if (!club || !user || user->HomeClubId == StringExtensions::AsLong(club->ClubId))
        return;
    user->HomeClub = club->ClubName;
    user->HomeClubId = StringExtensions::AsLong(club->ClubId);
    Save();
}

void UISettingsListInput::OnLanguageSelected(std::string const& language)
{
    auto const user = CurrentUser().User();
    if (!user || user->Language == language)
        return;
    user->Language = language;
    Save();
}

// All that follows the record changes at once, also without a network: the other rows, and the language.
void UISettingsListInput::Save()
{
    // The fields were set directly, so the record has to be marked before TryPatch. The refresh is
    // then raised without waiting for the answer.
    auto& user = CurrentUser();
    user.MarkAsDirty();
    TaskUtils::Forget(user.TryPatch());
    user.OnRefresh(user.User());
}

MemberTable const& UISettingsListInput::Members()
{
    static auto const table = MemberTable::Of<UISettingsListInput, SettingsInputBase>({
        Field<&UISettingsListInput::_input>(),
        Handler<&UISettingsListInput::OnClick_Choose>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<UISettingsListInput>("UISettingsListInput");

}
