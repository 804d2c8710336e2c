#include "server/core/GrpcRequestTracker.h"

#include <atomic>

#include "base/Errors.h"
#include "base/Time.h"
#include "server/core/NakamaLogger.h"
#include "server/core/SecretLogFormat.h"
#include "server/wire/feature_instance.pb.h"
#include "server/wire/nakama.pb.h"

namespace server {
namespace {
constexpr std::size_t framePrefix = 5;  // bytes before each message on the wire
std::atomic<std::int64_t> lastId = 0;

struct Tracked {
  std::int64_t id;
  std::string method;
  double start;
  double Milliseconds() const { return (base::Uptime() - start) * 1000; }
};

void LogEnd(const Tracked& call, const base::SharedTask<Message>& response) {
  const sdk::LogCategory& log = NakamaLogger::Tracking();
  if (response.HasSucceeded()) {
    return log.Info("[{}] Request completed: {} (duration: {:.2f}ms, response size: {} bytes)", call.id, call.method,
                    call.Milliseconds(), response.Result()->size() + framePrefix);
  }
  const std::exception_ptr error = response.Failure();
  const auto* refusal = base::As<base::RpcError>(error);
  StatusCode status = refusal ? static_cast<StatusCode>(refusal->status) : StatusCode::Unknown;
  if (response.WasCancelled()) status = StatusCode::Cancelled;
  const std::string text = base::Format("{} - {}: {} (duration: {:.2f}ms)", call.method, base::NameOf(status),
                                        base::MessageOf(error), call.Milliseconds());
  const bool isTransient =
      status == StatusCode::Cancelled || status == StatusCode::DeadlineExceeded || status == StatusCode::Unavailable;
  isTransient ? log.Warn("[{}] Request failed (transient): {}", call.id, text)
              : log.Error("[{}] Request failed: {}", call.id, text);
}

// What the server is told about player and device; whatever names one of them cannot be read.
template <class Params>
void LogParams(const char* name, Params params) {
  params.set_advertising_id(SecretLogFormat::Describe(params.advertising_id()));
  params.set_adjust_ad_id(SecretLogFormat::Describe(params.adjust_ad_id()));
  params.set_developer_device_id(SecretLogFormat::Describe(params.developer_device_id()));
  NakamaLogger::Tracking().Info("{}: {}", name, params.ShortDebugString());
}
void LogParams(const CallContext& call, const std::string& request) {
  nakama::api::OnSessionInitReq init;
  if (call.method == "OnSessionInit" && init.ParseFromString(request))
    LogParams("PlayerContext", init.player_context());
  nakama::api::FeatureInstanceListReq list;
  if (call.method == "FeatureInstanceList" && list.ParseFromString(request)) LogParams("QdParams", list.qd_params());
}
}  // namespace

std::shared_ptr<ICall> GrpcRequestTracker::Intercept(CallContext context, Message request,
                                                     const std::shared_ptr<ICallInvoker>& next) {
  const Tracked tracked{++lastId, context.FullName(), base::Uptime()};
  NakamaLogger::Tracking().Info("[{}] Request started: {} (size: {} bytes)", tracked.id, tracked.method,
                                request->size() + framePrefix);
  LogParams(context, *request);
  try {
    const std::shared_ptr<ICall> call = next->Start(std::move(context), std::move(request));
    const auto response = call->ResponseAsync();
    response.WhenEnded([tracked, response] { LogEnd(tracked, response); });
    return call;
  } catch (...) {
    NakamaLogger::Tracking().Error("[{}] Request failed: {} - {} (duration: {:.2f}ms)", tracked.id, tracked.method,
                                   base::MessageOf(std::current_exception()), tracked.Milliseconds());
    throw;
  }
}

}  // namespace server
