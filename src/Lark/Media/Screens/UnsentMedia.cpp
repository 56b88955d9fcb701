#include "Lark/Media/Screens/UnsentMedia.h"

#include <set>
#include <utility>

#include "Core/IOUtils.h"
#include "Core/MainLoop.h"
#include "Core/QueryUtils.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Input/UnsentText.h"
#include "Lark/Storage/AppData.h"

namespace Lark::Media::UnsentMedia {

namespace {

PerUser<std::set<std::string>> s_onTheirWay;

std::string TypeKey(std::string const& key) { return key + "/Media"; }
std::string FileOf(std::string const& key)
{
    return Services::Need<AppConfig>().CachingSettings.DataPath("unsent_" + QueryUtils::UrlEncode(key));
}

}

Task<> Keep(std::string key, MediaData media)
{
    auto const file = FileOf(key);
    if (media.MediaPath.empty() || media.MediaPath == file || IsOnItsWay(key))
        co_return;
    bool const isCopied = co_await MainLoop::RunInBackground(
        [=] { return IOUtils::FileCopy(media.MediaPath, file, /*overwrite=*/true); });
    if (isCopied)
        Services::Need<Storage::AppData>().Set(TypeKey(key), int(media.Type));
}

MediaData Load(std::string const& key)
{
    auto const type = MediaType(Services::Need<Storage::AppData>().Get<int>(TypeKey(key)));
    if (type == MediaType::None || IsOnItsWay(key))
        return {};
    return {.Type = type, .MediaPath = FileOf(key)};
}

void Drop(std::string const& key)
{
    Services::Need<Storage::AppData>().Remove({TypeKey(key)});
    IOUtils::FileDelete(FileOf(key));
}

Task<ErrorPtr> DropOnceSent(std::string key, Task<ErrorPtr> sending)
{
    auto const onTheirWay = s_onTheirWay.Hold();
    onTheirWay->insert(key);
    auto const error = co_await Controls::UnsentText::DropOnceSent(key, std::move(sending));
    onTheirWay->erase(key);
    if (!error)
        Drop(key);
    co_return error;
}

bool IsOnItsWay(std::string const& key) { return s_onTheirWay->contains(key); }

}
