/*
 * Takes in pictures and films from clients and serves them together with packaged files, web pages
 * and drawn portraits. An upload goes through three steps: OfferUpload hands out a signed address,
 * PutUpload stores the bytes sent there, and TakeUpload checks them and publishes them under a new
 * path. The database knows which uploads are open and which files are published, while the
 * contents lie in the data folder. A transaction can't bring back a deleted file, so deletions on
 * disk wait in WhenDone until the call has succeeded.
 */
#include "Backend/Content/Media.h"

#include <algorithm>
#include <array>
#include <filesystem>
#include <fstream>

#include "Backend/Content/Portrait.h"
#include "Backend/Secrets.h"
#include "Backend/World.h"
#include "Core/IOUtils.h"
#include "Core/ImageDimensionUtils.h"
#include "Video/Decoder.h"

namespace Lark::Backend {

namespace {

// A target has at most one open upload. Signature holds a digest, not the text that the client
// got.
constexpr char const* Tables = R"(
    -- Their contents lie in a folder beside the state, so that nobody waits while a long film comes or goes.
    CREATE TABLE IF NOT EXISTS Files (
        Path TEXT PRIMARY KEY, Width INTEGER NOT NULL, Height INTEGER NOT NULL) WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS Uploads (Target TEXT PRIMARY KEY, Signature TEXT NOT NULL) WITHOUT ROWID;
)";

// Serves two ways of recognising a file: ContentTypeOf goes by the extension, FindKind by the
// mark.
struct FileKind {
    std::string_view Extension;
    std::string_view ContentType;
    std::string_view Mark; // The first bytes, after `MarkStart` others.
    size_t MarkStart = 0;

    bool IsFilm() const { return ContentType.starts_with("video"); }
};

// A small file can declare a size that costs those who look at it all their memory.
constexpr int64_t MostPixels = 16'000'000;

constexpr char FilmPreview[] = "defaults/film.jpg"; // Of films that can't be played.
constexpr char PreviewExtension[] = ".jpg"; // Behind the path of the film.

// Kinds without a mark can be served but not uploaded, as FindKind passes over them. A mark can't
// contain a zero byte, because the string_view would end there.
constexpr std::array Kinds{
    FileKind{".png", "image/png", "\x89PNG"},
    FileKind{".jpg", "image/jpeg", "\xff\xd8\xff"},
    FileKind{".mp4", "video/mp4", "ftyp", 4},
    FileKind{".webm", "video/webm", "\x1a\x45\xdf\xa3"},
    FileKind{".json", "application/json", ""},
    FileKind{".txt", "text/plain; charset=utf-8", ""},
    FileKind{".html", "text/html; charset=utf-8", ""},
    FileKind{".css", "text/css; charset=utf-8", ""},
};

// Looks at the name alone, and case counts: "a.PNG" gets the general type at the end.
std::string ContentTypeOf(std::string const& path)
{
    for (FileKind const& kind : Kinds) {
        if (path.ends_with(kind.Extension))
            return std::string(kind.ContentType);
    }
    return "application/octet-stream";
}

// The path of a packaged file; none for what lies outside their folder.
std::string PackagedFile(Request const& request, std::string const& path)
{
    namespace fs = std::filesystem;
    // Normalising resolves ".." before the comparison, so "../x.png" no longer begins with the
    // root and gives "". The slash added to the root keeps out a neighbour such as "static2". The
    // root itself isn't normalised, so the resource folder must be given without "." or ".."
    // parts.
    fs::path const root = fs::path(request.Server.ResourceFolder) / "static";
    fs::path const file = (root / path).lexically_normal();
    std::error_code error; // A name that is too long, for example.
    return file.string().starts_with(root.string() + "/") && fs::is_regular_file(file, error) ? file.string() : "";
}

// Waiting uploads lie below the same folder as published files, which lets Publish link them
// instead of copying.
std::string FolderOfFiles(Request const& request) { return request.Server.DataFolder + "/files/"; }
std::string UploadFor(Request const& request, std::string const& target)
{
    return FolderOfFiles(request) + "uploads/" + target;
}

// By its first bytes; null when it is neither a picture nor a film.
FileKind const* FindKind(std::string const& file)
{
    // Starts as zeros, so a missing or short file simply matches no mark. An MP4 has its mark in
    // bytes 4 to 7, after a length.
    std::array<char, 16> start{};
    std::ifstream(file, std::ios::binary).read(start.data(), start.size());
    auto const found = std::ranges::find_if(Kinds, [&](FileKind const& kind) {
        return !kind.Mark.empty()
            && std::string_view(start.data(), start.size()).substr(kind.MarkStart).starts_with(kind.Mark);
    });
    // Points into the constant table, so it stays valid and nobody has to free it.
    return found == Kinds.end() ? nullptr : &*found;
}

void Write(std::string const& file, std::string_view content)
{
    if (!IOUtils::DirEnsure(std::filesystem::path(file).parent_path()) || !IOUtils::FileWrite(file, content))
        throw std::runtime_error("Can't write " + file);
}

// Its first picture. None when it can't be played.
void WriteStill(std::string const& film)
{
    // A film that can't be opened or has no frame isn't an error here. It stays without a still,
    // and ShowMedia falls back to the packaged preview.
    auto const decoder = Video::Decoder::Open(film, {.LongSide = 1080, .WithSound = false});
    auto const frame = decoder ? decoder->Next() : std::nullopt;
    if (std::string const jpeg = frame ? decoder->ToJpeg(*frame) : ""; !jpeg.empty())
        Write(film + PreviewExtension, jpeg);
}

// The upload goes only when the call has succeeded, so that it can be repeated.
void Publish(Request& request, std::string const& upload, std::string const& path, ImageDimensions size)
{
    std::filesystem::path const file = FolderOfFiles(request) + path;
    std::error_code error; // Not every disk has links.
    // A link gives the file a second name at once, however long the film is. When that fails, the
    // copy below takes its place.
    if (IOUtils::DirEnsure(file.parent_path()))
        std::filesystem::create_hard_link(upload, file, error);
    if (!IOUtils::FileExists(file) && !IOUtils::FileCopy(upload, file, /*overwrite=*/false))
        throw std::runtime_error("Can't publish " + upload);
    request.Db.Execute("INSERT INTO Files VALUES (?, ?, ?)", path, size.Width, size.Height);
    // Where the file was linked, deleting the upload removes one of two names and the contents
    // stay. The path is captured by value, as this runs after Publish has returned.
    request.WhenDone.emplace_back([upload] { IOUtils::FileDelete(upload); });
}

bool HasFile(Request const& request, std::string const& path)
{
    return request.Db.Exists("SELECT 1 FROM Files WHERE Path = ?", path) || !PackagedFile(request, path).empty();
}

// The path must be a published or a packaged file. Films are recorded without their real size, so
// ask for their preview instead.
ImageDimensions SizeOf(Request const& request, std::string const& path)
{
    Row const stored = request.Db.SelectOne("SELECT Width, Height FROM Files WHERE Path = ?", path);
    if (stored)
        return {int(stored.Int("Width")), int(stored.Int("Height"))};
    return ImageDimensionUtils::GetImageDimensions(PackagedFile(request, path)).Value();
}

// The address of a page has no extension, and may name a language first: "pages/fi/offerslark".
std::string PageFile(std::string path)
{
    constexpr std::string_view Folder = "pages/";
    if (!path.starts_with(Folder) || path.find('.') != std::string::npos)
        return path;
    if (path.ends_with('/'))
        path.pop_back();
    // Keeps just the last segment, so every language gets the same file: "pages/fi/offerslark"
    // becomes "pages/offerslark.html".
    return std::string(Folder) + path.substr(path.rfind('/') + 1) + ".html";
}

Answer GetFile(Request& request)
{
    std::string const path = PageFile(request.PathText("file"));
    // The row decides, not the folder: an upload that nobody has confirmed has no row and isn't
    // found here. Published files go before packaged ones of the same path.
    bool const isSent = request.Db.Exists("SELECT 1 FROM Files WHERE Path = ?", path);
    std::string const file = isSent ? FolderOfFiles(request) + path : PackagedFile(request, path);
    if (file.empty())
        throw Refusal::NotFound(path);
    return Answer::OfFile(file, ContentTypeOf(path));
}

Answer GetPortrait(Request& request)
{
    std::filesystem::path const file = request.PathText("file");
    // The whole stem must be a number: "17.png" gives 17, "17a.png" is not found.
    auto const userId = ToNumber(file.stem().string());
    if (!userId || file.extension() != ".png")
        throw Refusal::NotFound("Portrait");
    return {DrawPortrait(uint32_t(*userId)), "image/png"};
}

Answer PutUpload(Request& request)
{
    if (request.Bytes.empty())
        throw Refusal::BadInput("The file is empty");
    std::string const& target = request.PathText("target");
    // The signature stands in for a session, as the route is open to anyone. The row stays, so a
    // client can send the file again until TakeUpload closes the upload or a new offer replaces
    // the signature.
    if (!request.Db.Exists(
            "SELECT 1 FROM Uploads WHERE Target = ? AND Signature = ?", target, Digest(request.QueryText("signature"))))
        throw Refusal::Forbidden("The address of the upload isn't valid");
    // Holds the request by reference to spare a copy of a large body, so the request must live
    // until this has run.
    request.WhenDone.emplace_back([&request, file = UploadFor(request, target)] {
        // TakeUpload would otherwise publish the old film's still with a new film that can't be
        // played.
        IOUtils::FileDelete(file + PreviewExtension); // Of a film that came before.
        Write(file, request.Bytes);
        if (auto const* kind = FindKind(file); kind && kind->IsFilm())
            WriteStill(file);
    });
    return {};
}

void AddCalls(Api& api)
{
    api.Add("GET", "static/{file...}", Access::Anyone, GetFile);
    api.Add("GET", "static/portraits/{file}", Access::Anyone, GetPortrait);
    api.Add("PUT", "static/upload/{target...}", Access::Anyone, PutUpload);
}

}

extern Feature const Media{"Media", Tables, AddCalls, nullptr};

JsonObject ShowMedia(Request const& request, std::string const& path)
{
    std::string const type = ContentTypeOf(path);
    JsonArray previews;
    std::string picture = path;
    if (type.starts_with("video")) {
        // The still lies behind the film's full name: "a.mp4" has "a.mp4.jpg".
        picture = HasFile(request, path + PreviewExtension) ? path + PreviewExtension : FilmPreview;
        previews.push_back(JsonObject{{"Url", request.Address(picture)}});
    }
    // For a film this is the size of its still or of the default preview.
    auto const size = SizeOf(request, picture);
    return {{"Url", request.Address(path)}, {"ContentType", type}, {"Width", size.Width}, {"Height", size.Height},
        {"Duration", 0}, {"Previews", std::move(previews)}, {"Upload", nullptr}, {"IsDefault", false}};
}

JsonObject OfferUpload(Request const& request, std::string const& target)
{
    // The plain signature leaves in the address and isn't stored. A second offer for the same
    // target overwrites the digest, so the earlier address stops working.
    std::string const signature = MakeToken();
    // A file that was sent but not confirmed stays.
    request.Db.Execute("INSERT INTO Uploads (Target, Signature) VALUES (?, ?) ON CONFLICT DO UPDATE SET Signature = "
                       "excluded.Signature",
        target, Digest(signature));
    return {{"Url", request.Address("upload/" + target + "?signature=" + signature)}};
}

// Nothing comes back when no upload is open for the target, which is also the case after a
// successful take. An upload that was offered but not sent, or doesn't fit, is refused and stays
// open for another try.
std::optional<std::string> TakeUpload(Request& request, std::string const& target, Wanted wanted)
{
    std::string const upload = UploadFor(request, target);
    if (!request.Db.Exists("SELECT 1 FROM Uploads WHERE Target = ?", target))
        return std::nullopt;
    if (!IOUtils::FileExists(upload))
        throw Refusal::BadInput("No file has come");
    FileKind const* const kind = FindKind(upload);
    if (!kind)
        throw Refusal::BadInput("The file is neither a picture nor a film");
    std::string const picture = kind->IsFilm() ? upload + PreviewExtension : upload;
    // A film without a still reads as empty text and gives an error here, which is allowed for
    // films and only means that no preview is published.
    auto const size = ImageDimensionUtils::ReadUprightDimensions(IOUtils::FileRead(picture).value_or(""));
    // Two rules in one: a film is refused where a picture is wanted, a picture when its size can't
    // be read.
    if (kind->IsFilm() ? wanted == Wanted::Picture : size.HasError())
        throw Refusal::BadInput("The file is no picture");
    // A picture of 4000 by 4000 is exactly at the limit and passes; one more column is too much.
    if (!kind->IsFilm() && size.Value().PixelCount() > MostPixels)
        throw Refusal::BadInput("The picture is too large");
    // Clients keep pictures for ever under their path, so a new one needs a new path.
    std::string const path = target + "-" + MakeToken().substr(0, 16) + std::string(kind->Extension);
    // For the target "clips/7" the film becomes "clips/7-", 16 characters of a token and ".mp4",
    // and the still has the same path with ".jpg" behind it, where ShowMedia looks for it.
    if (kind->IsFilm() && !size.HasError())
        Publish(request, picture, path + PreviewExtension, size.Value());
    Publish(request, upload, path, kind->IsFilm() ? ImageDimensions() : size.Value());
    request.Db.Execute("DELETE FROM Uploads WHERE Target = ?", target);
    return path;
}

// Removes what was published or sent for a target, except the kept path and its still.
void DeleteMedia(Request& request, std::string const& target, std::string const& kept)
{
    std::vector<std::string> files{UploadFor(request, target), UploadFor(request, target) + PreviewExtension};
    // In ASCII "." follows directly on "-", so the range holds the paths that begin with the
    // target and "-". For "clips/7" that takes "clips/7-ab.png" but not "clips/70-ab.png". No
    // target may therefore be another one with "-" and more behind it. RETURNING names the files
    // to delete from the disk.
    for (Row const& row : request.Db.Select("DELETE FROM Files WHERE Path > ?1 || '-' AND Path < ?1 || '.' "
                                            "AND Path NOT IN (?2, ?2 || ?3) RETURNING Path",
             target, kept, PreviewExtension))
        files.push_back(FolderOfFiles(request) + row.Text("Path"));
    request.Db.Execute("DELETE FROM Uploads WHERE Target = ?", target);
    request.WhenDone.emplace_back([files = std::move(files)] {
        for (std::string const& file : files)
            IOUtils::FileDelete(file);
    });
}

}
