#pragma once
#include <functional>
#include <mutex>
#include <string>

#include "server/core/calls/RpcStatus.h"

// A stream opened by a client, as the stand-in server sees it. The handler sets `received` and `closed` when the stream
// is opened. Thread-safe.
class StandInStream {
 public:
  std::string userId;
  std::function<void(const std::string& bytes)> received;
  std::function<void()> closed;  // called when the client has closed the stream or the connection is lost

  void Send(const std::string& bytes) {
    Call([&] { way_.send(bytes); });
  }
  void End(server::RpcStatus status = {}) {
    Call([&] { way_.end(status); });
  }

  // ---- for the two kinds of connection ----
  struct Way {
    std::function<void(const std::string& bytes)> send;
    std::function<void(const server::RpcStatus& status)> end;
  };
  void Open(Way way) { way_ = std::move(way); }
  void Close() {  // nothing reaches the client after that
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
