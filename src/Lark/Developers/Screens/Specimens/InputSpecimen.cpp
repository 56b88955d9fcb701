// Brings the fields and pickers of resources/UI/Developers/SpecimenInput.xml into the states that only code can cause.

#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Lark/Api/Model/User.h"
#include "Lark/Controls/Charts/BarChart.h"
#include "Lark/Controls/Charts/PieChart.h"
#include "Lark/Controls/Input/InputFieldWrapper.h"
#include "Lark/Controls/Input/Pickers/DatePicker.h"
#include "Lark/Controls/Input/Pickers/HcpInputKeyboard.h"
#include "Lark/Controls/Input/Pickers/IncrementalValuePicker.h"
#include "Lark/Controls/Input/Pickers/PickerInt.h"
#include "Lark/Controls/Input/Pickers/PickerString.h"
#include "Lark/Controls/Input/Pickers/TimePicker.h"
#include "Lark/Controls/Labels/CountryFlagImage.h"
#include "Lark/Controls/Labels/ExpandableTextField.h"
#include "Lark/Controls/Lists/ListRows.h"
#include "Lark/Controls/Motion/ScrollingNumber.h"
#include "Lark/Controls/Tabs/NavigationWidget.h"
#include "Lark/Controls/Tabs/TabComponents.h"
#include "Lark/Media/Screens/MediaCacheImage.h"
#include "Lark/Media/Services/TextureExtensions.h"
#include "Lark/Results/Model/LegacyRoundObject.h"
#include "Lark/Results/Screens/PlayerAvatarsComponent.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Stage/Resources.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Developers {

using namespace Controls;

using namespace Stage;

namespace {

// Long enough to need expanding, with bold, coloured and linked text, so that a cut through markup
// can be seen too.
constexpr char LongText[] = "The course runs along the old harbour, with the wind from the sea on the first nine. "
                            "<b>Bring a jacket</b>, also in "
                            "July. The greens are fast and fair, and the third hole has a view that one remembers. "
                            "After the round there is soup "
                            "in the club house, and on Sundays cake. Guests are welcome after ten. "
                            "<color=#087A45><link=\"url:terms\">The rules "
                            "of the house</link></color> hang beside the door.";

// Fills fields, charts, avatars and rows when the page starts, and opens the pickers on a tap.
// Whatever a picker or the number keys return goes through Show to one label, so the tester sees
// exactly what the callback received.
class InputSpecimen : public Component {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<InputSpecimen>({
            Field<&InputSpecimen::_email>(),
            Field<&InputSpecimen::_failed>(),
            Field<&InputSpecimen::_answer>(),
            Field<&InputSpecimen::_numberKeys>(),
            Field<&InputSpecimen::_longText>(),
            Field<&InputSpecimen::_rolling>(),
            Field<&InputSpecimen::_person>(),
            Field<&InputSpecimen::_players>(),
            Field<&InputSpecimen::_flag>(),
            Field<&InputSpecimen::_bars>(),
            Field<&InputSpecimen::_pie>(),
            Field<&InputSpecimen::_round>(),
            Field<&InputSpecimen::_photo>(),
            Field<&InputSpecimen::_clip>(),
            Field<&InputSpecimen::_missing>(),
            Field<&InputSpecimen::_choices>(),
            Field<&InputSpecimen::_face>(),
            Field<&InputSpecimen::_navigation>(),
            Field<&InputSpecimen::_headTabs>(),
            Handler<&InputSpecimen::OnClick_Handicap>(),
            Handler<&InputSpecimen::OnClick_Number>(),
            Handler<&InputSpecimen::OnClick_Text>(),
            Handler<&InputSpecimen::OnClick_Date>(),
            Handler<&InputSpecimen::OnClick_Time>(),
        });
        return table;
    }

protected:
    void OnStart() override
    {
        // Both fields get the same plain rule, that the text must contain a dot: "owen" fails and
        // "a.b" passes. It is there to cause the error, not to check addresses.
        for (auto const& field : {_email, _failed}) {
            // The triggers are joined as flags: the rule runs when editing ends, and also when
            // code asks for it with Custom.
            field->AddValidationFunction([](std::string const& text) { return text.find('.') != text.npos; },
                "Enter a full e-mail address", ValidationTriggerType::OnEndEdit | ValidationTriggerType::Custom);
        }
        // Only this field is checked at once, after its rule has been added, so a text without a
        // dot shows the error straight away. The other field waits until it is edited.
        _failed->ValidateInput(ValidationTriggerType::Custom);
        _longText->Init(LongText);
        _rolling->GetAsTween(9.8f, 12.3f, 3);
        _person->Setup("", "Priya Raman", 2);
        // The size before each insertion serves as the id, so Owen gets 0 and Lea gets 5.
        std::vector<Api::User> players;
        for (auto const name : {"Owen", "Maja", "Priya", "Jonas", "Ada", "Lea"})
            players.push_back({.Id = int64_t(players.size()), .FirstName = name});
        // The addresses are taken in a second loop, once the list is complete. Taken while it
        // still grew, they would dangle as soon as the vector moved its elements. They end with
        // OnStart, as the players are local.
        std::vector<Api::User const*> pointers;
        for (auto const& player : players)
            pointers.push_back(&player);
        _players->SetAvatars(pointers);
        _flag->Setup("SE");
        // Three values for the three descriptions below, in the same order; together they make
        // 100.
        _bars->SetValues({18, 45, 37}, /*smallIsGood=*/false, 30);
        _bars->SetDescriptions({"Left", "Hit", "Right"});
        _pie->SetValues({3, 9, 5, 1});
        _numberKeys->Open(18, [this](int number) { Show(std::to_string(number)); });
        // A round with the same six players, so that the row filled from a round can be compared
        // with the row filled from a plain list.
        Results::LegacyRoundObject round;
        for (auto const& player : pointers)
            round.WithPlayers.emplace_back(player);
        _round->Setup(round);
        _missing->SetImage("");
        // One row with a second line and not selected, one without it and selected. The page has
        // to supply at least two rows, as the index is not checked.
        _choices[0]->SetData("Ternholm Links", "18 holes", {}, /*selected=*/false);
        _choices[1]->SetData("Heath at Birkmoor", {}, {}, /*selected=*/true);
        _headTabs->SetActiveTab(0);
        // The photos load on their own; the rest of OnStart does not wait for them.
        TaskUtils::Forget(ShowPhotos());
        // The buttons lead to three specimen pages by their template routes. The first is this
        // page itself, and the 0 after the list matches its place.
        _navigation->Setup(nullptr,
            {{"", "Fields", ButtonActionType::View, "/template/UI.Developers.SpecimenInput"},
                {"", "Movement", ButtonActionType::View, "/template/UI.Developers.SpecimenMoving"},
                {"", "Controls", ButtonActionType::View, "/template/UI.Developers.Specimen"}},
            0, /*showSelectedLine=*/true);
    }

private:
    // Loads one picture and puts it into three controls, so that the same image can be compared in
    // each shape. Until it has arrived they keep what the template gave them.
    Task<> ShowPhotos()
    {
        auto const photo = co_await Media::TextureExtensions::LoadTextureAsync(Resources::Find("pictures/photo.png"));
        _photo->OverrideImage(photo);
        _clip->OverrideImage(photo);
        _face->Setup(photo, "Ada Holm");
    }
    // Offers the holes 1 to 18; the chosen number comes back as an int and is turned into text for
    // the label.
    void OnClick_Number()
    {
        Open<PickerInt>("PickerInt")
            ->Setup(
                "Start hole", 1, 18, [this](int hole) { Show(std::to_string(hole)); }, "Where does your group begin?",
                0, 10);
    }
    void OnClick_Handicap()
    {
        // The handicap goes in and comes back as text, so the label shows it just as the keyboard
        // wrote it.
        HcpInputKeyboard::Show("12.4", [this](std::string const& handicap) { Show(handicap); });
    }
    void OnClick_Text()
    {
        Open<PickerString>("PickerString")
            ->SetupForValue(
                "Tee", {"White", "Yellow", "Blue", "Red", "Orange"}, [this](std::string const& tee) { Show(tee); }, {},
                1);
    }
    void OnClick_Date()
    {
        auto const picker = Open<DatePicker>("PickerDate");
        // Subscribed before the picker is opened, so no choice can be missed. The pattern writes
        // day and month without leading zeros: 31 May 2026 becomes 31.5.2026.
        picker->OnValuePicked.Add(this, [this](DateTime date) { Show(Format::Date(date, "d.M.yyyy")); });
        picker->Open("Date of the round", DateTime(2020, 1, 1), 2030, DateTime(2026, 5, 31), /*isOverlay=*/true, {},
            ErrorTextType::Rounds);
    }
    void OnClick_Time()
    {
        auto const picker = Open<TimePicker>("PickerTime");
        // This picker returns a time of day as a span, not as a date, so it brings its own text
        // form.
        picker->OnValuePicked.Add(this, [this](TimeSpan time) { Show(time.ToText()); });
        picker->Open("Tee time", 7, 5, /*allowClear=*/true);
    }
    // Creates a picker on the app's canvas: "PickerInt" becomes "UI/Elements/PickerInt". T has to
    // be the component which that resource carries, since the callers use the returned pointer
    // without a test.
    template<typename T>
    T* Open(std::string const& name)
    {
        return Shell::AppCanvas::Instance()->OpenResourceToView<T>("UI/Elements/" + name);
    }
    // Each answer replaces the one before, whichever picker it came from.
    void Show(std::string const& answer) { _answer->SetText(answer); }

    Handle<Label> _answer;
    Handle<IncrementalValuePicker> _numberKeys;
    Handle<ExpandableTextFieldComponent> _longText;
    Handle<ScrollingNumber> _rolling;
    Handle<Media::UserAvatar> _person;
    Handle<Results::PlayerAvatarsComponent> _players;
    Handle<CountryFlagImage> _flag;
    Handle<BarChart> _bars;
    Handle<PieChart> _pie;
    Handle<Results::PlayerAvatarsComponent> _round;
    Handle<Media::MediaCacheImage> _photo;
    Handle<Media::MediaCacheImage> _clip;
    Handle<Media::MediaCacheImage> _missing;
    // OnStart reaches these by position, so their order in the page decides which one is shown as
    // selected.
    std::vector<Handle<UIListObject>> _choices;
    Handle<Media::UserAvatar> _face;
    Handle<NavigationWidget> _navigation;
    Handle<TabComponent> _headTabs;
    Handle<InputFieldWrapper> _email;
    Handle<InputFieldWrapper> _failed;
};

ComponentType const Registered = ComponentType::Add<InputSpecimen>("InputSpecimen");

}

}
