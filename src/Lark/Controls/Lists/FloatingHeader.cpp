#include "Lark/Controls/Lists/FloatingHeader.h"

#include <algorithm>

#include "Lark/Controls/Labels/TextElement.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Controls {

using namespace Stage;

void FloatingHeader::Setup(std::vector<Handle<TextElement>> headers, ScrollView* scrollRect)
{
    _headers = std::move(headers);
    _scrollRect = Handle<ScrollView>(scrollRect);
    _currentHeader = -1;
}

void FloatingHeader::OnCreate() { _restingY = GetNode()->AnchoredPosition().Y; }

void FloatingHeader::Clear() { Setup({}, nullptr); }

void FloatingHeader::UpdateElement()
{
    if (_headers.empty() || !_scrollRect || !_scrollRect->Content)
        return;
    if (_scrollRect->VerticalPosition() >= 1) {
        GetNode()->SetActive(false);
        return;
    }
    // The last head that has reached the upper edge of the view.
    auto const edge = -_scrollRect->Content->AnchoredPosition().Y;
    auto chosen = -1;
    auto lowest = 0.f;
    auto const height = GetNode()->Height();
    auto room = height; // Down to the next head, which pushes this one away.
    for (int i = 0; i < int(_headers.size()); ++i) {
        auto const& header = _headers[std::size_t(i)];
        if (!header)
            continue;
        auto const y = header->GetNode()->AnchoredPosition().Y;
        if (y > edge && (chosen < 0 || y < lowest)) {
            chosen = i;
            lowest = y;
        }
        if (y <= edge)
            room = std::min(room, edge - y);
    }
    GetNode()->SetAnchoredY(_restingY + height - room);
    GetNode()->SetActive(chosen >= 0); // Above the first head there is nothing to repeat.
    if (chosen >= 0 && chosen != _currentHeader) {
        auto const& header = *_headers[std::size_t(chosen)];
        auto const background = header.Background();
        _textElement->Setup(header.TextComponent()->Text(),
            background ? std::optional(background->Color()) : std::nullopt, header.TextComponent()->Color());
    }
    _currentHeader = chosen;
}

MemberTable const& FloatingHeader::Members()
{
    static auto const table = MemberTable::Of<FloatingHeader>({Field<&FloatingHeader::_textElement>()});
    return table;
}

static ComponentType const Registered = ComponentType::Add<FloatingHeader>("FloatingHeader");

}
