#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "Core/Cancellation.h"
#include "Core/Event.h"
#include "Core/Handle.h"
#include "Core/Result.h"
#include "Core/Task.h"
#include "Core/Timer.h"
#include "Lark/Media/Model/MediaData.h"
#include "Lark/Media/Model/MediaFile.h"

namespace Lark::Media {

// Puts a copy of a photo or video, as it is sent, into the draft at a place (Storage/Drafts.h). Null on success.
Task<ErrorPtr> AttachToDraft(std::string place, MediaData media);

// Uploads one photo or video. After a failure, calling `Upload` again resumes at the step that failed.
class MediaUploader final : public Trackable {
public:
    using FileSource = std::function<Task<Result<MediaFile>>()>;

    static constexpr float MinTimeForImgSeconds = 1;
    static constexpr float MinTimeForOtherSeconds = 4;

    // Works on a copy at the temporary path, kept for the uploader's lifetime; without a path, on the copy that a draft
    // already has. `getUploadFile` gets the upload URL from the server; `confirmUpload` confirms the upload and returns the
    // final record. Fails if the file isn't valid for sending.
    static Task<Result<std::shared_ptr<MediaUploader>>> Create(std::string targetId, MediaData mediaData,
        FileSource getUploadFile, FileSource confirmUpload, std::string tempFilePath, bool logsEnabled = false);
    ~MediaUploader();
    MediaUploader(MediaUploader const&) = delete;
    MediaUploader& operator=(MediaUploader const&) = delete;

    std::string const TargetId; // Whom or what the medium belongs to.

    Event<MediaFile const&> OnUploadConfirmed;
    Event<> OnUploadProgressed;
    Event<ErrorPtr const&> OnError;
    Event<> OnCancelled;

    Task<ErrorPtr> Upload(); // Null once the server has accepted it.
    void Cancel();

    std::optional<MediaFile> const& File() const { return _file; } // Once it is confirmed.
    ErrorPtr const& Error() const { return _error; } // Of the latest attempt.
    int64_t DataSent() const { return _dataSent; }
    int64_t DataLength() const { return _dataLength; }
    // For display, from 0 to 1: it advances gradually even for a small file.
    float UploadProgress() const;

private:
    MediaUploader(std::string targetId, MediaType type, FileSource getUploadFile, FileSource confirmUpload,
        std::string path, bool isDraft, bool logsEnabled);

    Task<ErrorPtr> Send(CancellationToken token);
    Task<ErrorPtr> Confirm();
    ErrorPtr Fail(ErrorPtr error);
    void SetProgress(int64_t sent, int64_t length);

    FileSource _getUploadFile;
    FileSource _confirmUpload;
    std::string _path;
    bool _isDraft; // Else the file goes with the uploader.
    bool _logsEnabled;
    Timer _timer;
    std::optional<CancellationSource> _attempt; // While one runs.
    bool _isStored = false; // The file has arrived, confirmed or not.
    std::optional<MediaFile> _file;
    ErrorPtr _error;
    int64_t _dataSent = 0;
    int64_t _dataLength = 0; // 0 while unknown.
};

}
