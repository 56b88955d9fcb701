#pragma once

#include <string>
#include <vector>

#include "Core/Record.h"

namespace Lark::Media {

struct FilePreview {
    std::string Url;

    static MemberTable const& Members();
};

// Where a file is to be sent, with a signature.
struct UploadInfo {
    std::string Url;

    static MemberTable const& Members();
};

// A photo or video that the server keeps.
struct MediaFile {
    std::string Url;
    std::string ContentType;
    int Width = 0; // In pixels; 0 when unknown.
    int Height = 0;
    float Duration = 0;
    std::vector<FilePreview> Previews; // For a video its still pictures.
    UploadInfo Upload;                 // Only in the answer before an upload.
    bool IsDefault = false;            // The server's own picture for those who have none.

    bool IsValid() const { return !Url.empty(); }
    float AspectRatio() const; // Width / height; -1 when unknown.

    // Addresses of a still picture and of a small one. Empty for a video without previews.
    std::string GetImage() const;
    std::string GetImagePreview() const;

    static MemberTable const& Members();
};

}
