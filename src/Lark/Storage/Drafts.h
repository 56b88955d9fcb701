#pragma once

#include <functional>
#include <optional>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "Core/DateTime.h"
#include "Core/Event.h"
#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Media/Model/MediaData.h"

namespace Lark {

class MemberTable;

}

namespace Lark::Storage {

// What a golfer has written at one place, until the server has taken it: a post, a comment, a message, a report. It
// outlives the page, a restart and a sign-out.
struct Draft {
    std::string Text;
    int Media = 0; // A Media::MediaType.
    std::string File; // Our own copy of the photo or video.
    std::string Key; // Of the call that sends it. Any edit makes a new one.
    std::string Sent; // What that call says.
    std::string MadeId; // The message that the server has made of it, and that waits for its file.
    std::optional<DateTime> ChangedAt; // By the server's clock, which isn't always known.

    static MemberTable const& Members();
};

// Each call that sends a draft has a key, and the server answers a known key with what it made the first time. The key is
// kept with the draft, so nothing is made twice when an answer gets lost, and whoever says the same again is heard again:
//
//     auto const place = Drafts::PlaceOf("Comments/" + post->Id);
//     auto const comment = co_await Drafts::Send(place, text, [=](auto const& key) { return Post(text, key); });
//
// A text that is written in a field is tied to its place by Controls::UnsentText.
namespace Drafts {

namespace Detail {

class Sending {
public:
    Sending(std::string place, std::string const& content);
    ~Sending();
    void OnTaken() const;

    std::string Key;

private:
    std::string _place;
};

}

void SetOwner(std::function<std::string()> key); // Of the signed-in golfer and the server, with which all places begin.
std::string PlaceOf(std::string const& name); // Each golfer has a draft of his own at each place.
std::string PlaceOfRound(int64_t roundId); // What comments on somebody's card has its place below.

Draft Load(std::string const& place);
void Save(std::string const& place, Draft draft); // An empty one goes, with its file.
// Puts texts before what is written at another place, in one write, so that a kill neither loses nor doubles them. A
// single draft moves as it is to where there is none.
void Move(std::vector<std::string> const& from, std::string const& to);
// For what has another id now. All below the place goes with it.
void Rename(std::string const& from, std::string const& to);
Event<std::string const&, std::string const&>& OnRenamed();
std::vector<std::string> FindPlaces(std::string const& beginning); // Of drafts that aren't empty, by name.

// What is being typed. It is written to the disk when the typing pauses.
void Type(std::string const& place, std::string const& text);
void SaveTyped();
Event<std::string const&>& OnReplaced(); // Somebody else has changed the draft at a place.

// Takes a copy of a photo or video, which `write` makes on another thread. The one before goes in any case.
Task<ErrorPtr> Attach(std::string place, Media::MediaType type, std::function<ErrorPtr(std::string const& path)> write);
Media::MediaData MediaOf(Draft const& draft); // Without its picture. Of no type if there is none.

// The call gets its key, and returns a task with a result. The draft goes once the server has taken it, unless it was
// changed meanwhile. Without a place nothing is kept.
template<typename Call>
std::invoke_result_t<Call, std::string const&> Send(std::string place, std::string content, Call call)
{
    Detail::Sending const sending(std::move(place), content);
    auto const answer = co_await call(sending.Key);
    if (!EmptyResult(answer).HasError())
        sending.OnTaken();
    co_return answer;
}
void NoteMade(std::string const& place, std::string id); // While its file is still on its way.
bool IsOnItsWay(std::string const& place);
void RenewKeys(); // A deletion may have taken back what had arrived after all.

void RemoveOld(); // Some weeks after the last change.
void RemoveAllOf(int64_t userId); // With whatever else was kept for his next sign-in.
void ResetAll();

}

}
