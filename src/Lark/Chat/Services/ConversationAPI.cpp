#include "Lark/Chat/Services/ConversationAPI.h"

#include <algorithm>

#include "Core/QueryUtils.h"
#include "Core/Text.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/AssetAPI.h"
#include "Lark/Api/Session.h"
#include "Lark/Storage/KeyValueStore.h"

namespace Lark::Chat {

using Api::APIRequest;
using Media::MediaFile;

namespace {

constexpr int Version = 3;

std::string Path(std::string const& conversationId, std::string const& rest = "")
{
    return "conversation/" + QueryUtils::UrlEncode(conversationId) + rest;
}
std::string MessagePath(std::string const& conversationId, std::string const& messageId)
{
    return Path(conversationId, "/message/" + QueryUtils::UrlEncode(messageId));
}
std::string MemberPath(std::string const& conversationId, int64_t userId)
{
    return Path(conversationId, "/member/" + std::to_string(userId));
}

template<typename T>
Task<Result<T>> Refuse(ErrorPtr error)
{
    return Task<Result<T>>::FromValue(std::move(error));
}

bool IsGood(ConversationMemberPtr const& member)
{
    return member && !Text::IsBlank(member->ConversationId) && member->Id > 0;
}

}

ConversationAPI::ConversationAPI(
    Api::ISession& session, int pageSize, std::shared_ptr<Storage::KeyValueStore> userRights)
    : _session(session), _pageSize(pageSize), _userRights(std::move(userRights))
{
}

// None when the call can be made. The session comes first.
ErrorPtr ConversationAPI::Validate(bool isGood, ErrorPtr error) const
{
    if (!_session.Data().IsValid())
        return Error::InvalidSession();
    return isGood ? nullptr : error;
}

// ---- Conversations

Task<Result<std::vector<ConversationPtr>>> ConversationAPI::GetConversations()
{
    return APIRequest::Get("user/me/conversations", Version).Do<std::vector<ConversationPtr>>();
}

Task<Result<ConversationPtr>> ConversationAPI::GetConversation(std::string id)
{
    if (auto const error = Validate(!id.empty(), Error::ConversationInvalid()))
        return Refuse<ConversationPtr>(error);
    return APIRequest::Get(Path(id), Version).Do<ConversationPtr>();
}

Task<Result<ConversationPtr>> ConversationAPI::CreateOrModifyConversation(ConversationPtr conversation, std::string key)
{
    if (auto const error = Validate(bool(conversation), Error::ConversationInvalid()))
        return Refuse<ConversationPtr>(error);
    auto request = conversation->Id.empty() ? APIRequest::Post("user/me/conversations", Version)
                                            : APIRequest::Put(Path(conversation->Id), Version);
    return request.SetKey(key).SetBodyJSON(*conversation).Do<ConversationPtr>();
}

Task<ErrorPtr> ConversationAPI::DeleteConversation(std::string id)
{
    if (auto const error = Validate(!id.empty(), Error::ConversationInvalid()))
        return Task<ErrorPtr>::FromValue(error);
    return APIRequest::Delete(Path(id), Version).DoError();
}

Task<Result<ConversationPtr>> ConversationAPI::GameConversationCreate(int64_t gameId)
{
    if (auto const error = Validate(gameId >= 0, Error::InvalidGame()))
        return Refuse<ConversationPtr>(error);
    return APIRequest::Put("game/" + std::to_string(gameId) + "/conversation", Version)
        .SetQuery("joinCode", GetJoinCode(gameId))
        .Do<ConversationPtr>();
}

Task<Result<ConversationPtr>> ConversationAPI::GameConversationJoin(int64_t gameId)
{
    if (auto const error = Validate(gameId >= 0, Error::InvalidGame()))
        return Refuse<ConversationPtr>(error);
    auto const path = "game/" + std::to_string(gameId) + "/conversation/join/" + std::to_string(_session.Data().UserId);
    return APIRequest::Put(path, Version).SetQuery("joinCode", GetJoinCode(gameId)).Do<ConversationPtr>();
}

std::string ConversationAPI::GetJoinCode(int64_t gameId)
{
    return _userRights ? _userRights->Get<std::string>(std::to_string(gameId)).Value().Data : "";
}

// ---- Messages

Task<Result<MessagePtr>> ConversationAPI::AddOrModifyMessage(MessagePtr message, std::string key)
{
    if (auto const error = Validate(bool(message), Error::ConversationMessageInvalid()))
        return Refuse<MessagePtr>(error);
    auto request = message->Id.empty() ? APIRequest::Post(Path(message->ConversationId, "/messages"), Version)
                                       : APIRequest::Put(MessagePath(message->ConversationId, message->Id), Version);
    return request.SetKey(key).SetBodyJSON(*message).Do<MessagePtr>();
}

Task<ErrorPtr> ConversationAPI::DeleteMessage(MessagePtr message)
{
    if (auto const error = Validate(bool(message), Error::ConversationMessageInvalid()))
        return Task<ErrorPtr>::FromValue(error);
    return APIRequest::Delete(MessagePath(message->ConversationId, message->Id), Version).DoError();
}

Task<ErrorPtr> ConversationAPI::MarkLastSeen(MessagePtr message)
{
    bool const isGood = message && !message->ConversationId.empty() && message->Seq > 0;
    if (auto const error = Validate(isGood, Error::ConversationMessageInvalid()))
        return Task<ErrorPtr>::FromValue(error);
    return APIRequest::Put(MemberPath(message->ConversationId, _session.Data().UserId) + "/lastseen", Version)
        .SetQuery("seq", message->Seq)
        .DoError();
}

// ---- Members

Task<Result<ConversationMemberPtr>> ConversationAPI::AddOrModifyMember(ConversationMemberPtr member)
{
    if (auto const error = Validate(IsGood(member), Error::ConversationMemberInvalid()))
        return Refuse<ConversationMemberPtr>(error);
    return APIRequest::Put(MemberPath(member->ConversationId, member->Id), Version)
        .SetBodyJSON(*member)
        .Do<ConversationMemberPtr>();
}

Task<Result<std::vector<ConversationMemberPtr>>> ConversationAPI::AddOrModifyMembers(
    std::string conversationId, std::vector<ConversationMemberPtr> members)
{
    if (auto const error = Validate(std::ranges::all_of(members, IsGood), Error::ConversationMemberInvalid()))
        return Refuse<std::vector<ConversationMemberPtr>>(error);
    return APIRequest::Put(Path(conversationId, "/members"), Version)
        .SetBodyJSON(members)
        .Do<std::vector<ConversationMemberPtr>>();
}

Task<ErrorPtr> ConversationAPI::DeleteMember(std::string conversationId, int64_t userId)
{
    if (auto const error = Validate(!Text::IsBlank(conversationId), Error::ConversationInvalid()))
        return Task<ErrorPtr>::FromValue(error);
    return APIRequest::Delete(MemberPath(conversationId, userId), Version).DoError();
}

// ---- Files

Task<Result<MediaFile>> ConversationAPI::GetIcon(std::string id)
{
    if (auto const error = Validate(!Text::IsBlank(id), Error::InvalidParameters()))
        return Refuse<MediaFile>(error);
    return APIRequest::Get(Path(id, "/asset/icon"), Version).Do<MediaFile>();
}

Task<Result<MediaFile>> ConversationAPI::ConfirmIconUpload(std::string id)
{
    if (auto const error = Validate(!Text::IsBlank(id), Error::InvalidParameters()))
        return Refuse<MediaFile>(error);
    return APIRequest::Post(Path(id, "/asset/icon/confirmupload"), Version).Do<MediaFile>();
}

Task<ErrorPtr> ConversationAPI::DeleteIcon(std::string id)
{
    if (auto const error = Validate(!Text::IsBlank(id), Error::InvalidParameters()))
        return Task<ErrorPtr>::FromValue(error);
    return APIRequest::Delete(Path(id, "/asset/icon"), Version).DoError();
}

Task<Result<MediaFile>> ConversationAPI::GetMessageFile(std::string conversationId, std::string messageId)
{
    bool const isGood = !Text::IsBlank(conversationId) && !Text::IsBlank(messageId);
    if (auto const error = Validate(isGood, Error::InvalidParameters()))
        return Refuse<MediaFile>(error);
    return APIRequest::Get(MessagePath(conversationId, messageId) + "/file", Version).Do<MediaFile>();
}

Task<Result<MediaFile>> ConversationAPI::ConfirmMediaUpload(MessagePtr message)
{
    bool const isGood = message && !Text::IsBlank(message->ConversationId) && !Text::IsBlank(message->Id);
    if (auto const error = Validate(isGood, Error::InvalidParameters()))
        return Refuse<MediaFile>(error);
    return Api::AssetAPI::ConfirmUpload(MessagePath(message->ConversationId, message->Id) + "/file/confirmupload");
}

// ---- Pages

std::unique_ptr<MessagePager> ConversationAPI::GetMessagePager(std::string const& id) const
{
    return std::make_unique<MessagePager>(
        Path(id, "/messages"), _pageSize, Version, Api::RequestWrapper::Pairs{{"markAsSeen", true}}, IsSameMessage);
}

std::unique_ptr<MessagePager> ConversationAPI::GetMediaPager(std::string const& id) const
{
    return std::make_unique<MessagePager>(
        Path(id, "/media"), _pageSize, Version, Api::RequestWrapper::Pairs(), IsSameMessage);
}

std::unique_ptr<MemberPager> ConversationAPI::GetMembersPager(std::string const& id) const
{
    return std::make_unique<MemberPager>(Path(id, "/members"), _pageSize, Version, Api::RequestWrapper::Pairs(),
        [](auto const& left, auto const& right) { return left && right && left->Id == right->Id; });
}

}
