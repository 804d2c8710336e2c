#pragma once
#include <mutex>
#include <optional>

#include "server/core/INakamaServer.h"
#include "server/core/calls/NakamaClientBase.h"

namespace server {

// One call of a service, with the types of its messages: `const Method<api::Account, api::Empty> ...`. Written in the
// .cpp file of the client, since only such files know the messages.
template <class Request, class Response>
struct Method {
  const char* service;  // "nakama.api.AccountService"
  const char* name;     // "GetAccount"
};

// A typed client: turns the calls of one service into plain C++. Its header has the operations with our own records;
// its .cpp file builds the messages and maps the answers.
//
//   SharedTask<Account> GrpcAccountClient::GetAccountAsync(CancellationToken token) {
//     co_return Map(co_await CallAsync(getAccount, api::Empty(), GetUserMetadata(), token).Anywhere());
//   }
//
// Made once at the start and given to the server object, which owns it and initialises it each time it has connected.
// It adds no retry and no log. A call ends after 90 seconds at the latest, unless it says otherwise. From any thread; a
// call under way keeps its client.
class GrpcNakamaClientBase : public NakamaClientBase, public IInitializable {
 public:
  void Initialize(const std::shared_ptr<INakamaServer>& server) override;

  // ---- for the client itself, and for services that make their calls through a client without operations ----

  std::shared_ptr<INakamaServer> Server() const;     // throws Unavailable when there is none
  std::shared_ptr<INakamaServer> TryServer() const;  // none before the first Initialize, and after the package's end
  // The connection of the latest Initialize, looked up at its first use. Without one, that and every later use throws
  // the same Unavailable until the next Initialize.
  std::shared_ptr<ICallInvoker> GrpcClient();
  Metadata GetUserMetadata(std::optional<std::string> userToken = {}) const;
  Metadata GetServerMetadata() const;

  // Sends the message and gives the answer. Fails with base::RpcError, or ends cancelled with the token. The timeout is
  // in seconds; an infinite one is none.
  template <class Request, class Response>
  base::SharedTask<Response> CallAsync(Method<Request, Response> method, Request request, Metadata metadata,
                                       base::CancellationToken token, std::optional<double> timeout = {}) {
    const auto call = StartCall(method, request, std::move(metadata), std::move(token), timeout);
    co_return Decode<Response>(co_await call->ResponseAsync().Anywhere());
  }

  // The same for those who also want the answer's headers.
  template <class Request, class Response>
  std::shared_ptr<ICall> StartCall(Method<Request, Response> method, const Request& request, Metadata metadata,
                                   base::CancellationToken token, std::optional<double> timeout = {}) {
    return StartCall({method.service, method.name, std::move(metadata), std::move(token)}, Encode(request), timeout);
  }

 protected:
  // Throws base::ArgumentError with the message when there is no text.
  static void Require(const std::string& text, const char* message, const char* parameter);

  template <class Any>
  static Message Encode(const Any& message) {
    return std::make_shared<const std::string>(message.SerializeAsString());
  }
  template <class Any>
  static Any Decode(const Message& message) {
    Any decoded;
    if (!decoded.ParseFromString(*message)) ThrowUnreadable(decoded.GetTypeName());
    return decoded;
  }

 private:
  std::shared_ptr<ICall> StartCall(CallContext context, Message request, std::optional<double> timeout);
  [[noreturn]] static void ThrowUnreadable(const std::string& type);

  mutable std::mutex mutex_;
  std::weak_ptr<INakamaServer> server_;  // it owns us
  std::shared_ptr<ICallInvoker> invoker_;
  std::exception_ptr failure_;
};

}  // namespace server
