/*
 * Wraps each call on its way to the next invoker and reports its start and its end to the profiler
 * and the log. Intercept numbers the call, reports the request and attaches Tracked::End to the
 * response. If the call cannot start, Tracked::Break reports that instead and the exception goes
 * on to the caller. Tracked carries its own copy of what the report needs, so a call may end after
 * the tracker is gone.
 */
#include "server/core/calls/GrpcRequestTracker.h"

#include <atomic>

#include "base/Errors.h"
#include "base/Time.h"
#include "server/core/tracking/NakamaLogger.h"
#include "server/core/tracking/SecretLogFormat.h"
#include "server/wire/feature_instance.pb.h"
#include "server/wire/nakama.pb.h"

namespace server {
namespace api = nakama::api;

namespace {
constexpr std::size_t framePrefix = 5;  // bytes before each message on the wire
// Shared by all trackers of the process, so an id is not used twice in one log. Atomic, because
// calls may start on several threads. The first id is 1.
std::atomic<std::int64_t> lastId = 0;

// ---- parameters about player and device ----

std::string ListOf(const google::protobuf::Map<std::string, std::string>& values) {
  // Two entries give "a=1, b=2", an empty map gives an empty text. The order of a protobuf map is
  // not defined, so nothing may depend on it.
  std::string text;
  for (const auto& [key, value] : values) text += (text.empty() ? "" : ", ") + key + "=" + value;
  return text;
}

// Describes the device, from a PlayerContext or QDParams. Device ids can be compared in the log, but not read.
template <class Params>
std::string DeviceOf(const Params& params) {
  // Compiles for both message types because their accessors have the same names. The arguments
  // must stay in the order of the placeholders.
  return base::Format(
      "BundleId={}, Platform={}, UserId={}, MtVersion={}, AdvertisingId={}, AdjustAdId={}, "
      "DeveloperDeviceId={}, DeviceManufacturer={}, DeviceModel={}, Locale={}",
      params.bundle_id(), params.platform(), params.user_id(), params.mt_version(),
      SecretLogFormat::Describe(params.advertising_id()), SecretLogFormat::Describe(params.adjust_ad_id()),
      SecretLogFormat::Describe(params.developer_device_id()), params.device_manufacturer(), params.device_model(),
      params.locale());
}
template <class Params>
std::string PlayOf(const Params& params) {
  return base::Format(
      "SessionId={}, AppOpenCount={}, GamesCount={}, SessionsCount={}, BestScore={}, Level={}, WinRate={}",
      params.session_id(), params.app_open_count(), params.games_count(), params.sessions_count(), params.best_score(),
      params.level(), params.win_rate());
}

// Reads the parameters back from the serialized request, since the tracker sees only bytes. Other
// methods, and requests that cannot be parsed, add no line here.
void LogParams(const CallContext& call, const std::string& request) {
  const sdk::LogCategory& log = NakamaLogger::Tracking();
  api::OnSessionInitReq init;
  if (call.method == "OnSessionInit" && init.ParseFromString(request)) {
    // An unset message would read as one full of default values, which the log could not tell from
    // real zeros and empty texts.
    if (!init.has_player_context()) return log.Info("PlayerContext: none");
    const api::PlayerContext& params = init.player_context();
    log.Info(
        "PlayerContext: AppVersion={}, {}, DeviceLocale={}, Timezone={}, {}, ActivityDays={}, DaysSinceInstall={}, "
        "LastActiveSince={}, AdNetwork={}, CampaignId={}, CreativeId={}, AndroidScope={}, FirstRvCpm={}, "
        "FirstFsCpm={}, CustomParams=[{}]",
        params.app_version(), DeviceOf(params), params.device_locale(), params.timezone(), PlayOf(params),
        params.activity_days(), params.days_since_install(), params.last_active_since(), params.ad_network(),
        params.campaign_id(), params.creative_id(), params.android_scope(), params.first_rv_cpm(),
        params.first_fs_cpm(), ListOf(params.custom_params()));
  }
  api::FeatureInstanceListReq list;
  if (call.method == "FeatureInstanceList" && list.ParseFromString(request)) {
    const api::QDParams& params = list.qd_params();
    log.Info(
        "QdParams: AppVersion={}, {}, {}, ActivityDaysCount={}, DaysSinceInstall={}, LastActiveSince={}, "
        "CustomParams=[{}]",
        params.app_version(), DeviceOf(params), PlayOf(params), params.activity_days_count(),
        params.days_since_install(), params.last_active_since(), ListOf(params.custom_params()));
  }
}
}  // namespace

// ---- a call ----

struct GrpcRequestTracker::Tracked {
  std::int64_t id;
  std::string method;
  // In seconds of base::Uptime. Stays 0 until Intercept sets it just before the call starts.
  double start;
  std::shared_ptr<INakamaProfiler> profiler;
  bool writesTraces;

  // Needs a response that has ended, and turns its outcome into one status for the profiler and
  // the log. Intercept runs it through WhenEnded, Break with a task that has already failed.
  void End(const base::SharedTask<Message>& response) const {
    const double seconds = base::Uptime() - start;
    // A message of 20 bytes counts as 25. A failed call has no message and counts as 0.
    const std::size_t bytes = response.HasSucceeded() ? response.Result()->size() + framePrefix : 0;
    const std::exception_ptr error = response.Failure();
    const std::string reason = base::MessageOf(error);
    StatusCode status = StatusCode::OK;
    if (const auto* refusal = base::As<base::RpcError>(error)) {
      // The status is a plain int, so it is checked before the cast. With gRPC's numbering, 14
      // stays Unavailable, while 99 or -1 becomes Unknown.
      const bool isKnown = refusal->status >= 0 && refusal->status <= static_cast<int>(StatusCode::Unauthenticated);
      status = isKnown ? static_cast<StatusCode>(refusal->status) : StatusCode::Unknown;
    } else if (error) {
      // Reached only by errors other than RpcError, which bring no status of their own.
      status = response.WasCancelled() ? StatusCode::Cancelled : StatusCode::Unknown;
    }
    // Comes before the check of writesTraces, so the profiler gets its report even when the log
    // lines are off.
    if (profiler) profiler->TrackRequestEnd(id, bytes, seconds, MapToCallStatus(status), reason);
    if (!writesTraces) return;
    const sdk::LogCategory& log = NakamaLogger::Tracking();
    if (!error) {
      return log.Info("[{}] Request completed: {} (duration: {:.2f}ms, response size: {} bytes)", id, method,
                      seconds * 1000, bytes);
    }
    const std::string text =
        base::Format("{} - {}: {} (duration: {:.2f}ms)", method, base::NameOf(status), reason, seconds * 1000);
    // These three can pass without a change to the request, so they are logged as warnings. Any
    // other status, such as NotFound, is logged as an error.
    const bool isTransient =
        status == StatusCode::Cancelled || status == StatusCode::DeadlineExceeded || status == StatusCode::Unavailable;
    isTransient ? log.Warn("[{}] Request failed (transient): {}", id, text)
                : log.Error("[{}] Request failed: {}", id, text);
  }

  // For a call that could not start. If the gate has refused it because the program ends, it counts as cancelled.
  void Break(const std::exception_ptr& error) const {
    // End reads the outcome from a task, so the exception is wrapped in one. All other exceptions
    // are reported below as Broken, with a size of 0.
    if (base::As<base::Cancelled>(error)) return End(base::FailedTask<Message>(error));
    const double seconds = base::Uptime() - start;
    const std::string reason = base::MessageOf(error);
    if (profiler) profiler->TrackRequestEnd(id, 0, seconds, CallStatus::Broken, reason);
    if (!writesTraces) return;
    NakamaLogger::Tracking().Error("[{}] Request failed: {} - {} (duration: {:.2f}ms)", id, method, reason,
                                   seconds * 1000);
  }
};

GrpcRequestTracker::GrpcRequestTracker(std::shared_ptr<INakamaProfiler> profiler, bool writesTraces)
    : profiler_(std::move(profiler)), writesTraces_(writesTraces) {}

void GrpcRequestTracker::Start() {
  if (profiler_) profiler_->Start();
}
void GrpcRequestTracker::Stop() {
  if (profiler_) profiler_->Stop();
}

std::shared_ptr<ICall> GrpcRequestTracker::Intercept(CallContext context, Message request,
                                                     const std::shared_ptr<ICallInvoker>& next) {
  // The name, the size and the parameters must be read before next->Start, which takes over both
  // the context and the request.
  Tracked tracked{++lastId, context.FullName(), 0, profiler_, writesTraces_};
  const std::size_t bytes = request->size() + framePrefix;
  if (profiler_) profiler_->TrackRequestStart(tracked.id, tracked.method, bytes);
  if (writesTraces_) {
    NakamaLogger::Tracking().Info("[{}] Request started: {} (size: {} bytes)", tracked.id, tracked.method, bytes);
    LogParams(context, *request);
  }
  tracked.start = base::Uptime();  // measured without the log lines
  try {
    const std::shared_ptr<ICall> call = next->Start(std::move(context), std::move(request));
    const auto response = call->ResponseAsync();
    // Captures copies, because the response may end long after this method has returned and its
    // locals are gone.
    response.WhenEnded([tracked, response] { tracked.End(response); });
    return call;
  } catch (...) {
    tracked.Break(std::current_exception());
    throw;
  }
}

}  // namespace server
