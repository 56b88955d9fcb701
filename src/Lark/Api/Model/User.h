#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Record.h"
#include "Lark/Api/Model/UserConfig.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Courses/Model/CountryObject.h"
#include "Lark/Media/Model/MediaFile.h"

namespace Lark::Api {

struct UserAssets {
    std::optional<Media::MediaFile> Avatar;
    std::optional<Media::MediaFile> Cover;

    static MemberTable const& Members();
};

struct UserClub {
    int64_t Id = 0; // -1 for none.
    std::string Name;

    static MemberTable const& Members();
};

// The signed-in user's relation to this user.
struct UserViewer {
    int64_t Id = 0;
    bool HasBlocked = false;
    bool IsFriend = false;
    bool IsFavorite = false;

    static MemberTable const& Members();
};

// The short record of a user inside other answers: members of conversations, authors of posts.
struct User {
    int64_t Id = 0;
    std::string FirstName;
    std::string LastName;
    Lark::Gender Gender = Lark::Gender::unknown;
    UserAssets Assets;
    UserClub HomeClub;
    std::optional<Courses::CountryObject> Country;
    std::vector<std::string> Privileges; // Names only.
    float Hcp = 0;
    std::string Status;
    Game::AddToGameAudiencePolicy AddToGameAudiencePolicy = Game::AddToGameAudiencePolicy::everyone;
    UserViewer Viewer;
    bool IsTemporary = false; // No account of its own.
    bool IsInactive = false;
    bool IsDeleted = false;

    std::string FullName() const;
    bool HasPrivilege(std::string_view name) const;
    bool IsBanned() const;
    UserType GetUserType() const { return Api::GetUserType(Privileges); }

    static MemberTable const& Members();
};

}
