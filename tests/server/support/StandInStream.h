#pragma once
#include <functional>
#include <mutex>
#include <string>

#include "server/core/calls/RpcStatus.h"

// One stream that a client has opened, as the stand-in server sees it. Whoever answers such streams sets the two
// functions when it is opened. From any thread.
class StandInStream {
 public:
  std::string userId;
  std::function<void(const std::string& bytes)> received;
  std::function<void()> closed;  // by the client, or because the connection is gone

  void Send(const std::string& bytes) {
    Call([&] { way_.send(bytes); });
  }
  void End(server::RpcStatus status = {}) {
    Call([&] { way_.end(status); });
  }

  // ---- for the two ways in ----
  struct Way {
    std::function<void(const std::string& bytes)> send;
    std::function<void(const server::RpcStatus& status)> end;
  };
  void Open(Way way) { way_ = std::move(way); }
  void Close() {  // nothing reaches the client any more
    {
      const std::lock_guard lock(mutex_);
      if (!std::exchange(way_, {}).send) return;
    }
    if (closed) closed();
  }

 private:
  template <class Action>
  void Call(Action action) {
    const std::lock_guard lock(mutex_);
    if (way_.send) action();
  }
  std::mutex mutex_;
  Way way_;
};
