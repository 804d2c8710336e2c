#include "sdk/core/TrustedTimeProvider.h"

#include <curl/curl.h>

#include "base/Errors.h"
#include "base/Record.h"
#include "base/Text.h"
#include "sdk/core/Http.h"

namespace sdk {
namespace {

struct ServerTime {
  std::int64_t epoch_seconds = 0;
  static const base::Record& Fields();
};
RECORD_FIELDS(ServerTime, epoch_seconds)

base::SharedTask<HttpResponse> Ask(std::string url, std::string method, std::string failure) {
  std::string reason;
  try {
    HttpResponse response = co_await Http::Send({.url = url, .method = method, .timeoutSeconds = 30});
    if (response.IsSuccess()) co_return response;
    reason = base::Format("{} {}", response.status, response.reason);
  } catch (const std::exception& error) {
    reason = error.what();
  }
  throw base::HttpError(failure + reason);
}
}  // namespace

base::SharedTask<std::int64_t> OstraTrustedTimeProvider::GetTimeFromUrl(std::string url) {
  const HttpResponse response = co_await Ask(url, "HEAD", "ERROR in Trusted Time from " + url + ": ");
  const std::string date = response.Header("date");
  const std::time_t seconds = curl_getdate(date.c_str(), nullptr);
  if (seconds < 1) throw base::HttpError("ERROR parsing date header from " + url + ": " + date);
  co_return seconds;
}

base::SharedTask<std::int64_t> OstraTrustedTimeProvider::GetMorvikTime(std::string url) {
  const HttpResponse response = co_await Ask(url, "GET", "ERROR in Morvik Trusted Time: ");
  const std::string body = response.body.substr(0, 200);
  ServerTime time;
  if (!base::FromJson(response.body, time)) {
    const std::string slip = base::JsonSlip(response.body);
    throw base::HttpError(base::Format("ERROR parsing Morvik response: {}. Exception: {}", body,
                                       slip.empty() ? "no JSON object" : "invalid JSON at " + slip + " on"));
  }
  if (time.epoch_seconds < 1) throw base::HttpError("ERROR invalid epoch settings in Morvik response: " + body);
  co_return time.epoch_seconds;
}

}  // namespace sdk
