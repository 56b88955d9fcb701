/*
 * Appends a header entry without a template, but only when the title differs from that of the
 * current section.
 */
#include "Lark/Controls/Lists/RowList.h"

#include "Lark/Controls/Labels/TextElement.h"

namespace Lark::Controls {

void RowList::AddHeader(std::string title)
{
    if (title == _section)
        return;
    _section = title;
    _entries.push_back(
        {{}, [title = std::move(title)](Stage::Node& node) { node.GetComponent<TextElement>()->Setup(title); }});
}

}
