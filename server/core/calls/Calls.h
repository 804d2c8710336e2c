#pragma once
#include <memory>
#include <optional>
#include <string>

#include "base/SharedTask.h"
#include "server/core/calls/Metadata.h"
#include "server/core/calls/RpcStatus.h"

// The path of a call to the game's server:
//
//   typed client -> interceptors, the last one added first -> gate -> channel -> network
//
// Each step is an ICallInvoker that holds the next one. Messages are passed as bytes, so only the typed clients know
// their types, and a test can replace the network at the end of the path. All of this is thread-safe.
//
// A call needs no owner. It ends by itself, when its token is cancelled, or when the connection is shut down. A
// sign-out only ends the calls whose token it cancels. When the program quits, the gate refuses new calls and cancels
// open ones.
namespace server {

using Message = std::shared_ptr<const std::string>;  // encoded; shared by all steps and never changed

struct CallContext {
  std::string service;  // "nakama.api.AccountService"
  std::string method;   // "GetAccount"
  Metadata metadata = {};
  base::CancellationToken token = {};   // the caller's token
  std::optional<double> deadline = {};  // by the clock of base::Uptime

  std::string FullName() const { return "/" + service + "/" + method; }
};

// A call with a single response. It continues even if this object is released.
class ICall {
 public:
  virtual ~ICall() = default;
  // Fails with base::RpcError, or ends cancelled if the caller's token was cancelled.
  virtual base::SharedTask<Message> ResponseAsync() const = 0;
  virtual base::SharedTask<Metadata> ResponseHeadersAsync() const = 0;
  // GetStatus and GetTrailers throw base::InvalidOperation until the call has ended.
  virtual RpcStatus GetStatus() const = 0;
  virtual Metadata GetTrailers() const = 0;
  virtual void Dispose() = 0;  // cancels the call; no effect if it has ended
};

// A call in which both sides may send messages at any time. Allows one write and one read at a time; both may run
// together.
class IDuplexCall {
 public:
  virtual ~IDuplexCall() = default;
  virtual base::FreeTask<> WriteAsync(Message message) = 0;  // fails if the call has ended; ReadAsync tells why
  virtual base::SharedTask<Message> ReadAsync() = 0;         // null if the server has ended the call successfully
  virtual base::SharedTask<> CompleteAsync() = 0;            // ends the writing side
  virtual base::SharedTask<Metadata> ResponseHeadersAsync() const = 0;  // ends with the call at the latest
  virtual base::SharedTask<> EndedAsync() const = 0;                    // ends with the call, never fails
  virtual void Dispose() = 0;                                           // cancels the call; no effect if it has ended
};

class ICallInvoker {
 public:
  virtual ~ICallInvoker() = default;
  virtual std::shared_ptr<ICall> Start(CallContext context, Message request) = 0;
  virtual std::shared_ptr<IDuplexCall> StartDuplex(CallContext context) = 0;
};

// An object that runs alongside the connection: started after connecting, stopped before disconnecting.
class IInterceptor {
 public:
  virtual ~IInterceptor() = default;
  virtual void Start() {}
  virtual void Stop() {}
};

// An interceptor that also sees each call with a single response. It may pass the call to `next` any number of times,
// and returns the call that the caller gets. It may keep `next`.
class ICallInterceptor : public IInterceptor {
 public:
  virtual std::shared_ptr<ICall> Intercept(CallContext context, Message request,
                                           const std::shared_ptr<ICallInvoker>& next) = 0;
};

std::shared_ptr<ICallInvoker> Intercept(std::shared_ptr<ICallInvoker> next, std::shared_ptr<ICallInterceptor> by);

}  // namespace server
