/*
 * Sends reports to the server and keeps a copy of each successful one in a local store, under a
 * key made of type and target. IsReported asks only that store, so it needs no request.
 */
#include "Lark/Api/ReportingAPI.h"

#include "Core/MemberTable.h"
#include "Core/QueryUtils.h"
#include "Core/Text.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Storage/Drafts.h"

namespace Lark::Api {

namespace {

// A post "42" has the key "Post_42", so a user with the same id doesn't clash with it.
std::string GetKey(ReportType type, std::string const& targetId) { return EnumText(type) + "_" + targetId; }

}

EnumNames const& NamesOf(ReportType)
{
    static EnumNames const names{{"User", ReportType::User}, {"Post", ReportType::Post}};
    return names;
}

bool ReportData::IsValid() const { return !Text::IsBlank(TargetId); }

MemberTable const& ReportData::Members()
{
    static auto const table = MemberTable::Of<ReportData>({
        Field<&ReportData::Type>(),
        Field<&ReportData::TargetId>(),
        Field<&ReportData::Reason>(),
    });
    return table;
}

ReportingAPI::ReportingAPI(std::shared_ptr<Storage::KeyValueStore> store, ISession& session)
    : _store(std::move(store)), _session(session)
{
}

Task<ErrorPtr> ReportingAPI::Report(ReportData report, std::string draft)
{
    if (!_session.Data().IsValid())
        co_return Error::InvalidSession();
    if (!report.IsValid())
        co_return Error::InvalidParameters();
    auto const path = "report/" + EnumText(report.Type) + "/" + QueryUtils::UrlEncode(report.TargetId);
    auto const owner = _user.Hold();
    auto const error = co_await Storage::Drafts::Send(draft, report.Reason.value_or(""),
        [=](std::string const& key) { return APIRequest::Post(path, 2).SetKey(key).SetBodyJSON(report).DoError(); });
    // When the user has changed during the send, nothing is stored, or the next user would seem to
    // have made the report.
    if (!error && owner.IsCurrent())
        _store->Set(GetKey(report.Type, report.TargetId), report);
    co_return error;
}

bool ReportingAPI::IsReported(ReportType type, std::string const& targetId)
{
    // A default ReportData has a blank target and so is invalid, while a stored one was checked by
    // Report before it was sent.
    return _store->Get<ReportData>(GetKey(type, targetId)).Value().Data.IsValid();
}

}
