/*
 * Fills labels with texts that come from the caller, the version service or a translated term. The
 * parts are independent of one another. Only the header keeps something between calls: the term of
 * its title, from which each Setup builds the text anew.
 */
#include "Lark/Controls/Labels/TextElements.h"

#include "Lark/Base/Services.h"
#include "Lark/Shell/Prompts/AppVersionManager.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"
#include "Stage/Text/Terms.h"

namespace Lark::Controls {

using namespace Stage;

void TwoTextElement::SetData(std::string_view title, std::string_view content)
{
    // Each label is optional, so a row may show only one of the two.
    if (titleField)
        titleField->SetText(title);
    if (contentField)
        contentField->SetText(content);
}

void GenericElementTextPopulater::SetData(std::map<std::string, std::string> const& texts)
{
    for (auto const label : GetNode()->GetComponentsInChildren<Label>()) {
        // The nearest named node counts, and of that only its first label.
        for (auto node = label->GetNode(); node; node = node == GetNode() ? nullptr : node->Parent()) {
            // A node whose name isn't in the map is passed over and its parent is tried, up to and
            // including this component's own node.
            auto const text = texts.find(node->Name());
            if (text == texts.end())
                continue;
            if (node->GetComponentInChildren<Label>() == label)
                label->SetText(text->second);
            // Ends the search even if the label wasn't the first one, so that it can't take the
            // text of a node further up.
            break;
        }
    }
}

void VersionText::OnEnable()
{
    auto const label = GetComponent<Label>();
    auto const version = Services::Get<Shell::AppVersionManager>();
    if (label && version)
        label->SetText(version->GetVersionText());
}

void WidgetHeader::OnCreate()
{
    // Read before Setup writes to the title. The term still has its places to fill when Setup is
    // called again with other values.
    if (_title)
        _term = _title->Term();
}

void WidgetHeader::Setup(bool showButton, std::vector<std::string> const& values)
{
    // Comes before the check, so the button is also switched for a header without a title or a
    // term.
    SceneNodeExtensions::SetActiveIfNeeded(_button, showButton);
    if (!_title || _term.empty())
        return;
    auto text = Terms::Get(_term);
    for (std::size_t i = 0; i < values.size(); ++i) {
        auto const place = "{" + std::to_string(i) + "}";
        // With "{0} of {1}" and the values 3 and 18 the title reads "3 of 18". The search goes on
        // behind the inserted value; otherwise a value that contains its own place would be
        // replaced forever.
        for (auto at = text.find(place); at != text.npos; at = text.find(place, at + values[i].size()))
            text.replace(at, place.size(), values[i]);
    }
    _title->SetText(text);
}

MemberTable const& TwoTextElement::Members()
{
    static auto const table = MemberTable::Of<TwoTextElement>({
        Field<&TwoTextElement::titleField>().Optional(),
        Field<&TwoTextElement::contentField>().Optional(),
    });
    return table;
}

MemberTable const& WidgetHeader::Members()
{
    static auto const table = MemberTable::Of<WidgetHeader>({
        Field<&WidgetHeader::_title>().Optional(),
        Field<&WidgetHeader::_button>().Optional(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<TwoTextElement>("TwoTextElement"),
    ComponentType::Add<GenericElementTextPopulater>("GenericElementTextPopulater"),
    ComponentType::Add<VersionText>("VersionText"),
    ComponentType::Add<WidgetHeader>("WidgetHeader"),
};

}
