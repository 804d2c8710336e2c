#pragma once
#include <string>
#include <utility>
#include <vector>

#include "base/SharedTask.h"

namespace sdk {

struct HttpRequest {
  std::string url;
  std::string method = "GET";
  std::vector<std::pair<std::string, std::string>> headers = {};
  std::string body = {};
  double timeoutSeconds = 0;  // 0: no limit
  std::string proxy = {};     // "http://host:8888"
};

struct HttpResponse {
  int status = 0;
  std::string reason = {};
  std::vector<std::pair<std::string, std::string>> headers = {};  // names in lower case
  std::string body = {};

  bool IsSuccess() const { return status >= 200 && status < 300; }
  std::string Header(std::string_view name) const;  // `name` in lower case; empty if missing
};

// Sends requests on its own thread. The task returns every response of up to 4 MB, also those with an error status such
// as 404. Without a response, the task fails with HttpError or TimeoutError.
class Http {
 public:
  static base::SharedTask<HttpResponse> Send(HttpRequest request, base::CancellationToken token = {});

  // Later requests use new connections. Call when the program returns from the background: a connection may have died
  // while the phone slept, and a request on it would wait until its time limit.
  static void ForgetConnections();
};

}  // namespace sdk
