#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Core/Record.h"
#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Media/Model/MediaData.h"
#include "Lark/Media/Model/MediaFile.h"

namespace Lark::Chat {
class Message;
}

namespace Lark::Social {
struct Post;
}

// Shares texts, links and media through the device's share sheet, and makes and resolves short links. A share shows its
// own errors, and its task ends when the sheet has closed. The source names the calling feature for analytics.
namespace Lark::Media::SharingService {

constexpr char DeeplinkPropName[] = "ref"; // The query parameter that carries a key in a link.

// A short code, printed as a QR code say, and the link without a scheme that it stands for: "profile/42".
struct ShareObject {
    std::string Key;
    std::string Deeplink;

    static MemberTable const& Members();
};

struct ShareOptions {
    std::string Subject; // Only goes with a link.
    std::vector<Stage::TexturePtr> Images;
    std::string OverrideShareType; // For analytics.
    std::string FileName; // Of the images, without an extension; "screenshot" if empty.
};

// With images, a text that is no web link is left out.
Task<> Share(std::string text, std::string source, ShareOptions options = {});
// A picture must be in the media store already; a video is fetched if it isn't.
Task<> Share(MediaFile file, std::string cacheKey, std::string source);
// The medium if there is one, else the text.
Task<> SharePost(Social::Post const& post, std::string source, std::string subject = {});
Task<> ShareMessage(Chat::Message const& message, std::string source, std::string subject = {});

Task<Result<ShareObject>> GetObfuscatedlink(std::string link);
Task<Result<ShareObject>> GetDecodedLink(std::string key);

}
