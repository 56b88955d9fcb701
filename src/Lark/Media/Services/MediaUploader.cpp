/*
 * Prepares a photo or video for sending and uploads it in two steps, Send and Confirm. Create
 * validates the medium and, unless a draft already holds the copy, writes one with WriteCopy.
 * Upload runs one attempt at a time, marked by _attempt; _isStored remembers that the file has
 * arrived, so a retry goes straight to Confirm. Failures of an attempt pass through Fail, which
 * records the error and raises OnError. The progress shown combines the bytes sent with a timer,
 * and both raise OnUploadProgressed.
 */
#include "Lark/Media/Services/MediaUploader.h"

#include <algorithm>

#include "Core/IOUtils.h"
#include "Core/Log.h"
#include "Core/MainLoop.h"
#include "Core/Text.h"
#include "Device/HttpClient.h"
#include "Lark/Api/Connection.h"
#include "Lark/Api/Uri.h"
#include "Lark/Media/Services/MediaValidator.h"
#include "Lark/Media/Services/MetadataUtil.h"
#include "Lark/Media/Services/TextureExtensions.h"
#include "Lark/Storage/Drafts.h"

namespace Lark::Media {

namespace {

constexpr auto Timeout = std::chrono::minutes(5);
constexpr auto ConnectTimeout = std::chrono::seconds(30);

ErrorPtr UploadFailed(std::string const& reason)
{
    return Error::Make("Upload failed: " + reason, ErrorCode::NetworkError);
}

constexpr int LongSide = 2048; // Of a photo. More shows on no phone.

// Neither a photo nor a film tells where it was taken.
ErrorPtr WriteCopy(MediaData const& mediaData, std::string const& path)
{
    std::string bytes;
    // Fills bytes only for an image given as a texture. An image given by its path and a video
    // leave them empty and are told apart by the type below.
    auto error = MediaValidator::Validate(mediaData, bytes);
    if (!error && mediaData.Type == MediaType::Image && bytes.empty()) {
        // The picture is sent, not its file, which can be too large for the server.
        auto const file = IOUtils::FileRead(mediaData.MediaPath);
        auto const picture = TextureUtils::TryEncode(TextureExtensions::Decode(file.value_or(""), LongSide));
        bytes = picture ? picture->Bytes : "";
        error = picture ? nullptr : Error::MediaInvalid();
    }
    if (error)
        return error->SetMessage("Media validation failed, " + error->Message);
    if (!bytes.empty())
        return IOUtils::FileWrite(path, bytes) ? nullptr
                                               : Error::Make("Couldn't create file for uploading.", ErrorCode::IOError);
    // A video comes this far with no bytes and is copied as a file. The notes are blanked in the
    // copy, so the user's own file stays unchanged.
    if (!IOUtils::FileCopy(mediaData.MediaPath, path, /*overwrite=*/true))
        return Error::Make("Couldn't copy file for uploading.", ErrorCode::IOError);
    MetadataUtil::BlankNotes(path);
    return nullptr;
}

}

Task<ErrorPtr> AttachToDraft(std::string place, MediaData media)
{
    // The medium is copied into the lambda and not moved, because media.Type is read in the same
    // argument list and the order of the two isn't fixed.
    return Storage::Drafts::Attach(
        std::move(place), media.Type, [media](std::string const& path) { return WriteCopy(media, path); });
}

Task<Result<std::shared_ptr<MediaUploader>>> MediaUploader::Create(std::string targetId, MediaData mediaData,
    FileSource getUploadFile, FileSource confirmUpload, std::string tempFilePath, bool logsEnabled)
{
    bool const isDraft = tempFilePath.empty();
    // Reading, encoding and copying are slow, so they run in the background. The lambda takes
    // copies, which leaves the parameters intact for the constructor call below.
    auto const error = co_await MainLoop::RunInBackground(
        [=] { return isDraft ? MediaValidator::Validate(mediaData) : WriteCopy(mediaData, tempFilePath); });
    if (error)
        co_return error;
    // The constructor is private, so make_shared couldn't call it.
    co_return std::shared_ptr<MediaUploader>(
        new MediaUploader(std::move(targetId), mediaData.Type, std::move(getUploadFile), std::move(confirmUpload),
            isDraft ? mediaData.MediaPath : tempFilePath, isDraft, logsEnabled));
}

MediaUploader::MediaUploader(std::string targetId, MediaType type, FileSource getUploadFile, FileSource confirmUpload,
    std::string path, bool isDraft, bool logsEnabled)
    : TargetId(std::move(targetId)),
      _getUploadFile(std::move(getUploadFile)),
      _confirmUpload(std::move(confirmUpload)),
      _path(std::move(path)),
      _isDraft(isDraft),
      _logsEnabled(logsEnabled),
      _timer(type == MediaType::Video ? MinTimeForOtherSeconds : MinTimeForImgSeconds)
{
    _timer.OnProgress = [this] { OnUploadProgressed(); };
}

MediaUploader::~MediaUploader()
{
    // The request's progress callback holds this, so a running attempt is cancelled before the
    // object goes. Unlike Cancel, it raises no event.
    if (_attempt)
        _attempt->Cancel();
    if (!_isDraft)
        IOUtils::FileDelete(_path);
}

Task<ErrorPtr> MediaUploader::Upload()
{
    if (Text::IsBlank(TargetId))
        co_return Fail(Error::InvalidParameters());
    if (_attempt)
        co_return Fail(Error::MediaUploadProcessingAlready());
    _attempt.emplace();
    auto const token = _attempt->GetToken();
    _error = nullptr;
    ErrorPtr error;
    // An earlier attempt has already delivered the file, so only the confirmation is repeated. The
    // timer jumps to its end, as it would otherwise hold back the progress shown.
    if (_isStored) {
        _timer.SetProgress(1);
    } else {
        // Goes back to zero but keeps the length known from an earlier attempt.
        SetProgress(0, _dataLength);
        _timer.Start();
        error = co_await Send(token);
    }
    if (!error)
        error = co_await Confirm();
    // After a cancellation another attempt may be under way, which this one doesn't concern.
    if (token.IsCancelled() && _attempt)
        co_return error;
    _attempt.reset();
    co_return error ? Fail(error) : nullptr;
}

Task<ErrorPtr> MediaUploader::Send(CancellationToken token)
{
    auto const target = co_await _getUploadFile();
    // The source takes no token, so a cancellation during that wait is noticed only here, before
    // any byte is sent.
    if (token.IsCancelled())
        co_return UploadFailed("cancelled");
    if (target.HasError())
        co_return target.Error();
    Device::HttpRequest request;
    request.Url = target.Value().Upload.Url;
    if (!Api::Uri::Parse(request.Url))
        co_return Error::InvalidParameters();
    request.Method = Device::HTTPMethod::PUT;
    request.UploadPath = _path;
    request.Timeout = Timeout;
    request.ConnectTimeout = ConnectTimeout;
    request.OnUploadProgress = [this](int64_t sent, int64_t total) { SetProgress(sent, total); };
    auto const result = co_await Device::HttpClient::Get().Send(std::move(request), token);
    if (!result.Response)
        co_return UploadFailed(result.ErrorMessage.empty() ? std::string(ToString(result.State)) : result.ErrorMessage);
    // The login page of a public network can answer with a success status, which would otherwise
    // mark the file as stored. An answer without a body isn't taken for such a page.
    if (!result.Response->Body.empty() && result.Response->Headers.Get("Content-Type").starts_with("text/html"))
        co_return UploadFailed("The login page of a network has answered");
    auto const error = Error::FromHttpStatus(result.Response->StatusCode);
    _isStored = !error;
    co_return error;
}

Task<ErrorPtr> MediaUploader::Confirm()
{
    auto const confirmed = co_await _confirmUpload();
    if (!confirmed.HasError()) {
        _file = confirmed.Value();
        // _file is set first, so a handler that calls File already finds the record.
        OnUploadConfirmed(*_file);
    } else if (Api::Connection::IsRefused(*confirmed.Error())) {
        _isStored = false; // The login page of a public network has taken it.
    }
    co_return confirmed.Error();
}

void MediaUploader::Cancel()
{
    // _attempt is emptied before the token is cancelled, so whatever runs in response, including a
    // handler of OnCancelled, can call Upload at once.
    if (auto attempt = std::exchange(_attempt, std::nullopt))
        attempt->Cancel();
    OnCancelled();
}

float MediaUploader::UploadProgress() const
{
    // The slower of the two counts: with 3 of 4 MB sent and the timer at 0.5 it gives 0.5, and
    // with the timer at 1 it gives 0.75. An unknown length gives 0, which also avoids dividing by
    // it.
    return _dataLength > 0 ? std::min(_timer.Progress(), float(double(_dataSent) / double(_dataLength))) : 0;
}

ErrorPtr MediaUploader::Fail(ErrorPtr error)
{
    // The error must not be null, since its message is read for the log. It is stored before
    // OnError, so handlers see it through Error too.
    _error = error;
    if (_logsEnabled)
        Log::Warning("MediaUploader::Upload: " + error->Message);
    OnError(error);
    return error;
}

void MediaUploader::SetProgress(int64_t sent, int64_t length)
{
    // Reports that change nothing raise no event.
    if (sent == _dataSent && length == _dataLength)
        return;
    _dataSent = sent;
    _dataLength = length;
    OnUploadProgressed();
}

}
