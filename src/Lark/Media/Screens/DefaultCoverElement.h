#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "Stage/Component.h"

namespace Lark::Stage {

class Texture;

}

namespace Lark::Media {

class MediaCacheImage;

// One of the cover pictures that everybody can choose.
class DefaultCoverElement : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(std::string const& url, std::function<void(DefaultCoverElement&)> selectCoverCallback, bool isSelected);
    void ToggleSelected(std::string_view selectedUrl, bool isSelected = false); // By either.
    void OnClick_Select();

    std::shared_ptr<Stage::Texture> Texture() const;
    std::string const& Url() const { return _url; }

private:
    Handle<Stage::Node> _selectedBorder;
    Handle<Stage::Node> _selectedIcon;
    Handle<MediaCacheImage> _image;
    std::function<void(DefaultCoverElement&)> _selectedCallback;
    std::string _url;
};

}
