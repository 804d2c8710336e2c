#pragma once
#include <functional>
#include <map>
#include <mutex>
#include <optional>
#include <string>

#include "base/Record.h"
#include "base/SharedTask.h"

namespace server {

enum class PostAuthInitStatus {
  Ready = 0,
  NoActiveInstance = 1,  // the server has no instance of the feature for the player
  NotSynced = 2,
  NotStarted = 3,
  UserChanged = 4,
  Cancelled = 5,
  Failed = 6,
};
const base::EnumNames& NamesOf(PostAuthInitStatus);

struct PostAuthInitResult {
  PostAuthInitStatus Status = PostAuthInitStatus::NotStarted;
  std::string UserId = {};
  std::exception_ptr Error = {};
  std::string ToText() const;  // "Failed (user 7): no answer"
  bool IsReady() const { return Status == PostAuthInitStatus::Ready || Status == PostAuthInitStatus::NoActiveInstance; }
};

// Records how the latest preparation of a module ended for each player. Runs from before the last sign-in or reset are
// ignored. Thread-safe.
class PostAuthInitRecorder {
 public:
  // Calls `run` and records its result. If `run` fails, the returned task fails with the same error. `runToken` is the
  // token that cancels `run`.
  base::FreeTask<> RunAsync(std::string userId, std::function<base::SharedTask<PostAuthInitStatus>()> run,
                            base::CancellationToken runToken);
  void Forget();              // ignores all runs that have ended or begun so far; call after a sign-in or a data reset
  void Reset() { Forget(); }  // call when the module shuts down

  bool IsReadyFor(const std::string& userId) const;
  std::optional<PostAuthInitResult> ResultFor(const std::string& userId) const;

 private:
  struct Entry {
    PostAuthInitResult result;
    std::int64_t run = 0;
  };
  std::int64_t Begin();
  void Record(std::int64_t run, PostAuthInitResult result);

  mutable std::mutex mutex_;
  std::map<std::string, Entry> byUser_;
  std::int64_t lastRun_ = 0, lastForgottenRun_ = 0;
};

}  // namespace server
