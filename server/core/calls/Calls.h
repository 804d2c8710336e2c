#pragma once
#include <memory>
#include <optional>
#include <string>

#include "base/SharedTask.h"
#include "server/core/calls/Metadata.h"
#include "server/core/calls/RpcStatus.h"

// The road of a call to the game's server:
//
//   typed client -> interceptors, the last one added first -> gate -> channel -> network
//
// Each link is an ICallInvoker that has the next one. Messages pass as bytes, so only the typed clients know their
// types, and a test can stand at the end of the road in place of the network. All of this may be used from any thread.
//
// A call needs no owner. It ends by itself, with its token, or when the connection is shut down; a sign-out ends those
// that were given the session's token. When the program quits, the gate refuses new calls and cancels the open ones.
namespace server {

using Message = std::shared_ptr<const std::string>;  // encoded; shared by everybody on the road, never changed

struct CallContext {
  std::string service;  // "nakama.api.AccountService"
  std::string method;   // "GetAccount"
  Metadata metadata = {};
  base::CancellationToken token = {};   // the caller's
  std::optional<double> deadline = {};  // on the clock of base::Uptime

  std::string FullName() const { return "/" + service + "/" + method; }
};

// A call under way. It goes on when nobody keeps this.
class ICall {
 public:
  virtual ~ICall() = default;
  // Fails with base::RpcError, or ends cancelled when the caller's token was the reason.
  virtual base::SharedTask<Message> ResponseAsync() const = 0;
  virtual base::SharedTask<Metadata> ResponseHeadersAsync() const = 0;
  // These two throw base::InvalidOperation until the call has ended.
  virtual RpcStatus GetStatus() const = 0;
  virtual Metadata GetTrailers() const = 0;
  virtual void Dispose() = 0;  // cancels it; harmless when it has ended
};

// A call in which both sides send messages whenever they like. One write and one read at a time; both may run together.
class IDuplexCall {
 public:
  virtual ~IDuplexCall() = default;
  virtual base::SharedTask<> WriteAsync(
      Message message) = 0;                           // fails when the call has ended, if it can with the reason
  virtual base::SharedTask<Message> ReadAsync() = 0;  // none when the server has ended the call well
  virtual base::SharedTask<> CompleteAsync() = 0;     // nothing more will be written
  virtual base::SharedTask<Metadata> ResponseHeadersAsync() const = 0;  // ends with the call at the latest
  virtual base::SharedTask<> EndedAsync() const = 0;                    // ends with the call, never fails
  virtual void Dispose() = 0;                                           // cancels it; harmless when it has ended
};

class ICallInvoker {
 public:
  virtual ~ICallInvoker() = default;
  virtual std::shared_ptr<ICall> Start(CallContext context, Message request) = 0;
  virtual std::shared_ptr<IDuplexCall> StartDuplex(CallContext context) = 0;
};

// Something that lives beside the connection: started when it stands, stopped before it goes.
class IInterceptor {
 public:
  virtual ~IInterceptor() = default;
  virtual void Start() {}
  virtual void Stop() {}
};

// One that also sees each call with one answer. It passes the call on to `next`, once, often or never, and returns what
// the caller gets; it may keep `next` as long as it needs it.
class ICallInterceptor : public IInterceptor {
 public:
  virtual std::shared_ptr<ICall> Intercept(CallContext context, Message request,
                                           const std::shared_ptr<ICallInvoker>& next) = 0;
};

std::shared_ptr<ICallInvoker> Intercept(std::shared_ptr<ICallInvoker> next, std::shared_ptr<ICallInterceptor> by);

}  // namespace server
