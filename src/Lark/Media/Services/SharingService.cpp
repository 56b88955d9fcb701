/*
 * Gathers texts, pictures and stored media into a ShareContent and hands it to the device's sheet,
 * or to ShareMenu where there is none. Both Share functions prepare the content and end in
 * ShowSheet, which logs the outcome and shows an error if it failed; trouble during the
 * preparation is reported by HandleError and ends the share before a sheet opens. SharePost and
 * ShareMessage merely choose between the two. The link functions at the end are separate: they ask
 * the server and leave errors to the caller.
 */
#include "Lark/Media/Services/SharingService.h"

#include <filesystem>

#include "Core/IOUtils.h"
#include "Core/MainLoop.h"
#include "Core/MemberTable.h"
#include "Core/QueryUtils.h"
#include "Core/UnhandledExceptions.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Uri.h"
#include "Lark/Chat/Model/Conversation.h"
#include "Lark/Media/Model/ContentTypes.h"
#include "Lark/Media/Services/MediaStoreService.h"
#include "Lark/Media/Services/ShareMenu.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Social/Model/Post.h"
#include "Stage/Drawing/Png.h"

namespace Lark::Media::SharingService {

using Device::ShareContent;
using Device::ShareResult;

namespace {

struct ShareRequest {
    std::optional<std::string> Key; // The server assigns it.
    std::string Deeplink;

    static MemberTable const& Members();
};

MemberTable const& ShareRequest::Members()
{
    static auto const table = MemberTable::Of<ShareRequest>({
        Field<&ShareRequest::Key>(),
        Field<&ShareRequest::Deeplink>(),
    });
    return table;
}

void HandleError(ErrorPtr const& error)
{
    Shell::PopupManager::Error(error);
    Analytics::LogError(error, {{"event_action", "SharingService"}});
}

void LogShareResult(ShareResult result, std::string const& shareType, std::string const& source)
{
    // Indexed by the number of the result, so the names have to stand in the order of ShareResult.
    constexpr char const* names[] = {"Unknown", "Cancelled", "Done"};
    Analytics::Log("SharingService_ShareCompleted",
        {{"Source", source}, {"ShareType", shareType.empty() ? "unknown" : shareType}, {"Result", names[int(result)]}});
}

// Takes the error to show from the caller, who knows what was being shared. The sheet's own error
// only decides that there is one, and is logged as "Unknown".
Task<> ShowSheet(ShareContent content, std::string shareType, std::string source, ErrorPtr failure)
{
    try {
        auto& sheet = Device::ShareSheet::Get();
        auto const shown = sheet.IsAvailable() ? sheet.Show(std::move(content)) : ShareMenu::Show(std::move(content));
        auto const result = co_await shown;
        LogShareResult(result.HasError() ? ShareResult::Unknown : result.Value(), shareType, source);
        if (result.HasError())
            HandleError(failure);
    } catch (TaskCancelled const&) {
        throw; // The application ends.
    } catch (std::exception const&) {
        LogException("SharingService");
        HandleError(Error::MediaSharingError());
    }
}

bool IsLink(std::string const& text)
{
    // One space or line break makes it a text, so a sentence that contains an address isn't taken
    // for a link.
    return text.find_first_of(" \t\r\n") == std::string::npos && Api::Uri::Parse(text);
}

Task<std::string> EncodePng(Stage::TexturePtr image)
{
    // Encoding is left to a worker. A missing image gives empty bytes, which Share treats like a
    // failed encoding.
    return MainLoop::RunInBackground([image] { return image ? Stage::Png::Encode(*image) : std::string(); });
}

Task<Result<std::string>> FetchVideo(MediaFile file)
{
    // Being a coroutine matters here: the indicator lives in its frame, and so stays until the
    // video has arrived.
    Shell::LoadingIndicator::Scope const loading({.ForceShow = true, .PreventInput = true});
    co_return co_await Services::Need<MediaStoreService>().GetVideoPath(std::move(file));
}

}

MemberTable const& ShareObject::Members()
{
    static auto const table = MemberTable::Of<ShareObject>({
        Field<&ShareObject::Key>(),
        Field<&ShareObject::Deeplink>(),
    });
    return table;
}

Task<> Share(std::string text, std::string source, ShareOptions options)
{
    ShareContent content;
    std::string shareType = options.Images.empty() ? "" : "screenshot";
    if (IsLink(text)) {
        // The link itself goes into Url, and the subject is the text beside it.
        content.Text = options.Subject;
        content.Url = text;
        shareType = "link";
    } else if (!text.empty() && options.Images.empty()) {
        content.Text = text;
        shareType = "text";
    }
    // All images get the same name. Where they are saved through ShareMenu, it numbers them:
    // "screenshot.png", "screenshot (2).png".
    auto const fileName = (options.FileName.empty() ? "screenshot" : options.FileName) + ".png";
    for (auto const& image : options.Images) {
        auto bytes = co_await EncodePng(image);
        // One image that fails ends the whole share, rather than sending the others without it.
        if (bytes.empty()) {
            HandleError(Error::MediaSharingError());
            co_return;
        }
        content.Attachments.push_back({std::move(bytes), std::string(ContentTypes::ImagePng), fileName});
    }
    if (!options.OverrideShareType.empty())
        shareType = options.OverrideShareType;
    co_await ShowSheet(std::move(content), shareType, source, Error::GeneralSharingError());
}

Task<> Share(MediaFile file, std::string cacheKey, std::string source)
{
    if (!file.IsValid()) {
        HandleError(Error::GeneralSharingError());
        co_return;
    }
    auto path = Services::Need<MediaStoreService>().GetFilePath(&file, cacheKey);
    // The error that fits the step reached so far: a general one for media, another once a video
    // has to be fetched, and the fetch's own if that fails. It also serves for the reading and the
    // sheet below.
    auto failure = Error::MediaSharingError();
    if (path.empty() && ContentTypes::IsVideo(file.ContentType)) {
        failure = Error::VideoSharingError();
        auto const fetched = co_await FetchVideo(file);
        if (fetched.HasError())
            failure = fetched.Error();
        else
            path = fetched.Value();
    }
    std::optional<std::string> bytes;
    if (!path.empty())
        bytes = co_await IOUtils::FileReadAsync(path);
    // A picture that isn't in the store ends here too, as its path is still empty and nothing was
    // read.
    if (!bytes || bytes->empty()) {
        HandleError(failure);
        co_return;
    }
    // Appended to the name in the store: a JPEG stored as "abc" is shared as "abc.jpg". Types
    // other than these two keep the name as it is.
    std::string const extension = file.ContentType == ContentTypes::ImageJpeg ? ".jpg"
        : file.ContentType == ContentTypes::ImagePng                          ? ".png"
                                                                              : "";
    ShareContent content;
    content.Attachments.push_back(
        {std::move(*bytes), file.ContentType, std::filesystem::path(path).filename().string() + extension});
    std::string const shareType = extension.empty() ? "video" : "image";
    co_await ShowSheet(std::move(content), shareType, source, failure);
}

// Not a coroutine itself. Share takes its arguments by value, so the post need not outlive this
// call, only the task does.
Task<> SharePost(Social::Post const& post, std::string source, std::string subject)
{
    if (post.File.IsValid())
        return Share(post.File, post.Id, std::move(source));
    return Share(post.Body, std::move(source), ShareOptions{.Subject = std::move(subject)});
}

Task<> ShareMessage(Chat::Message const& message, std::string source, std::string subject)
{
    // The key joins both ids: message "7" of conversation "12" is looked up as "12_7".
    if (message.File && message.File->IsValid())
        return Share(*message.File, message.ConversationId + "_" + message.Id, std::move(source));
    return Share(message.Body, std::move(source), ShareOptions{.Subject = std::move(subject)});
}

Task<Result<ShareObject>> GetObfuscatedlink(std::string link)
{
    // Only the deeplink is set; the key comes back in the answer.
    return Api::APIRequest::Post("share", 2).SetBodyJSON(ShareRequest{.Deeplink = std::move(link)}).Do<ShareObject>();
}

Task<Result<ShareObject>> GetDecodedLink(std::string key)
{
    // The key becomes part of the path, where a slash or question mark in it would otherwise
    // change the address.
    return Api::APIRequest::Get("share/" + QueryUtils::UrlEncode(key), 2).Do<ShareObject>();
}

}
