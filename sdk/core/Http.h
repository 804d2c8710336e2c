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
  double timeoutSeconds = 0;  // 0: none
  std::string proxy = {};     // "http://host:8888"
};

struct HttpResponse {
  int status = 0;
  std::string reason = {};
  std::vector<std::pair<std::string, std::string>> headers = {};  // names in lower case
  std::string body = {};

  bool IsSuccess() const { return status >= 200 && status < 300; }
  std::string Header(std::string_view name) const;  // empty when there is none
};

// Sends requests on a thread of its own. Any answer of the server is a success, whatever its status; without one the
// task fails with an HttpError, or with a TimeoutError.
class Http {
 public:
  static base::SharedTask<HttpResponse> Send(HttpRequest request, base::CancellationToken token = {});

  // What is sent from now on uses no connection from before. Called when the program comes back: one that died while
  // the phone slept does not tell, and a request would wait there for its whole limit.
  static void ForgetConnections();
};

}  // namespace sdk
