#pragma once
#include <mutex>
#include <optional>

#include "server/core/INakamaServer.h"
#include "server/core/calls/NakamaClientBase.h"

namespace server {

// One call of a service, with the types of its messages: `const Method<api::Empty, api::Account> ...`. Define it in the
// .cpp file of the client, since only such files know the messages.
template <class Request, class Response>
struct Method {
  const char* service;  // "nakama.api.AccountService"
  const char* name;     // "GetAccount"
};

// The base class of typed clients, which turn the calls of one service into plain C++. A client's header has operations
// with this client's own records; its .cpp file builds the messages and maps the responses.
//
//   SharedTask<Account> GrpcAccountClient::GetAccountAsync(CancellationToken token) {
//     co_return Map(co_await CallAsync(getAccount, api::Empty(), GetUserMetadata(), token));
//   }
//
// Create clients once at the start and register them with the server object, which owns them and initializes them after
// each connect. This class adds no retries and no logging. Calls end after 90 seconds by default. Thread-safe. A
// running call keeps its client alive.
class GrpcNakamaClientBase : public NakamaClientBase, public IInitializable {
 public:
  void Initialize(const std::shared_ptr<INakamaServer>& server) override;

  // ---- for derived clients, and for calls for which a client has no operation ----

  std::shared_ptr<INakamaServer> Server() const;  // throws Unavailable if there is none
  // Null before the first Initialize and after the shutdown of the server client.
  std::shared_ptr<INakamaServer> TryServer() const;
  // The connection of the latest Initialize, looked up at the first use. If there is none, this throws Unavailable, and
  // so does each later call until the next Initialize.
  std::shared_ptr<ICallInvoker> GrpcClient();
  Metadata GetUserMetadata(std::optional<std::string> userToken = {}) const;
  Metadata GetServerMetadata() const;

  // Sends the message and returns the response. Fails with base::RpcError, or ends cancelled: by the token, or because
  // the connection was shut down. `timeout` is in seconds; infinity means no limit.
  template <class Request, class Response>
  base::FreeTask<Response> CallAsync(Method<Request, Response> method, Request request, Metadata metadata,
                                     base::CancellationToken token, std::optional<double> timeout = {}) {
    const auto call = StartCall(method, request, std::move(metadata), std::move(token), timeout);
    co_return Decode<Response>(co_await call->ResponseAsync());
  }

  // Like CallAsync, for callers that also need the headers of the response.
  template <class Request, class Response>
  std::shared_ptr<ICall> StartCall(Method<Request, Response> method, const Request& request, Metadata metadata,
                                   base::CancellationToken token, std::optional<double> timeout = {}) {
    return StartCall({method.service, method.name, std::move(metadata), std::move(token)}, Encode(request), timeout);
  }

 protected:
  // Throws base::ArgumentError with `message` if `text` is empty.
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
  std::weak_ptr<INakamaServer> server_;  // owns this client
  std::shared_ptr<ICallInvoker> invoker_;
  std::exception_ptr failure_;
};

}  // namespace server
