// All ways to sign in and to link, including those of the game.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <thread>

#include "base/Letters.h"
#include "base/Time.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "server/auth/DeviceNakamaAuthenticator.h"
#include "server/auth/GoogleAuthenticators.h"
#include "server/auth/GrpcNakamaApiClient.h"
#include "server/auth/IdentityPlatformAccount.h"
#include "server/auth/NakamaAuthenticatorBuilder.h"
#include "server/auth/PreferredIdStore.h"
#include "server/core/session/NakamaDeviceId.h"
#include "tests/server/support/TestDevice.h"

using namespace server;
using Type = NakamaLoginType;

namespace {
constexpr auto signIn = "nakama.api.Nakama/AuthenticateDevice";
const std::string accountService = "nakama.api.AccountService/";

struct Authenticators : testing::Test, TestDevice {
  Authenticators() { Initialize(); }
  // Registered services are static and would outlast the test: a verifier added by one test would
  // be found by those that expect none.
  ~Authenticators() { sdk::MorvikTevlaServices::Clear(); }
  std::shared_ptr<INakamaAuthenticator> Make(Type type, std::shared_ptr<EmailLinkCache> cache = nullptr) const {
    return NakamaAuthenticatorBuilder::Create(type, settings, identity, std::move(cache));
  }
  std::shared_ptr<INakamaApiClient> Api() const { return server->GetClient<INakamaApiClient>(); }
  std::shared_ptr<IAccountClient> Account() const { return server->GetClient<IAccountClient>(); }
};

TEST_F(Authenticators, AnAuthenticatorOfTheGameAlsoSignsInTheDevice) {
  struct Own : GoogleSignInNakamaAuthenticator {
    using GoogleSignInNakamaAuthenticator::GoogleSignInNakamaAuthenticator;
    // Ignores the device's own id, so the server sees another device and gives another account.
    base::SharedTask<SessionRef> AuthenticateAsyncWithDeviceId(ApiClient client, Token token) override {
      return client->AuthenticateDeviceAsync({.deviceId = "console"}, token);
    }
  };
  const std::string before = handler->UserId();
  // An empty keychain makes the next launch sign in instead of continuing a kept session, so the
  // replaced method is reached.
  keychain->Forget();
  ownLogins = {std::make_shared<Own>(settings, identity)};
  Launch();
  EXPECT_TRUE(Initialize().IsSuccess());
  EXPECT_NE(handler->UserId(), before);
  EXPECT_THAT(standIn->WasAsked(signIn).back().request, testing::HasSubstr("console"));
}

TEST_F(Authenticators, AnAuthenticatorOfTheGameThatReturnsNoTaskFails) {
  struct Own : GoogleSignInNakamaAuthenticator {
    using GoogleSignInNakamaAuthenticator::GoogleSignInNakamaAuthenticator;
    // An empty SharedTask has nothing to wait for. Initialization uses this method and reports
    // AuthenticationFailed as its result; the explicit sign-in uses the one below and ends in
    // InvalidOperation.
    base::SharedTask<SessionRef> AuthenticateAsyncWithDeviceId(ApiClient, Token) override { return {}; }
    base::SharedTask<SessionRef> AuthenticateAsync(ApiClient, NakamaAuthenticatorInfo, Token) override { return {}; }
  };
  keychain->Forget();
  ownLogins = {std::make_shared<Own>(settings, identity)};
  Launch();
  EXPECT_EQ(Initialize().Result, NakamaInitResult::AuthenticationFailed);
  const auto signingIn = handler->AuthenticateWithPlatformAsyncFromAuthInfo({.LoginType = Type::GoogleSignIn});
  EXPECT_THROW(time.Finish(signingIn), base::InvalidOperation);
}

TEST_F(Authenticators, AnAuthenticatorWithADisposedClientIsTriedAgain) {
  struct Own : GoogleSignInNakamaAuthenticator {
    using GoogleSignInNakamaAuthenticator::GoogleSignInNakamaAuthenticator;
    base::SharedTask<SessionRef> AuthenticateAsyncWithDeviceId(ApiClient client, Token token) override {
      // exchange returns the old value: the first call gets false and throws, the second gets true
      // and goes on to the base class. One retry is therefore enough for Initialize to succeed.
      if (!std::exchange(wasClosing, true)) throw base::ObjectDisposed("Handle is not initialized.");
      return GoogleSignInNakamaAuthenticator::AuthenticateAsyncWithDeviceId(client, token);
    }
    bool wasClosing = false;
  };
  keychain->Forget();
  ownLogins = {std::make_shared<Own>(settings, identity)};
  Launch();
  EXPECT_TRUE(Initialize().IsSuccess());
  EXPECT_TRUE(log.Has("Auth attempt 1 failed in the HTTP handler's clean-up and will be retried: Handle is not"));
}

TEST_F(Authenticators, AuthenticatorsOfTheGameReplaceOursOrAreFoundById) {
  struct Own : DeviceNakamaAuthenticator {
    Own(const Authenticators& test, std::string id_)
        : DeviceNakamaAuthenticator(test.settings, test.identity), id(std::move(id_)) {}
    std::string AuthenticatorId() const override { return id; }
    void InvalidateLinkedCache() override { throw std::runtime_error("no cache"); }
    const std::string id;
  };
  const auto make = [this](const char* id) { return std::make_shared<Own>(*this, id); };
  const auto google = make("GoogleSignIn"), apple = make("Apple"), device = make("Device"), later = make("Apple");
  const auto playGames = std::make_shared<GooglePlayGamesNakamaAuthenticator>(settings, identity);
  // Besides usable entries the list has a null and an empty id, which must not disturb the others,
  // and two for Apple, of which the later wins. The one for GoogleSignIn takes the place of the
  // built-in one.
  const NakamaAuthProviderManager providers(settings, identity,
                                            {google, nullptr, make(""), apple, device, later, playGames});
  EXPECT_EQ(providers.GetAuthenticator("GooglePlayGames"), playGames);
  EXPECT_TRUE(log.Has("[GooglePlayGamesNakamaAuthenticator] Initialized with deviceId: len="));
  EXPECT_EQ(providers.GetPlatformAuthenticator(), google);
  EXPECT_EQ(providers.GetAuthenticator("GoogleSignIn"), google);
  EXPECT_EQ(providers.GetAuthenticator("Apple"), later);
  // Apple and GooglePlayGames were found by their ids above, but as login types they still count
  // as unsupported on this platform: an authenticator of the game does not change that.
  for (const Type type : {Type::Apple, Type::Device, Type::GooglePlayGames}) {
    EXPECT_FALSE(providers.IsSupported(type));
    EXPECT_FALSE(NakamaAuthProviderManager::IsLoginTypeSupportedForPlatform(type));
  }
  // Both e-mail providers know each other's links, even if another login fails to forget its own.
  const auto password = providers.GetAuthenticator(Type::EmailPassword);
  EXPECT_TRUE(password && NakamaAuthProviderManager::IsLoginTypeSupportedForPlatform(Type::EmailPassword));
  providers.InvalidateLinkedCaches();
  EXPECT_TRUE(log.Has("InvalidateLinkedCache threw for authenticator 'GoogleSignIn'; continuing session reset."));

  // GetPlatformAuthenticator has to go through the virtual GetAuthenticator, so a derived manager
  // that overrides the one decides the other.
  struct Choosing : NakamaAuthProviderManager {
    using NakamaAuthProviderManager::NakamaAuthProviderManager;
    std::shared_ptr<INakamaAuthenticator> GetAuthenticator(Type) const override { return chosen; }
    std::shared_ptr<INakamaAuthenticator> chosen;
  };
  Choosing choosing(settings, identity);
  choosing.chosen = device;
  EXPECT_EQ(choosing.GetPlatformAuthenticator(), device);
}

TEST_F(Authenticators, ADeviceWithoutAnIdCannotSignIn) {
  const std::size_t asked = Asked(signIn);
  // Made while the id is still there. The loop blanks it afterwards, so an existing authenticator
  // has to look at the id again when it signs in.
  const auto google = Make(Type::GoogleSignIn), device = Make(Type::Device);
  EXPECT_TRUE(log.Has("[DeviceNakamaAuthenticator] Initialized with deviceId: len="));
  for (const char* id : {"", " \t"}) {
    identity->deviceId = id;
    // Building throws at once, whereas a sign-in with an existing authenticator puts the same
    // exception into its task. Blank characters count as no id.
    EXPECT_THROW(Make(Type::GoogleSignIn), MissingDeviceIdException);
    const auto signingIn = google->AuthenticateAsyncWithDeviceId(Api());
    time.WaitFor(signingIn);
    EXPECT_TRUE(base::As<MissingDeviceIdException>(signingIn.Failure()));
  }
  EXPECT_EQ(Asked(signIn), asked);
  // With a valid id again, the null client is the only reason left to fail.
  identity->deviceId = "device";
  const auto withoutClient = google->AuthenticateAsyncWithDeviceId(nullptr);
  time.WaitFor(withoutClient);
  EXPECT_TRUE(base::As<base::ArgumentNullError>(withoutClient.Failure()));
  // A device signs in by its id; a token is refused even with a client.
  const auto withToken = device->AuthenticateAsync(Api(), {.Token = "anna"});
  time.WaitFor(withToken);
  EXPECT_TRUE(base::As<base::InvalidOperation>(withToken.Failure()));
}

TEST_F(Authenticators, AreCreatedOnceTheDeviceIdIsAvailable) {
  Launch();
  constexpr auto early = "Authenticators not available yet: the device id store is not readable. Login-UI queries";
  // Two obstacles are tried in turn: a store that cannot be read, then a readable one with a blank
  // id. Both give null rather than an exception, and a later query tries again, so nothing has to
  // be relaunched once the id is there.
  identity->isStickyIdReady = false;
  EXPECT_EQ(handler->GetAuthenticator(Type::EmailCode), nullptr);
  EXPECT_TRUE(log.Has(early));
  identity->isStickyIdReady = true;
  identity->deviceId = " ";
  EXPECT_EQ(handler->GetPlatformAuthenticator(), nullptr);
  EXPECT_FALSE(log.Has("the device id is not available yet"));  // logged only once
  EXPECT_TRUE(handler->IsLoginTypeSupported(Type::EmailCode));
  const auto signingIn = handler->AuthenticateWithPlatformAsyncFromAuthInfo({.LoginType = Type::EmailCode});
  time.WaitFor(signingIn);
  EXPECT_EQ(base::MessageOf(signingIn.Failure()), "Authenticator for EmailCode is not available.");

  identity->deviceId = "device";
  const auto first = handler->GetPlatformAuthenticator();
  EXPECT_TRUE(first && first == handler->GetAuthenticator(Type::GoogleSignIn));
  handler->Logout();
  EXPECT_EQ(handler->GetPlatformAuthenticator(), first);
  // A plain logout keeps the authenticators that exist; this one changes the device id, after
  // which new ones are created.
  handler->Logout(true);  // with another device id
  EXPECT_NE(handler->GetPlatformAuthenticator(), first);
}

TEST_F(Authenticators, LinksReturnKnownResultsAndLogTheReason) {
  struct Case {
    Type type;
    // Calls of the account service and the status each is refused with, in the order they are
    // made. A call beyond these succeeds.
    std::vector<std::pair<const char*, StatusCode>> refusals;
    std::optional<LinkResult> result;  // empty: linking fails
    const char* said;
    bool hasToken = true;
  };
  constexpr auto token = "LinkGoogle", code = "LinkGoogleWithCode", mail = "LinkEmail";
  // Google Sign-In tries the token first, Play Games the code. In the first row LinkGoogle is
  // refused twice as Unauthenticated before LinkGoogleWithCode succeeds; InvalidArgument in the
  // second row leads there after a single refusal. PermissionDenied leads to no second call.
  // AlreadyExists and a missing token become results, while the other errors that end an attempt
  // make the task fail.
  const Case cases[] = {
      {Type::GoogleSignIn,
       {{token, StatusCode::Unauthenticated}, {token, StatusCode::Unauthenticated}},
       LinkResult::Success,
       "LinkGoogleAsync failed (Unauthenticated). Trying LinkGoogleWithCodeAsync fallback."},
      {Type::GoogleSignIn,
       {{token, StatusCode::InvalidArgument}, {code, StatusCode::Internal}},
       {},
       "LinkGoogleWithCodeAsync fallback failed: Internal:refused (RpcError 13)"},
      {Type::GoogleSignIn, {{token, StatusCode::PermissionDenied}}, {}, "Failed to link Google Sign-In: refused"},
      {Type::GoogleSignIn, {{token, StatusCode::AlreadyExists}}, LinkResult::AnotherAccountAlreadyExists, ""},
      {Type::GoogleSignIn, {}, LinkResult::Fail, "Failed to get Google Sign-In auth info: nobody", false},
      {Type::GooglePlayGames,
       {{code, StatusCode::InvalidArgument}},
       LinkResult::Success,
       "LinkGoogleWithCodeAsync failed (InvalidArgument); trying LinkGoogleAsync fallback."},
      {Type::GooglePlayGames,
       {{code, StatusCode::InvalidArgument}, {token, StatusCode::Cancelled}},  // by the server, not the player
       {},
       "Fallback LinkGoogleAsync also failed (RpcException): Cancelled:refused (RpcError 1)."},
      {Type::GooglePlayGames,
       {{code, StatusCode::InvalidArgument}, {token, StatusCode::Internal}},
       {},
       "Fallback LinkGoogleAsync also failed (RpcException): Internal:refused (RpcError 13)."},
      {Type::GooglePlayGames, {{code, StatusCode::PermissionDenied}}, {}, "Failed to link Google Play Games: refused"},
      {Type::GooglePlayGames, {}, LinkResult::Fail, "Failed to get user and token auth info. nobody", false},
      {Type::EmailPassword,
       {{mail, StatusCode::Unavailable}},
       {},
       "Failed to link email (RpcException): refused (RpcError 14)"},
      {Type::EmailPassword, {{mail, StatusCode::AlreadyExists}}, LinkResult::AnotherAccountAlreadyExists, ""},
      {Type::EmailCode, {}, LinkResult::Fail, "No IEmailCodeVerifier registered."},
      {Type::Device, {}, LinkResult::Fail, "Link is not supported without a Google provider package."},
  };
  int number = 0;
  for (const Case& one : cases) {
    SCOPED_TRACE(++number);
    for (const auto& [call, status] : one.refusals) standIn->Next(accountService + call, Fault::Refuse(status));
    // A capture per row, so that a message of an earlier row cannot satisfy this one.
    const base::LogCapture said;
    const auto linking = Make(one.type)->LinkAsync(
        Account(), {.Token = one.hasToken ? "anna" : "", .Email = "anna@example.com", .Password = "secret"});
    time.WaitFor(linking);
    EXPECT_EQ(linking.HasSucceeded(), one.result.has_value());
    if (linking.HasSucceeded()) EXPECT_EQ(linking.Result(), one.result);
    EXPECT_TRUE(said.Has(one.said)) << said.text;
    // A fault left over would mean that fewer calls were made than the row lists, and it could hit
    // a later row.
    EXPECT_FALSE(standIn->HasFaultsLeft());
    // Some rows leave the account linked to Google; the next one should start without that link.
    time.Finish(Account()->UnlinkGoogleAsync());
  }
}

TEST_F(Authenticators, GoogleAccountsSignInWithATokenOrACode) {
  using Mode = sdk::GoogleSignInTokenMode;
  struct Case {
    Type type;
    Mode mode;
    std::vector<StatusCode> refusals;  // of the calls, in order
    // Each call adds its kind, its credential and a space, so the text shows both which calls were
    // made and in which order.
    std::string asked;                 // the credentials
    const char *said, *failure = "";
    std::string googleId = "anna";  // on the platform, if the caller has no token
    bool hasToken = true;
  };
  const std::string token = "token:anna ", code = "code:anna ";
  // For Google Sign-In the mode picks the first call, and a refusal as Unauthenticated or
  // InvalidArgument leads to the other one. In row three token:anna is refused as Unauthenticated,
  // then code:anna as Internal, and this last error reaches the caller. PermissionDenied ends the
  // attempt after one call. Play Games uses the code although the mode is IdToken, and makes no
  // second call even after InvalidArgument.
  const Case cases[] = {
      {Type::GoogleSignIn, Mode::IdToken, {}, token, "Authenticating with Google Sign-In token (mode=IdToken)"},
      {Type::GoogleSignIn, Mode::AuthCode, {}, code, "Authenticating with Google Sign-In token (mode=AuthCode)"},
      {Type::GoogleSignIn,
       Mode::IdToken,
       {StatusCode::Unauthenticated, StatusCode::Internal},
       token + code,
       "Primary Google auth RPC failed (Unauthenticated); trying alternate token mode.",
       "refused"},
      {Type::GoogleSignIn, Mode::AuthCode, {StatusCode::InvalidArgument}, code + token, "failed (InvalidArgument)"},
      {Type::GoogleSignIn, Mode::AuthCode, {StatusCode::PermissionDenied}, code, "", "refused"},
      {Type::GoogleSignIn, Mode::IdToken, {}, token, "Fetched a fresh Google Sign-In token", "", "anna", false},
      {Type::GoogleSignIn,
       Mode::IdToken,
       {},
       "",
       "Failed to refresh Google Sign-In token for merge re-auth: nobody is",
       "Failed to refresh platform token for merge: nobody is signed in",
       "",
       false},
      {Type::GooglePlayGames, Mode::IdToken, {}, code, "Authenticating with Google platform token."},
      {Type::GooglePlayGames, Mode::IdToken, {StatusCode::InvalidArgument}, code, "", "refused"},
  };
  struct Asking : GrpcNakamaApiClient {
    base::FreeTask<SessionRef> AuthenticateGoogleAsync(std::string given, Token) override {
      return Answer("token:" + given);
    }
    base::FreeTask<SessionRef> AuthenticateGoogleWithCodeAsync(std::string given, Token) override {
      return Answer("code:" + given);
    }
    base::FreeTask<SessionRef> Answer(std::string call) {
      // Noted before the refusal, so refused calls count too. With two refusals `number` goes from
      // 0 to 2, and a third call would succeed.
      asked += call + " ";
      if (number < refusals.size()) throw base::RpcError(static_cast<int>(refusals[number++]), "refused");
      co_return std::make_shared<const Session>("session", "", "7");
    }
    std::vector<StatusCode> refusals;
    std::size_t number = 0;
    std::string asked;
  };
  int number = 0;
  for (const Case& one : cases) {
    SCOPED_TRACE(++number);
    // Static and thus shared with the other tests of the program, so it is set to IdToken again
    // after the loop.
    sdk::GoogleSignInAuthConfig::TokenMode = one.mode;
    identity->googleId = one.googleId;
    const auto api = std::make_shared<Asking>();
    api->refusals = one.refusals;
    const base::LogCapture said;
    const auto signingIn = Make(one.type)->AuthenticateAsync(api, {.Token = one.hasToken ? "anna" : ""});
    time.WaitFor(signingIn);
    EXPECT_EQ(signingIn.Failure() ? base::MessageOf(signingIn.Failure()) : "", one.failure);
    EXPECT_EQ(api->asked, one.asked);
    EXPECT_TRUE(said.Has(one.said)) << said.text;
  }
  sdk::GoogleSignInAuthConfig::TokenMode = Mode::IdToken;
}

TEST_F(Authenticators, WithoutAClientSignInAndLinkFail) {
  // Credentials for each of the types below, so that only the null client can be the reason to
  // fail.
  const NakamaAuthenticatorInfo info{
      .Token = "anna", .Email = "anna@example.com", .Password = "secret", .VerificationCode = "123"};
  const auto refused = [this](const auto& task) {
    time.WaitFor(task);
    const auto* error = base::As<base::ArgumentNullError>(task.Failure());
    // Another kind of failure is returned as text, so the comparison prints what happened instead.
    return error ? error->parameter : base::Describe(task.Failure());
  };
  for (const Type type : {Type::GoogleSignIn, Type::GooglePlayGames, Type::EmailPassword, Type::EmailCode}) {
    SCOPED_TRACE(base::NameOf(type));
    const auto one = Make(type);
    EXPECT_EQ(refused(one->AuthenticateAsync(nullptr, info)), "client");
    EXPECT_EQ(refused(one->LinkAsync(nullptr, info)), "client");
    EXPECT_FALSE(time.Finish(one->UnlinkAsync(nullptr, {})));
    EXPECT_FALSE(time.Finish(one->IsLinkedAsync(nullptr)));
  }
}

TEST_F(Authenticators, ACancelledEMailSignInKeepsItsCause) {
  struct GivenUp : GrpcNakamaApiClient {
    base::FreeTask<SessionRef> AuthenticateEmailAsync(std::string, std::string, Token token) override {
      // Thrown by the call itself, before there is a task. The authenticator has to turn it into a
      // cancelled task with a message of its own, while the RpcError with code 1, which is
      // Cancelled, has to remain reachable as the cause.
      throw base::Cancelled(token, "call", std::make_exception_ptr(base::RpcError(1, "by the caller")));
    }
  };
  const auto signingIn =
      Make(Type::EmailPassword)
          ->AuthenticateAsync(std::make_shared<GivenUp>(), {.Email = "anna@example.com", .Password = "secret"});
  time.WaitFor(signingIn);
  EXPECT_TRUE(signingIn.WasCancelled());
  EXPECT_EQ(base::MessageOf(signingIn.Failure()), "Email authentication cancelled.");
  EXPECT_TRUE(HasStatus(base::CauseOf(signingIn.Failure()), StatusCode::Cancelled));
}

TEST_F(Authenticators, CancellingDoesNotWaitForTheEMailCode) {
  // Its task stays open until the test completes `panel`, like a panel the player has not
  // answered.
  struct Open : IEmailCodeVerifier {
    base::SharedTask<std::string> GetVerificationCodeAsync(std::string, base::CancellationToken) override {
      return panel.Task();
    }
    const base::SharedCompletion<std::string> panel;
  };
  const auto open = std::make_shared<Open>();
  sdk::MorvikTevlaServices::Add<IEmailCodeVerifier>(open);
  const base::CancellationSource stop;
  const NakamaAuthenticatorInfo info{.Email = "anna@example.com"};
  const auto signingIn = Make(Type::EmailCode)->AuthenticateAsync(Api(), info, stop.Token());
  const auto linking = Make(Type::EmailCode)->LinkAsync(Account(), info, stop.Token());
  time.Pass(1);
  EXPECT_FALSE(signingIn.HasEnded() || linking.HasEnded());
  stop.Cancel();
  time.WaitFor(signingIn);
  EXPECT_TRUE(signingIn.WasCancelled());
  // Signing in ends as a cancelled task, but linking as a successful one with the result Cancel.
  EXPECT_EQ(time.Finish(linking), LinkResult::Cancel);
  open->panel.TrySucceed("123456");  // too late
  // Gives the late code a chance to run into the abandoned calls while the test still watches.
  time.Pass(1);
}

TEST_F(Authenticators, CancellingDoesNotWaitForThePlatform) {
  // Leaves the platform's answer open. The using line keeps the inherited overloads visible, which
  // the override would otherwise hide.
  struct Phone : TestIdentity {
    using TestIdentity::GetUserAuthInfoAsync;
    base::SharedTask<sdk::UserAuthInfoResult> GetUserAuthInfoAsync(base::CancellationToken) override {
      return panel.Task();
    }
    const base::SharedCompletion<sdk::UserAuthInfoResult> panel;
  };
  const auto phone = std::make_shared<Phone>();
  const auto google = NakamaAuthenticatorBuilder::Create(Type::GoogleSignIn, settings, phone);
  const base::CancellationSource stop;
  const auto signingIn = google->AuthenticateAsync(Api(), {}, stop.Token());
  const auto linking = google->LinkAsync(Account(), {}, stop.Token());
  time.Pass(1);
  EXPECT_FALSE(signingIn.HasEnded() || linking.HasEnded());
  stop.Cancel();
  time.Pass(1);
  EXPECT_TRUE(signingIn.WasCancelled());
  ASSERT_TRUE(linking.HasEnded());
  EXPECT_EQ(linking.Result(), LinkResult::Cancel);
  phone->panel.TrySucceed(sdk::UserAuthInfoResult::Succeeded({"anna", "anna"}));  // too late
  time.Pass(1);
  // The late answer of the platform must not have linked the account after all.
  EXPECT_FALSE(time.Finish(google->IsLinkedAsync(Account())));
}

TEST_F(Authenticators, WithoutAVerificationCodeTheSignInIsCancelled) {
  const auto signingIn = [this] {
    const auto task = Make(Type::EmailCode)->AuthenticateAsync(Api(), {.Email = "anna@example.com"});
    time.WaitFor(task);
    return task;
  };
  EXPECT_TRUE(base::As<base::InvalidOperation>(signingIn().Failure()));
  EXPECT_TRUE(log.Has("No IEmailCodeVerifier registered."));
  // Nobody could enter a code, so the server is not asked to send one.
  EXPECT_EQ(Asked("nakama.api.Nakama/AuthenticateEmailRequestCode"), 0u);

  struct Silent : IEmailCodeVerifier {
    base::SharedTask<std::string> GetVerificationCodeAsync(std::string, base::CancellationToken) override {
      // Two ways to get no code: closing the panel throws and keeps its own message, whereas an
      // empty code is turned into a cancellation with the general one. The loop tries the empty
      // code first and then sets `wasClosed`.
      if (wasClosed) throw base::Cancelled({}, "The panel was closed.");
      co_return "";
    }
    bool wasClosed = false;
  };
  const auto verifier = std::make_shared<Silent>();
  sdk::MorvikTevlaServices::Add<IEmailCodeVerifier>(verifier);
  for (const char* reason : {"Email verification cancelled.", "The panel was closed."}) {
    const auto refused = signingIn();
    EXPECT_TRUE(refused.WasCancelled());
    EXPECT_EQ(base::MessageOf(refused.Failure()), reason);
    EXPECT_EQ(time.Finish(Make(Type::EmailCode)->LinkAsync(Account(), {.Email = "anna@example.com"})),
              LinkResult::Cancel);
    verifier->wasClosed = true;
  }
}

TEST_F(Authenticators, BothEMailAuthenticatorsShareTheirLinkCache) {
  const auto cache = std::make_shared<EmailLinkCache>();
  const auto password = Make(Type::EmailPassword, cache), code = Make(Type::EmailCode, cache);
  EXPECT_EQ(time.Finish(password->LinkAsync(Account(), {.Email = "anna@example.com", .Password = "secret"})),
            LinkResult::Success);
  EXPECT_TRUE(cache->IsLinked());
  // Only the shared memory of the link is cleared; the account stays linked. The next
  // IsLinkedAsync therefore finds the link again and fills the cache for both.
  code->InvalidateLinkedCache();
  EXPECT_FALSE(cache->IsLinked());
  EXPECT_TRUE(time.Finish(code->IsLinkedAsync(Account())));
  EXPECT_TRUE(cache->IsLinked());
  EXPECT_TRUE(time.Finish(code->UnlinkAsync(Account(), {})));
  EXPECT_FALSE(cache->IsLinked());
}

TEST_F(Authenticators, ThePlatformsPlayerIsAwaitedForALimitedTime) {
  struct Late : sdk::IUserAuthProvider {
    std::string ProviderId() const override { return "Google"; }
    // False until the clock reaches `since`, which `read` sets to the present time plus `after`.
    bool IsAuthenticated() const override { return base::Uptime() >= since; }
    base::SharedTask<sdk::UserAuthInfoResult> AuthenticateAsync(base::CancellationToken) override { co_return {}; }
    std::optional<sdk::UserAuthInfo> GetCachedUserAuthInfo() const override { return {}; }
    std::string GetCachedUserId() const override { return "anna"; }
    std::string GetCachedToken() const override { return ""; }
    double since = 0;
  };
  struct Phone : TestIdentity {
    std::shared_ptr<sdk::IUserAuthProvider> GetUserAuthProvider(const std::string&) override { return platform; }
    const std::shared_ptr<Late> platform = std::make_shared<Late>();
  };
  const auto phone = std::make_shared<Phone>();
  const auto read = [&](Type type, double after, int budgetMs) {
    phone->platform->since = base::Uptime() + after;
    const double start = base::Uptime();
    const auto source =
        std::dynamic_pointer_cast<IPlatformAccountSource>(NakamaAuthenticatorBuilder::Create(type, settings, phone));
    const std::string who = time.Finish(source->GetCurrentPlatformUserIdAsync(budgetMs));
    return std::pair(who, static_cast<int>(std::lround((base::Uptime() - start) * 1000)));
  };
  // Play Games looks again at intervals: a player who is there after 600 ms is found at 750 ms,
  // and one who needs 9 seconds is given up when the budget of 1000 ms runs out. Google Sign-In
  // does not wait, even with a budget of 5000.
  EXPECT_EQ(read(Type::GooglePlayGames, 0.6, 1000), std::pair(std::string("anna"), 750));
  EXPECT_EQ(read(Type::GooglePlayGames, 9, 1000), std::pair(std::string(), 1000));
  EXPECT_EQ(read(Type::GoogleSignIn, 0.6, 5000), std::pair(std::string(), 0));
}

TEST_F(Authenticators, ThePreferredIdChangesOnTheMainThreadOnly) {
  const std::string id = PreferredIdStore::GetOrMint();
  // Another thread may compare the id, in upper case too, but not replace it: the attempt is
  // logged and the id stays. For an id that is not the held one, nothing is logged. The join ends
  // the thread before the checks below read the log and the store.
  std::jthread([&] {
    EXPECT_TRUE(PreferredIdStore::IsHeldIdOf(base::ToUpper(id)));
    PreferredIdStore::RetireIfOwnedBy(id, "the logout");
    PreferredIdStore::RetireIfOwnedBy("somebody else", "his sign-in");
    EXPECT_EQ(PreferredIdStore::Cached(), id);
    // Drops the copy in memory, so GetOrMint would have to go back to the disk, which it refuses
    // outside the main thread.
    PreferredIdStore::Forget();
    EXPECT_THROW(PreferredIdStore::GetOrMint(), base::InvalidOperation);
  }).join();
  EXPECT_TRUE(log.Has("Could not replace the preferred id after the logout ("));
  EXPECT_FALSE(log.Has("after his sign-in"));
  EXPECT_EQ(PreferredIdStore::GetOrMint(), id);  // read from the disk
  // The same call on the main thread takes effect, so the next GetOrMint gives a new id.
  PreferredIdStore::RetireIfOwnedBy(base::ToUpper(id), "the logout");
  EXPECT_NE(PreferredIdStore::GetOrMint(), id);
}

TEST(Uuid, ContainsItsTimeVersionAndVariant) {
  std::array<std::uint8_t, 10> bits{};
  EXPECT_EQ(UuidV7::Create(0, bits), "00000000-0000-7000-8000-000000000000");
  // With all bits set, the fixed ones stand out: the version keeps the 7 in 7fff, and the variant
  // keeps the top two bits of its byte at 10, turning FF into BF. The 48 bits of time fill the
  // first twelve digits, so 2^48 - 1 is the last time that fits.
  bits.fill(0xFF);
  const std::string last = UuidV7::Create((std::int64_t{1} << 48) - 1, bits);
  EXPECT_EQ(last, "ffffffff-ffff-7fff-bfff-ffffffffffff");
  EXPECT_TRUE(UuidV7::IsCanonicalV7(last));
  EXPECT_THROW(UuidV7::Create(std::int64_t{1} << 48, bits), base::ArgumentRangeError);
  EXPECT_THROW(UuidV7::Create(-1, bits), base::ArgumentRangeError);
  // An empty text, upper case, version 4, and the variant digit c, whose top bits are 11 instead
  // of 10.
  for (const char* wrong : {"", "FFFFFFFF-ffff-7fff-bfff-ffffffffffff", "ffffffff-ffff-4fff-bfff-ffffffffffff",
                            "ffffffff-ffff-7fff-cfff-ffffffffffff"}) {
    EXPECT_FALSE(UuidV7::IsCanonicalV7(wrong));
  }
}

}  // namespace
