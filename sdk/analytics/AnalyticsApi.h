#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "base/SharedTask.h"
#include "sdk/core/Http.h"

namespace sdk {

// A proxy on a developer's computer, which shows all requests of the analytics.
class MorvikWebProxy {
 public:
  explicit MorvikWebProxy(std::string host) : host_(std::move(host)) {}
  std::string GetProxy(const std::string& /*destination*/) const { return "http://" + host_ + ":8888"; }
  bool IsBypassed(const std::string& /*destination*/) const { return false; }

 private:
  std::string host_;
};

// Sends events to the analytics server. Thread-safe. The tracker sets the address when it is created.
class AnalyticsApi {
 public:
  static void SetAnalyticsGatewayUrl(const std::string& address);  // empty: the tracker keeps its events
  static std::string AnalyticsGatewayUrl();
  static void SetProxyServer(const std::string& host);  // empty: none
  static std::string ProxyServer();
  static void SetRequestTimeout(double seconds);

  // Gets whether the server has accepted the events, and its HTTP status if it has answered. Called once, on the thread
  // that finished the request.
  using Completion = std::function<void(bool succeeded, std::optional<int> status)>;
  // Each line is the JSON object of one event. The result is also reported to the log and the event console.
  static void SendEvents(std::vector<std::string> lines, const std::string& bundleId, Completion completed,
                         base::CancellationToken token = {});

  // ---- for callers outside this game ----
  using HttpClient = std::function<base::SharedTask<HttpResponse>(HttpRequest, base::CancellationToken)>;
  // Replaces the built-in HTTP client from the next request on. Null restores it.
  static void SetHttpClient(HttpClient client);
};

}  // namespace sdk
