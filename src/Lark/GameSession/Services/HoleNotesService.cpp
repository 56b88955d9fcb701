/*
 * Reads and writes the notes in three places: the server, a cache by course, and the device. A
 * fetch first sends the notes that wait and then asks for the list, so that the answer includes
 * them. A new note goes to the server at once, and joins the waiting ones if no answer comes. The
 * user may sign out during a wait, so the methods hold the cache's state beforehand and check
 * afterwards that it is still current, before they store anything.
 */
#include "Lark/GameSession/Services/HoleNotesService.h"

#include <algorithm>

#include <fmt/format.h>

#include "Core/EnumNames.h"
#include "Core/MemberTable.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Connection.h"
#include "Lark/Api/Session.h"
#include "Lark/Base/SessionErrors.h"
#include "Lark/Storage/AppData.h"

namespace Lark::GameSession {

using Api::APIRequest;

namespace {

std::string KeyOf(int64_t courseId) { return fmt::format("HoleNotes/{}", courseId); }

// Keeps one note for each hole. The new one goes to the end, so notes for holes 1, 2, 3 come back
// as 1, 3, 2 after a change to 2: don't rely on their order.
HoleNotesAPI::Notes Replace(HoleNotesAPI::Notes notes, HoleNote const& note)
{
    std::erase_if(notes, [&](HoleNote const& other) { return other.Hole == note.Hole; });
    notes.push_back(note);
    return notes;
}

// What is sent for a note. The hole isn't in it, as it is part of the path.
struct NoteBody {
    std::string Note;
    bool Reminder = false;

    static MemberTable const& Members();
};

MemberTable const& NoteBody::Members()
{
    static auto const table = MemberTable::Of<NoteBody>({
        Field<&NoteBody::Note>(),
        Field<&NoteBody::Reminder>(),
    });
    return table;
}

}

MemberTable const& HoleNote::Members()
{
    static auto const table = MemberTable::Of<HoleNote>({
        Field<&HoleNote::Hole>(),
        Field<&HoleNote::Note>(),
        Field<&HoleNote::Reminder>(),
    });
    return table;
}

Task<Result<HoleNotesAPI::Notes>> HoleNotesAPI::FetchByIds(int64_t courseId, bool forceRefresh)
{
    if (auto const error = Check(courseId))
        co_return error;
    auto const state = _cache.Hold();
    auto const fetch = [&] { return SendWaitingAndFetch(courseId); };
    auto const notes = co_await state->ByCourse.Get(std::to_string(courseId), fetch, forceRefresh);
    // After a sign-out the caller still gets the answer, but it is no longer kept on the device.
    if (!notes.HasError() && state.IsCurrent())
        Keep(courseId, notes.Value());
    co_return notes;
}

Task<Result<HoleNotesAPI::Notes>> HoleNotesAPI::SendWaitingAndFetch(int64_t courseId)
{
    auto const key = WaitingKey(courseId);
    auto const state = _cache.Hold();
    for (auto const& note : _appData.Get<Notes>(key)) {
        auto const error = co_await Send(courseId, note);
        if (!state.IsCurrent())
            co_return SessionErrors::Ended();
        // A refused note would be refused again, so it leaves the list like one that was sent. Any
        // other error ends the fetch: the rest goes on waiting, and no list without those notes
        // comes in.
        if (error && !Api::Connection::IsRefused(*error))
            co_return error;
        auto rest = _appData.Get<Notes>(key); // The golfer may have changed it meanwhile.
        // Erases only a note that equals the one sent in hole, text and reminder. If "left" became
        // "right" during the wait, "right" stays in the list.
        std::erase(rest, note);
        _appData.Set(key, std::move(rest));
    }
    co_return co_await APIRequest::Get(fmt::format("user/me/course/{}/holenotes", courseId), 2).Do<Notes>();
}

std::optional<HoleNotesAPI::Notes> HoleNotesAPI::GetKept(int64_t courseId) const
{
    return _appData.Get<std::optional<Notes>>(KeyOf(courseId));
}

void HoleNotesAPI::Keep(int64_t courseId, Notes notes)
{
    // The optional tells a course whose list is empty from one that was never fetched.
    _appData.Set(KeyOf(courseId), std::optional(std::move(notes)));
}

std::string HoleNotesAPI::WaitingKey(int64_t courseId) const
{
    // The key names the user and the server as well, so that a waiting note is never sent for
    // another golfer or to another server.
    return Storage::AppData::OwnedKey(
        _session.Data().UserId, EnumText(APIRequest::GetServer()) + "/" + KeyOf(courseId));
}

Task<ErrorPtr> HoleNotesAPI::Send(int64_t courseId, HoleNote note)
{
    auto const path = fmt::format("user/me/course/{}/hole/{}/note", courseId, note.Hole);
    co_return co_await APIRequest::Put(path, 3).SetBodyJSON(NoteBody{note.Note, note.Reminder}).DoError();
}

Task<ErrorPtr> HoleNotesAPI::SetNote(int64_t courseId, HoleNote holeNote)
{
    if (auto const error = Check(courseId))
        co_return error;
    holeNote.Reminder = holeNote.Reminder && !holeNote.Note.empty();
    // Made before the wait, after which the session may belong to somebody else.
    auto const waitingKey = WaitingKey(courseId);
    auto const cache = _cache.Hold();
    auto const error = co_await Send(courseId, holeNote);
    // Only an error that isn't a refusal lets the note wait. A refusal returns below and leaves
    // everything as it was.
    bool const isWaiting = error && !Api::Connection::IsRefused(*error);
    if ((error && !isWaiting) || !cache.IsCurrent())
        co_return error;

    // An older note for the hole goes even if this one was sent. Otherwise the next fetch would
    // send the old text over the new one.
    auto waiting = _appData.Get<Notes>(waitingKey);
    std::erase_if(waiting, [&](HoleNote const& other) { return other.Hole == holeNote.Hole; });
    if (isWaiting)
        waiting.push_back(holeNote);
    _appData.Set(waitingKey, std::move(waiting));

    Keep(courseId, Replace(GetKept(courseId).value_or(Notes()), holeNote));
    // The next fetch sends what waits. An empty list may be a fetch that has failed, or one that is under way and may
    // miss this note.
    auto const key = std::to_string(courseId);
    if (auto notes = cache->ByCourse.GetNoFetch(key); isWaiting || notes.empty())
        cache->ByCourse.Remove(key);
    else
        cache->ByCourse.Put(key, Replace(std::move(notes), holeNote));
    // A note that waits counts as saved, so the caller sees no error.
    co_return nullptr;
}

ErrorPtr HoleNotesAPI::Check(int64_t courseId) const
{
    if (!_session.Data().IsValid())
        return Error::InvalidSession();
    return courseId < 1 ? Error::InvalidParameters() : nullptr;
}

}
