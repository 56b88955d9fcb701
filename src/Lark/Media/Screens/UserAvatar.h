#pragma once

#include <memory>
#include <string>

#include "Core/Event.h"
#include "Core/Task.h"
#include "Lark/Media/Screens/CachedPicture.h"
#include "Stage/Color.h"
#include "Stage/Component.h"

namespace Lark::Api {

struct ActivityUser;
struct User;
class UserObject;

}

namespace Lark::Game {

class Player;

}

namespace Lark::Results {

struct RoundParticipant;

}

namespace Lark::Stage {

class Box;
class Graphic;
class Label;
class RawImage;
class Texture;
using TexturePtr = std::shared_ptr<Texture>;

}

namespace Lark::Media {

// A person's photo, or the initials until there is one. See resources/Controls/UserAvatar.xml.
//
// For the signed-in user it always shows the current record, whichever record is passed. Safe in recycled rows: only
// the most recently set person is shown.
class UserAvatar : public CachedPicture {
public:
    static MemberTable const& Members();

    void Setup(int64_t userId); // Fetches the user.
    void Setup(Api::UserObject const* user);
    void Setup(Api::User const* user);
    void Setup(Game::Player const* player);
    void Setup(Results::RoundParticipant const& participant);
    void Setup(Api::ActivityUser const& user);
    template<typename T>
    void Setup(std::shared_ptr<T> const& person)
    {
        Setup(person.get());
    }
    void SetupForCurrentUser();
    // The id chooses the colour behind the initials.
    void Setup(std::string const& url, std::string const& userName, int64_t userId = 0);
    void Setup(Stage::TexturePtr const& avatar, std::string const& userName, int64_t userId = 0);
    void Clear();

    Stage::TexturePtr Texture() const; // Null while the initials show.

    static std::string GetInitials(std::string_view name); // "Owen Hartley" gives "OH".
    static Stage::Color GetColor(int64_t userId);

private:
    // For a record with a photo, unless it is that of the signed-in user.
    void SetupPerson(int64_t userId, bool isTemporary, std::string const& url, std::string const& name);
    void SetPerson(std::string const& userName, int64_t userId);
    void SetAvatar(Stage::TexturePtr const& texture);
    Task<> Fetch(int64_t userId);
    Task<> TrySetAvatarFromUrl(std::string url);
    Task<> TrySetAvatar();
    void TryRetry() override;

    Handle<Stage::RawImage> _avatar;
    Handle<Stage::Label> _name;
    Handle<Stage::Label> _initials;
    Handle<Stage::Graphic> _plate; // Behind the initials.
    Handle<Stage::Node> _nobody;   // Shown for a person without a name.

    std::string _lastUrl;
};

// An avatar that can overlap another, with a border in the background's colour.
class UserAvatarOverlappable : public UserAvatar {
public:
    static MemberTable const& Members();

    void SetMaskColor(Stage::Color const& color);

private:
    Handle<Stage::Box> _backgroundMask;
};

}
