#include "Lark/GameSession/Services/HoleNotesService.h"

#include <fmt/format.h>

#include "Core/MemberTable.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Session.h"
#include "Lark/Storage/AppData.h"

namespace Lark::GameSession {

using Api::APIRequest;

namespace {

std::string KeyOf(int64_t courseId) { return fmt::format("HoleNotes/{}", courseId); }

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

Task<Result<HoleNotesAPI::Notes>> HoleNotesAPI::FetchByIds(int64_t courseId, bool forceRefresh)
{
    if (auto const error = Check(courseId))
        co_return error;
    auto const state = _cache.Hold();
    auto const path = fmt::format("user/{}/course/{}/holenotes", _session.Data().UserId, courseId);
    auto const fetch = [&] { return APIRequest::Get(path, 2).Do<Notes>(); };
    auto const notes = co_await state->ByCourse.Get(std::to_string(courseId), fetch, forceRefresh);
    if (!notes.HasError() && state.IsCurrent())
        Keep(courseId, notes.Value());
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

Task<ErrorPtr> HoleNotesAPI::SetNote(int64_t courseId, HoleNote holeNote, std::string seen)
{
    if (auto const error = Check(courseId))
        co_return error;
    holeNote.Reminder = holeNote.Reminder && !holeNote.Note.empty();
    auto const path = fmt::format("user/{}/course/{}/hole/{}/note", _session.Data().UserId, courseId, holeNote.Hole);
    NoteBody const body{holeNote.Note, holeNote.Reminder, std::move(seen)};
    auto const cache = _cache.Hold();
    auto const answer = co_await APIRequest::Put(path, 3).SetBodyJSON(body).Do<HoleNote>();
    if (answer.HasError())
        co_return answer.Error();
    if (answer.Value().Hole == holeNote.Hole)
        holeNote = answer.Value();

    // An empty list may be a fetch that has failed, or one that is under way and may miss this note.
    auto const key = std::to_string(courseId);
    auto notes = cache->ByCourse.GetNoFetch(key);
    if (notes.empty()) {
        cache->ByCourse.Remove(key);
        co_return nullptr;
    }
    std::erase_if(notes, [&](HoleNote const& note) { return note.Hole == holeNote.Hole; });
    notes.push_back(std::move(holeNote));
    if (cache.IsCurrent())
        Keep(courseId, notes);
    cache->ByCourse.Put(key, std::move(notes));
    co_return nullptr;
}

ErrorPtr HoleNotesAPI::Check(int64_t courseId) const
{
    if (!_session.Data().IsValid())
        return Error::InvalidSession();
    return courseId < 1 ? Error::InvalidParameters() : nullptr;
}

}
