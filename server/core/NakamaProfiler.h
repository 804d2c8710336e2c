#pragma once
#include <cstdint>
#include <deque>
#include <mutex>
#include <string>
#include <vector>

#include "server/core/RpcStatus.h"

namespace server {

enum class CallState { Pending, Completed };

// One call to the server, as it went.
struct CallRecord {
  std::int64_t Id = 0;
  std::string MethodName = {};  // "/nakama.api.Nakama/Echo"
  CallState State = CallState::Pending;
  StatusCode Status = StatusCode::OK;  // once it is completed
  std::int64_t ElapsedMs = 0;
  std::size_t RequestBytes = 0, ResponseBytes = 0;
  std::string ErrorMessage = {};
  std::string ShortMethodName() const { return MethodName.substr(MethodName.rfind('/') + 1); }
};

// Remembers the latest calls for the debug screen, which finds it in the service registry while the settings switch the
// profiler on. From any thread.
class NakamaProfiler {
 public:
  void TrackRequestStart(std::int64_t id, const std::string& method, std::size_t bytes);
  void TrackRequestEnd(std::int64_t id, std::size_t bytes, std::int64_t elapsedMs, StatusCode status,
                       const std::string& error);
  std::vector<CallRecord> Latest() const;  // the newest first

 private:
  mutable std::mutex mutex_;
  std::deque<CallRecord> calls_;
};

}  // namespace server
