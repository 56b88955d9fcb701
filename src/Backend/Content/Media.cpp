#include "Backend/Content/Media.h"

#include <array>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "Backend/Content/Portrait.h"
#include "Backend/Secrets.h"
#include "Backend/World.h"
#include "Core/ImageDimensionUtils.h"
#include "Video/Decoder.h"

namespace Lark::Backend {

namespace {

constexpr char const* Tables = R"(
    CREATE TABLE IF NOT EXISTS Files (
        Path TEXT PRIMARY KEY, Content BLOB NOT NULL, Width INTEGER NOT NULL, Height INTEGER NOT NULL) WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS Uploads (
        Target TEXT PRIMARY KEY, Signature TEXT NOT NULL, Content BLOB) WITHOUT ROWID;
)";

struct FileKind {
    std::string_view Extension;
    std::string_view ContentType;
    std::string_view Mark; // The first bytes, after `MarkStart` others.
    size_t MarkStart = 0;
};

// A small file can declare a size that costs those who look at it all their memory.
constexpr int64_t MostPixels = 16'000'000;

constexpr char FilmPreview[] = "defaults/film.jpg"; // Of films that can't be played.
constexpr char PreviewExtension[] = ".jpg"; // Behind the path of the film.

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
    fs::path const root = fs::path(request.Server.ResourceFolder) / "static";
    fs::path const file = (root / path).lexically_normal();
    std::error_code error; // A name that is too long, for example.
    return file.string().starts_with(root.string() + "/") && fs::is_regular_file(file, error) ? file.string() : "";
}

void StoreFile(Request const& request, std::string const& path, std::string_view content)
{
    auto const size = ImageDimensionUtils::ReadUprightDimensions(content).Value();
    request.Db.Execute("INSERT INTO Files VALUES (?, ?, ?, ?)", path, std::string(content), size.Width, size.Height);
}

// A JPEG of the first picture; empty when the film can't be played.
std::string StillOf(std::string const& film)
{
    auto const decoder =
        Video::Decoder::Open(std::make_shared<std::istringstream>(film), {.LongSide = 1080, .WithSound = false});
    auto const frame = decoder ? decoder->Next() : std::nullopt;
    return frame ? decoder->ToJpeg(*frame) : "";
}

bool HasFile(Request const& request, std::string const& path)
{
    return request.Db.Exists("SELECT 1 FROM Files WHERE Path = ?", path) || !PackagedFile(request, path).empty();
}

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
    return std::string(Folder) + path.substr(path.rfind('/') + 1) + ".html";
}

Answer GetFile(Request& request)
{
    std::string const path = PageFile(request.PathText("file"));
    if (Row const stored = request.Db.SelectOne("SELECT Content FROM Files WHERE Path = ?", path); stored)
        return {stored.Text("Content"), ContentTypeOf(path)};

    std::string const file = PackagedFile(request, path);
    if (file.empty())
        throw Refusal::NotFound(path);
    std::ostringstream content;
    content << std::ifstream(file, std::ios::binary).rdbuf();
    return {content.str(), ContentTypeOf(path)};
}

Answer GetPortrait(Request& request)
{
    std::filesystem::path const file = request.PathText("file");
    auto const userId = ToNumber(file.stem().string());
    if (!userId || file.extension() != ".png")
        throw Refusal::NotFound("Portrait");
    return {DrawPortrait(uint32_t(*userId)), "image/png"};
}

Answer PutUpload(Request& request)
{
    if (request.Bytes.empty())
        throw Refusal::BadInput("The file is empty");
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

extern Feature const Media{"Media", Tables, AddCalls, nullptr};

JsonObject ShowMedia(Request const& request, std::string const& path)
{
    std::string const type = ContentTypeOf(path);
    JsonArray previews;
    std::string picture = path;
    if (type.starts_with("video")) {
        picture = HasFile(request, path + PreviewExtension) ? path + PreviewExtension : FilmPreview;
        previews.push_back(JsonObject{{"Url", request.Address(picture)}});
    }
    auto const size = SizeOf(request, picture);
    return {{"Url", request.Address(path)}, {"ContentType", type}, {"Width", size.Width}, {"Height", size.Height},
        {"Duration", 0}, {"Previews", std::move(previews)}, {"Upload", nullptr}, {"IsDefault", false}};
}

JsonObject OfferUpload(Request const& request, std::string const& target)
{
    std::string const signature = MakeToken();
    // A file that was sent but not confirmed stays.
    request.Db.Execute("INSERT INTO Uploads (Target, Signature) VALUES (?, ?) ON CONFLICT DO UPDATE SET Signature = "
                       "excluded.Signature",
        target, Digest(signature));
    return {{"Url", request.Address("upload/" + target + "?signature=" + signature)}};
}

std::optional<std::string> TakeUpload(Request const& request, std::string const& target, Wanted wanted)
{
    Row const upload = request.Db.SelectOne("SELECT Content FROM Uploads WHERE Target = ?", target);
    if (upload.IsNull("Content"))
        return std::nullopt;
    std::string const content = upload.Text("Content");
    for (FileKind const& kind : Kinds) {
        if (kind.Mark.empty() || content.compare(kind.MarkStart, kind.Mark.size(), kind.Mark) != 0)
            continue;
        bool const isFilm = kind.ContentType.starts_with("video");
        auto const size = ImageDimensionUtils::ReadImageDimensions(content);
        if (isFilm ? wanted == Wanted::Picture : size.HasError())
            throw Refusal::BadInput("The file is no picture");
        if (!isFilm && size.Value().PixelCount() > MostPixels)
            throw Refusal::BadInput("The picture is too large");
        // Clients keep pictures for ever under their path, so a new one needs a new path.
        std::string const path = target + "-" + MakeToken().substr(0, 16) + std::string(kind.Extension);
        auto const still = isFilm ? StillOf(content) : "";
        StoreFile(request, path, content);
        if (!still.empty())
            StoreFile(request, path + PreviewExtension, still);
        request.Db.Execute("DELETE FROM Uploads WHERE Target = ?", target);
        return path;
    }
    throw Refusal::BadInput("The file is neither a picture nor a film");
}

}
