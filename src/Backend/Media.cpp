/*
 * Serves media files and takes in uploads. OfferUpload stores the digest of a new signature for a
 * target and returns the address; PutUpload accepts bytes for that pair; TakeUpload tells their
 * kind from the first bytes and moves them to Files under a new path, where GetFile finds them.
 * Otherwise GetFile turns to the packaged files.
 */
#include "Backend/Media.h"

#include <array>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "Backend/Portrait.h"
#include "Backend/Secrets.h"
#include "Backend/World.h"

namespace Lark::Backend {

namespace {

// The content of an upload is null from the offer until bytes arrive, which is how TakeUpload
// knows that nothing was sent.
constexpr char const* Tables = R"(
    CREATE TABLE IF NOT EXISTS Files (
        Path TEXT PRIMARY KEY, Content BLOB NOT NULL) WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS Uploads (
        Target TEXT PRIMARY KEY, Signature TEXT NOT NULL, Content BLOB) WITHOUT ROWID;
)";

// An empty mark means that the kind is served but not recognised in uploads.
struct FileKind {
    std::string_view Extension;
    std::string_view ContentType;
    std::string_view Mark; // The first bytes, after `MarkStart` others.
    size_t MarkStart = 0;
};

constexpr std::array Kinds{
    FileKind{".png", "image/png", "\x89PNG"},
    FileKind{".jpg", "image/jpeg", "\xff\xd8\xff"},
    FileKind{".mp4", "video/mp4", "ftyp", 4},
    FileKind{".json", "application/json", ""},
    FileKind{".txt", "text/plain; charset=utf-8", ""},
};

std::string ContentTypeOf(std::string const& path)
{
    for (FileKind const& kind : Kinds) {
        if (path.ends_with(kind.Extension))
            return std::string(kind.ContentType);
    }
    return "application/octet-stream";
}

Answer GetFile(Request& request)
{
    std::string const& path = request.PathText("file");
    // Content can't be null in this table, so null means that no row has this path.
    if (Row const stored = request.Db.SelectOne("SELECT Content FROM Files WHERE Path = ?", path); !stored.IsNull(0))
        return {stored.Text(0), ContentTypeOf(path)};

    // The packaged files, and nothing outside their folder.
    namespace fs = std::filesystem;
    fs::path const root = fs::path(request.Server.ResourceFolder) / "static";
    fs::path const file = (root / path).lexically_normal();
    // Any `..` is resolved by now. The slash keeps out neighbours whose names begin alike, such as
    // a folder static2.
    if (!file.string().starts_with(root.string() + "/") || !fs::is_regular_file(file))
        throw Refusal::NotFound(path);
    std::ostringstream content;
    content << std::ifstream(file, std::ios::binary).rdbuf();
    return {content.str(), ContentTypeOf(path)};
}

Answer GetPortrait(Request& request)
{
    // atoi reads the leading digits, so 12.png gives 12 and a name without any gives 0.
    return {DrawPortrait(uint32_t(std::atoi(request.PathText("file").c_str()))), "image/png"};
}

Answer PutUpload(Request& request)
{
    if (request.Bytes.empty())
        throw Refusal::BadInput("The file is empty");
    // The table holds only the digest, so the signature sent is digested before comparing. Until
    // TakeUpload deletes the row, sending again replaces the content.
    int const count = request.Db.Execute("UPDATE Uploads SET Content = ? WHERE Target = ? AND Signature = ?",
        request.Bytes, request.PathText("target"), Digest(request.QueryText("signature")));
    if (count == 0)
        throw Refusal::Forbidden("The address of the upload isn't valid");
    return {};
}

void AddCalls(Api& api)
{
    api.Add("GET", "static/{file...}", Access::Anyone, GetFile);
    api.Add("GET", "static/portraits/{file}", Access::Anyone, GetPortrait);
    api.Add("PUT", "static/upload/{target...}", Access::Anyone, PutUpload);
}

}

Feature const Media{"Media", Tables, AddCalls, nullptr};

JsonObject ShowMedia(Request const& request, std::string const& path)
{
    return {{"Url", request.Address(path)}, {"ContentType", ContentTypeOf(path)}, {"Width", 0}, {"Height", 0},
        {"Duration", 0}, {"Previews", JsonArray()}, {"Upload", nullptr}, {"IsDefault", false}};
}

// A new offer for the same target replaces the signature, so the address given out before stops
// working.
JsonObject OfferUpload(Request const& request, std::string const& target)
{
    std::string const signature = MakeToken();
    // A file that was sent but not confirmed stays.
    request.Db.Execute("INSERT INTO Uploads (Target, Signature) VALUES (?, ?) ON CONFLICT DO UPDATE SET Signature = "
                       "excluded.Signature",
        target, Digest(signature));
    return {{"Url", request.Address("upload/" + target + "?signature=" + signature)}};
}

// Gives nothing if there was no offer or no file has arrived. If the kind isn't recognised, the
// upload stays, and another file can be sent to the same address.
std::optional<std::string> TakeUpload(Request const& request, std::string const& target)
{
    Row const upload = request.Db.SelectOne("SELECT Content FROM Uploads WHERE Target = ?", target);
    if (upload.IsNull(0))
        return std::nullopt;
    std::string const content = upload.Text(0);
    for (FileKind const& kind : Kinds) {
        // An empty mark would match whatever was sent, so those kinds are passed over.
        if (kind.Mark.empty() || content.compare(kind.MarkStart, kind.Mark.size(), kind.Mark) != 0)
            continue;
        // Clients keep pictures for ever under their path, so a new one needs a new path.
        std::string const path = target + "-" + MakeToken().substr(0, 16) + std::string(kind.Extension);
        request.Db.Execute("INSERT INTO Files VALUES (?, ?)", path, content);
        // With the row gone, PutUpload finds nothing to update, so the address has served its
        // turn.
        request.Db.Execute("DELETE FROM Uploads WHERE Target = ?", target);
        return path;
    }
    throw Refusal::BadInput("The file is neither a picture nor a film");
}

}
