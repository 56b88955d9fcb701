/*
 * Turns the credentials for each kind of token into named fields for a request, behind one
 * interface. A caller should ask IsValid first, because GetRequestFields builds its pairs without
 * checking them. IsValid looks only at the text held here, so a valid token can still be refused
 * by the receiver. The values are set in the constructor and don't change afterwards.
 */
#pragma once

#include <string>
#include <utility>
#include <vector>

// What proves to a federation that the user is one of its members. Never log these.
namespace Lark::Handicaps {

using RequestFields = std::vector<std::pair<std::string, std::string>>;

class IProviderAuthToken {
public:
    virtual ~IProviderAuthToken() = default;

    // Returns copies of the credentials in plain text, so the result needs the same care as the
    // token.
    virtual RequestFields GetRequestFields() const = 0;
    virtual bool IsValid() const = 0; // Complete enough to be sent.
};

class FGUAuthToken final : public IProviderAuthToken {
public:
    FGUAuthToken(std::string username, std::string password)
        : _username(std::move(username)), _password(std::move(password))
    {
    }

    RequestFields GetRequestFields() const override { return {{"username", _username}, {"password", _password}}; }
    bool IsValid() const override { return !_username.empty() && !_password.empty(); }

private:
    std::string _username;
    std::string _password;
};

class SGFAuthToken final : public IProviderAuthToken {
public:
    SGFAuthToken(std::string account, std::string password) : _account(std::move(account)), _pwd(std::move(password)) {}

    // One field carries both values: account ab with password cd gives ab:cd.
    RequestFields GetRequestFields() const override { return {{"token", _account + ":" + _pwd}}; }
    bool IsValid() const override { return !_account.empty() && !_pwd.empty(); }

private:
    std::string _account;
    std::string _pwd;
};

class RFEGAuthToken final : public IProviderAuthToken {
public:
    explicit RFEGAuthToken(std::string federationCode) : _federationCode(std::move(federationCode)) {}

    RequestFields GetRequestFields() const override { return {{"token", _federationCode}}; }
    // At least four characters: 1234 passes and 123 doesn't.
    bool IsValid() const override { return _federationCode.size() > 3; }

private:
    std::string _federationCode;
};

// From GolfboxManager. Lark's server exchanges the code, not the phone.
class GolfboxAuthToken final : public IProviderAuthToken {
public:
    GolfboxAuthToken(std::string code, std::string codeVerifier, std::string redirect, std::string scope)
        : _golfboxCode(std::move(code)),
          _codeVerifier(std::move(codeVerifier)),
          _redirect(std::move(redirect)),
          _scope(std::move(scope))
    {
    }

    RequestFields GetRequestFields() const override
    {
        return {
            {"code", _golfboxCode}, {"code_verifier", _codeVerifier}, {"redirect_url", _redirect}, {"scope", _scope}};
    }
    // Redirect and scope may be empty; their fields are included all the same.
    bool IsValid() const override { return !_golfboxCode.empty() && !_codeVerifier.empty(); }

private:
    std::string _golfboxCode;
    std::string _codeVerifier;
    std::string _redirect;
    std::string _scope;
};

}
