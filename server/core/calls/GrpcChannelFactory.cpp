#include "server/core/calls/GrpcChannelFactory.h"

#include <grpcpp/create_channel.h>
#include <grpcpp/generic/generic_stub.h>
#include <grpcpp/security/credentials.h>

#include <algorithm>
#include <atomic>
#include <cmath>
#include <mutex>
#include <optional>

#include "base/Letters.h"
#include "base/SharedSlot.h"
#include "base/Time.h"
#include "base/detail/Workers.h"
#include "server/core/QuitDrain.h"
#include "server/core/calls/Cookies.h"
#include "server/core/calls/InFlightRequestGate.h"

namespace server {
namespace {

// Returns a SocketError if the device is offline, otherwise null. The library only has texts, so the code is added
// here.
std::exception_ptr CauseOf(const grpc::Status& status) {
  struct Known {
    const char* text;
    int code;
  };
  static constexpr Known known[] = {{"Network is unreachable", 10051},   {"No route to host", 10065},
                                    {"Host is unreachable", 10065},      {"Network is down", 10050},
                                    {"DNS resolution failed", 11001},    {"Domain name not found", 11001},
                                    {"Name or service not known", 11001}};
  if (status.error_code() != grpc::StatusCode::UNAVAILABLE) return nullptr;
  for (const Known& one : known) {
    if (status.error_message().find(one.text) != std::string::npos)
      return std::make_exception_ptr(base::SocketError(status.error_message(), one.code));
  }
  return nullptr;
}

std::exception_ptr FailureOf(const grpc::Status& status, const base::CancellationToken& token) {
  const auto error = std::make_exception_ptr(
      base::RpcError(static_cast<int>(status.error_code()), status.error_message(), CauseOf(status)));
  const bool wanted = token.IsCancelled() && status.error_code() == grpc::StatusCode::CANCELLED;
  return wanted ? std::make_exception_ptr(base::Cancelled(token, status.error_message(), error)) : error;
}

RpcStatus StatusOf(const grpc::Status& status) {
  return {static_cast<StatusCode>(status.error_code()), status.error_message()};
}

grpc::ByteBuffer Encode(const Message& message) {  // shares the bytes
  if (message->empty()) {
    const grpc::Slice nothing;
    return grpc::ByteBuffer(&nothing, 1);
  }
  auto* kept = new Message(message);
  const grpc::Slice slice(
      const_cast<char*>(message->data()), message->size(), [](void* held) { delete static_cast<Message*>(held); },
      kept);
  return grpc::ByteBuffer(&slice, 1);
}

// Returns the message of a response, which may be empty. Null if there is none or it cannot be read.
Message Decode(const grpc::ByteBuffer& buffer) {
  std::vector<grpc::Slice> slices;
  if (!buffer.Valid() || !buffer.Dump(&slices).ok()) return nullptr;
  const auto text = std::make_shared<std::string>();
  text->reserve(buffer.Length());
  for (const grpc::Slice& slice : slices) text->append(reinterpret_cast<const char*>(slice.begin()), slice.size());
  return text;
}

Metadata Decode(const std::multimap<grpc::string_ref, grpc::string_ref>& entries) {
  Metadata metadata;
  for (const auto& [key, value] : entries) {
    metadata.Add({key.data(), key.size()}, {value.data(), value.size()});
  }
  return metadata;
}

// The library would end the program for characters that a header cannot have, as in a damaged token. This function
// replaces them. So the server refuses the token, and the player is signed in again.
std::string Sendable(const Metadata::Entry& entry) {
  const auto isIllegal = [](char c) { return c < ' ' || c > '~'; };
  std::string value = entry.value;
  if (!entry.key.ends_with("-bin")) std::ranges::replace_if(value, isIllegal, '?');
  return value;
}

void Prepare(grpc::ClientContext& native, const CallContext& context) {
  for (const Metadata::Entry& entry : context.metadata.Entries()) {
    native.AddMetadata(base::ToLower(entry.key), Sendable(entry));
  }
  if (!context.deadline) return;
  const std::chrono::duration<double> left(*context.deadline - base::Uptime());
  using Clock = std::chrono::system_clock;
  native.set_deadline(Clock::now() + std::chrono::duration_cast<Clock::duration>(left));
}

// The library ends its threads together with the last channel, and crashes if one of these threads releases that
// channel. So this keeps another channel alive, which leads nowhere and has made a call.
void KeepThreads() {
  struct Nowhere {
    grpc::GenericStub stub{grpc::CreateChannel("", nullptr)};
    grpc::ClientContext context;
    grpc::ByteBuffer request = Encode(std::make_shared<const std::string>()), answer;
  };
  static Nowhere* const nowhere = [] {
    auto* made = new Nowhere;
    made->stub.UnaryCall(&made->context, "/nowhere", {}, &made->request, &made->answer, [](const grpc::Status&) {});
    return made;
  }();
  (void)nowhere;
}

// Callbacks may take long, and the library has few threads. So only one at a time runs on the library's threads, which
// saves a single call the switch to another thread. Other callbacks run on workers.
void GoOn(const std::function<void()>& action) {
  static std::atomic<bool> isLent = false;
  if (isLent.exchange(true)) return void(base::detail::RunOnWorker(action));
  action();
  isLent = false;
}

// The server sometimes closes a connection and tells which calls it has not begun. Only for those calls does the
// library fail with this text.
bool HasNotBegun(const grpc::Status& status) {
  return status.error_code() == grpc::StatusCode::UNAVAILABLE && status.error_message() == "GOAWAY received";
}

class Call : public ICall, public std::enable_shared_from_this<Call> {
 public:
  Call(grpc::GenericStub stub, CallContext context, Message request)
      : stub_(std::move(stub)), context_(std::move(context)), request_(std::move(request)) {}
  void Start() {
    onCancelled_ = context_.token.OnCancelled([this] { Dispose(); });
    Send();
  }

  base::SharedTask<Message> ResponseAsync() const override { return response_.Task(); }
  base::SharedTask<Metadata> ResponseHeadersAsync() const override { return headers_.Task(); }
  RpcStatus GetStatus() const override { return Outcome().status; }
  Metadata GetTrailers() const override { return Outcome().trailers; }
  void Dispose() override {
    isDisposed_ = true;
    if (const auto attempt = attempt_.Get()) attempt->native.TryCancel();
  }

 private:
  struct Ended {
    RpcStatus status;
    Metadata trailers;
  };
  struct Attempt {
    grpc::ClientContext native;
    grpc::ByteBuffer request, answer;
  };
  const Ended& Outcome() const {
    if (!response_.Task().HasEnded()) {
      throw base::InvalidOperation("Status can only be accessed once the call has finished.");
    }
    return ended_;
  }

  void Send() {
    const auto attempt = std::make_shared<Attempt>();
    attempt->request = Encode(request_);
    Prepare(attempt->native, context_);
    attempt_.Exchange(attempt);
    if (isDisposed_) attempt->native.TryCancel();
    isHandedOver_ = true;
    stub_.UnaryCall(
        &attempt->native, context_.FullName(), {}, &attempt->request, &attempt->answer,
        [call = shared_from_this(), attempt](const grpc::Status& status) { call->OnDone(attempt, status); });
  }
  void OnDone(const std::shared_ptr<Attempt>& attempt, const grpc::Status& status) {
    if (isHandedOver_ && HasNotBegun(status) && !std::exchange(isSentAgain_, true)) return Send();
    onCancelled_ = {};
    GoOn([call = shared_from_this(), attempt, status] { call->End(*attempt, status); });
  }
  void End(const Attempt& attempt, grpc::Status status) {
    const Message answer = status.ok() ? Decode(attempt.answer) : nullptr;
    if (status.ok() && !answer) {  // sent by a proxy, or cut off: the library still reports success
      status = grpc::Status(grpc::StatusCode::INTERNAL, "No message returned for unary request");
    }
    ended_ = {StatusOf(status), Decode(attempt.native.GetServerTrailingMetadata())};
    const Metadata headers = Decode(attempt.native.GetServerInitialMetadata());
    if (status.ok() || !headers.Entries().empty()) headers_.TrySucceed(headers);  // a refusal may have headers, too
    if (status.ok()) {
      response_.TrySucceed(answer);
      return;
    }
    const std::exception_ptr failure = FailureOf(status, context_.token);
    headers_.TryEndAs(base::FailedTask<Metadata>(failure));
    response_.TryEndAs(base::FailedTask<Message>(failure));
  }

  grpc::GenericStub stub_;
  const CallContext context_;
  const Message request_;
  base::SharedSlot<Attempt> attempt_;  // the latest attempt
  std::atomic<bool> isDisposed_ = false;
  bool isSentAgain_ = false;
  // Written before the library gets the call and read when it returns, so that the thread sanitizer sees the order.
  std::atomic<bool> isHandedOver_ = false;
  base::CancellationRegistration onCancelled_;
  Ended ended_;
  const base::SharedCompletion<Metadata> headers_{base::Waiters::RunInside};
  const base::SharedCompletion<Message> response_{base::Waiters::RunInside};
};

class DuplexCall : public IDuplexCall, public grpc::ClientBidiReactor<grpc::ByteBuffer, grpc::ByteBuffer> {
 public:
  static std::shared_ptr<DuplexCall> Start(grpc::GenericStub stub, CallContext context) {
    const auto call = std::make_shared<DuplexCall>();
    call->token_ = context.token;
    Prepare(call->native_, context);
    stub.PrepareBidiStreamingCall(&call->native_, context.FullName(), {}, call.get());
    call->AddHold();  // reads and writes are started from outside
    auto onCancelled = context.token.OnCancelled([raw = call.get()] { raw->Dispose(); });
    {
      const std::lock_guard lock(call->mutex_);
      call->self_ = call;
      call->onCancelled_ = std::move(onCancelled);
    }
    call->StartCall();
    return call;
  }

  base::FreeTask<> WriteAsync(Message message) override {
    return Write([&] {
      out_ = Encode(message);
      StartWrite(&out_);
    });
  }

  base::SharedTask<Message> ReadAsync() override {
    const std::lock_guard lock(mutex_);
    if (!open_) return ended_.Task();
    if (IsRunning(read_)) return Refused<Message>("The last message is still being read.");
    read_.emplace();
    StartRead(&in_);
    return read_->Task();
  }

  base::SharedTask<> CompleteAsync() override {
    return Write([&] {
      isComplete_ = true;
      StartWritesDone();
    });
  }

  base::SharedTask<Metadata> ResponseHeadersAsync() const override { return headers_.Task(); }
  base::SharedTask<> EndedAsync() const override { return over_.Task(); }

  void Dispose() override {
    native_.TryCancel();
    Close();
  }

 private:
  template <class Start>
  base::SharedTask<> Write(Start start) {
    const std::lock_guard lock(mutex_);
    if (!open_) return Refused("The call has ended.");
    if (isComplete_) return Refused("Nothing more can be written.");
    if (IsRunning(written_)) return Refused("The last message is still being written.");
    written_.emplace();
    start();
    return written_->Task();
  }
  // Returns a failed task in place of an operation for which the library would end the program.
  template <class T = void>
  static base::SharedTask<T> Refused(const char* reason) {
    return base::FailedTask<T>(std::make_exception_ptr(base::InvalidOperation(reason)));
  }
  template <class Completion>
  static bool IsRunning(const std::optional<Completion>& last) {
    return last && !last->Task().HasEnded();
  }
  void Close() {
    const std::lock_guard lock(mutex_);
    if (std::exchange(open_, false)) RemoveHold();
  }

  void OnReadInitialMetadataDone(bool ok) override {
    const auto headers = Take(headers_);
    if (ok) headers.TrySucceed(Decode(native_.GetServerInitialMetadata()));
  }
  void OnWriteDone(bool ok) override { EndWrite(ok); }
  void OnWritesDoneDone(bool ok) override { EndWrite(ok); }
  void EndWrite(bool ok) {
    const auto written = *Take(written_);
    if (ok) {
      written.TrySucceed();
      return;
    }
    ended_.Task().WhenEnded([written, ended = ended_.Task()] {  // the reason is known at the end of the call
      const std::exception_ptr reason = ended.Failure();
      written.TryFail(reason ? reason : std::make_exception_ptr(base::InvalidOperation("The call has ended.")));
    });
    Close();
  }
  void OnReadDone(bool ok) override {
    const auto read = *Take(read_);
    if (ok) {
      const Message message = Decode(in_);
      // Null would mean the end of the call.
      read.TrySucceed(message ? message : std::make_shared<const std::string>());
    } else {  // the reason is known at the end of the call
      ended_.Task().WhenEnded([read, ended = ended_.Task()] { read.TryEndAs(ended); });
      Close();
    }
  }
  void OnDone(const grpc::Status& status) override {
    std::shared_ptr<DuplexCall> self;
    base::CancellationRegistration onCancelled;
    {
      const std::lock_guard lock(mutex_);
      self = std::move(self_);
      onCancelled = std::move(onCancelled_);
    }
    onCancelled = {};
    headers_.TrySucceed(Decode(native_.GetServerTrailingMetadata()));  // a refusal has only trailers
    over_.TrySucceed();
    status.ok() ? ended_.TrySucceed(nullptr) : ended_.TryEndAs(base::FailedTask<Message>(FailureOf(status, token_)));
  }
  template <class Completion>
  Completion Take(const Completion& completion) {
    const std::lock_guard lock(mutex_);
    return completion;
  }

  grpc::ClientContext native_;
  base::CancellationToken token_;
  base::CancellationRegistration onCancelled_;
  std::shared_ptr<DuplexCall> self_;
  std::mutex mutex_;
  bool open_ = true, isComplete_ = false;
  grpc::ByteBuffer in_, out_;
  std::optional<base::SharedCompletion<>> written_;
  std::optional<base::SharedCompletion<Message>> read_;
  const base::SharedCompletion<Metadata> headers_{base::Waiters::RunInside};
  const base::SharedCompletion<Message> ended_;
  const base::SharedCompletion<> over_;
};

// Lets each call try to reach the server. After a failed connection the library would fail all calls for up to two
// minutes, and after a sleep of the phone let them wait for a dead connection. In both cases this creates a new
// channel.
class Invoker : public ICallInvoker {
 public:
  using Connect = std::function<std::shared_ptr<grpc::Channel>()>;
  explicit Invoker(Connect connect) : connect_(std::move(connect)), native_(connect_()) {}
  std::shared_ptr<ICall> Start(CallContext context, Message request) override {
    const auto call = std::make_shared<Call>(Stub(), std::move(context), std::move(request));
    call->Start();
    return call;
  }
  std::shared_ptr<IDuplexCall> StartDuplex(CallContext context) override {
    return DuplexCall::Start(Stub(), std::move(context));
  }

 private:
  grpc::GenericStub Stub() {
    constexpr double longestPause = 180;  // seconds by the date, since other clocks may stop during a sleep
    const std::lock_guard lock(mutex_);
    const base::Date now = base::Date::UtcNow();
    const double pause = std::abs(now.SecondsSince(std::exchange(lastCall_, now)));
    if (pause > longestPause || native_->GetState(false) == GRPC_CHANNEL_TRANSIENT_FAILURE) native_ = connect_();
    return grpc::GenericStub(native_);
  }

  const Connect connect_;
  std::mutex mutex_;
  std::shared_ptr<grpc::Channel> native_;
  base::Date lastCall_ = base::Date::UtcNow();
};

class Channel : public IChannel {
 public:
  explicit Channel(Invoker::Connect connect)
      : invoker_(InFlightRequestGate::Process().Guard(
            gate_.Guard(WithCookies(std::make_shared<Invoker>(std::move(connect)))))) {}
  std::shared_ptr<ICallInvoker> CreateCallInvoker() override { return invoker_; }
  base::SharedTask<> ShutdownAsync() override { return gate_.CloseAsync(); }

 private:
  InFlightRequestGate gate_{"The connection was shut down."};
  std::shared_ptr<ICallInvoker> invoker_;
};
}  // namespace

GrpcChannelFactory::GrpcChannelFactory() { QuitDrain::Listen(); }

std::shared_ptr<IChannel> GrpcChannelFactory::CreateChannel(const std::string& url) {
  const std::string address = base::ToLower(std::string(base::Trim(url)));
  const std::size_t colon = std::min(address.find("://"), address.size());
  const std::string scheme = address.substr(0, colon);
  const bool isPlain = scheme == "http";
  std::string target = address.substr(std::min(colon + 3, address.size()));
  target.resize(std::min(target.find_first_of("/?#"), target.size()));  // each call has its own path
  if ((!isPlain && scheme != "https") || target.empty() || target.starts_with(':')) {
    throw base::ArgumentError("The server's address is no URL.", "url");
  }
  if (isPlain && target.find(':') == target.npos) target += ":80";  // the library would use the port of "https"
  if (isPlain && !target.starts_with("127.0.0.1:") && !target.starts_with("localhost:")) {
    throw base::ArgumentError("Only a server on this device may be reached without encryption.", "url");
  }
  grpc::ChannelArguments settings;
  settings.SetInt(GRPC_ARG_USE_LOCAL_SUBCHANNEL_POOL, 1);  // otherwise channels share their bad connections
  settings.SetInt(GRPC_ARG_KEEPALIVE_TIME_MS, 30000);      // otherwise a call on a dead connection never ends
  settings.SetInt(GRPC_ARG_KEEPALIVE_TIMEOUT_MS, 10000);
  // Despite its name this also limits the time for connecting. With the default of 20 s, slow networks never connect.
  settings.SetInt(GRPC_ARG_MIN_RECONNECT_BACKOFF_MS, 45000);
  // With its own retries, the library ends the program if a response has no gRPC status, such as a web server's default
  // page.
  settings.SetInt(GRPC_ARG_ENABLE_RETRIES, 0);
  KeepThreads();
  const auto credentials = isPlain ? grpc::InsecureChannelCredentials() : grpc::SslCredentials({});
  return std::make_shared<Channel>([=] { return grpc::CreateCustomChannel(target, credentials, settings); });
}

}  // namespace server
