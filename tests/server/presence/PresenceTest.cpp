// The player's presence on the server, from sign-in to sign-out.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <thread>

#include "engine/platform/AppEvents.h"
#include "server/accounts/NakamaApiService.h"
#include "server/core/tracking/NakamaAnalyticsTracker.h"
#include "server/presence/GrpcPresenceClient.h"
#include "server/presence/PresenceService.h"
#include "tests/server/support/StandInPresence.h"
#include "tests/server/support/TestDevice.h"

using namespace server;
using engine::AppEvents;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {
constexpr auto ping = "nakama.api.Presence/PresencePing";
constexpr auto connect = "nakama.api.Presence/PresenceStreamConnect";

struct PresenceTest : testing::Test, TestDevice {
  PresenceTest() {
    NakamaAnalyticsTracker::ResetForDomain();
    // Names are cut after 12 characters, the 11 of the prefix and the separator behind it, and the
    // context is appended as JSON. An event therefore reads like
    // stream_dropped{"reason":"Error",...}.
    NakamaAnalyticsTracker::SetSender(
        [this](const std::string& name, const sdk::Properties& context, const std::string&) {
          if (name.starts_with("qb_presence")) events.push_back(name.substr(12) + context.ToJson());
        },
        [](const std::string&) {});
  }
  // The shutdown must finish while the members still exist. The tracker is reset afterwards
  // because its sender holds a pointer to this fixture and would write into destroyed events.
  ~PresenceTest() override {
    if (presence) time.WaitFor(presence->ShutdownAsync());
    NakamaAnalyticsTracker::ResetForDomain();
  }
  // The settings are filled in and the client is registered before the service is created, and
  // Initialize comes last so that the service is there when the player is signed in. The final 0.1
  // seconds let the first ping or stream get through, and they count in the timings of the tests.
  void SignIn(PresenceMode mode,
              const std::shared_ptr<GrpcPresenceClient>& client = std::make_shared<GrpcPresenceClient>()) {
    settings->presenceMode = mode;
    settings->enableAutoPresence = settings->sendOfflineWhenBackgrounded = true;
    server->RegisterClient<IPresenceClient>(client);
    api = std::make_shared<NakamaApiService>(Needs());
    presence = PresenceService::Create({.client = client,
                                        .identityService = identity,
                                        .apiEvents = api,
                                        .settings = settings,
                                        .lifecycleService = lifecycle,
                                        .analytics = analytics});
    Initialize();
    user = handler->UserId();
    time.Pass(0.1);
  }
  // The server sends pings from time to time, like a real one.
  void PassConnected(double seconds) {
    // With 100 seconds the server asks after 30, 60 and 90, and the last 10 pass without a
    // question. With 60 it asks once, since a remainder of exactly 30 ends the loop.
    for (; seconds > 30; seconds -= 30) {
      time.Pass(30);
      standInPresence.Ask();
    }
    time.Pass(seconds);
  }
  // What the server has received since the last call.
  std::vector<std::string> News() {
    // The index counts entries of the current user's list. After a sign-in under another id it no
    // longer fits, so such a test has to read Seen(user) directly.
    const std::vector<std::string> all = standInPresence.Seen(user);
    std::vector<std::string> news(all.begin() + static_cast<std::ptrdiff_t>(seen), all.end());
    seen = all.size();
    // Pongs are removed after the index has moved, so they count as read but don't disturb the
    // expected lists. A test that is about pongs looks at Seen.
    std::erase(news, "pong");
    return news;
  }

  StandInPresence standInPresence{standIn};
  const std::shared_ptr<sdk::OstraLifecycleService> lifecycle = std::make_shared<sdk::OstraLifecycleService>();
  std::shared_ptr<IPresenceAnalytics> analytics;  // null: the analytics of the server client
  std::shared_ptr<PresenceService> presence;
  std::shared_ptr<NakamaApiService> api;
  std::string user;
  // Number of entries in the user's list that News has already gone through, pongs included.
  std::size_t seen = 0;
  std::vector<std::string> events;
};

TEST_F(PresenceTest, TheServiceMayBeDestroyedDuringTheQuitEvent) {
  // The handler drops the fixture's pointer while the event is still being raised. Nothing that
  // runs after it in the same event may rely on the service being alive.
  lifecycle->OnApplicationQuitEvent.Add([this] {
    time.WaitFor(presence->ShutdownAsync());
    presence = nullptr;
  });
  SignIn(PresenceMode::Heartbeat);
  // Discards the Online of the sign-in, so that the last check sees just what the quit event
  // caused.
  News();
  // A weak pointer watches the service without keeping it alive. It expires only if no task or
  // event handler still owns the service.
  const std::weak_ptr<PresenceService> gone = presence;
  lifecycle->OnApplicationQuitEvent.Raise();
  EXPECT_TRUE(gone.expired());
  EXPECT_THAT(News(), ElementsAre("Offline"));
}

TEST_F(PresenceTest, TheHeartbeatUsesTheServersIntervalAndSendsOfflineAtTheEnd) {
  SignIn(PresenceMode::Heartbeat);
  EXPECT_THAT(News(), ElementsAre("Online"));
  EXPECT_THAT(
      events,
      ElementsAre(testing::StartsWith(R"(transport_ready{"configured_mode":"Heartbeat","transport":"Heartbeat")")));
  time.Pass(19);
  EXPECT_THAT(News(), IsEmpty());
  // The new interval travels in the answer to the ping that falls due at about 20 seconds, so it
  // has to be set before that ping. The following one then comes within 9 seconds of it, before
  // the 10 have run out.
  standInPresence.nextPingSeconds = 10;
  time.Pass(1);
  EXPECT_THAT(News(), ElementsAre("Online"));
  time.Pass(8);
  EXPECT_THAT(News(), ElementsAre("Online"));
  standIn->Next(ping, Fault::Cut());  // received, but the answer is lost
  // Two entries are expected, the ping whose answer was lost and the next regular one. A lost
  // answer must not stop the heartbeat.
  time.Pass(16);
  EXPECT_THAT(News(), ElementsAre("Online", "Online"));

  AppEvents::Pause.Raise(true);
  // Raising the pause a second time changes nothing, so a single Offline is expected below.
  AppEvents::Pause.Raise(true);
  time.Pass(1);
  EXPECT_THAT(News(), ElementsAre("Offline"));
  // The heartbeat goes on during the pause and repeats Offline.
  time.Pass(8);
  EXPECT_THAT(News(), ElementsAre("Offline"));
  AppEvents::Pause.Raise(false);
  time.Pass(1);
  EXPECT_THAT(News(), ElementsAre("Online"));

  time.Finish(api->TryLogoutAsync({.AllowOrphaningGuestAccount = true}, {}));
  EXPECT_EQ(News().back(), "Offline");
  time.Pass(100);
  EXPECT_THAT(News(), IsEmpty());
  // Signs in again with the same service. The user is read anew and the list is checked through
  // Seen, because the index of News belongs to the list of the earlier user.
  Initialize();
  user = handler->UserId();
  time.Pass(0.1);
  EXPECT_EQ(standInPresence.Seen(user).back(), "Online");
}

TEST_F(PresenceTest, AClientThatThrowsMissesOnePing) {
  // Fails the first ping and passes the later ones on. The method is not a coroutine, so the
  // exception leaves the call itself instead of ending up in the returned task, and the service
  // has to cope with that too.
  struct Moody : GrpcPresenceClient {
    base::FreeTask<PresencePingResult> PresencePingAsync(PresenceSnapshot presence, std::string installationIdMutex,
                                                         base::CancellationToken token) override {
      if (std::exchange(isBroken, false)) throw base::InvalidOperation("not now");
      return GrpcPresenceClient::PresencePingAsync(presence, installationIdMutex, token);
    }
    bool isBroken = true;
  };
  SignIn(PresenceMode::Heartbeat, std::make_shared<Moody>());
  EXPECT_TRUE(log.Has("Presence ping failed (best effort): "));
  EXPECT_THAT(News(), IsEmpty());
  // The failed ping isn't repeated at once. The next one comes after the normal interval of 20
  // seconds.
  time.Pass(20);
  EXPECT_THAT(News(), ElementsAre("Online"));
}

TEST_F(PresenceTest, AClientThatReturnsNoStreamIsTriedAgain) {
  struct Moody : GrpcPresenceClient {
    std::shared_ptr<IPresenceStreamConnection> ConnectPresenceStream(base::CancellationToken token) override {
      // Returns null once. The service must treat it like a lost connection, with a log entry and
      // a new attempt within 2 seconds, and must not use the pointer.
      if (std::exchange(isBroken, false)) return nullptr;
      return GrpcPresenceClient::ConnectPresenceStream(token);
    }
    bool isBroken = true;
  };
  SignIn(PresenceMode::Stream, std::make_shared<Moody>());
  EXPECT_TRUE(log.Has("Presence stream disconnected, reconnecting: "));
  time.Pass(2);
  EXPECT_EQ(standInPresence.OpenStreams(), 1u);
}

TEST_F(PresenceTest, AStreamThatIgnoresItsCancellationIsAbandoned) {
  // Its read ignores the token and stays open until the test completes the message, so cancelling
  // can't end the loop that is waiting for it.
  struct Deaf : IPresenceStreamConnection {
    base::SharedTask<> SendUpdateAsync(PresenceSnapshot, std::string, base::CancellationToken) override { co_return; }
    base::SharedTask<> SendPongAsync(base::CancellationToken) override { co_return; }
    base::FreeTask<std::optional<PresenceStreamMessage>> ReadAsync(base::CancellationToken) override {
      return message.Task();
    }
    base::FreeTask<> CompleteAsync() override { return base::AllOf({}); }
    void Dispose() override { isDisposed = true; }
    base::SharedCompletion<std::optional<PresenceStreamMessage>> message;
    bool isDisposed = false;
  };
  struct Client : GrpcPresenceClient {
    std::shared_ptr<IPresenceStreamConnection> ConnectPresenceStream(base::CancellationToken token) override {
      if (std::exchange(isFirst, false)) return deaf;
      return GrpcPresenceClient::ConnectPresenceStream(token);
    }
    // The test shares ownership of the connection, so it can still look at isDisposed after the
    // service has given the stream up.
    const std::shared_ptr<Deaf> deaf = std::make_shared<Deaf>();
    bool isFirst = true;
  };
  const auto client = std::make_shared<Client>();
  SignIn(PresenceMode::Stream, client);
  // SignIn has used 0.1 seconds, so the limit of 15 is reached after 14.9 more. Seven seconds into
  // the closing the stream is still kept, and three seconds later it must have been disposed.
  time.Pass(14.9 + 7);  // until the silence is noticed, and almost as long as closing may take
  EXPECT_FALSE(client->deaf->isDisposed);
  time.Pass(3);
  EXPECT_TRUE(client->deaf->isDisposed);
  EXPECT_TRUE(log.Has("A presence stream loop ignored the cancel; abandoning it and reconnecting."));
  EXPECT_EQ(standInPresence.OpenStreams(), 1u);
  client->deaf->message.TrySucceed();  // otherwise its reader would wait forever
}

TEST_F(PresenceTest, AFailedUpdateOpensANewStreamAndIsLogged) {
  // Accepts the first update, which announces the player, and fails from the second on. As a
  // coroutine it reports the error through its task. The read must stay open until it is
  // cancelled, otherwise the stream would end by itself and hide the failed update.
  struct Mute : IPresenceStreamConnection {
    base::SharedTask<> SendUpdateAsync(PresenceSnapshot, std::string, base::CancellationToken) override {
      if (++updates > 1) throw base::InvalidOperation("no more paper");
      co_return;
    }
    base::SharedTask<> SendPongAsync(base::CancellationToken) override { co_return; }
    base::FreeTask<std::optional<PresenceStreamMessage>> ReadAsync(base::CancellationToken token) override {
      co_await base::Delay(-1, token);
      co_return std::nullopt;
    }
    base::FreeTask<> CompleteAsync() override { return base::AllOf({}); }
    void Dispose() override {}
    int updates = 0;
  };
  struct Client : GrpcPresenceClient {
    std::shared_ptr<IPresenceStreamConnection> ConnectPresenceStream(base::CancellationToken token) override {
      if (std::exchange(isFirst, false)) return std::make_shared<Mute>();
      return GrpcPresenceClient::ConnectPresenceStream(token);
    }
    bool isFirst = true;
  };
  SignIn(PresenceMode::Stream, std::make_shared<Client>());
  // The Offline is the second update and fails. While the player is away no new stream is needed
  // for it, and the next failure, after the return, is the one that reconnects.
  AppEvents::Pause.Raise(true);
  time.Pass(1);
  EXPECT_FALSE(log.Has("reconnecting")) << "a failed good-bye must not open another stream";
  AppEvents::Pause.Raise(false);
  time.Pass(2);
  EXPECT_TRUE(log.Has("Presence stream disconnected, reconnecting: no more paper"));
  EXPECT_EQ(standInPresence.OpenStreams(), 1u);
  EXPECT_EQ(News().back(), "Online");
}

TEST_F(PresenceTest, AFailingDelayDoesNotCauseEndlessRetries) {
  SignIn(PresenceMode::Stream);
  // Installed after the sign-in, so the first connection is still made normally. From here on each
  // wait fails at once, and a loop that simply tried again would spin without a pause.
  presence->DelayAsyncOverride = [](double, const base::CancellationToken&) {
    return base::FailedTask(std::make_exception_ptr(std::runtime_error("no clock")));
  };
  standInPresence.CutStreams();
  time.Pass(60);
  EXPECT_TRUE(log.Has("no clock"));
  // One heartbeat is sent when the stream breaks. After that both the heartbeat and the
  // reconnecting stop, which is why no stream is open at the end.
  EXPECT_EQ(Asked(ping), 1u);
  EXPECT_EQ(standInPresence.OpenStreams(), 0u);
}

TEST_F(PresenceTest, AHeartbeatThatFailsInAnOutageIsLoggedAndStartedOncePerOutage) {
  int begun = 0;
  // The heartbeat itself fails at once, but the bridge still counts as running until Cancel. The
  // second StartAsync of the same outage therefore begins nothing, and after Cancel the next
  // outage may begin one again, so begun goes from 1 to 2.
  const auto bridge = std::make_shared<PresenceHeartbeatBridge>([&](const auto&) {
    ++begun;
    return base::FailedTask(std::make_exception_ptr(std::runtime_error("no clock")));
  });
  for (const int outage : {1, 2}) {
    time.Finish(bridge->StartAsync({}));
    time.Finish(bridge->StartAsync({}));
    EXPECT_EQ(begun, outage);
    EXPECT_TRUE(bridge->IsRunning());
    bridge->Cancel();
  }
  EXPECT_TRUE(log.Has("Presence heartbeat during the stream outage stopped: no clock"));
}

TEST_F(PresenceTest, SendPresenceReturnsTheResultOfThePing) {
  SignIn(PresenceMode::Heartbeat);
  standInPresence.nextPingSeconds = 45;
  // Reads the member presence at the time of the call, so after the service has been replaced
  // below the same helper asks the new one.
  const auto answer = [this](const base::CancellationToken& token = {}) {
    return time.Finish(presence->SendPresenceAsync(PresenceStatus::InGame, {{"level", "7"}}, token));
  };
  EXPECT_TRUE(answer().IsSuccess());
  EXPECT_EQ(News().back(), "InGame");
  EXPECT_EQ(presence->DebugView()->LastSend()->Snapshot->Metadata.at("level"), "7");
  standIn->Next(ping, Fault::Refuse(StatusCode::Internal));
  EXPECT_EQ(answer().GetError(), PresenceError::RequestFailed);
  // The hint of 45 seconds comes from the successful ping before and survives the refused one.
  EXPECT_EQ(presence->NextPingHintSeconds(), 45);
  const base::CancellationSource givenUp;
  givenUp.Cancel();
  EXPECT_EQ(answer(givenUp.Token()).GetError(), PresenceError::Cancelled);

  presence->Dispose();
  // This client was not registered with the server client as SignIn does it, so it can't send. The
  // result must be an error with an explanation, not an exception.
  presence = PresenceService::Create({.client = std::make_shared<GrpcPresenceClient>(),
                                      .identityService = identity,
                                      .apiEvents = api,
                                      .settings = settings});
  EXPECT_EQ(answer().GetError(), PresenceError::NotReady);
  EXPECT_TRUE(answer().GetError().Message().starts_with("IPresenceClient is not initialized. "));
}

TEST_F(PresenceTest, ThrowingAnalyticsDoNotInterruptThePresence) {
  // Every report throws. The object must be set before SignIn, which hands it to the service in
  // place of the analytics of the server client.
  struct Broken : IPresenceAnalytics {
    void TransportReady(PresenceMode, PresenceTransport, int, int) override { throw std::runtime_error("no"); }
    void StreamDropped(PresenceDropReason, int, int) override { throw std::runtime_error("no"); }
    void StreamRecovered(int, int) override { throw std::runtime_error("no"); }
  };
  analytics = std::make_shared<Broken>();
  SignIn(PresenceMode::Stream);
  standInPresence.CutStreams();
  PassConnected(100);
  EXPECT_EQ(standInPresence.OpenStreams(), 1u);
  EXPECT_TRUE(log.Has("Presence analytics threw"));
}

TEST_F(PresenceTest, HeartbeatsReplaceABrokenStreamUntilItIsReconnected) {
  SignIn(PresenceMode::Stream);
  EXPECT_THAT(News(), ElementsAre("Online"));
  EXPECT_EQ(presence->DebugView()->Transport(), PresenceTransport::Stream);
  PassConnected(100);
  // The server asked after 30, 60 and 90 seconds, and the last entry is the answer. No ping is
  // sent as long as the stream works.
  EXPECT_EQ(standInPresence.Seen(user).back(), "pong");
  EXPECT_THAT(News(), IsEmpty());
  EXPECT_EQ(Asked(ping), 0u);

  // Three attempts to reconnect fail and the fourth succeeds, which gives the 4 attempts of the
  // last event. The outage is still reported as one drop, with an uptime of 100 seconds.
  standIn->Next(connect, Fault::Cut(), 3);
  standInPresence.CutStreams();
  time.Pass(0.1);
  EXPECT_THAT(News(), ElementsAre("gone", "Online"));  // a heartbeat follows immediately
  EXPECT_EQ(Asked(ping), 1u);
  PassConnected(60);
  EXPECT_EQ(standInPresence.OpenStreams(), 1u);
  // The number of pings is taken once the stream is back. It must stay the same for another
  // minute, which shows that the heartbeat of the outage has ended.
  const std::size_t pings = Asked(ping);
  EXPECT_EQ(News().back(), "Online");
  PassConnected(60);
  EXPECT_EQ(Asked(ping), pings);
  ASSERT_EQ(events.size(), 3u);
  EXPECT_EQ(events[1], R"(stream_dropped{"reason":"Error","uptime_s":100,"consecutive_failures":1})");
  EXPECT_THAT(events[2], testing::HasSubstr(R"("attempts":4)"));

  AppEvents::Pause.Raise(true);
  time.Pass(1);
  AppEvents::Pause.Raise(false);
  time.Pass(1);
  EXPECT_THAT(News(), ElementsAre("Offline", "Online"));
  time.Finish(api->TryLogoutAsync({.AllowOrphaningGuestAccount = true}, {}));
  // Offline arrives after the end of the stream, so it was not sent over it.
  EXPECT_THAT(News(), ElementsAre("gone", "Offline"));
  EXPECT_EQ(standInPresence.OpenStreams(), 0u);
}

TEST_F(PresenceTest, ADelayedOfflineUpdateIsNotSentAfterThePlayersReturn) {
  SignIn(PresenceMode::Stream);
  // Two failed attempts keep the stream closed for a while, so the status has to go out by ping.
  standIn->Next(connect, Fault::Cut(), 2);
  standInPresence.CutStreams();
  time.Pass(0.1);
  standIn->Next(ping, Fault::Slow(60));
  // The ping for these changes hangs for 60 seconds. The last change leaves the player away, so
  // the reopened stream starts while an old Offline may still be on its way.
  for (const bool isAway : {true, false, true}) AppEvents::Pause.Raise(isAway);
  time.Pass(10);
  ASSERT_EQ(standInPresence.OpenStreams(), 1u);
  AppEvents::Pause.Raise(false);
  // Together with the 10 seconds above this is longer than the 60 of the slow ping. A late Offline
  // would have arrived by now and would be the last entry.
  PassConnected(80);
  EXPECT_EQ(News().back(), "Online");
}

TEST_F(PresenceTest, ASignOutSendsOfflineDespiteAHangingPing) {
  SignIn(PresenceMode::Stream);
  // Nine failures keep the stream from coming back during the test, so Offline depends on the
  // pings, one of which hangs.
  standIn->Next(connect, Fault::Cut(), 9);
  standInPresence.CutStreams();
  time.Pass(0.1);
  standIn->Next(ping, Fault::Slow(60));
  // The sequence ends with the player present. An Offline at the end must therefore come from the
  // sign-out and not from a pause.
  for (const bool isAway : {true, false, true, false}) AppEvents::Pause.Raise(isAway);
  time.Pass(1);
  const std::size_t pings = Asked(ping);
  time.Finish(api->TryLogoutAsync({.AllowOrphaningGuestAccount = true}, {}));
  EXPECT_EQ(News().back(), "Offline");
  time.Pass(100);
  EXPECT_EQ(Asked(ping), pings + 1) << "after the sign-out, no further ping may be sent";
}

TEST_F(PresenceTest, ASignOutDoesNotWaitForTheHeartbeatInterval) {
  SignIn(PresenceMode::Heartbeat);
  // This wait ignores its token, so cancelling can't shorten it. The sign-out has to go on without
  // waiting for it to end.
  presence->DelayAsyncOverride = [](double seconds, const base::CancellationToken&) {
    return base::Delay(static_cast<std::int64_t>(seconds * 1000));
  };
  standIn->Next(ping, Fault::Slow(60));
  // The second ping falls due at about 20 seconds and hangs, so the sign-out meets a ping that is
  // under way.
  time.Pass(21);
  time.Finish(api->TryLogoutAsync({.AllowOrphaningGuestAccount = true}, {}));
  EXPECT_EQ(News().back(), "Offline");
}

TEST_F(PresenceTest, LeavingWhileTheStreamOpensSendsOffline) {
  // The pause falls into the opening of the stream, when the status to announce may already have
  // been chosen. The change must not get lost, so Offline has to be the last thing sent.
  standInPresence.opening = [] { AppEvents::Pause.Raise(true); };
  SignIn(PresenceMode::Stream);
  EXPECT_EQ(presence->DebugView()->Transport(), PresenceTransport::Stream);
  EXPECT_EQ(News().back(), "Offline");
}

TEST_F(PresenceTest, ARefusedStreamIsReplacedByHeartbeatsUntilTheNextSignIn) {
  standIn->Next(connect, Fault::Refuse(StatusCode::PermissionDenied));
  SignIn(PresenceMode::Stream);
  EXPECT_EQ(presence->DebugView()->Transport(), PresenceTransport::HeartbeatFallback);
  time.Pass(100);
  EXPECT_EQ(Asked(connect), 1u);
  // Six pings fit into 100 seconds, at 0, 20, 40, 60, 80 and 100. The single connect shows that a
  // refusal is final for this sign-in, while the sign-in below tries the stream again.
  EXPECT_EQ(Asked(ping), 6u);
  EXPECT_THAT(events, ElementsAre(testing::HasSubstr(R"("transport":"HeartbeatFallback")")));
  handler->Logout();
  Initialize();
  time.Pass(1);
  EXPECT_EQ(presence->DebugView()->Transport(), PresenceTransport::Stream);
}

TEST_F(PresenceTest, AStreamWithoutMessagesIsReopened) {
  standInPresence.isSilent = true;
  SignIn(PresenceMode::Stream);
  // Uses Pass and not PassConnected, because a question from the server would count as a message
  // and end the silence.
  time.Pass(14);
  EXPECT_EQ(Asked(connect), 2u);  // opened, and the presence was sent on it
  standInPresence.isSilent = false;
  time.Pass(8);
  EXPECT_EQ(Asked(connect), 5u);  // one more after the heartbeat
  EXPECT_TRUE(log.Has("No message from the presence server for 15s."));
  // The second stream did receive something, and a stream that has done so is allowed 65 seconds
  // of silence instead of 15.
  time.Pass(72);
  EXPECT_TRUE(log.Has("No message from the presence server for 65s."));
  ASSERT_EQ(events.size(), 4u);
  // The first event is the drop. A stream on which nothing has arrived is not reported as ready.
  EXPECT_EQ(events[0], R"(stream_dropped{"reason":"Watchdog","uptime_s":15,"consecutive_failures":1})");
}

TEST_F(PresenceTest, AServerThatEndsEachStreamIsReportedOnce) {
  SignIn(PresenceMode::Stream);
  for (int i = 0; i < 3; ++i) {
    // An end with OK is a normal close by the server. Three of them in a row produce one drop
    // event, next to the one for the ready transport, and no warning in the log.
    standInPresence.CutStreams({StatusCode::OK});
    time.Pass(5);
  }
  EXPECT_EQ(standInPresence.OpenStreams(), 1u);
  ASSERT_EQ(events.size(), 2u);
  EXPECT_EQ(events[1], R"(stream_dropped{"reason":"Closed","uptime_s":0,"consecutive_failures":1})");
  EXPECT_FALSE(log.Has("reconnecting"));
}

TEST_F(PresenceTest, FriendsAreUpdatedAndForgottenAtTheSignOut) {
  standInPresence.SetFriend("ben", 1);
  standInPresence.SetFriend("anna", 3);
  SignIn(PresenceMode::Stream);
  const auto& friends = presence->FriendsPresence();
  EXPECT_EQ(friends->Friends().at("anna").Status, PresenceStatus::InGame);
  std::vector<std::string> changes;
  friends->FriendsPresenceChanged().Add("test", [&](const FriendPresenceChanges& some) {
    // A change with a current value is noted with its status, as in "carl Online". A removed
    // friend has no current value and appears with the id alone.
    for (const auto& one : some)
      changes.push_back(one.UserId + (one.Current ? " " + base::NameOf(one.Current->Status) : ""));
  });
  standInPresence.SetFriend("anna", 3);  // no change
  standInPresence.SetFriend("carl", 1);
  time.Pass(1);
  EXPECT_THAT(changes, ElementsAre("carl Online"));
  standInPresence.CutStreams();
  time.Pass(0.1);
  // During the outage the list is kept but no longer counts as live. The snapshot of the next
  // stream brings the same friends, so no change is raised for it.
  EXPECT_FALSE(friends->IsLive());
  time.Pass(5);
  EXPECT_TRUE(friends->IsLive());
  EXPECT_EQ(changes.size(), 1u);
  standInPresence.CutStreams({StatusCode::Unimplemented, "no streams today"});
  time.Pass(0.1);
  EXPECT_EQ(presence->DebugView()->Transport(), PresenceTransport::HeartbeatFallback);
  EXPECT_FALSE(friends->IsLive());
  time.Finish(api->TryLogoutAsync({.AllowOrphaningGuestAccount = true}, {}));
  time.Pass(1);
  // The fallback to heartbeats left the friends in place. The sign-out removes them, in the order
  // of their ids.
  EXPECT_THAT(changes, ElementsAre("carl Online", "anna", "ben", "carl"));
}

TEST_F(PresenceTest, FriendsAreKeptOnlyIfTheSamePlayerSignsInAgain) {
  standInPresence.SetFriend("ben", 1);
  SignIn(PresenceMode::Stream);
  const auto& friends = presence->FriendsPresence();
  std::vector<std::string> changes;
  friends->FriendsPresenceChanged().Add("test", [&](const FriendPresenceChanges& some) {
    for (const auto& one : some) changes.push_back((one.Current ? "+" : "-") + one.UserId);
  });
  // One failed attempt leaves a gap in which the list can be seen while no stream is open.
  standIn->Next(connect, Fault::Cut());
  api->OnAuthenticationCompleted().Raise(user, true);
  time.Pass(0.1);
  EXPECT_FALSE(friends->IsLive());
  EXPECT_EQ(friends->Friends().count("ben"), 1u);
  time.Pass(5);
  EXPECT_TRUE(friends->IsLive());
  EXPECT_THAT(changes, IsEmpty());
  api->OnAuthenticationCompleted().Raise("somebody else", false);
  time.Pass(0.1);
  // For another player the old list is emptied first and then filled from the new snapshot, so ben
  // is removed and added even though the server reports the same friend.
  EXPECT_THAT(changes, ElementsAre("-ben", "+ben"));
  EXPECT_EQ(standInPresence.OpenStreams(), 1u);
}

TEST_F(PresenceTest, ASignInInTheBackgroundBecomesOnlineAfterThePause) {
  for (const PresenceMode mode : {PresenceMode::Heartbeat, PresenceMode::Stream}) {
    // The service is created after this event and can't have received it. It must still find out
    // that the app is in the background and start with Offline.
    AppEvents::Pause.Raise(true);
    SignIn(mode);
    EXPECT_THAT(News(), ElementsAre("Offline"));
    AppEvents::Pause.Raise(false);
    time.Pass(0.1);
    EXPECT_THAT(News(), ElementsAre("Online"));
    time.WaitFor(presence->ShutdownAsync());
    // Discards what the shutdown sent, so that the next round begins with an empty list before the
    // device is launched again.
    News();
    Launch();
  }
}

TEST_F(PresenceTest, QuickPausesCauseTwoUpdatesAtMost) {
  SignIn(PresenceMode::Stream);
  for (int i = 0; i < 20; ++i) {
    // Even steps pause and odd ones resume, two per second for 10 seconds. The last step, 19, is a
    // return, so Online must win in the end.
    AppEvents::Pause.Raise(i % 2 == 0);
    time.Pass(0.5);
  }
  News();
  time.Pass(32);
  EXPECT_LE(News().size(), 2u);
  EXPECT_EQ(standInPresence.Seen(user).back(), "Online");
  AppEvents::Pause.Raise(true);
  // After a quiet time the limit no longer delays anything, and both changes arrive at once.
  time.Pass(30);
  AppEvents::Pause.Raise(false);
  time.Pass(0.1);
  EXPECT_THAT(News(), ElementsAre("Offline", "Online"));
}

TEST_F(PresenceTest, APlannedReconnectIsNotReportedAndNotRepeatedSoon) {
  standInPresence.SetFriend("ben", 1);
  SignIn(PresenceMode::Stream);
  const auto& view = presence->FriendsDebugView();
  view->RequestReconnect();
  time.Pass(0.1);
  EXPECT_THAT(News(), ElementsAre("Online", "gone", "Online"));
  EXPECT_TRUE(view->IsStreamConnected() && presence->FriendsPresence()->IsLive());
  // One snapshot for each of the two connections.
  EXPECT_EQ(view->Counted().snapshots, 2);
  EXPECT_EQ(view->Counted().lastMessage->Description, "Snapshot (1 friends)");
  view->RequestReconnect();
  // The two requests are merged into one reconnect, which waits until about 30 seconds after the
  // previous one. Nothing happens up to 29.1 seconds, and it is done by 31.1.
  view->RequestReconnect();
  time.Pass(29);
  EXPECT_THAT(News(), IsEmpty());
  time.Pass(2);
  EXPECT_THAT(News(), ElementsAre("gone", "Online"));
  EXPECT_EQ(Asked(ping), 0u);
  EXPECT_EQ(events.size(), 1u);  // the transport is ready
  EXPECT_FALSE(log.Has("reconnecting"));
}

TEST_F(PresenceTest, TheDebugViewShowsAConflictWithASecondInstallation) {
  standInPresence.hasConflict = true;
  for (const PresenceMode mode : {PresenceMode::Heartbeat, PresenceMode::Stream}) {
    SignIn(mode);
    const auto last = presence->DebugView()->LastSend();
    ASSERT_TRUE(last && last->MutexStatus);
    EXPECT_EQ(*last->MutexStatus, PresenceInstallationMutexStatus::Conflict);
    // The conflict is shown in the view but doesn't change the status that is sent.
    EXPECT_EQ(last->Snapshot->Status, PresenceStatus::Online);
    time.WaitFor(presence->ShutdownAsync());
    Launch();
  }
}

TEST_F(PresenceTest, ADisposedServiceSendsNothing) {
  SignIn(PresenceMode::Heartbeat);
  presence->Dispose();
  handler->Logout();
  Initialize();
  AppEvents::Pause.Raise(true);
  time.Pass(60);
  // The one ping is that of the sign-in. Unlike ShutdownAsync, Dispose sends no Offline, and later
  // sign-ins and pauses have no effect.
  EXPECT_EQ(Asked(ping), 1u);
}

TEST_F(PresenceTest, ShutdownReleasesTheServiceAndItsStream) {
  SignIn(PresenceMode::Stream);
  standInPresence.CutStreams();
  time.Pass(10);
  const std::weak_ptr<PresenceService> service = presence;
  // The exchange leaves the fixture without a service, and the temporary pointer keeps it alive
  // just until the shutdown is done. The weak pointer then tells whether anything else still holds
  // it.
  time.WaitFor(std::exchange(presence, nullptr)->ShutdownAsync());
  time.Pass(60);
  EXPECT_TRUE(service.expired());
  EXPECT_EQ(standInPresence.OpenStreams(), 0u);
  EXPECT_EQ(standInPresence.Seen(user).end()[-2], "Offline");  // before the end of the stream
}

TEST_F(PresenceTest, AClientWithoutStreamsSendsHeartbeats) {
  // Implements the pings and no stream. SignIn takes a GrpcPresenceClient, so the test creates the
  // services itself.
  struct PingsOnly : IPresenceClient {
    bool IsReady() const override { return true; }
    base::FreeTask<PresencePingResult> PresencePingAsync(PresenceSnapshot, std::string,
                                                         base::CancellationToken) override {
      ++pings;
      co_return {};
    }
    int pings = 0;
  };
  const auto client = std::make_shared<PingsOnly>();
  settings->presenceMode = PresenceMode::Stream;
  api = std::make_shared<NakamaApiService>(Needs());
  // With the automatic presence switched off a sign-in sends no ping and reports no event. The
  // single event below belongs to the second round, and its transport is Heartbeat and not
  // HeartbeatFallback, since no stream was refused.
  for (const bool isOn : {false, true}) {
    settings->enableAutoPresence = isOn;
    presence = PresenceService::Create(
        {.client = client, .identityService = identity, .apiEvents = api, .settings = settings});
    api->OnAuthenticationCompleted().Raise("anna", false);
    time.Pass(39);
    EXPECT_EQ(client->pings, isOn ? 2 : 0);
  }
  EXPECT_TRUE(log.Has("Presence mode is Stream but the presence client can't open the stream; using the heartbeat."));
  EXPECT_THAT(events, ElementsAre(testing::HasSubstr(R"("configured_mode":"Stream","transport":"Heartbeat")")));
}

TEST_F(PresenceTest, MissingArgumentsAreNamed) {
  PresenceService::Needs needs;
  // Sees needs by reference, so every argument filled in below moves the error on to the next
  // missing one. An empty result means that the service could be created.
  const auto missing = [&]() -> std::string {
    try {
      PresenceService::Create(needs);
    } catch (const base::ArgumentNullError& error) {
      return error.parameter;
    }
    return "";
  };
  EXPECT_EQ(missing(), "client");
  needs.client = std::make_shared<GrpcPresenceClient>();
  EXPECT_EQ(missing(), "identityService");
  needs.identityService = identity;
  EXPECT_EQ(missing(), "apiEvents");
  needs.apiEvents = std::make_shared<NakamaApiService>(Needs());
  EXPECT_EQ(missing(), "settings");
  needs.settings = settings;
  EXPECT_EQ(missing(), "");  // even without a life cycle

  // The missing snapshot is reported through the returned task. An exception from the call itself
  // would end the test here.
  const base::SharedTask<PresencePingResult> empty = needs.client->PresencePingAsync(nullptr, "phone");
  const auto* refusal = base::As<base::ArgumentNullError>(empty.Failure());
  EXPECT_EQ(refusal ? refusal->parameter : "", "presence");
}

TEST_F(PresenceTest, ChangesOfFriendsAreRaisedInOrderDespiteAThrowingHandler) {
  const auto friends = std::make_shared<FriendsPresenceService>(std::make_shared<FriendsPresenceStore>());
  std::vector<std::string> told;
  friends->FriendsPresenceChanged().Add("bad", [&](const FriendPresenceChanges& changes) {
    // Resetting from within a handler causes a new change while the present one is still being
    // told. The other handler must hear of the addition first and of the removal afterwards.
    if (changes.front().UserId == "anna" && changes.front().Current) friends->Reset();
    throw std::runtime_error("no");
  });
  friends->FriendsPresenceChanged().Add("good", [&](const FriendPresenceChanges& changes) {
    for (const auto& one : changes) told.push_back((one.Current ? "+" : "-") + one.UserId);
  });
  // The snapshot comes from another thread, so its changes wait until time passes on the test's
  // thread. The 0 is the generation of the connection, and the Reset below makes it outdated, so
  // the delta with 0 is dropped and not counted.
  std::thread([&] { friends->OnSnapshot({{"ben", {}}, {"Zoe", {}}}, 0); }).join();
  friends->Reset();
  friends->OnDelta({{"late", {}}}, 0);  // from an earlier connection
  EXPECT_THAT(told, IsEmpty());
  time.Pass(0.1);
  // Capital letters sort before small ones, so Zoe comes before ben. The bad handler threw once
  // for the snapshot and once for the reset, and the good one was still told both.
  EXPECT_THAT(told, ElementsAre("+Zoe", "+ben", "-Zoe", "-ben"));
  EXPECT_EQ(friends->Counted().handlerFailures, 2);
  EXPECT_EQ(friends->Counted().deltas, 0);
  EXPECT_TRUE(log.Has("A friends presence handler threw: no"));

  // Changes on the game's thread are raised at once, but never before earlier ones.
  told.clear();
  friends->OnSnapshot({{"anna", {}}}, friends->Generation());
  EXPECT_THAT(told, ElementsAre("+anna"));
  time.Pass(0.1);
  EXPECT_THAT(told, ElementsAre("+anna", "-anna"));
}
}  // namespace
