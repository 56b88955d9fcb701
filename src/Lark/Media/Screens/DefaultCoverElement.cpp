#include "Lark/Media/Screens/DefaultCoverElement.h"

#include "Lark/Media/Screens/MediaCacheImage.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Media {

using namespace Stage;

void DefaultCoverElement::Setup(
    std::string const& url, std::function<void(DefaultCoverElement&)> selectCoverCallback, bool isSelected)
{
    if (url.empty())
        return;
    if (_image)
        _image->SetImage(url);
    _url = url;
    _selectedCallback = std::move(selectCoverCallback);
    ToggleSelected("", isSelected);
}

void DefaultCoverElement::ToggleSelected(std::string_view selectedUrl, bool isSelected)
{
    bool const shows = isSelected || selectedUrl == _url;
    SceneNodeExtensions::SetActiveIfNeeded(_selectedIcon, shows);
    SceneNodeExtensions::SetActiveIfNeeded(_selectedBorder, shows);
}

void DefaultCoverElement::OnClick_Select()
{
    if (_selectedCallback)
        _selectedCallback(*this);
}

std::shared_ptr<Texture> DefaultCoverElement::Texture() const { return _image ? _image->Texture() : nullptr; }

MemberTable const& DefaultCoverElement::Members()
{
    static auto const table = MemberTable::Of<DefaultCoverElement>({
        Field<&DefaultCoverElement::_selectedBorder>().Optional(),
        Field<&DefaultCoverElement::_selectedIcon>().Optional(),
        Field<&DefaultCoverElement::_image>(),
        Handler<&DefaultCoverElement::OnClick_Select>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<DefaultCoverElement>("DefaultCoverElement");

}
