#pragma once

#include <string>

#include "Core/Record.h"
#include "Core/Result.h"
#include "Core/Task.h"

namespace Lark::Media::SharingService {

// A short code, printed as a QR code say, and the link without a scheme that it stands for: "profile/42".
struct ShareObject {
    std::string Key;
    std::string Deeplink;

    static MemberTable const& Members();
};

Task<Result<ShareObject>> GetDecodedLink(std::string key);

}
