#include "sdk/core/Http.h"

#include <curl/curl.h>

#include <algorithm>
#include <atomic>
#include <map>
#include <mutex>
#include <thread>

#include "base/Letters.h"

namespace sdk {
namespace {

// Open connections, reused by later requests. Lives as long as the transfers that use it.
using Connections = std::shared_ptr<CURLSH>;
Connections MakeConnections() {
  Connections connections(curl_share_init(), curl_share_cleanup);
  curl_share_setopt(connections.get(), CURLSHOPT_SHARE, CURL_LOCK_DATA_CONNECT);
  return connections;
}

struct Transfer {
  explicit Transfer(HttpRequest wanted) : request(std::move(wanted)), curl(curl_easy_init()) {
    const HttpRequest& r = request;
    Set(CURLOPT_URL, r.url.c_str());
    if (r.method != "POST") Set(CURLOPT_CUSTOMREQUEST, r.method.c_str());
    if (r.method == "HEAD") Set(CURLOPT_NOBODY, 1L);
    if (!r.body.empty() || r.method == "POST") {
      Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(r.body.size()));
      Set(CURLOPT_POSTFIELDS, r.body.data());
    }
    for (const auto& [name, value] : r.headers) lines = curl_slist_append(lines, (name + ": " + value).c_str());
    lines = curl_slist_append(lines, "Expect:");
    Set(CURLOPT_HTTPHEADER, lines);
    Set(CURLOPT_NOSIGNAL, 1L);
    // The library resolves names on threads. Without this option a request that ends early waits for its thread, up to
    // 20 s if no name server responds, and blocks all other requests and the end of the program.
    Set(CURLOPT_QUICK_EXIT, 1L);
    // With HTTP/2 the library loses a response that arrives before the whole body was sent, such as a refusal.
    Set(CURLOPT_HTTP_VERSION, long{CURL_HTTP_VERSION_1_1});
    Set(CURLOPT_PROTOCOLS_STR, "http,https");
    Set(CURLOPT_REDIR_PROTOCOLS_STR, r.url.starts_with("https:") ? "https" : "http,https");  // never from https to http
    Set(CURLOPT_FOLLOWLOCATION, 1L);
    Set(CURLOPT_MAXREDIRS, 10L);
    // Sends the body again after a redirection.
    Set(CURLOPT_POSTREDIR, long{CURL_REDIR_POST_301 | CURL_REDIR_POST_302});
    Set(CURLOPT_TIMEOUT_MS, static_cast<long>(r.timeoutSeconds * 1000));
    if (!r.proxy.empty()) {
      Set(CURLOPT_PROXY, r.proxy.c_str());
      Set(CURLOPT_NOPROXY, "");  // ignores the computer's own proxy exceptions
    }
    Set(CURLOPT_WRITEFUNCTION, TakeBody);
    Set(CURLOPT_WRITEDATA, &response);
    Set(CURLOPT_HEADERFUNCTION, TakeHeader);
    Set(CURLOPT_HEADERDATA, &response);
  }
  ~Transfer() {
    curl_easy_cleanup(curl);
    curl_slist_free_all(lines);
  }
  Transfer(const Transfer&) = delete;
  Transfer& operator=(const Transfer&) = delete;

  template <class Value>
  void Set(CURLoption option, Value value) {
    curl_easy_setopt(curl, option, value);
  }

  static std::size_t TakeBody(const char* data, std::size_t, std::size_t count, void* response) {
    constexpr std::size_t longest = 4 << 20;  // no server that is asked sends more
    std::string& body = static_cast<HttpResponse*>(response)->body;
    if (body.size() + count > longest) return 0;  // ends the transfer
    body.append(data, count);
    return count;
  }

  static std::size_t TakeHeader(const char* data, std::size_t, std::size_t count, void* user) {
    auto& response = *static_cast<HttpResponse*>(user);
    std::string line(data, count);
    line.erase(line.find_last_not_of("\r\n") + 1);
    if (line.starts_with("HTTP/")) {  // a new response after a redirection
      response = {};
      const std::size_t code = line.find(' '), reason = line.find(' ', code + 1);
      if (reason != line.npos) response.reason = line.substr(reason + 1);
    } else if (const std::size_t colon = line.find(':'); colon != line.npos) {
      const std::size_t value = line.find_first_not_of(" \t", colon + 1);
      response.headers.emplace_back(base::ToLower(line.substr(0, colon)), value == line.npos ? "" : line.substr(value));
    }
    return count;
  }

  void End(CURLcode code) {
    long status = 0;
    curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &status);
    response.status = static_cast<int>(status);
    if (code == CURLE_OK) {
      done.TrySucceed(std::move(response));
    } else if (code == CURLE_OPERATION_TIMEDOUT) {
      done.TryFail(base::TimeoutError(request.url + ": " + curl_easy_strerror(code)));
    } else {
      done.TryFail(base::HttpError(request.url + ": " + curl_easy_strerror(code)));
    }
  }

  void Use(Connections with) {
    connections = std::move(with);
    Set(CURLOPT_SHARE, connections.get());
  }

  HttpRequest request;
  HttpResponse response;
  base::SharedCompletion<HttpResponse> done;
  Connections connections;
  CURL* curl;
  curl_slist* lines = nullptr;
};

class Transfers {
 public:
  Transfers() {
    curl_global_init(CURL_GLOBAL_DEFAULT);
    multi_ = curl_multi_init();
    curl_multi_setopt(multi_, CURLMOPT_MAX_HOST_CONNECTIONS, 6L);  // further requests wait
    thread_ = std::thread([this] { Run(); });
  }
  ~Transfers() {
    stopped_ = true;
    curl_multi_wakeup(multi_);
    thread_.join();
    for (const auto& [curl, transfer] : running_) curl_multi_remove_handle(multi_, curl);
    running_.clear();
    curl_multi_cleanup(multi_);
  }
  void Add(std::unique_ptr<Transfer> transfer) {
    {
      const std::lock_guard lock(mutex_);
      fresh_.push_back(std::move(transfer));
    }
    curl_multi_wakeup(multi_);
  }
  void LookForCancelled() { curl_multi_wakeup(multi_); }
  void ForgetConnections() {
    const std::lock_guard lock(mutex_);
    areConnectionsOld_ = true;
  }

 private:
  void Run() {
    while (!stopped_) {
      TakeFresh();
      std::erase_if(running_, [this](const auto& one) {
        // a task that has already ended was cancelled
        if (!one.second->done.Task().HasEnded()) return false;
        curl_multi_remove_handle(multi_, one.first);
        return true;
      });
      int count = 0;
      curl_multi_perform(multi_, &count);
      while (const CURLMsg* message = curl_multi_info_read(multi_, &count)) {
        if (message->msg != CURLMSG_DONE) continue;
        const CURLcode code = message->data.result;
        const auto ended = running_.extract(message->easy_handle);
        curl_multi_remove_handle(multi_, ended.key());
        ended.mapped()->End(code);
      }
      curl_multi_poll(multi_, nullptr, 0, 60000, nullptr);
    }
  }

  void TakeFresh() {
    std::vector<std::unique_ptr<Transfer>> fresh;
    bool areConnectionsOld = false;
    {
      const std::lock_guard lock(mutex_);
      fresh.swap(fresh_);
      areConnectionsOld = std::exchange(areConnectionsOld_, false);
    }
    if (areConnectionsOld) connections_ = MakeConnections();
    for (auto& transfer : fresh) {
      transfer->Use(connections_);
      CURL* const curl = transfer->curl;
      running_.emplace(curl, std::move(transfer));
      curl_multi_add_handle(multi_, curl);
    }
  }

  std::mutex mutex_;
  std::vector<std::unique_ptr<Transfer>> fresh_;
  bool areConnectionsOld_ = true;
  Connections connections_;  // used by the thread only, like the next member
  std::map<CURL*, std::unique_ptr<Transfer>> running_;
  std::atomic<bool> stopped_ = false;
  CURLM* multi_ = nullptr;
  std::thread thread_;
};

Transfers& All() {
  static Transfers transfers;
  return transfers;
}
}  // namespace

std::string HttpResponse::Header(std::string_view name) const {
  const auto found =
      std::ranges::find(headers, name, [](const auto& header) { return std::string_view(header.first); });
  return found == headers.end() ? "" : found->second;
}

base::SharedTask<HttpResponse> Http::Send(HttpRequest request, base::CancellationToken token) {
  auto transfer = std::make_unique<Transfer>(std::move(request));
  const base::SharedCompletion<HttpResponse> done = transfer->done;
  All().Add(std::move(transfer));
  done.CancelWith(token, [] { All().LookForCancelled(); });
  return done.Task();
}

void Http::ForgetConnections() { All().ForgetConnections(); }

}  // namespace sdk
