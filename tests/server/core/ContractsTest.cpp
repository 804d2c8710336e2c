// Data that the server client reads and writes without a connection.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/Errors.h"
#include "base/Log.h"
#include "sdk/core/Crypto.h"
#include "sdk/core/PlatformUtils.h"
#include "sdk/identity/JwtTokenExpiry.h"
#include "server/auth/GrpcNakamaApiClient.h"
#include "server/core/NakamaInitEventArgs.h"
#include "server/core/NakamaModuleApi.h"
#include "server/core/calls/NetworkFailure.h"
#include "server/core/clients/QdParams.h"
#include "server/core/session/AccountConflict.h"
#include "server/core/session/NakamaLoginType.h"
#include "server/core/session/PlatformAccount.h"
#include "server/core/settings/NakamaServerHosts.h"
#include "server/core/tracking/NakamaAnalyticsTracker.h"
#include "server/core/tracking/NakamaTrackerRegistry.h"
#include "server/core/tracking/SecretLogFormat.h"
#include "server/core/tracking/TrackerRegistryBase.h"
#include "server/core/updates/UpdateCheck.h"

using namespace server;
using testing::ElementsAre;

namespace {

// Builds the three parts of a token around the payload. The padding is removed, as tokens are
// written without it. The first and last parts are mere fillers, so the cases depend on the
// payload alone.
std::string TokenWith(const std::string& payload) {
  std::string text = sdk::Crypto::ToBase64(payload);
  std::erase(text, '=');
  return "h." + text + ".s";
}

TEST(Token, ClaimsAreReadFromValidTokensOnly) {
  struct Case {
    std::string token;
    bool isToken;
    std::optional<std::int64_t> expiry;
    std::string user;
  };
  // An expiry counts only if it is a JSON integer: 900.0 and "900" leave the token readable but
  // without one. A user id must be a string that is not blank. No token at all are a payload that
  // is a list or invalid UTF-8, a wrong number of parts, an empty part, and five characters of
  // base64, a length that no data can have.
  const Case cases[] = {
      {TokenWith(R"({"exp":900,"uid":"7"})"), true, 900, "7"},
      {TokenWith(R"({"exp":900.0,"uid":"77"})"), true, {}, "77"},
      {TokenWith(R"({"exp":"900","uid":7})"), true, {}, ""},
      {TokenWith(R"({"uid":"   "})"), true, {}, ""},
      {TokenWith(R"([1,2])"), false, {}, ""},
      {TokenWith("{\"uid\":\"\xff\"}"), false, {}, ""},
      {"a.b", false, {}, ""},
      {"a..c", false, {}, ""},
      {"a.b.c.d", false, {}, ""},
      {"a.bbbbb.c", false, {}, ""},
      {"", false, {}, ""},
  };
  for (const Case& one : cases) {
    const auto claims = sdk::JwtTokenExpiry::TryGetClaims(one.token);
    ASSERT_EQ(claims.has_value(), one.isToken) << one.token;
    if (!claims) continue;
    EXPECT_EQ(claims->ExpirationUnixTimeSeconds, one.expiry) << one.token;
    EXPECT_EQ(claims->UserId, one.user) << one.token;
  }
  const sdk::JwtClaims claims{.ExpirationUnixTimeSeconds = 900};
  const base::Date now = base::Date::FromUnixSeconds(890);
  // The token has 10 seconds left. A margin of 9.2 is taken as 10 whole seconds, and 890 + 10
  // reaches 900; a margin of 9 gives 899, which does not.
  EXPECT_TRUE(sdk::JwtTokenExpiry::IsExpired(claims, now, 9.2));
  EXPECT_FALSE(sdk::JwtTokenExpiry::IsExpired(claims, now, 9));
  // Without a known expiry a token counts as expired, even with no margin.
  EXPECT_TRUE(sdk::JwtTokenExpiry::IsExpired({}, now, 0));
  EXPECT_THROW(sdk::JwtTokenExpiry::IsExpired(claims, now, -1), base::ArgumentRangeError);
}

TEST(LoginTypes, HaveStableNames) {
  for (int i = 0; i < 8; ++i) {
    const auto type = static_cast<NakamaLoginType>(i);
    // Fails if a name is missing from the parser or if two types share one.
    EXPECT_EQ(NakamaLoginTypeNames::TryParse(NakamaLoginTypeNames::ToName(type)), type);
  }
  // This name is understood as well, but only in this spelling: the case of the letters matters.
  EXPECT_EQ(NakamaLoginTypeNames::TryParse("Google"), NakamaLoginType::GooglePlayGames);
  EXPECT_EQ(NakamaLoginTypeNames::TryParse("google"), std::nullopt);
  // A value without a name is written as its number, so logging it does not fail.
  EXPECT_EQ(NakamaLoginTypeNames::ToName(static_cast<NakamaLoginType>(9)), "9");
}

TEST(Platforms, AreRecognizedByAllNamesOfThisDevice) {
  for (const std::string& name : {sdk::PlatformUtils::Platform(), sdk::PlatformUtils::PlatformString()}) {
    EXPECT_EQ(MobilePlatformExtensions::FromRuntimePlatform(name), MobilePlatform::Android);
  }
  // An unknown platform throws and is not taken for a default one.
  EXPECT_THROW(MobilePlatformExtensions::FromRuntimePlatform("Linux"), base::ArgumentRangeError);
}

TEST(InitResult, HasAMessageAndAHintForEachResult) {
  const auto environment = NakamaEnvironment::Production;
  // None of the texts given here holds more than a space, so the message falls back to the one for
  // ConnectionFailed. The last argument is the error code that selects the hint.
  const NakamaInitEventArgs offline(NakamaInitResult::ConnectionFailed, environment, "", " ", "", "NetworkUnavailable");
  EXPECT_EQ(offline.ErrorMessage, "Failed to connect to the Nakama server.");
  EXPECT_THAT(offline.ActionHint(), testing::StartsWith("The server could not be reached"));
  // Codes are recognized by name. A number in text form becomes Other, even though the enum has
  // numbers underneath.
  EXPECT_EQ(NakamaInitActionHints::Parse("3"), NakamaInitErrorCode::Other);
  EXPECT_EQ(NakamaInitEventArgs(NakamaInitResult::SignedOut).ActionHint(), "");
}

TEST(Secrets, AreLoggedAsLengthAndFingerprint) {
  // Null and empty are told apart in the log, since neither reveals a secret.
  EXPECT_EQ(SecretLogFormat::Describe({}), "<null>");
  EXPECT_EQ(SecretLogFormat::Describe(""), "<empty>");
  // The fingerprint is the first 8 hexadecimal digits of the SHA-256 hash, so equal secrets can be
  // matched in a log without being shown.
  EXPECT_EQ(SecretLogFormat::Describe("abc"), "len=3 sha8=ba7816bf");
  // The length is counted in UTF-16 units: this character takes 2 of them, but 4 bytes in UTF-8.
  EXPECT_EQ(SecretLogFormat::Describe("😀"), "len=2 sha8=" + SecretLogFormat::ComputeFingerprint("😀"));
}

TEST(Hosts, AreDerivedFromTheServerName) {
  NakamaSettingsAsset settings;
  settings.serverName = "tower";
  settings.customEnvironments = {{.name = "QA", .serverKey = "k", .key = "-qa"}};
  // Fills in the hosts from the server name. The key of a custom environment is appended to the
  // name, so "tower" and "-qa" give the host for "tower-qa".
  settings.ApplyServerConfig();
  EXPECT_TRUE(settings.ServerConfigMigrationNotes.empty());
  EXPECT_EQ(settings.prodServer.host, NakamaServerHosts::ProductionHostFor("tower"));
  EXPECT_EQ(settings.devServer.host, NakamaServerHosts::DevelopmentHostFor("tower"));
  EXPECT_EQ(settings.customEnvironments[0].host, NakamaServerHosts::DevelopmentHostFor("tower-qa"));
  settings.activeCustomEnvironmentName = "QA";
  EXPECT_EQ(settings.EnvironmentDefinition().host, settings.customEnvironments[0].host);
  // A custom environment without a server key cannot be used, so the development server takes its
  // place although the name is still selected.
  settings.customEnvironments[0].serverKey.clear();
  EXPECT_EQ(settings.EnvironmentDefinition().host, settings.devServer.host);

  const std::string host = settings.devServer.host;
  EXPECT_THAT(NakamaServerHosts::GameTimeEndpointFor(host), testing::EndsWith("/v2/server_time"));
  EXPECT_EQ(NakamaServerHosts::TryParse("HTTPS://" + host.substr(8, host.size() - 12) + "/")->label, "tower");
  // A local address, a foreign domain and an empty text are no derived hosts, so they give no
  // result instead of a wrong label.
  for (const char* other : {"http://127.0.0.1:7350", "https://grpc.tower.elsewhere.example:443", ""}) {
    EXPECT_FALSE(NakamaServerHosts::TryParse(other)) << other;
  }
}

TEST(Hosts, SettingsOfEarlierBuildsKeepTheirServers) {
  NakamaSettingsAsset old;
  // These settings have hosts but no server name. A host that does not follow the naming scheme
  // has to survive unchanged.
  old.prodServer.host = "https://api.elsewhere.example:443";
  old.customEnvironments = {{.name = "A", .host = NakamaServerHosts::DevelopmentHostFor("tower-a"), .serverKey = "k"},
                            {.name = "B", .host = NakamaServerHosts::DevelopmentHostFor("tower-b"), .serverKey = "k"}};
  old.ApplyServerConfig();
  EXPECT_EQ(old.ServerConfigMigrationNotes.size(), 1u);
  EXPECT_EQ(old.prodServer.host, "https://api.elsewhere.example:443");
  // The labels tower-a and tower-b share the start "tower-", which becomes the prefix. What is
  // left of each, a and b, becomes its key, so prefix and key together still lead to the same
  // host.
  EXPECT_EQ(old.customEnvironmentPrefix, "tower-");
  EXPECT_EQ(old.customEnvironments[1].key, "b");
  EXPECT_EQ(old.customEnvironments[1].host, NakamaServerHosts::DevelopmentHostFor("tower-b"));
}

TEST(ApiClient, FailsItsTaskForAnEmptyArgument) {
  const auto client = std::make_shared<GrpcNakamaApiClient>();
  // The tasks have different result types, so they are stored in a form that hides the type. Each
  // call has one empty argument that must be named in the error; the others are filled in where an
  // empty one could be reported first.
  const std::pair<base::AnySharedTask, const char*> calls[] = {
      {client->SessionRefreshAsync("", {}), "Refresh token cannot be null or empty"},
      {client->AuthenticateDeviceWithPreferredIdAsync("", "1", "2", {}), "Device ID cannot be null or empty"},
      {client->AuthenticateEmailAsync("a@b.example", "", {}), "Password cannot be null or empty"},
      {client->AuthenticateEmailVerifyCodeAsync("", "1", {}), "Email cannot be null or empty"},
      {client->AuthenticateGoogleWithCodeAsync("", {}), "Code cannot be null or empty"},
  };
  for (const auto& [call, message] : calls) {
    // The failure is read without waiting. The arguments are therefore checked before anything is
    // sent, and the error is in the task instead of being thrown at the caller.
    EXPECT_TRUE(base::As<base::ArgumentError>(call.Failure())) << message;
    EXPECT_EQ(base::MessageOf(call.Failure()), message);
  }
}

TEST(AccountConflicts, APreviewThatCannotBeginFailsItsTask) {
  // Runs a preview with the given hook and returns the message of its failure. The failure must be
  // there at once, as nothing waits for the task.
  const auto preview = [](AccountConflict::Preview hook) {
    AccountConflict conflict;
    conflict.PreviewIncomingHook = std::move(hook);
    return base::MessageOf(conflict.PreviewIncomingAsync().Failure());
  };
  using Preview = base::SharedTask<AccountConflictIncomingPreview>;
  EXPECT_THAT(preview(nullptr), testing::StartsWith("PreviewIncomingAsync is not available"));
  // An exception thrown by the hook itself ends up in the task with its own message, so callers
  // need to handle only one way of failing.
  EXPECT_EQ(preview([](const auto&) -> Preview { throw base::IoError("no disk"); }), "no disk");
  // A hook may also return an empty task object. That has to become a failure, because nobody
  // could ever await it.
  EXPECT_EQ(preview([](const auto&) { return Preview(); }), "The callback returned no task.");
}

TEST(Failures, AreLoggedAccordingToTheirKind) {
  using Outcome = NetworkFailureLog::Outcome;
  const auto error = [](auto one) { return std::make_exception_ptr(std::move(one)); };
  const auto slow = error(base::SocketError("no answer", 10060)), unreachable = error(base::SocketError("away", 10051));
  const auto unknown = error(base::Error("Failed to lookup x"));
  // The kind is looked for in the causes too: code 10051 below an HttpError means offline, and an
  // RpcError 14 below an IoError is transient. Some signs count only in context. "os error 113"
  // needs the words about connecting, RpcError 13 needs "Timed out", and the socket error 10060
  // counts below an HttpError but not alone.
  const struct {
    std::exception_ptr error;
    Outcome outcome;
    // Null leaves the recovery out of the line. An empty text does not, which gives the bare "; :"
    // of the second case.
    const char* recovery = nullptr;
    const char* line = "";
  } cases[] = {
      {error(base::HttpError("a", unreachable)), Outcome::Offline, "later",
       "Info: Sync: failed (device offline); later: a"},
      {error(base::Error("b", unknown)), Outcome::Offline, "", "Info: Sync: failed (device offline); : b"},
      {error(base::Error("client error (Connect): os error 113")), Outcome::Offline},
      {error(base::HttpError("c", slow)), Outcome::Transient, nullptr,
       "Warning: Sync: failed (transient network failure): c"},
      {error(base::RpcError(2, "d")), Outcome::Transient},
      {error(base::RpcError(13, "Timed out")), Outcome::Transient},
      {error(base::RpcError(13, "e")), Outcome::NotNetwork},
      {error(base::Error("os error 113")), Outcome::NotNetwork},
      {error(base::SocketError("f", 11003)), Outcome::NotNetwork},
      {slow, Outcome::NotNetwork},
      {error(base::IoError("the disk is full")), Outcome::NotNetwork},
      {error(base::IoError("not written", error(base::RpcError(14, "gone")))), Outcome::Transient},
      {nullptr, Outcome::NotNetwork},
  };
  const sdk::LogCategory category("Sync");
  for (const auto& one : cases) {
    const base::LogCapture log;
    EXPECT_EQ(NetworkFailureLog::TryLog(category, one.error, "failed", one.recovery), one.outcome)
        << base::Describe(one.error);
    // An error that is not a network failure writes nothing, so the caller knows from the result
    // that it still has to log it.
    EXPECT_EQ(log.text.empty(), one.outcome == Outcome::NotNetwork);
    EXPECT_TRUE(log.Has(one.line)) << log.text;
  }
}

TEST(QdParams, ReadKnownKeysAndKeepTheOthersAsCustomParams) {
  const base::LogCapture log;
  // Spaces around a number are ignored, so " 12 " is read as 12. "many" is no number: it is
  // reported, and the pair is kept as a custom param so that the text is not lost. The key
  // adjust_ad_id is not a known one and goes the same way, without its value being checked.
  const QdParams params = QdParamsFactory::Build({{"app_open_count", " 12 "},
                                                  {"games_count", "many"},
                                                  {"user_id", "analytics"},
                                                  {"adjust_ad_id", "wrong key"},
                                                  {"level", "40"}},
                                                 "7");
  EXPECT_EQ(params.AppOpenCount, 12);
  EXPECT_EQ(params.UserId, "analytics");
  EXPECT_EQ(params.Level, "40");
  EXPECT_THAT(params.CustomParams, testing::UnorderedElementsAre(testing::Pair("games_count", "many"),
                                                                 testing::Pair("adjust_ad_id", "wrong key")));
  EXPECT_TRUE(log.Has("Missing value for key games_count or not an int"));
  // A key that is absent altogether is no reason for a warning.
  EXPECT_FALSE(log.Has("win_rate"));
}

TEST(Events, AreQueuedInOrderUntilTheGameSetsASender) {
  // The tracker's state is static, so whatever other tests left behind has to go first.
  NakamaAnalyticsTracker::ResetForDomain();
  const base::LogCapture log;
  for (int i = 0; i < 130; ++i) NakamaAnalyticsTracker::Send("e" + std::to_string(i));
  // A name of 65 characters is too long and is dropped. The last event seen below is still e129.
  NakamaAnalyticsTracker::Send(std::string(65, 'x'));
  NakamaAnalyticsTracker::SetGamingId("1");
  NakamaAnalyticsTracker::SetGamingId("2");
  // Makes this thread the main thread, so that setting the sender delivers the queue right here.
  base::MainThread::Adopt();
  std::vector<std::string> seen;
  NakamaAnalyticsTracker::SetSender([&](const std::string& name, const auto&, const auto&) { seen.push_back(name); },
                                    [&](const std::string& id) { seen.push_back("id " + id); });
  // One id and 128 events. The queue holds 128, so of the 130 sent the two oldest, e0 and e1, were
  // dropped. The id is kept apart: only the latest one is delivered, and ahead of the events,
  // which belong to it.
  ASSERT_EQ(seen.size(), 129u);
  EXPECT_EQ(seen[0], "id 2");
  EXPECT_EQ(seen[1], "e2");
  EXPECT_EQ(seen.back(), "e129");
  base::MainThread::Abandon();
  // With a sender set and no main thread known, the event is passed on directly and not queued.
  NakamaAnalyticsTracker::Send("without a main thread");
  EXPECT_EQ(seen.back(), "without a main thread");
  // The sender holds a reference to the local list, so it must be removed before the test returns.
  NakamaAnalyticsTracker::ResetForDomain();
}

TEST(Events, HaveSanitizedNamesAndShortenedTexts) {
  // Names become letters, digits and underscores, and one that starts with a digit gets "p_" in
  // front. "a b" and "a-b" both become a_b, so the second is renamed a_b_2. In the second list a_b
  // is already taken and its 9 is dropped. Nested properties are written as JSON text.
  const sdk::Properties properties = KelEventContext::Build({{"1st place", 1}, {"a b", 2}, {"a-b", 3}},
                                                            {{"a_b", 9}, {"c", sdk::Properties{{"d", 4}}}});
  std::vector<std::string> names;
  // Joins name and value: "a_b_23" is the name a_b_2 with the value 3.
  for (const auto& [name, value] : properties) names.push_back(name + value.ToJson());
  EXPECT_THAT(names, ElementsAre("p_1st_place1", "a_b2", "a_b_23", R"(c"{\"d\":4}")"));
  // Letters of any script stay. The dash and the emoji become one underscore each, though the
  // emoji takes two UTF-16 units.
  EXPECT_EQ(KelEventContext::SanitizeKey("é–😀日"), "é__日");
  // The limit is 200 units including the ending, which has 12, so 188 of the text remain.
  EXPECT_EQ(KelEventContext::Truncate(std::string(201, 'x')), std::string(188, 'x') + "…[truncated]");
  // Here the cut after 188 units would fall in the middle of the emoji, which takes units 188 and
  // 189. It is left out whole, and 187 remain.
  EXPECT_EQ(KelEventContext::Truncate(std::string(187, 'x') + "😀" + std::string(12, 'x')),
            std::string(187, 'x') + "…[truncated]");
}

TEST(Events, ContainTheReasonOfAFailedLinkIfItIsKnown) {
  std::vector<std::string> seen;
  NakamaAnalyticsTracker::SetSender([&](const std::string& name, const sdk::Properties& context,
                                        const auto&) { seen.push_back(name + context.ToJson()); },
                                    [](const auto&) {});
  NakamaKelEventTracker tracker;
  // Without details the event still has all its fields, with "Unknown" as the reason, so every
  // failed link has the same shape.
  tracker.TrackAccountLinkFailed(NakamaLoginType::EmailCode);
  tracker.TrackAccountLinkFailed(NakamaLoginType::EmailCode, {.Reason = "Server", .ErrorCode = "3", .Message = "no"});
  // Removes the sender, which refers to the local list. The events have already arrived by then.
  NakamaAnalyticsTracker::ResetForDomain();
  EXPECT_THAT(
      seen,
      ElementsAre(
          R"(qb_account_link_failed{"auth_type":"EmailCode","reason":"Unknown","error_code":"","error_message":""})",
          R"(qb_account_link_failed{"auth_type":"EmailCode","reason":"Server","error_code":"3","error_message":"no"})"));
}

TEST(Trackers, AThrowingTrackerDoesNotStopOthers) {
  // Counts before it throws, so a broken tracker is known to have been called.
  struct Tracker : INakamaEventTracker {
    void TrackAuthStarted(NakamaLoginType, bool) override {
      ++heard;
      if (isBroken) throw base::IoError("no disk");
    }
    int heard = 0;
    bool isBroken = false;
  };
  // Gives access to the dispatching of the base class and collects its warnings instead of logging
  // them. The list is mutable because LogWarning is const.
  struct Registry : TrackerRegistryBase<Tracker, ITrackerRegistry<Tracker>> {
    void LogWarning(const std::string& message) const override { warnings.push_back(message); }
    void Tell() const {
      Dispatch([](Tracker& one) { one.TrackAuthStarted({}, true); }, "TrackAuthStarted");
    }
    mutable std::vector<std::string> warnings;
  };
  const auto broken = std::make_shared<Tracker>(), other = std::make_shared<Tracker>();
  broken->isBroken = true;
  const base::LogCapture log;
  NakamaTrackerRegistry ofAccounts;
  Registry ofFeature;
  // The broken tracker comes first, so an exception that got out would keep the others from being
  // told. The other one is registered twice, which the two registries treat differently.
  for (const auto& one : {broken, other, other}) {
    ofAccounts.Register(one);
    ofFeature.Register(one);
  }
  ofAccounts.NotifyAuthStarted({}, true);
  EXPECT_EQ(other->heard, 2);  // once for each registration
  EXPECT_TRUE(log.Has("NakamaEventTracker failed on TrackAuthStarted"));
  ofFeature.Tell();
  EXPECT_EQ(other->heard, 3);  // only once
  EXPECT_THAT(ofFeature.warnings, ElementsAre(testing::HasSubstr("already registered; ignoring duplicate."),
                                              testing::AllOf(testing::HasSubstr(" failed on TrackAuthStarted: "),
                                                             testing::HasSubstr("no disk"))));

  struct Strict : Registry {
    // If the decision whether to catch fails itself, the tracker's own IoError must come out, not
    // the InvalidOperation thrown here, which would hide the cause.
    bool ShouldCatch(const std::exception_ptr&) const override { throw base::InvalidOperation("cannot tell"); }
  } strict;
  strict.Register(broken);
  EXPECT_THROW(strict.Tell(), base::IoError);
}

TEST(Modules, NameTheReasonWhyTheirServiceIsMissing) {
  // A type of its own for this test, so no other code can have registered a service for it.
  struct Service {
    virtual void Serve() = 0;
  };
  // Gives the message of the failure, or an empty text if Get succeeds, which none of the checks
  // below accepts.
  const auto why = [] {
    try {
      NakamaModuleApi::Get<Service>("Quiz");
    } catch (const base::InvalidOperation& error) {
      return std::string(error.what());
    }
    return std::string();
  };
  EXPECT_THAT(why(), testing::StartsWith("QuizModule.Api is not available yet: QuizModule.Initialize has not run."));
  NakamaModuleApi::MarkUnavailable<Service>("it is off");
  // The latest reason replaces the earlier one.
  NakamaModuleApi::MarkUnavailable<Service>("it is Sunday");
  EXPECT_EQ(why(),
            "QuizModule.Api is not available: it is Sunday. Use QuizModule.TryGetApi where the module may be off.");
  NakamaModuleApi::MarkUnavailable<Service>("");
  EXPECT_THAT(why(), testing::StartsWith("QuizModule.Api is not available: "));  // the module has run
  // Clearing brings back the first message, as if the module had not run.
  NakamaModuleApi::ClearUnavailable<Service>();
  EXPECT_THAT(why(), testing::HasSubstr("has not run"));
}

TEST(Extensions, TheLastRegistrationWinsAndAnotherClassIsLogged) {
  struct Keep : IPlatformAccountChangeResolver {
    base::SharedTask<PlatformAccountChangeDecision> ResolveAsync(PlatformAccountCheck,
                                                                 base::CancellationToken) override {
      co_return PlatformAccountChangeDecision::KeepCurrentAccount;
    }
  };
  // Behaves like Keep and differs only in its class, which is what decides whether a replacement
  // is logged.
  struct Defer : Keep {};
  using Registry = PlatformAccountChangeResolverRegistry;
  const base::LogCapture log;
  const auto latest = std::make_shared<Keep>();
  Registry::Register(std::make_shared<Keep>());
  Registry::Register(latest);
  // Null is ignored and does not remove the resolver, which the next check confirms. Clear exists
  // for that.
  Registry::Register(nullptr);
  EXPECT_EQ(Registry::Registered(), latest);
  // Replacing a resolver by another of the same class is silent.
  EXPECT_EQ(log.text, "");
  Registry::Register(std::make_shared<Defer>());
  EXPECT_TRUE(log.Has("Replacing previously registered IPlatformAccountChangeResolver '"));
  // The registry is static, so the resolver would otherwise stay for the tests that follow.
  Registry::Clear();
}

}  // namespace
