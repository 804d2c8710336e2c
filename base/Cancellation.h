#pragma once
#include <functional>
#include <initializer_list>
#include <memory>
#include <stop_token>

#include "base/Errors.h"

// Cancels work whose result is no longer wanted. The caller keeps the source, the work gets the token:
//
//   const CancellationSource stop({lifetime});          // also cancelled with the token `lifetime`
//   stop.CancelAfter(5000);
//   Forget(Load(stop.Token()));
//
// All classes here are thread-safe. Copies refer to the same source or token.
namespace base {
namespace detail {
struct CancellationState;
}

// Keeps a callback registered. The destructor removes the callback, and blocks while it runs on another thread.
class [[nodiscard]] CancellationRegistration {
 public:
  CancellationRegistration() = default;

 private:
  friend class CancellationToken;
  using Callback = std::stop_callback<std::function<void()>>;
  std::shared_ptr<detail::CancellationState> state_;
  std::unique_ptr<Callback> callback_;
};

class CancellationToken {
 public:
  CancellationToken() = default;         // never cancelled
  static CancellationToken Cancelled();  // already cancelled

  bool CanBeCancelled() const { return state_ != nullptr; }
  bool IsCancelled() const;
  void ThrowIfCancelled() const;

  // Runs `callback` once, on the thread that cancels. Runs it immediately if the token is already cancelled.
  CancellationRegistration OnCancelled(std::function<void()> callback) const;

  bool operator==(const CancellationToken&) const = default;  // true for tokens of the same source

 private:
  friend class CancellationSource;
  std::shared_ptr<detail::CancellationState> state_;
};

class CancellationSource {
 public:
  CancellationSource();
  explicit CancellationSource(std::initializer_list<CancellationToken> linked);  // cancelled with any of them

  CancellationToken Token() const;
  bool IsCancelled() const { return Token().IsCancelled(); }

  // Runs all callbacks before it returns. Throws their exceptions as one AggregateError.
  void Cancel() const;
  void CancelAfter(std::int64_t milliseconds) const;  // replaces an earlier call; a negative time means never

 private:
  std::shared_ptr<detail::CancellationState> state_;
};

// Thrown by a wait whose token is cancelled. Do not catch it: it ends the work.
class Cancelled : public Error {
 public:
  explicit Cancelled(CancellationToken because = {}, std::string message = "cancelled",
                     std::exception_ptr cause = nullptr)
      : Error(std::move(message), std::move(cause)), token(std::move(because)) {}
  CancellationToken token;
};

}  // namespace base
