/*
 * Declares the service for reports together with the record that it both sends and stores. Report
 * files a ReportData under its type and target, and IsReported finds it again by these two.
 */
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "Core/Handle.h"
#include "Core/Record.h"
#include "Core/Task.h"
#include "Lark/Api/Session.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Base/Services.h"
#include "Lark/Storage/KeyValueStore.h"

namespace Lark::Api {

enum class ReportType { User = 0, Post = 1 };

EnumNames const& NamesOf(ReportType);

struct ReportData {
    ReportType Type = ReportType::User;
    // Mustn't be blank, or Report refuses without asking the server.
    std::string TargetId;
    std::optional<std::string> Reason;

    bool IsValid() const;

    static MemberTable const& Members();
};

// Reports abusive users and posts to the server, and remembers what the signed-in user has reported.
class ReportingAPI final : public IAppService, public Trackable {
public:
    ReportingAPI(std::shared_ptr<Storage::KeyValueStore> store, ISession& session);

    Task<ErrorPtr> Report(ReportData report, std::string draft = {}); // Its place (Storage/Drafts.h).
    bool IsReported(ReportType type, std::string const& targetId);

private:
    std::shared_ptr<Storage::KeyValueStore> _store;
    // Only a reference, so the session must outlive this object.
    ISession& _session;
    // Declared after _store, which its callback uses: members are destroyed in reverse order, so
    // the store outlasts it.
    PerUser<> _user{[this] { _store->Clear(); }};
};

}
