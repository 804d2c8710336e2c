#pragma once
#include <cstdint>
#include <deque>
#include <mutex>
#include <string>
#include <vector>

#include "base/Time.h"
#include "server/core/calls/RpcStatus.h"

namespace server {

enum class CallState { Pending = 0, Completed = 1 };
enum class CallStatus { Success = 0, Failure = 1, Unknown = 2, Broken = 3 };  // Broken: the call could not start
const base::EnumNames& NamesOf(CallStatus);
CallStatus MapToCallStatus(StatusCode status);  // throws if `status` is no StatusCode

// Receives each call that is sent, and its result. Thread-safe.
class INakamaProfiler {
 public:
  virtual ~INakamaProfiler() = default;
  virtual void Start() {}  // called with each connection
  virtual void Stop() {}
  virtual void TrackRequestStart(std::int64_t id, const std::string& method, std::size_t requestBytes) = 0;
  virtual void TrackRequestEnd(std::int64_t id, std::size_t responseBytes, double seconds, CallStatus status,
                               const std::string& error) = 0;
};

struct CallRecord {
  std::int64_t Id = 0;
  std::string MethodName = {};  // "/nakama.api.Nakama/Echo"
  CallState State = CallState::Pending;
  CallStatus Status = CallStatus::Success;
  std::size_t RequestBytes = 0, ResponseBytes = 0;
  std::string ErrorMessage = {};
  base::Date StartTime = base::Date::UtcNow();
  double StartUptime = base::Uptime();
  double Seconds = 0;  // valid once completed

  double ElapsedTime() const { return State == CallState::Pending ? base::Uptime() - StartUptime : Seconds; }
  std::string ShortMethodName() const { return MethodName.substr(MethodName.rfind('/') + 1); }
};

// Remembers the latest calls for the debug screen. In the service registry if the settings enable the profiler.
// Thread-safe.
class NakamaProfiler : public INakamaProfiler {
 public:
  static constexpr std::size_t Most = 50;
  void TrackRequestStart(std::int64_t id, const std::string& method, std::size_t requestBytes) override;
  void TrackRequestEnd(std::int64_t id, std::size_t responseBytes, double seconds, CallStatus status,
                       const std::string& error) override;
  std::vector<CallRecord> Latest() const;  // the newest first

 private:
  mutable std::mutex mutex_;
  std::deque<CallRecord> calls_;
};

}  // namespace server
