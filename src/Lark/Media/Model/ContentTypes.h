/*
 * Names content types and file extensions, and tells whether a content type is audio, image or
 * video. The three tests search for the bare words that stand among the constants. All of it can
 * be evaluated by the compiler.
 */
#pragma once

#include <string_view>

// MIME types and file extensions.
namespace Lark::Media {

namespace ContentTypes {

// Without a slash and a subtype: this is the word that IsAudio searches for, as Image and Video
// are for their tests.
inline constexpr std::string_view Audio = "audio";
inline constexpr std::string_view AudioMpeg = "audio/mpeg";
inline constexpr std::string_view AudioWma = "audio/x-ms-wma";
inline constexpr std::string_view AudioRealAudio = "audio/vnd.rn-realaudio";
inline constexpr std::string_view AudioWav = "audio/x-wav";
inline constexpr std::string_view Image = "image";
inline constexpr std::string_view ImageGif = "image/gif";
inline constexpr std::string_view ImageJpeg = "image/jpeg";
inline constexpr std::string_view ImagePng = "image/png";
inline constexpr std::string_view ImageTiff = "image/tiff";
inline constexpr std::string_view ImageMsIcon = "image/vnd.microsoft.icon";
inline constexpr std::string_view ImageIcon = "image/x-icon";
inline constexpr std::string_view ImageVnd = "image/vnd.djvu";
inline constexpr std::string_view ImageSvgXml = "image/svg+xml";
inline constexpr std::string_view Video = "video";
inline constexpr std::string_view VideoMpeg = "video/mpeg";
inline constexpr std::string_view VideoMp4 = "video/mp4";
inline constexpr std::string_view VideoQuicktime = "video/quicktime";
inline constexpr std::string_view VideoMsWmv = "video/x-ms-wmv";
inline constexpr std::string_view VideoMsVideo = "video/x-msvideo";
inline constexpr std::string_view VideoFlv = "video/x-flv";
inline constexpr std::string_view VideoWebm = "video/webm";

// The word may stand anywhere, and case counts: "audio/mpeg" and plain "audio" pass, "Audio/mpeg"
// doesn't. An empty type passes none of the three tests.
constexpr bool IsAudio(std::string_view contentType) { return contentType.find(Audio) != contentType.npos; }
constexpr bool IsImage(std::string_view contentType) { return contentType.find(Image) != contentType.npos; }
// MediaFile chooses between its own address and a preview by this, so an empty or unknown type is
// treated there as a still picture.
constexpr bool IsVideo(std::string_view contentType) { return contentType.find(Video) != contentType.npos; }

}

namespace MediaExtensions {

// The extensions include the dot, so they can be put straight after a path, as CameraOverlay does
// with Jpg.
inline constexpr std::string_view Gif = ".gif";
inline constexpr std::string_view Png = ".png";
inline constexpr std::string_view Jpg = ".jpg";
inline constexpr std::string_view Mp4 = ".mp4";

}

}
