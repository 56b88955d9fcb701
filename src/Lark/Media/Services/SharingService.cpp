#include "Lark/Media/Services/SharingService.h"

#include "Core/MemberTable.h"
#include "Core/QueryUtils.h"
#include "Lark/Api/APIRequest.h"

namespace Lark::Media::SharingService {

MemberTable const& ShareObject::Members()
{
    static auto const table = MemberTable::Of<ShareObject>({
        Field<&ShareObject::Key>(),
        Field<&ShareObject::Deeplink>(),
    });
    return table;
}

Task<Result<ShareObject>> GetDecodedLink(std::string key)
{
    return Api::APIRequest::Get("share/" + QueryUtils::UrlEncode(key), 2).Do<ShareObject>();
}

}
