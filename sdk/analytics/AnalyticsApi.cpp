/*
 * Posts batches of events to the gateway, each as one JSON array, and tells the caller's
 * completion, the log and the event console how it went. SendEvents starts the coroutine Send,
 * which reads the settings, awaits the HTTP client and passes the response or the error to one of
 * the two Report functions. The settings live in one State behind a mutex, since setters and
 * requests may run on different threads. Nothing is sent again here: after a failure, the caller
 * learns from the completion that its events were not accepted.
 */
#include "sdk/analytics/AnalyticsApi.h"

#include <map>
#include <mutex>

#include "base/Text.h"
#include "sdk/analytics/AnalyticsLogger.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/LogCategory.h"
#include "sdk/facade/MorvikTevla.h"
#include "sdk/facade/StartState.h"

namespace sdk {
namespace {
constexpr const char* tag = "Analytics - Sender";

struct State {
  std::mutex mutex;  // guards the members below
  AnalyticsApi::HttpClient httpClientOverride;
  std::string gatewayUrl, proxyServer;
  double timeoutSeconds = 100;
};
// Never destroyed, so a request that finishes while the program ends can still lock the mutex.
State& state = *new State;

// Returns a copy that is made while the lock is held; a reference would let another thread change
// the value during its use. Each call locks on its own, so two reads in a row can see settings
// from before and after a change.
template <class T>
T Read(T State::* value) {
  const std::lock_guard lock(state.mutex);
  return state.*value;
}
// Gets its value as a copy, so that only the move happens under the lock.
template <class T>
void Set(T State::* value, T wanted) {
  const std::lock_guard lock(state.mutex);
  state.*value = std::move(wanted);
}

// The client for requests while SetHttpClient has set none. Writes the log line first, because the
// request is moved away afterwards.
base::SharedTask<HttpResponse> SendLogged(HttpRequest request, base::CancellationToken token) {
  AnalyticsLog().InfoTag("Analytics - HttpLogger - ", "Request: {0} \nBody: {1}", request.method + " " + request.url,
                         request.body);
  return Http::Send(std::move(request), std::move(token));
}

// Gives the number itself for a status that is not in the table: 404 becomes "NotFound", 418
// becomes "418". The result is therefore never empty, which Report relies on.
std::string NameOf(int status) {
  static const std::map<int, const char*> names = {{300, "MultipleChoices"},
                                                   {301, "MovedPermanently"},
                                                   {302, "Found"},
                                                   {303, "SeeOther"},
                                                   {304, "NotModified"},
                                                   {305, "UseProxy"},
                                                   {307, "TemporaryRedirect"},
                                                   {308, "PermanentRedirect"},
                                                   {400, "BadRequest"},
                                                   {401, "Unauthorized"},
                                                   {402, "PaymentRequired"},
                                                   {403, "Forbidden"},
                                                   {404, "NotFound"},
                                                   {405, "MethodNotAllowed"},
                                                   {406, "NotAcceptable"},
                                                   {407, "ProxyAuthenticationRequired"},
                                                   {408, "RequestTimeout"},
                                                   {409, "Conflict"},
                                                   {410, "Gone"},
                                                   {411, "LengthRequired"},
                                                   {412, "PreconditionFailed"},
                                                   {413, "RequestEntityTooLarge"},
                                                   {414, "RequestUriTooLong"},
                                                   {415, "UnsupportedMediaType"},
                                                   {416, "RequestedRangeNotSatisfiable"},
                                                   {417, "ExpectationFailed"},
                                                   {421, "MisdirectedRequest"},
                                                   {422, "UnprocessableEntity"},
                                                   {423, "Locked"},
                                                   {424, "FailedDependency"},
                                                   {426, "UpgradeRequired"},
                                                   {428, "PreconditionRequired"},
                                                   {429, "TooManyRequests"},
                                                   {431, "RequestHeaderFieldsTooLarge"},
                                                   {451, "UnavailableForLegalReasons"},
                                                   {500, "InternalServerError"},
                                                   {501, "NotImplemented"},
                                                   {502, "BadGateway"},
                                                   {503, "ServiceUnavailable"},
                                                   {504, "GatewayTimeout"},
                                                   {505, "HttpVersionNotSupported"},
                                                   {506, "VariantAlsoNegotiates"},
                                                   {507, "InsufficientStorage"},
                                                   {508, "LoopDetected"},
                                                   {510, "NotExtended"},
                                                   {511, "NetworkAuthenticationRequired"}};
  const auto found = names.find(status);
  return found == names.end() ? base::Format("{}", status) : found->second;
}

// Handles every answer of the server, also a refusal. The lines are counted before they are moved
// to the console.
void Report(std::vector<std::string> lines, const HttpResponse& response) {
  AnalyticsLog().InfoTag(tag, "Response: {0} {1}", response.status, response.reason);
  if (response.IsSuccess()) {
    AnalyticsLog().InfoTag(tag, "Successfully pushed {} events", lines.size());
    return AnalyticsEventLogger::LogEventsSentSuccessfully(std::move(lines));
  }
  const std::string name = NameOf(response.status);
  AnalyticsLog().ErrorTag(tag, "Error when sending events: {0} {1}", name, response.reason);
  // Takes the first text that is not empty: the body, the reason, then the name of the status. A
  // 503 without body and reason is reported as "ServiceUnavailable". An empty text would tell the
  // console that the events were accepted.
  const std::string& answer = response.body.empty() ? response.reason : response.body;
  AnalyticsEventLogger::LogEventsSentError(std::move(lines), answer.empty() ? name : answer);
}

// HttpError and a timeout are normal on phones. Every other error is a bug.
void Report(std::vector<std::string> lines, const std::exception_ptr& error) {
  const std::string text = base::MessageOf(error);
  const bool isUsual =
      base::As<base::HttpError>(error) || base::As<base::TimeoutError>(error) || base::As<base::Cancelled>(error);
  // This runs on the thread that finished the request, so the exception is handed over to the main
  // thread.
  if (!isUsual) base::MainThread::Post([error] { MorvikTevla::LogException(error); });
  AnalyticsLog().WarnTag(tag, "Error when sending events: {}", text);
  AnalyticsEventLogger::LogEventsSentError(std::move(lines), text);
}

// Joins objects that are JSON already, without parsing them: the lines {} and {} give [{},{}], and
// no lines give []. A size above 1 means that something follows the bracket, so a comma is due.
std::string ToArray(const std::vector<std::string>& lines) {
  std::string json = "[";
  for (const std::string& line : lines) json += (json.size() > 1 ? "," : "") + line;
  return json + "]";
}

// Takes its arguments by value, because the coroutine can go on after SendEvents has returned,
// when references would dangle.
base::FreeTask<> Send(std::vector<std::string> lines, std::string bundleId, AnalyticsApi::Completion completed,
                      base::CancellationToken token) {
  AnalyticsLog().InfoTag(tag, "Send {} event(s)", lines.size());
  const std::string proxy = AnalyticsApi::ProxyServer(), url = AnalyticsApi::AnalyticsGatewayUrl();
  HttpRequest request{
      .url = url,
      .method = "POST",
      .headers = {{"Content-Type", "application/json"}, {"Charset", "UTF-8"}, {"X-Morvik-App", bundleId}},
      .body = ToArray(lines),
      .timeoutSeconds = Read(&State::timeoutSeconds),
      .proxy = proxy.empty() ? "" : MorvikWebProxy(proxy).GetProxy(url)};
  // A copy for this request; a later SetHttpClient does not touch it.
  const AnalyticsApi::HttpClient client = Read(&State::httpClientOverride);
  HttpResponse response;
  std::exception_ptr error;
  try {
    // The token is copied, not moved, since it is asked again below.
    response = co_await (client ? client : SendLogged)(std::move(request), token);
  } catch (...) {
    // Kept for later, so that success and failure take the same path to the completion.
    error = std::current_exception();
  }
  // Comes before the reports, and also after a cancellation, which only skips the reports. The
  // status is missing if the request threw; an answer of 500 gives false and 500.
  StartState::SendSafely(
      [&] { completed(!error && response.IsSuccess(), error ? std::nullopt : std::optional(response.status)); });
  if (token.IsCancelled()) co_return;  // the program is ending
  error ? Report(std::move(lines), error) : Report(std::move(lines), response);
}
}  // namespace

void AnalyticsApi::SetHttpClient(HttpClient client) { Set(&State::httpClientOverride, std::move(client)); }
void AnalyticsApi::SetAnalyticsGatewayUrl(const std::string& address) { Set(&State::gatewayUrl, address); }
std::string AnalyticsApi::AnalyticsGatewayUrl() { return Read(&State::gatewayUrl); }
void AnalyticsApi::SetProxyServer(const std::string& host) { Set(&State::proxyServer, host); }
std::string AnalyticsApi::ProxyServer() { return Read(&State::proxyServer); }
void AnalyticsApi::SetRequestTimeout(double seconds) { Set(&State::timeoutSeconds, seconds); }

void AnalyticsApi::SendEvents(std::vector<std::string> lines, const std::string& bundleId, Completion completed,
                              base::CancellationToken token) {
  Forget(Send(std::move(lines), bundleId, std::move(completed), std::move(token)));
}

}  // namespace sdk
