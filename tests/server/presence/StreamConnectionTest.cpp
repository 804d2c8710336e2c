// How the end of a call affects the presence stream, and what is sent over it.
#include <gtest/gtest.h>

#include "server/presence/GrpcPresenceStreamConnection.h"
#include "server/wire/presence.pb.h"

using namespace server;
namespace api = nakama::api;

namespace {
// Checks how the presence stream translates between the raw messages of a call and its own types,
// and which error its users see when the call fails. Call stands in for the transport: it stores
// what is written, returns the message prepared in toRead, and fails with the given error.
// StreamConnection puts the real connection on top of it, so the tests set the fields of the call
// and then look at the tasks or at the bytes written. No server or clock is needed.
struct Call : IDuplexCall {
  base::FreeTask<> WriteAsync(Message message) override {
    if (failure) std::rethrow_exception(failure);
    written.push_back(*message);
    co_return;
  }
  base::SharedTask<Message> ReadAsync() override {
    if (failure) std::rethrow_exception(failure);
    co_return toRead;
  }
  // Goes through WriteAsync, so a set failure also affects the completion. Otherwise it leaves an
  // empty entry in written.
  base::SharedTask<> CompleteAsync() override { return WriteAsync(std::make_shared<const std::string>()); }
  base::SharedTask<Metadata> ResponseHeadersAsync() const override { co_return Metadata(); }
  base::SharedTask<> EndedAsync() const override { co_return; }
  void Dispose() override {}
  // While this is set, reading, writing and completing end with this error, delivered through
  // their tasks. Null lets them succeed.
  std::exception_ptr failure;
  Message toRead;  // null: the server has ended the stream
  std::vector<std::string> written;
};

struct StreamConnection : testing::Test {
  const std::shared_ptr<Call> call = std::make_shared<Call>();
  const std::shared_ptr<IPresenceStreamConnection> connection = std::make_shared<GrpcPresenceStreamConnection>(call);
  // One token that is not cancelled and one that is cancelled from the start.
  const base::CancellationToken none, fired = base::CancellationToken::Cancelled();
};

TEST_F(StreamConnection, ClassifiesErrorsAsRejectedUnsupportedOrRetryable) {
  using Failure = PresenceStreamFailure;
  const auto refused = [](StatusCode status) {
    return std::make_exception_ptr(base::RpcError(static_cast<int>(status), "why"));
  };
  // A refusal and a missing method get their own kinds, so that callers can tell them from faults
  // worth another attempt. The message contains the name of the status and the server's text.
  const struct {
    std::exception_ptr error;
    Failure failure;
    const char* message;
  } cases[] = {
      {refused(StatusCode::PermissionDenied), Failure::Rejected, "Presence stream closed: PermissionDenied why"},
      {refused(StatusCode::Unimplemented), Failure::Unsupported, "Presence stream closed: Unimplemented why"},
      {refused(StatusCode::Unavailable), Failure::Retryable, "Presence stream closed: Unavailable why"},
      {std::make_exception_ptr(base::InvalidOperation("over")), Failure::Retryable, "The presence stream is closed."}};
  for (const auto& one : cases) {
    call->failure = one.error;
    // Sending and reading must classify the same error alike.
    for (const std::exception_ptr& error :
         {connection->SendPongAsync(none).Failure(), connection->ReadAsync(none).Failure()}) {
      const auto* const closed = base::As<PresenceStreamException>(error);
      ASSERT_TRUE(closed) << one.message;
      EXPECT_EQ(closed->Failure, one.failure) << one.message;
      EXPECT_EQ(base::MessageOf(error), one.message);
    }
    // With a cancelled token the failure of the call counts as a cancellation, and completing a
    // broken call is no error.
    EXPECT_TRUE(connection->ReadAsync(fired).WasCancelled());
    EXPECT_TRUE(connection->CompleteAsync().HasSucceeded());
  }
  call->failure = std::make_exception_ptr(std::runtime_error("a fault of ours"));
  // An error that isn't from the connection is passed on as the same exception object, even though
  // the token is cancelled, so a programming fault isn't hidden.
  EXPECT_EQ(connection->ReadAsync(fired).Failure(), call->failure);
}

TEST_F(StreamConnection, SendsKnownValuesAndNothingAfterACancellation) {
  // Sends an update and parses the last bytes written, so the checks see what the server would
  // get.
  const auto send = [this](int status, const char* installation) {
    const auto presence = MakePresenceSnapshot(static_cast<PresenceStatus>(status), {{"level", "7"}});
    EXPECT_TRUE(connection->SendUpdateAsync(presence, installation, none).HasSucceeded());
    api::PresenceStreamClientEnvelope envelope;
    EXPECT_TRUE(envelope.ParseFromString(call->written.back()));
    EXPECT_EQ(envelope.update().metadata().at("level"), "7");
    return envelope.update();
  };
  EXPECT_EQ(send(3, "phone").status(), api::PRESENCE_STATUS_IN_GAME);
  EXPECT_EQ(send(3, "phone").installation_id_mutex(), "phone");
  // The status 9 is unknown and goes out as Offline. An empty installation id is left out of the
  // message instead of being sent as an empty text.
  EXPECT_EQ(send(9, "").status(), api::PRESENCE_STATUS_OFFLINE);
  EXPECT_FALSE(send(9, "").has_installation_id_mutex());
  // Neither the cancelled pong nor the missing snapshot may reach the call, so the count has to
  // stay the same.
  const std::size_t written = call->written.size();
  EXPECT_TRUE(connection->SendPongAsync(fired).WasCancelled());
  EXPECT_TRUE(base::As<base::ArgumentNullError>(connection->SendUpdateAsync(nullptr, "", none).Failure()));
  EXPECT_EQ(call->written.size(), written);
  EXPECT_FALSE(connection->ReadAsync(none).Result()) << "the server has ended the stream, so there must be no message";
}

TEST_F(StreamConnection, UnknownMessagesAndValuesAreHandled) {
  // Takes the envelope through its serialized form, as if the server had sent it, and expects a
  // message. A failure or the end of the stream would not give a value here.
  const auto read = [this](const api::PresenceStreamServerEnvelope& envelope) {
    call->toRead = std::make_shared<const std::string>(envelope.SerializeAsString());
    return connection->ReadAsync(none).Result().value();
  };
  api::PresenceStreamServerEnvelope envelope;
  // An envelope without any content is reported as Unknown and doesn't break the stream.
  EXPECT_EQ(read(envelope).Kind, PresenceStreamMessageKind::Unknown);
  auto& players = *envelope.mutable_delta()->mutable_players();
  players[""].set_status(api::PRESENCE_STATUS_ONLINE);
  // An unknown status of a friend is read as Offline. The time is larger than 32 bits can hold, so
  // it shows that nothing is cut off on the way.
  players["anna"].set_status(static_cast<api::PresenceStatus>(9));
  players["anna"].set_last_active_unix(5'000'000'000);
  const PresenceStreamMessage friends = read(envelope);
  EXPECT_EQ(friends.Kind, PresenceStreamMessageKind::Delta);
  ASSERT_EQ(friends.Friends.size(), 1u) << "a friend without an id must be ignored";
  EXPECT_EQ(friends.Friends.at("anna").Status, PresenceStatus::Offline);
  EXPECT_EQ(friends.Friends.at("anna").LastActiveUnix, 5'000'000'000);
  envelope.mutable_update_ack()->set_installation_mutex_status(static_cast<api::PresenceInstallationMutexStatus>(9));
  // An unknown mutex status is read as Ok, so a newer server doesn't cause a false conflict.
  EXPECT_EQ(read(envelope).InstallationMutexStatus, PresenceInstallationMutexStatus::Ok);

  call->toRead = std::make_shared<const std::string>("\x0a\x7f");
  const std::exception_ptr error = connection->ReadAsync(none).Failure();
  const auto* const closed = base::As<PresenceStreamException>(error);
  EXPECT_TRUE(closed && closed->Failure == PresenceStreamFailure::Retryable)
      << "an incomplete message must count as a temporary fault";
}
}  // namespace
