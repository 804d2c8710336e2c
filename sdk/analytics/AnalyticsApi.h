#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "base/SharedTask.h"
#include "sdk/core/Http.h"

namespace sdk {

// A computer through which a developer watches what is sent, for every address.
class MorvikWebProxy {
 public:
  explicit MorvikWebProxy(std::string host) : host_(std::move(host)) {}
  std::string GetProxy(const std::string& /*destination*/) const { return "http://" + host_ + ":8888"; }
  bool IsBypassed(const std::string& /*destination*/) const { return false; }

 private:
  std::string host_;
};

// Hands events to the analytics server. From any thread; the tracker sets the address when it is made.
class AnalyticsApi {
 public:
  using HttpClient = std::function<base::SharedTask<HttpResponse>(HttpRequest, base::CancellationToken)>;
  // In place of our own, from the next request on; none brings ours back.
  static void SetHttpClient(HttpClient client);
  static void SetAnalyticsGatewayUrl(const std::string& address);  // empty: nothing can be sent
  static std::string AnalyticsGatewayUrl();
  static void SetProxyServer(const std::string& host);  // empty: none
  static std::string ProxyServer();
  static void SetRequestTimeout(double seconds);

  // Whether the server has taken the events, and its status, if it answered at all. Called once, on the thread that
  // finished the request.
  using Completion = std::function<void(bool succeeded, std::optional<int> status)>;
  // Each line is the JSON object of one event. The log and the event console hear what became of them.
  static void SendEvents(std::vector<std::string> lines, const std::string& bundleId, Completion completed,
                         base::CancellationToken token = {});
};

}  // namespace sdk
