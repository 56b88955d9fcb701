// Brings the fields and pickers of resources/UI/SpecimenInput.xml into the states that only code can cause.

#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Lark/Api/User.h"
#include "Lark/Controls/BarChart.h"
#include "Lark/Controls/CountryFlagImage.h"
#include "Lark/Controls/DatePicker.h"
#include "Lark/Controls/ExpandableTextField.h"
#include "Lark/Controls/HcpInputKeyboard.h"
#include "Lark/Controls/IncrementalValuePicker.h"
#include "Lark/Controls/InputFieldWrapper.h"
#include "Lark/Controls/ListRows.h"
#include "Lark/Controls/NavigationWidget.h"
#include "Lark/Controls/PickerInt.h"
#include "Lark/Controls/PieChart.h"
#include "Lark/Controls/PlayerAvatarsComponent.h"
#include "Lark/Controls/PickerString.h"
#include "Lark/Controls/ScrollingNumber.h"
#include "Lark/Controls/TabComponents.h"
#include "Lark/Controls/TimePicker.h"
#include "Lark/Media/MediaCacheImage.h"
#include "Lark/Media/TextureExtensions.h"
#include "Lark/Results/LegacyRoundObject.h"
#include "Lark/Shell/AppCanvas.h"
#include "Stage/Resources.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Controls {

using namespace Stage;

namespace {

// The pieces are joined into one literal, so each needs its own space at the end. The link has the
// form that TextLinkHandler takes apart: "url" is the kind and "terms" the data.
constexpr char LongText[] = "The course runs along the old harbour, with the wind from the sea on the first nine. "
                            "<b>Bring a jacket</b>, also in "
                            "July. The greens are fast and fair, and the third hole has a view that one remembers. "
                            "After the round there is soup "
                            "in the club house, and on Sundays cake. Guests are welcome after ten. "
                            "<color=#087A45><link=\"url:terms\">The rules "
                            "of the house</link></color> hang beside the door.";

// Fills its controls once in OnStart, apart from the pictures, which follow when ShowPhotos has
// loaded them. Each click handler opens one picker and passes a callback, and all the callbacks
// end in Show, which writes the answer to a single label.
class InputSpecimen : public Component {
public:
    static MemberTable const& Members()
    {
        // None of these fields is marked Optional, and the code below uses the handles without a
        // check, so the template has to set them all.
        static auto const table = MemberTable::Of<InputSpecimen>({
            Field<&InputSpecimen::_email>("_email"),
            Field<&InputSpecimen::_failed>("_failed"),
            Field<&InputSpecimen::_answer>("_answer"),
            Field<&InputSpecimen::_numberKeys>("_numberKeys"),
            Field<&InputSpecimen::_longText>("_longText"),
            Field<&InputSpecimen::_rolling>("_rolling"),
            Field<&InputSpecimen::_person>("_person"),
            Field<&InputSpecimen::_players>("_players"),
            Field<&InputSpecimen::_flag>("_flag"),
            Field<&InputSpecimen::_bars>("_bars"),
            Field<&InputSpecimen::_pie>("_pie"),
            Field<&InputSpecimen::_round>("_round"),
            Field<&InputSpecimen::_photo>("_photo"),
            Field<&InputSpecimen::_clip>("_clip"),
            Field<&InputSpecimen::_missing>("_missing"),
            Field<&InputSpecimen::_choices>("_choices"),
            Field<&InputSpecimen::_face>("_face"),
            Field<&InputSpecimen::_navigation>("_navigation"),
            Field<&InputSpecimen::_headTabs>("_headTabs"),
            Handler<&InputSpecimen::OnClick_Handicap>("OnClick_Handicap"),
            Handler<&InputSpecimen::OnClick_Number>("OnClick_Number"),
            Handler<&InputSpecimen::OnClick_Text>("OnClick_Text"),
            Handler<&InputSpecimen::OnClick_Date>("OnClick_Date"),
            Handler<&InputSpecimen::OnClick_Time>("OnClick_Time"),
        });
        return table;
    }

protected:
    void OnStart() override
    {
        // Both fields get the same rule: a text without a dot fails. The two triggers are combined
        // as flags, so the rule runs when editing ends and also when code asks for it.
        for (auto const& field : {_email, _failed}) {
            field->AddValidationFunction([](std::string const& text) { return text.find('.') != text.npos; },
                "Enter a full e-mail address", ValidationTriggerType::OnEndEdit | ValidationTriggerType::Custom);
        }
        // Runs the rule at once for this field alone, without waiting for the user. It reaches the
        // rule because Custom is among the triggers given above.
        _failed->ValidateInput(ValidationTriggerType::Custom);
        _longText->Init(LongText);
        _rolling->GetAsTween(9.8f, 12.3f, 3);
        _person->Setup("", "Priya Raman", 2);
        std::vector<Api::User> players;
        // The size is read before the user is added, so the ids count up from 0: Owen gets 0 and
        // Lea gets 5.
        for (auto const name : {"Owen", "Maja", "Priya", "Jonas", "Ada", "Lea"})
            players.push_back({.Id = int64_t(players.size()), .FirstName = name});
        // The pointers are taken in a second loop, when the list of players has its final size.
        // Adding a player may move the list's storage, which would leave earlier pointers
        // dangling.
        std::vector<Api::User const*> pointers;
        for (auto const& player : players)
            pointers.push_back(&player);
        _players->SetAvatars(pointers);
        _flag->Setup("SE");
        _bars->SetValues({18, 45, 37}, false, 30);
        _bars->SetDescriptions({"Left", "Hit", "Right"});
        _pie->SetValues({3, 9, 5, 1});
        // The callback captures this object and turns the number into text, as Show takes only
        // strings.
        _numberKeys->Open(18, [this](int number) { Show(std::to_string(number)); });
        // The round gets the same six players, so that the avatars are also set up from a round
        // and not only from a list of users.
        Results::LegacyRoundObject round;
        for (auto const& player : pointers)
            round.WithPlayers.emplace_back(player);
        _round->Setup(round);
        _missing->SetImage("");
        // The template must list at least two choices, because the indexes aren't checked.
        _choices[0]->SetData("Ternholm Links", "18 holes", {}, false);
        _choices[1]->SetData("Heath at Birkmoor", {}, {}, true);
        _headTabs->SetActiveTab(0);
        // OnStart doesn't wait for the pictures; the navigation below is set up without them.
        TaskUtils::Forget(ShowPhotos());
        _navigation->Setup(nullptr,
            {{"", "Fields", ButtonActionType::View, "/template/UI.SpecimenInput"},
                {"", "Movement", ButtonActionType::View, "/template/UI.SpecimenMoving"},
                {"", "Controls", ButtonActionType::View, "/template/UI.Specimen"}},
            0, true);
    }

private:
    Task<> ShowPhotos()
    {
        // One texture is loaded and then shared by three controls. None of them is given a picture
        // here before the load has finished.
        auto const photo = co_await Media::TextureExtensions::LoadTextureAsync(Resources::Find("pictures/photo.png"));
        _photo->OverrideImage(photo);
        _clip->OverrideImage(photo);
        _face->Setup(photo, "Ada Holm");
    }
    void OnClick_Number()
    {
        // The range is that of the holes on a course, 1 to 18. The picked hole comes later through
        // the callback, not as a result of this call.
        Open<PickerInt>("PickerInt")
            ->Setup(
                "Start hole", 1, 18, [this](int hole) { Show(std::to_string(hole)); }, "Where does your group begin?",
                0, 10);
    }
    void OnClick_Handicap()
    {
        // This keyboard is opened by its own static Show instead of Open below. The handicap is
        // text on the way in and out, so the answer needs no conversion.
        HcpInputKeyboard::Show("12.4", [this](std::string const& handicap) { Show(handicap); });
    }
    void OnClick_Text()
    {
        // The callback gets the chosen text itself and not its index, so it can be shown as it is.
        Open<PickerString>("PickerString")
            ->SetupForValue(
                "Tee", {"White", "Yellow", "Blue", "Red", "Orange"}, [this](std::string const& tee) { Show(tee); }, {},
                1);
    }
    void OnClick_Date()
    {
        auto const picker = Open<DatePicker>("PickerDate");
        // The handler is added before the picker opens, so no pick can come too early for it. The
        // pattern has no leading zeros: 31 May 2026 reads "31.5.2026".
        picker->OnValuePicked.Add(this, [this](DateTime date) { Show(Format::Date(date, "d.M.yyyy")); });
        picker->Open(
            "Date of the round", DateTime(2020, 1, 1), 2030, DateTime(2026, 5, 31), true, {}, ErrorTextType::Rounds);
    }
    void OnClick_Time()
    {
        auto const picker = Open<TimePicker>("PickerTime");
        // As with the date, the handler is in place before the picker opens.
        picker->OnValuePicked.Add(this, [this](TimeSpan time) { Show(time.ToText()); });
        picker->Open("Tee time", 7, 5, true);
    }
    template<typename T>
    T* Open(std::string const& name)
    {
        // The name is that of the template below UI/Elements: "PickerInt" opens
        // "UI/Elements/PickerInt". Type and name are given separately, so a caller must choose a
        // pair that belongs together. The callers use the result without checking it for null.
        return Shell::AppCanvas::Instance()->OpenResourceToView<T>("UI/Elements/" + name);
    }
    // Each answer replaces the one before, whichever picker it came from.
    void Show(std::string const& answer) { _answer->SetText(answer); }

    Handle<Label> _answer;
    Handle<IncrementalValuePicker> _numberKeys;
    Handle<ExpandableTextFieldComponent> _longText;
    Handle<ScrollingNumber> _rolling;
    Handle<Media::UserAvatar> _person;
    Handle<PlayerAvatarsComponent> _players;
    Handle<CountryFlagImage> _flag;
    Handle<BarChart> _bars;
    Handle<PieChart> _pie;
    // The same kind of control as _players, but filled from a round.
    Handle<PlayerAvatarsComponent> _round;
    Handle<Media::MediaCacheImage> _photo;
    Handle<Media::MediaCacheImage> _clip;
    Handle<Media::MediaCacheImage> _missing;
    // OnStart uses the entries 0 and 1.
    std::vector<Handle<UIListObject>> _choices;
    Handle<Media::UserAvatar> _face;
    Handle<NavigationWidget> _navigation;
    Handle<TabComponent> _headTabs;
    Handle<InputFieldWrapper> _email;
    // Has the same rule as _email, but is validated from the start.
    Handle<InputFieldWrapper> _failed;
};

// Registration is a side effect of initialising this constant, which nothing here reads.
ComponentType const Registered = ComponentType::Add<InputSpecimen>("InputSpecimen");

}

}
