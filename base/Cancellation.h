#pragma once
#include <functional>
#include <initializer_list>
#include <memory>
#include <stop_token>

#include "base/Errors.h"

// How work is told that nobody wants its result any more. Whoever may say so has the source, the work has the token:
//
//   const CancellationSource stop({lifetime});          // also cancelled with the token `lifetime`
//   stop.CancelAfter(5000);
//   Forget(Load(stop.Token()));
//
// Everything here may be used from any thread. Copies are the same source or token.
namespace base {
namespace detail {
struct CancellationState;
}

// Ends a callback's registration when it goes. While the callback runs on another thread, that waits for its end.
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

  // Calls back once, on the thread that cancels; at once when it has been cancelled already.
  CancellationRegistration OnCancelled(std::function<void()> callback) const;

  bool operator==(const CancellationToken&) const = default;  // of the same source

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

  // Runs the callbacks before it returns, all of them; what they throw comes out as one AggregateError.
  void Cancel() const;
  void CancelAfter(std::int64_t milliseconds) const;  // the latest call counts; a negative time means never

 private:
  std::shared_ptr<detail::CancellationState> state_;
};

// Thrown out of a wait when nobody wants the result any more. Let it pass.
class Cancelled : public Error {
 public:
  explicit Cancelled(CancellationToken because = {}, std::string message = "cancelled",
                     std::exception_ptr cause = nullptr)
      : Error(std::move(message), std::move(cause)), token(std::move(because)) {}
  CancellationToken token;
};

}  // namespace base
