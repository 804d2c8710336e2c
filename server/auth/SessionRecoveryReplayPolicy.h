#pragma once
#include <string>

#include "server/core/calls/Calls.h"
#include "server/core/session/Session.h"

namespace server {

// Decides which calls are repeated with a fresh session, and creates their new metadata.
class SessionRecoveryReplayPolicy {
 public:
  // Returns true if the call was made with the current session, whose token is `ambientToken`, and is not itself a part
  // of signing in.
  static bool ShouldRecover(const CallContext& call, const std::string& ambientToken);
  static bool IsExcluded(const std::string& service, const std::string& method);
  static bool HasAmbientBearer(const Metadata& metadata, const std::string& ambientToken);
  static bool IsAuthorization(const Metadata::Entry& entry);
  // Returns the metadata with this token and this time of sending. Keeps all other entries and their order.
  static Metadata ReplaceReplayHeaders(const Metadata& metadata, const std::string& token, const std::string& sentAt);
};

// Allows a call to be repeated only for the player who made it.
class ReplayIdentityGuard {
 public:
  struct Answer {
    const char* reason = nullptr;  // null if the call may be repeated
    bool isIdentityMismatch = false;
    explicit operator bool() const { return !reason; }
  };
  static Answer IsReplayable(const SessionRef& recovered, const std::string& callerUserId);
};

// Creates a source that is cancelled with the call, at its deadline, or after `milliseconds`, if above 0.
class RecoveryWaitCancellation {
 public:
  static base::CancellationSource Create(const CallContext& call, std::int64_t milliseconds);
};

}  // namespace server
