#include "Device/HttpClient.h"

#include <algorithm>
#include <atomic>
#include <charconv>
#include <cstdio>
#include <iterator>
#include <map>
#include <mutex>
#include <thread>

#include <curl/curl.h>
#include <sys/stat.h>

#include "Core/Event.h"
#include "Core/MainLoop.h"

namespace Lark::Device {

namespace {

struct EasyFree {
    void operator()(CURL* easy) const { curl_easy_cleanup(easy); }
};
struct ListFree {
    void operator()(curl_slist* list) const { curl_slist_free_all(list); }
};
struct MimeFree {
    void operator()(curl_mime* mime) const { curl_mime_free(mime); }
};
struct FileClose {
    void operator()(std::FILE* file) const { std::fclose(file); }
};

bool IsSecure(std::string const& url) { return url.size() > 6 && (url[4] == 's' || url[4] == 'S'); }

bool HasLineBreak(std::string const& text)
{
    return text.find_first_of(std::string_view("\r\n\0", 3)) != std::string::npos;
}

// How far a transfer is. Written by the worker, read on the UI thread.
struct Progress {
    std::atomic<int64_t> Sent = 0;
    std::atomic<int64_t> ToSend = 0;
    std::atomic<int64_t> Received = 0;
    std::atomic<int64_t> ToReceive = 0;
    std::atomic<bool> IsPosted = false; // At most one message is under way.
};

// What the UI thread knows of a request that hasn't ended.
struct Pending {
    std::optional<MainLoop::OutsideWork> Work{std::in_place};
    TaskSource<HttpResult> Source;
    std::function<void(int64_t, int64_t)> OnUploadProgress;
    std::function<void(int64_t, int64_t)> OnDownloadProgress;
    std::function<void(HttpResponse const&)> OnResponse;
    std::function<void(std::string_view)> OnData;
    Subscription Cancelled;
    bool IsCancelled = false;
    bool IsEndless = false; // Its server speaks when it likes, so nobody waits for it.
};

// The requests that haven't ended, for the UI thread only. The worker's messages hold it weakly: after the client's
// end they do nothing.
struct PendingRequests {
    std::map<uint64_t, std::shared_ptr<Pending>> ById;

    // None once the caller has heard the last of this request.
    std::shared_ptr<Pending> Listening(uint64_t id) const
    {
        auto const found = ById.find(id);
        return found == ById.end() || found->second->IsCancelled ? nullptr : found->second;
    }
};

// Tells the UI thread what happens to one request.
class Reporter {
public:
    Reporter(uint64_t id, std::weak_ptr<PendingRequests> requests) : _id(id), _requests(std::move(requests)) {}

    void ReportResponse(HttpResponse const& response) const
    {
        Post([response](Pending& pending) {
            if (pending.IsEndless)
                pending.Work.reset();
            if (pending.OnResponse)
                pending.OnResponse(response);
        });
    }
    void ReportData(std::string data) const
    {
        Post([data = std::move(data)](Pending& pending) { pending.OnData(data); });
    }
    void ReportProgress(std::shared_ptr<Progress> const& progress) const
    {
        if (progress->IsPosted.exchange(true))
            return;
        Post([progress](Pending& pending) {
            progress->IsPosted = false;
            if (pending.OnUploadProgress && progress->ToSend > 0)
                pending.OnUploadProgress(progress->Sent, progress->ToSend);
            if (pending.OnDownloadProgress && progress->Received > 0)
                pending.OnDownloadProgress(progress->Received, progress->ToReceive);
        });
    }
    void ReportEnd(HttpResult result) const
    {
        MainLoop::Post([id = _id, requests = _requests, result = std::make_shared<HttpResult>(std::move(result))] {
            auto const all = requests.lock();
            auto const node = all ? all->ById.extract(id) : decltype(all->ById.extract(id))();
            if (!node)
                return;
            node.mapped()->Cancelled.End();
            if (node.mapped()->IsCancelled)
                *result = {.State = HttpState::Aborted};
            node.mapped()->Source.SetValue(std::move(*result));
        });
    }

private:
    template<typename Fn>
    void Post(Fn tell) const
    {
        MainLoop::Post([id = _id, requests = _requests, tell = std::move(tell)] {
            auto const all = requests.lock();
            if (auto const pending = all ? all->Listening(id) : nullptr)
                tell(*pending);
        });
    }

    uint64_t _id;
    std::weak_ptr<PendingRequests> _requests;
};

// What the caller wants to hear besides the end. The functions themselves never leave the UI thread.
struct Wants {
    bool Progress = false;
    bool Response = false;
    bool Data = false;
};

// One request on the worker thread. The library is told where to find it, so it never moves.
class Transfer {
public:
    Transfer(uint64_t id, HttpRequest request, HttpSettings const& settings, std::weak_ptr<PendingRequests> requests,
        Wants wants)
        : Id(id),
          _request(std::move(request)),
          _settings(settings),
          _reporter(id, std::move(requests)),
          _wants(wants),
          _progress(wants.Progress ? std::make_shared<Progress>() : nullptr),
          _retriesLeft(_request.MaxRetries)
    {
    }
    Transfer(Transfer const&) = delete;

    // None when the request can't be sent as it is; the caller has been told why.
    CURL* Begin()
    {
        _easy.reset(curl_easy_init());
        if (auto const problem = _easy ? SetUp() : std::string("Out of memory"); !problem.empty()) {
            _reporter.ReportEnd({.State = HttpState::Error, .ErrorMessage = problem});
            return nullptr;
        }
        return _easy.get();
    }

    CURL* GetEasy() const { return _easy.get(); }

    // True when the transfer shall be begun again.
    bool End(CURLcode code)
    {
        if (_download && std::fclose(_download.release()) != 0 && code == CURLE_OK)
            code = CURLE_WRITE_ERROR;
        auto const state = GetState(code);
        if ((state == HttpState::Error || state == HttpState::ConnectionTimedOut) && _retriesLeft > 0 && !_wasRead) {
            --_retriesLeft;
            return true;
        }
        if (state == HttpState::Finished) {
            if (_progress)
                _reporter.ReportProgress(_progress);
            _reporter.ReportEnd({.State = state, .Response = std::move(_response)});
        } else {
            _reporter.ReportEnd({.State = state, .ErrorMessage = Describe(code)});
        }
        return false;
    }

    void Abort() { _reporter.ReportEnd({.State = HttpState::Aborted}); }

    // "https://host:port"
    std::string_view Server() const
    {
        auto const start = _request.Url.find("://");
        return std::string_view(_request.Url)
            .substr(0, start == std::string::npos ? start : _request.Url.find('/', start + 3));
    }

    uint64_t const Id;

private:
    std::string SetUp()
    {
        _response = {};
        _isBodyReached = false;
        _problem.clear();
        _errorText[0] = 0;
        _length = 0;
        if (!_request.DownloadPath.empty()) {
            _download.reset(std::fopen(_request.DownloadPath.c_str(), "wbe"));
            if (!_download)
                return "The file can't be written: " + _request.DownloadPath;
        }

        auto const easy = _easy.get();
        curl_easy_setopt(easy, CURLOPT_PRIVATE, this);
        curl_easy_setopt(easy, CURLOPT_ERRORBUFFER, _errorText);
        curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
        // Finds out within minutes when a silent server can't be reached any more.
        curl_easy_setopt(easy, CURLOPT_TCP_KEEPALIVE, 1L);
        curl_easy_setopt(easy, CURLOPT_TCP_KEEPIDLE, 30L);
        curl_easy_setopt(easy, CURLOPT_TCP_KEEPINTVL, 15L);
        curl_easy_setopt(easy, CURLOPT_SSL_VERIFYPEER, 1L);
        curl_easy_setopt(easy, CURLOPT_SSL_VERIFYHOST, 2L);
        curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, "http,https");
        curl_easy_setopt(easy, CURLOPT_HTTP_VERSION, long(CURL_HTTP_VERSION_2TLS));
        curl_easy_setopt(easy, CURLOPT_ACCEPT_ENCODING, "gzip"); // A server can take seconds to pack any tighter.
        curl_easy_setopt(easy, CURLOPT_PROXY, _settings.Proxy.c_str());
        curl_easy_setopt(easy, CURLOPT_MAXAGE_CONN, long(_settings.IdleConnectionLifetime.count()));
        if (curl_easy_setopt(easy, CURLOPT_URL, _request.Url.c_str()) != CURLE_OK)
            return "Out of memory";

        _connectTimeout = _request.ConnectTimeout.value_or(_settings.ConnectTimeout);
        _timeout = _request.Timeout.value_or(_settings.Timeout);
        // For the library 0 is its own default of five minutes.
        curl_easy_setopt(
            easy, CURLOPT_CONNECTTIMEOUT_MS, _connectTimeout.count() > 0 ? long(_connectTimeout.count()) : 0x7fffffffL);
        curl_easy_setopt(easy, CURLOPT_TIMEOUT_MS, long(_timeout.count()));

        curl_easy_setopt(easy, CURLOPT_HEADERFUNCTION, &Transfer::OnHeader);
        curl_easy_setopt(easy, CURLOPT_HEADERDATA, this);
        curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, &Transfer::OnBody);
        curl_easy_setopt(easy, CURLOPT_WRITEDATA, this);
        if (_progress) {
            curl_easy_setopt(easy, CURLOPT_NOPROGRESS, 0L);
            curl_easy_setopt(easy, CURLOPT_XFERINFOFUNCTION, &Transfer::OnProgress);
            curl_easy_setopt(easy, CURLOPT_XFERINFODATA, this);
        }

        if (auto const problem = SetUpBody(); !problem.empty())
            return problem;
        return SetUpHeaders();
    }

    std::string SetUpBody()
    {
        auto const easy = _easy.get();
        auto const method = std::string(ToString(_request.Method));
        _canFollow = _request.Method == HTTPMethod::GET || _request.Method == HTTPMethod::HEAD;
        if (_canFollow) {
            curl_easy_setopt(easy, CURLOPT_FOLLOWLOCATION, 1L);
            curl_easy_setopt(easy, CURLOPT_MAXREDIRS, 10L);
            curl_easy_setopt(easy, CURLOPT_REDIR_PROTOCOLS_STR, IsSecure(_request.Url) ? "https" : "http,https");
        }

        if (_request.Body) {
            curl_easy_setopt(easy, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(_request.Body->size()));
            curl_easy_setopt(easy, CURLOPT_POSTFIELDS, _request.Body->data());
        } else if (!_request.UploadPath.empty()) {
            _file.reset(std::fopen(_request.UploadPath.c_str(), "rbe"));
            struct stat info{};
            if (!_file || fstat(fileno(_file.get()), &info) != 0 || !S_ISREG(info.st_mode))
                return "The file to upload can't be read: " + _request.UploadPath;
            curl_easy_setopt(easy, CURLOPT_UPLOAD, 1L);
            curl_easy_setopt(easy, CURLOPT_INFILESIZE_LARGE, curl_off_t(info.st_size));
            _fileLeft = info.st_size;
            curl_easy_setopt(easy, CURLOPT_READFUNCTION, &Transfer::OnRead);
            curl_easy_setopt(easy, CURLOPT_READDATA, this);
            curl_easy_setopt(easy, CURLOPT_SEEKFUNCTION, &Transfer::OnSeek);
            curl_easy_setopt(easy, CURLOPT_SEEKDATA, this);
        } else if (!_request.Form.empty()) {
            _form.reset(curl_mime_init(easy));
            for (auto const& field : _request.Form) {
                auto const part = curl_mime_addpart(_form.get());
                curl_mime_name(part, field.Name.c_str());
                if (field.FilePath.empty())
                    curl_mime_data(part, field.Value.data(), field.Value.size());
                else if (curl_mime_filedata(part, field.FilePath.c_str()) != CURLE_OK)
                    return "The file to upload can't be read: " + field.FilePath;
                if (!field.FileName.empty())
                    curl_mime_filename(part, field.FileName.c_str());
                if (!field.ContentType.empty())
                    curl_mime_type(part, field.ContentType.c_str());
            }
            curl_easy_setopt(easy, CURLOPT_MIMEPOST, _form.get());
        } else if (_request.Method == HTTPMethod::HEAD) {
            curl_easy_setopt(easy, CURLOPT_NOBODY, 1L);
            return {};
        } else if (_request.Method == HTTPMethod::GET) {
            return {};
        } else if (_request.Method == HTTPMethod::POST || _request.Method == HTTPMethod::PUT
            || _request.Method == HTTPMethod::PATCH) {
            // These say that they bring nothing; servers wait for a body or refuse the request otherwise.
            curl_easy_setopt(easy, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(0));
            curl_easy_setopt(easy, CURLOPT_POSTFIELDS, "");
        }
        curl_easy_setopt(easy, CURLOPT_CUSTOMREQUEST, method.c_str());
        return {};
    }

    std::string SetUpHeaders()
    {
        // The library would wait for a "100 Continue" that many servers never send, and would call every body a
        // form.
        _headers.reset(curl_slist_append(nullptr, "Expect:"));
        if (!_form && !_request.Headers.Find("Content-Type"))
            _headers.reset(curl_slist_append(_headers.release(), "Content-Type:"));
        for (auto const& [name, value] : _request.Headers) {
            if (HasLineBreak(name) || HasLineBreak(value))
                return "A header holds a line break: " + name.substr(0, name.find_first_of("\r\n"));
            // An empty value is written with a semicolon; with a colon it would mean "leave this header out".
            auto const line = value.empty() ? name + ";" : name + ": " + value;
            _headers.reset(curl_slist_append(_headers.release(), line.c_str()));
        }
        curl_easy_setopt(_easy.get(), CURLOPT_HTTPHEADER, _headers.get());
        return {};
    }

    HttpState GetState(CURLcode code) const
    {
        if (code == CURLE_OK)
            return HttpState::Finished;
        if (code != CURLE_OPERATION_TIMEDOUT)
            return HttpState::Error;
        curl_off_t connected = 0;
        curl_easy_getinfo(_easy.get(), CURLINFO_PRETRANSFER_TIME_T, &connected);
        bool const wholeCameFirst =
            _timeout.count() > 0 && (_connectTimeout.count() == 0 || _timeout < _connectTimeout);
        return connected == 0 && !wholeCameFirst ? HttpState::ConnectionTimedOut : HttpState::TimedOut;
    }

    std::string Describe(CURLcode code) const
    {
        if (!_problem.empty())
            return _problem;
        return _errorText[0] ? _errorText : curl_easy_strerror(code);
    }

    bool IsStreamed() const { return _wants.Data && _response.StatusCode < 400; }

    static std::size_t OnHeader(char* data, std::size_t, std::size_t length, void* self)
    {
        static_cast<Transfer*>(self)->ReadHeader(std::string_view(data, length));
        return length;
    }
    void ReadHeader(std::string_view line)
    {
        while (!line.empty() && (line.back() == '\r' || line.back() == '\n'))
            line.remove_suffix(1);
        if (_isBodyReached)
            return; // Trailers.
        if (line.starts_with("HTTP/")) {
            _response = {}; // There are several blocks when the server redirects.
            auto const space = std::min(line.find(' '), line.size());
            auto const status = line.substr(std::min(space + 1, line.size()));
            std::from_chars(status.data(), status.data() + status.size(), _response.StatusCode);
        } else if (line.empty()) {
            bool const isFollowed = _canFollow && _response.StatusCode >= 300 && _response.StatusCode < 400
                && _response.Headers.Find("Location");
            if (_wants.Response && _response.StatusCode >= 200 && !isFollowed)
                _reporter.ReportResponse(_response);
        } else if (auto const colon = line.find(':'); colon != std::string_view::npos) {
            auto value = line.substr(colon + 1);
            value.remove_prefix(std::min(value.find_first_not_of(" \t"), value.size()));
            _response.Headers.Add(std::string(line.substr(0, colon)), std::string(value));
        }
    }

    static std::size_t OnBody(char* data, std::size_t, std::size_t length, void* self)
    {
        return static_cast<Transfer*>(self)->ReadBody(std::string_view(data, length)) ? length : 0;
    }
    bool ReadBody(std::string_view data)
    {
        _isBodyReached = true;
        if (IsStreamed()) {
            _wasRead = true;
            _reporter.ReportData(std::string(data));
            return true;
        }
        _length += int64_t(data.size());
        if (_length > _request.MaxBodyLength) {
            _problem = "The answer is longer than " + std::to_string(_request.MaxBodyLength) + " bytes";
            _retriesLeft = 0;
            return false;
        }
        if (_download && _response.StatusCode < 400)
            return std::fwrite(data.data(), 1, data.size(), _download.get()) == data.size();
        _response.Body.append(data);
        return true;
    }

    static std::size_t OnRead(char* buffer, std::size_t size, std::size_t count, void* self)
    {
        return static_cast<Transfer*>(self)->ReadFile(buffer, size * count);
    }
    std::size_t ReadFile(char* buffer, std::size_t size)
    {
        auto const wanted = std::size_t(std::min<int64_t>(_fileLeft, int64_t(size)));
        auto const read = std::fread(buffer, 1, wanted, _file.get());
        _fileLeft -= int64_t(read);
        if (read > 0 || wanted == 0)
            return read;
        _problem = "The file to upload has become shorter";
        return CURL_READFUNC_ABORT;
    }
    static int OnSeek(void* self, curl_off_t offset, int origin)
    {
        auto& transfer = *static_cast<Transfer*>(self);
        if (fseeko(transfer._file.get(), offset, origin) != 0)
            return CURL_SEEKFUNC_FAIL;
        struct stat info{};
        fstat(fileno(transfer._file.get()), &info);
        transfer._fileLeft = info.st_size - ftello(transfer._file.get());
        return CURL_SEEKFUNC_OK;
    }

    static int OnProgress(void* self, curl_off_t toReceive, curl_off_t received, curl_off_t toSend, curl_off_t sent)
    {
        auto const& transfer = *static_cast<Transfer*>(self);
        auto& progress = *transfer._progress;
        bool const hasMoved = progress.Sent.exchange(sent) != sent || progress.Received.exchange(received) != received;
        progress.ToSend = toSend;
        progress.ToReceive = toReceive;
        if (hasMoved)
            transfer._reporter.ReportProgress(transfer._progress);
        return 0;
    }

    HttpRequest _request;
    HttpSettings _settings;
    Reporter _reporter;
    Wants _wants;
    std::shared_ptr<Progress> _progress; // None when nobody asks.
    int _retriesLeft;
    std::chrono::milliseconds _connectTimeout{};
    std::chrono::milliseconds _timeout{};

    HttpResponse _response;
    bool _canFollow = false;
    bool _isBodyReached = false;
    bool _wasRead = false; // The caller has got a part of the answer, so it can't begin anew.
    std::string _problem; // What we found wrong ourselves.
    int64_t _fileLeft = 0;
    int64_t _length = 0; // Of the body that has come.
    char _errorText[CURL_ERROR_SIZE] = {};

    std::unique_ptr<std::FILE, FileClose> _file;
    std::unique_ptr<std::FILE, FileClose> _download;
    std::unique_ptr<curl_slist, ListFree> _headers;
    std::unique_ptr<curl_mime, MimeFree> _form;
    std::unique_ptr<CURL, EasyFree> _easy;
};

// Runs all transfers on one thread of its own.
class CurlHttpClient final : public HttpClient {
public:
    CurlHttpClient()
    {
        MainLoop::Post([] {}); // The worker reports to the loop, which must therefore be there first and end last.
        curl_global_init(CURL_GLOBAL_DEFAULT);
        _multi = curl_multi_init();
        Configure({});
        _worker = std::thread([this] { Work(); });
    }
    ~CurlHttpClient() override
    {
        _isEnding = true;
        curl_multi_wakeup(_multi);
        _worker.join();
        curl_multi_cleanup(_multi);
    }

    bool Configure(HttpSettings settings) override
    {
        bool const isProxyGood = settings.Proxy.empty() || IsUrl(settings.Proxy);
        if (!isProxyGood)
            settings.Proxy.clear();
        _settings = std::move(settings);
        std::lock_guard const lock(_mutex);
        _maxConnections = _settings.MaxConnectionsPerServer;
        return isProxyGood;
    }

    Task<HttpResult> Send(HttpRequest request, CancellationToken token) override
    {
        auto const pending = std::make_shared<Pending>();
        if (token.IsCancelled()) {
            pending->Source.SetValue(HttpResult{.State = HttpState::Aborted});
            return pending->Source.GetTask();
        }

        auto const id = ++_lastId;
        pending->IsEndless = request.OnData && request.Timeout == std::chrono::milliseconds(0);
        pending->OnUploadProgress = std::exchange(request.OnUploadProgress, nullptr);
        pending->OnDownloadProgress = std::exchange(request.OnDownloadProgress, nullptr);
        pending->OnResponse = std::exchange(request.OnResponse, nullptr);
        pending->OnData = std::exchange(request.OnData, nullptr);
        pending->Cancelled = token.Register([this, id, weak = std::weak_ptr(pending)] {
            if (auto const cancelled = weak.lock())
                cancelled->IsCancelled = true;
            Hand(nullptr, id);
        });
        _requests->ById.emplace(id, pending);

        Wants const wants{
            .Progress = pending->OnUploadProgress || pending->OnDownloadProgress,
            .Response = bool(pending->OnResponse),
            .Data = bool(pending->OnData),
        };
        Hand(std::make_unique<Transfer>(id, std::move(request), _settings, _requests, wants), 0);
        return pending->Source.GetTask();
    }

private:
    static bool IsUrl(std::string const& text)
    {
        auto const url = curl_url();
        bool const isGood = curl_url_set(url, CURLUPART_URL, text.c_str(), CURLU_DEFAULT_SCHEME) == CURLUE_OK;
        curl_url_cleanup(url);
        return isGood;
    }

    void Hand(std::unique_ptr<Transfer> begun, uint64_t aborted)
    {
        {
            std::lock_guard const lock(_mutex);
            if (begun)
                _begun.push_back(std::move(begun));
            if (aborted)
                _aborted.push_back(aborted);
        }
        curl_multi_wakeup(_multi);
    }

    // From here on to the members all belongs to the worker.
    void Work()
    {
        while (!_isEnding) {
            TakeOver();
            int count = 0;
            curl_multi_perform(_multi, &count);
            int left = 0;
            while (auto const message = curl_multi_info_read(_multi, &left)) {
                if (message->msg == CURLMSG_DONE)
                    End(message->easy_handle, message->data.result);
            }
            BeginWaiting();
            curl_multi_poll(_multi, nullptr, 0, 1000, nullptr);
        }
        for (auto const& [id, transfer] : _running)
            curl_multi_remove_handle(_multi, transfer->GetEasy());
    }

    void TakeOver()
    {
        std::vector<uint64_t> aborted;
        {
            std::lock_guard const lock(_mutex);
            std::move(_begun.begin(), _begun.end(), std::back_inserter(_waiting));
            _begun.clear();
            aborted.swap(_aborted);
            _limit = _maxConnections;
        }
        for (auto const id : aborted) {
            if (auto const node = _running.extract(id)) {
                curl_multi_remove_handle(_multi, node.mapped()->GetEasy());
                node.mapped()->Abort();
            }
            std::erase_if(_waiting, [id](auto const& transfer) {
                if (transfer->Id == id)
                    transfer->Abort();
                return transfer->Id == id;
            });
        }
        BeginWaiting();
    }

    // The library would queue them too, but let their time run meanwhile.
    void BeginWaiting()
    {
        for (auto next = _waiting.begin(); next != _waiting.end();) {
            auto const server = (*next)->Server();
            auto const count = std::count_if(_running.begin(), _running.end(),
                [server](auto const& entry) { return entry.second->Server() == server; });
            if (count >= _limit) {
                ++next;
                continue;
            }
            auto transfer = std::move(*next);
            next = _waiting.erase(next);
            if (auto const easy = transfer->Begin()) {
                curl_multi_add_handle(_multi, easy);
                _running.emplace(transfer->Id, std::move(transfer));
            }
        }
    }

    void End(CURL* easy, CURLcode code)
    {
        Transfer* transfer = nullptr;
        curl_easy_getinfo(easy, CURLINFO_PRIVATE, &transfer);
        curl_multi_remove_handle(_multi, easy);
        if (transfer->End(code)) {
            if (auto const again = transfer->Begin()) {
                curl_multi_add_handle(_multi, again);
                return;
            }
        }
        _running.erase(transfer->Id);
    }

    HttpSettings _settings;
    std::shared_ptr<PendingRequests> _requests = std::make_shared<PendingRequests>();
    uint64_t _lastId = 0;

    std::mutex _mutex; // Guards what is handed to the worker.
    std::vector<std::unique_ptr<Transfer>> _begun;
    std::vector<uint64_t> _aborted;
    int _maxConnections = 6;

    std::map<uint64_t, std::unique_ptr<Transfer>> _running;
    std::vector<std::unique_ptr<Transfer>> _waiting; // For one of their server's connections.
    int _limit = 6;

    std::atomic<bool> _isEnding = false;
    CURLM* _multi = nullptr;
    std::thread _worker;
};

}

std::unique_ptr<HttpClient> HttpClient::Create() { return std::make_unique<CurlHttpClient>(); }

}
