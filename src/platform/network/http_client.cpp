#include "platform/network/http_client.h"

#include <curl/curl.h>

#include <condition_variable>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <utility>
#include <vector>

namespace Platform {
namespace {

using Clock = std::chrono::steady_clock;

constexpr int kMaxRedirects = 10;
// The largest size of a decompressed answer. All tables of game data together take 20 MB.
constexpr size_t kMaxBytes = 100 << 20;
constexpr std::chrono::milliseconds kLookInterval{50};  // between two checks for an abort
constexpr long kMaxIdleSeconds = 4;                     // after which a connection isn't used again

template <auto release>
struct Release {
  template <class Handle>
  void operator()(Handle* handle) const {
    release(handle);
  }
};
template <class Handle, auto release>
using Owned = std::unique_ptr<Handle, Release<release>>;

void InitializeLibrary() {
  static const CURLcode result = curl_global_init(CURL_GLOBAL_DEFAULT);
  if (result != CURLE_OK) throw std::runtime_error("The network library could not be started");
}

std::string Part(const std::string& url, CURLUPart part) {
  const Owned<CURLU, curl_url_cleanup> parsed(curl_url());
  char* text = nullptr;
  if (!parsed || curl_url_set(parsed.get(), CURLUPART_URL, url.c_str(), 0) != CURLUE_OK ||
      curl_url_get(parsed.get(), part, &text, CURLU_DEFAULT_PORT) != CURLUE_OK) {
    return "";
  }
  const std::string found = text;
  curl_free(text);
  return found;
}

bool IsSameServer(const std::string& a, const std::string& b) {
  return Part(a, CURLUPART_SCHEME) == Part(b, CURLUPART_SCHEME) &&
         Part(a, CURLUPART_HOST) == Part(b, CURLUPART_HOST) &&
         Part(a, CURLUPART_PORT) == Part(b, CURLUPART_PORT);
}

using Connections = Owned<CURLM, curl_multi_cleanup>;

// Limits how many exchanges with one host run at the same time. Later ones wait for their turn,
// which counts towards their timeout. The limit is higher than the number of pictures that are
// downloaded side by side, so that these don't hold up what the player waits for. The connections
// of an earlier exchange are used again, since a new one costs up to three round trips.
class Turn {
 public:
  Turn(std::string host, Clock::time_point end, const HttpWatcher& watcher)
      : _host(std::move(host)) {
    std::unique_lock lock(_mutex);
    while (_running[_host] >= kMaxPerHost) {
      if (watcher.IsAborted && watcher.IsAborted()) {
        throw HttpError(HttpError::Cause::Aborted, "The exchange was aborted");
      }
      if (Clock::now() > end)
        throw HttpError(HttpError::Cause::Timeout, "Too many exchanges with " + _host);
      _someoneLeft.wait_for(lock, kLookInterval);
    }
    ++_running[_host];
    auto& idle = _idle[_host];
    if (idle.empty()) {
      _connections.reset(curl_multi_init());
    } else {
      _connections = std::move(idle.back());
      idle.pop_back();
    }
  }
  Turn(const Turn&) = delete;
  Turn& operator=(const Turn&) = delete;
  ~Turn() {
    const std::lock_guard lock(_mutex);
    --_running[_host];
    _idle[_host].push_back(std::move(_connections));
    _someoneLeft.notify_all();
  }

  CURLM* Handles() const { return _connections.get(); }

 private:
  static constexpr int kMaxPerHost = 8;

  // Never destroyed, since an exchange may still be running when the process ends.
  static inline auto& _mutex = *new std::mutex;
  static inline auto& _someoneLeft = *new std::condition_variable;
  static inline auto& _running = *new std::map<std::string, int>;
  static inline auto& _idle = *new std::map<std::string, std::vector<Connections>>;

  const std::string _host;
  Connections _connections;
};

// One request and its answer.
class Exchange {
 public:
  Exchange(const HttpRequest& request, std::string url, const HttpWatcher& watcher,
           Clock::time_point start)
      : _request(request),
        _watcher(watcher),
        _url(std::move(url)),
        _handle(curl_easy_init()),
        _lastProgress(start) {
    if (!_handle) throw std::runtime_error("The network library is out of memory");
    SetUp();
  }

  HttpAnswer Run(CURLM* handles) {
    curl_multi_add_handle(handles, _handle.get());
    try {
      Wait(handles);
    } catch (...) {
      // After a timeout, the next request would otherwise use the dead HTTP/2 connection again.
      curl_easy_setopt(_handle.get(), CURLOPT_FORBID_REUSE, 1L);
      curl_multi_remove_handle(handles, _handle.get());
      throw;
    }
    _answer.StatusCode = StatusCode();
    const char* redirect = nullptr;
    curl_easy_getinfo(_handle.get(), CURLINFO_REDIRECT_URL, &redirect);
    if (redirect) _redirect = redirect;
    curl_multi_remove_handle(handles, _handle.get());
    return std::move(_answer);
  }

  // The address to which the server redirects, if it does.
  const std::optional<std::string>& Redirect() const { return _redirect; }

 private:
  template <class Value>
  void Set(CURLoption option, Value value) {
    if (curl_easy_setopt(_handle.get(), option, value) != CURLE_OK) {
      throw std::runtime_error("The network library lacks a feature");
    }
  }

  void SetUp() {
    Set(CURLOPT_URL, _url.c_str());
    Set(CURLOPT_ERRORBUFFER, _details);
    Set(CURLOPT_PROTOCOLS_STR, "http,https");
    // A proxy can't reach a server on this device, so such a server is contacted directly.
    const std::string host = Part(_url, CURLUPART_HOST);
    if (host == "localhost" || host == "[::1]" || host.starts_with("127.")) Set(CURLOPT_PROXY, "");
    Set(CURLOPT_NOSIGNAL, 1L);
    Set(CURLOPT_ACCEPT_ENCODING, "gzip");
    // If an old connection breaks, the library would send the request twice.
    if (_request.IsPost) Set(CURLOPT_FRESH_CONNECT, 1L);
    // After a change of the network, old connections stay silent, which costs a whole timeout.
    Set(CURLOPT_MAXAGE_CONN, kMaxIdleSeconds);
    Set(CURLOPT_CONNECTTIMEOUT_MS, static_cast<long>(_request.Timeout.count()));
    Set(CURLOPT_HEADERFUNCTION, &Exchange::OnHeader);
    Set(CURLOPT_HEADERDATA, this);
    Set(CURLOPT_WRITEFUNCTION, &Exchange::OnData);
    Set(CURLOPT_WRITEDATA, this);
    if (!_request.UserAgent.empty()) Set(CURLOPT_USERAGENT, _request.UserAgent.c_str());
    AddHeader("Cache-Control: no-cache, no-store");
    for (const HttpHeader& header : _request.Headers)
      AddHeader(header.Name + (header.Value.empty() ? ";" : ": " + header.Value));
    if (_request.IsPost) SetUpPost();
    Set(CURLOPT_HTTPHEADER, _headers.get());
  }

  void SetUpPost() {
    AddHeader("Expect:");  // sends the body without asking the server first
    if (_request.Form.empty()) {
      AddHeader("Content-Type: " + _request.ContentType);
      Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(_request.Body.size()));
      return Set(CURLOPT_POSTFIELDS, _request.Body.data());
    }
    _form.reset(curl_mime_init(_handle.get()));
    for (const HttpFormPart& part : _request.Form) {
      curl_mimepart* const added = curl_mime_addpart(_form.get());
      curl_mime_name(added, part.Name.c_str());
      curl_mime_data(added, part.Value.data(), part.Value.size());
      if (!part.FileName.empty()) curl_mime_filename(added, part.FileName.c_str());
      if (!part.ContentType.empty()) curl_mime_type(added, part.ContentType.c_str());
    }
    Set(CURLOPT_MIMEPOST, _form.get());
  }

  // Removes line ends, which would begin another header.
  void AddHeader(std::string line) {
    std::erase_if(line, [](char character) { return static_cast<uint8_t>(character) < ' '; });
    _headers.reset(curl_slist_append(_headers.release(), line.c_str()));
  }

  void Wait(CURLM* handles) {
    for (int isRunning = 1; isRunning;) {
      if (curl_multi_perform(handles, &isRunning) != CURLM_OK) {
        throw std::runtime_error("The network library failed");
      }
      if (_watcher.IsAborted && _watcher.IsAborted()) {
        throw HttpError(HttpError::Cause::Aborted, "The exchange was aborted");
      }
      NoticeUpload();
      if (Clock::now() - _lastProgress > _request.Timeout) Fail(CURLE_OPERATION_TIMEDOUT);
      if (isRunning) {
        curl_multi_poll(handles, nullptr, 0, static_cast<int>(kLookInterval.count()), nullptr);
      }
    }
    int left = 0;
    while (const CURLMsg* const message = curl_multi_info_read(handles, &left)) {
      if (message->msg != CURLMSG_DONE || message->data.result == CURLE_OK) continue;
      if (StatusCode() < 400) Fail(message->data.result);
      // An error status counts as an answer even if the body is incomplete, so only the body is
      // dropped.
      _answer.Body.clear();
    }
  }

  int StatusCode() const {
    long status = 0;
    curl_easy_getinfo(_handle.get(), CURLINFO_RESPONSE_CODE, &status);
    return static_cast<int>(status);
  }

  // Sent data counts as progress, since a large body takes long on a slow line.
  void NoticeUpload() {
    curl_off_t sent = 0;
    curl_easy_getinfo(_handle.get(), CURLINFO_SIZE_UPLOAD_T, &sent);
    if (std::exchange(_sent, sent) != sent) _lastProgress = Clock::now();
  }

  [[noreturn]] void Fail(CURLcode code) const {
    using Cause = HttpError::Cause;
    const Cause cause = code == CURLE_OPERATION_TIMEDOUT     ? Cause::Timeout
                        : code == CURLE_COULDNT_RESOLVE_HOST ? Cause::UnknownHost
                        : code == CURLE_COULDNT_CONNECT      ? Cause::NoConnection
                                                             : Cause::BadAnswer;
    // Error reports leave out lost connections, which they recognise by these texts. The library's
    // own texts may change.
    const char* const reason = cause == Cause::UnknownHost    ? "Couldn't resolve host name"
                               : cause == Cause::NoConnection ? "Couldn't connect to server"
                               : _received > kMaxBytes        ? "The answer is too large"
                               // `_details` says whether the certificate has expired or is for
                               // another name.
                               : code == CURLE_PEER_FAILED_VERIFICATION && *_details
                                   ? _details
                                   : curl_easy_strerror(code);
    throw HttpError(cause, std::string(reason) + ": " + Part(_url, CURLUPART_HOST));
  }

  // Returns 0 once the answer is too large, which ends the exchange.
  size_t Accept(size_t size) {
    _received += size;
    return _received > kMaxBytes ? 0 : size;
  }

  static size_t OnHeader(char* data, size_t, size_t size, void* self) {
    auto& exchange = *static_cast<Exchange*>(self);
    exchange.TakeHeader({data, size});
    return exchange.Accept(size);
  }

  void TakeHeader(std::string_view line) {
    while (!line.empty() && (line.back() == '\r' || line.back() == '\n'))
      line.remove_suffix(1);
    if (line.starts_with("HTTP/")) {  // a new answer, perhaps after a "100 Continue"
      const size_t status = line.find(' ');
      const size_t reason = status == line.npos ? line.npos : line.find(' ', status + 1);
      _answer.Headers.clear();
      _answer.Reason = reason == line.npos ? "" : std::string(line.substr(reason + 1));
    } else if (line.empty()) {
      _lastProgress = Clock::now();
    } else if (const size_t colon = line.find(':'); colon != line.npos) {
      const size_t value = line.find_first_not_of(" \t", colon + 1);
      _answer.Headers.push_back({std::string(line.substr(0, colon)),
                                 std::string(value == line.npos ? "" : line.substr(value))});
    }
  }

  static size_t OnData(char* data, size_t, size_t size, void* self) {
    auto& exchange = *static_cast<Exchange*>(self);
    exchange.TakeData({data, size});
    return exchange.Accept(size);
  }

  void TakeData(std::string_view data) {
    _lastProgress = Clock::now();
    _answer.Body.insert(_answer.Body.end(), data.begin(), data.end());
    if (!_watcher.OnProgress) return;
    curl_off_t received = 0;
    curl_off_t total = 0;
    curl_easy_getinfo(_handle.get(), CURLINFO_SIZE_DOWNLOAD_T, &received);
    curl_easy_getinfo(_handle.get(), CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &total);
    _watcher.OnProgress(received, std::max<curl_off_t>(total, 0));
  }

  const HttpRequest& _request;
  const HttpWatcher& _watcher;
  const std::string _url;
  char _details[CURL_ERROR_SIZE] = "";  // must outlive the handle
  Owned<curl_slist, curl_slist_free_all> _headers;
  const Owned<CURL, curl_easy_cleanup> _handle;
  Owned<curl_mime, curl_mime_free> _form;  // must be freed before the handle
  HttpAnswer _answer;
  std::optional<std::string> _redirect;
  Clock::time_point _lastProgress;
  curl_off_t _sent = 0;
  size_t _received = 0;
};

}  // namespace

HttpAnswer SendHttp(const HttpRequest& request, const HttpWatcher& watcher) {
  InitializeLibrary();
  std::string url = request.Url;
  for (int i = 0; i <= kMaxRedirects; ++i) {
    const auto start = Clock::now();
    const Turn turn(Part(url, CURLUPART_HOST), start + request.Timeout, watcher);
    Exchange exchange(request, url, watcher, start);
    HttpAnswer answer = exchange.Run(turn.Handles());
    const auto& redirect = exchange.Redirect();
    const bool mayFollow = redirect && !request.IsPost &&
                           (request.Headers.empty() || IsSameServer(request.Url, *redirect));
    if (!mayFollow) return answer;
    url = *redirect;
  }
  throw HttpError(HttpError::Cause::BadAnswer, "The server redirects endlessly");
}

std::string EscapeForUrl(std::string_view text) {
  static constexpr std::string_view digits = "0123456789ABCDEF";
  std::string escaped;
  for (const char character : text) {
    const auto byte = static_cast<unsigned char>(character);
    const bool isPlain = (byte >= '0' && byte <= '9') || (byte >= 'A' && byte <= 'Z') ||
                         (byte >= 'a' && byte <= 'z') ||
                         std::string_view("-._~").find(character) != std::string_view::npos;
    if (isPlain) {
      escaped += character;
    } else {
      escaped.append({'%', digits[byte >> 4], digits[byte & 15]});
    }
  }
  return escaped;
}

}  // namespace Platform
