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

HoleNotesAPI::Notes Replace(HoleNotesAPI::Notes notes, HoleNote const& note)
{
    std::erase_if(notes, [&](HoleNote const& other) { return other.Hole == note.Hole; });
    notes.push_back(note);
    return notes;
}

struct NoteBody {
    std::string Note;
    bool Reminder = false;
    std::string Seen;

    static MemberTable const& Members();
};

MemberTable const& NoteBody::Members()
{
    static auto const table = MemberTable::Of<NoteBody>({
        Field<&NoteBody::Note>(),
        Field<&NoteBody::Reminder>(),
        Field<&NoteBody::Seen>(),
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

// What the server doesn't know yet, and the text that the golfer has changed.
struct HoleNotesAPI::WaitingNote {
    HoleNote Note;
    std::string Seen;

    friend bool operator==(WaitingNote const&, WaitingNote const&) = default;

    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<WaitingNote>({
            Field<&WaitingNote::Note>(),
            Field<&WaitingNote::Seen>(),
        });
        return table;
    }
};

Task<Result<HoleNotesAPI::Notes>> HoleNotesAPI::FetchByIds(int64_t courseId, bool forceRefresh)
{
    if (auto const error = Check(courseId))
        co_return error;
    auto const state = _cache.Hold();
    auto const fetch = [&] { return SendWaitingAndFetch(courseId); };
    auto const notes = co_await state->ByCourse.Get(std::to_string(courseId), fetch, forceRefresh);
    if (!notes.HasError() && state.IsCurrent())
        Keep(courseId, notes.Value());
    co_return notes;
}

Task<Result<HoleNotesAPI::Notes>> HoleNotesAPI::SendWaitingAndFetch(int64_t courseId)
{
    auto const path = fmt::format("user/{}/course/{}/holenotes", _session.Data().UserId, courseId);
    auto const key = WaitingKey(courseId);
    auto const state = _cache.Hold();
    for (auto const& waiting : _appData.Get<std::vector<WaitingNote>>(key)) {
        auto const answer = co_await Send(courseId, waiting);
        if (!state.IsCurrent())
            co_return SessionErrors::Ended();
        if (answer.HasError() && !Api::Connection::IsRefused(*answer.Error()))
            break;
        auto rest = _appData.Get<std::vector<WaitingNote>>(key); // The golfer may have changed it meanwhile.
        std::erase(rest, waiting);
        _appData.Set(key, std::move(rest));
    }
    auto const fetched = co_await APIRequest::Get(path, 2).Do<Notes>();
    if (fetched.HasError() || !state.IsCurrent())
        co_return fetched;
    auto notes = fetched.Value();
    for (auto const& waiting : _appData.Get<std::vector<WaitingNote>>(key))
        notes = Replace(std::move(notes), waiting.Note);
    co_return notes;
}

std::optional<HoleNotesAPI::Notes> HoleNotesAPI::GetKept(int64_t courseId) const
{
    return _appData.Get<std::optional<Notes>>(KeyOf(courseId));
}

void HoleNotesAPI::Keep(int64_t courseId, Notes notes)
{
    _appData.Set(KeyOf(courseId), std::optional(std::move(notes)));
}

std::string HoleNotesAPI::WaitingKey(int64_t courseId) const
{
    return Storage::AppData::OwnedKey(
        _session.Data().UserId, EnumText(APIRequest::GetServer()) + "/" + KeyOf(courseId));
}

Task<Result<HoleNote>> HoleNotesAPI::Send(int64_t courseId, WaitingNote waiting)
{
    auto const& note = waiting.Note;
    auto const path = fmt::format("user/{}/course/{}/hole/{}/note", _session.Data().UserId, courseId, note.Hole);
    NoteBody const body{note.Note, note.Reminder, waiting.Seen};
    co_return co_await APIRequest::Put(path, 3).SetBodyJSON(body).Do<HoleNote>();
}

Task<ErrorPtr> HoleNotesAPI::SetNote(int64_t courseId, HoleNote holeNote, std::string seen)
{
    if (auto const error = Check(courseId))
        co_return error;
    holeNote.Reminder = holeNote.Reminder && !holeNote.Note.empty();
    auto const isOfHole = [hole = holeNote.Hole](WaitingNote const& waiting) { return waiting.Note.Hole == hole; };
    auto const waitingKey = WaitingKey(courseId);
    auto waiting = _appData.Get<std::vector<WaitingNote>>(waitingKey);
    if (auto const former = std::ranges::find_if(waiting, isOfHole); former != waiting.end())
        seen = former->Seen; // The server has never had what the golfer has changed now.
    auto const cache = _cache.Hold();
    auto const answer = co_await Send(courseId, {holeNote, seen});
    bool const isWaiting = answer.HasError() && !Api::Connection::IsRefused(*answer.Error());
    if ((answer.HasError() && !isWaiting) || !cache.IsCurrent())
        co_return answer.Error();
    if (!isWaiting && answer.Value().Hole == holeNote.Hole)
        holeNote = answer.Value();

    waiting = _appData.Get<std::vector<WaitingNote>>(waitingKey);
    std::erase_if(waiting, isOfHole);
    if (isWaiting)
        waiting.push_back({holeNote, std::move(seen)});
    _appData.Set(waitingKey, std::move(waiting));

    Keep(courseId, Replace(GetKept(courseId).value_or(Notes()), holeNote));
    // An empty list may be a fetch that has failed, or one that is under way and may miss this note.
    auto const key = std::to_string(courseId);
    if (auto notes = cache->ByCourse.GetNoFetch(key); notes.empty())
        cache->ByCourse.Remove(key);
    else
        cache->ByCourse.Put(key, Replace(std::move(notes), holeNote));
    co_return nullptr;
}

ErrorPtr HoleNotesAPI::Check(int64_t courseId) const
{
    if (!_session.Data().IsValid())
        return Error::InvalidSession();
    return courseId < 1 ? Error::InvalidParameters() : nullptr;
}

}
