#include "Lark/Settings/OnlineServices.h"

#include "Core/Log.h"
#include "Core/QueryUtils.h"
#include "Core/TaskUtils.h"
#include "Lark/Api/APIRequest.h"

namespace Lark::Settings::OnlineServices {

Core::Core(TimeSpan retryRate, int retryLimit, ErrorHandler onError)
    : _retryRate(retryRate), _retryLimit(retryLimit), _onError(std::move(onError))
{
}

void Core::Run()
{
    if (!_isSignedIn)
        TaskUtils::Forget(SignIn());
}

Task<> Core::SignIn()
{
    Log::Info("Core::SignIn");
    for (int failures = 0;;) {
        // Nobody needs an account here, so a sign of life is all that a sign-in brings.
        auto const answer =
            co_await Api::APIRequest::NewPublicGateway(Api::HTTPMethod::GET, "meta/v1/ping", APILogging::None).Send();
        if (!answer.HasError())
            break;
        if (++failures >= _retryLimit) {
            failures = 0;
            if (_onError)
                _onError(Error::OnlineServicesLoginFailed()->SetMessage(answer.Error()->Message));
        }
        co_await TaskUtils::SafeDelay(_retryRate);
    }
    _isSignedIn = true;
}

void RemoteConfigClient::SetEnvironmentId(std::string id)
{
    _environmentId = std::move(id);
    _fetches.Cancel();
    _status = ConfigRequestStatus::None;
}

Task<> RemoteConfigClient::Fetch(std::string countryCode)
{
    auto const root = ServerTypeExtensions::ToStaticServer(Api::APIRequest::GetServer());
    _status = ConfigRequestStatus::Pending;
    auto const request = Api::RequestWrapper(
        root + "configuration/" + QueryUtils::UrlEncode(_environmentId), Api::HTTPMethod::GET, APILogging::Error)
                             .SetQuery("CountryCode", countryCode)
                             .DecodeJSON<std::map<std::string, std::string>>();
    TaskUtils::Forget(Apply(request));
    (void)co_await request; // The caller goes on even if the environment has changed meanwhile.
}

Task<> RemoteConfigClient::Apply(Task<Result<std::map<std::string, std::string>>> request)
{
    auto const values = co_await _fetches.Also(request);
    if (!values.HasError()) {
        _values = {values.Value().begin(), values.Value().end()};
        _heldEnvironmentId = _environmentId;
    }
    _status = values.HasError() ? ConfigRequestStatus::Failed : ConfigRequestStatus::Success;
    OnFetchCompleted(_status);
}

std::string const* RemoteConfigClient::Find(std::string_view key) const
{
    auto const found = _values.find(key);
    return found == _values.end() ? nullptr : &found->second;
}

}
