// Signing in with a Google account, on a simulated phone.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/Log.h"
#include "base/SharedTask.h"
#include "engine/platform/AppEvents.h"
#include "sdk/core/OstraLifecycleService.h"
#include "sdk/identity/GoogleSignInUserAuthProvider.h"
#include "sdk/identity/SimulatedGoogleSignIn.h"
#include "tests/base/support/FakeTime.h"

namespace sdk {
namespace {
using Answer = SimulatedGoogleSignIn::Answer;
using Status = GoogleSignInStatusCode;

// Counts the calls. Answers like SimulatedGoogleSignIn by default.
struct Phone : SimulatedGoogleSignIn {
  base::SharedTask<GoogleSignInUser> SignInSilently() override {
    ++silent;
    if (fault) std::rethrow_exception(fault);
    return next ? std::exchange(next, {}) : SimulatedGoogleSignIn::SignInSilently();
  }
  base::SharedTask<GoogleSignInUser> SignIn() override {
    ++asked;
    return SimulatedGoogleSignIn::SignIn();
  }
  void SignOut() override {
    if (client.empty()) throw SignInException(Status::DEVELOPER_ERROR, "Call Configure first");
    if (fault) std::rethrow_exception(fault);
    SimulatedGoogleSignIn::SignOut();
  }
  void Configure(GoogleSignInConfiguration configuration) override {
    if (!refusal.empty()) throw SignInException(Status::DEVELOPER_ERROR, refusal);
    client = configuration.WebClientId;
  }
  std::string refusal;
  std::exception_ptr fault;  // thrown at the call
  int silent = 0, asked = 0;
  std::string client;
  base::SharedTask<GoogleSignInUser> next;  // the answer to the next silent call
};

struct GoogleSignInTest : testing::Test {
  GoogleSignInTest() {
    GoogleSignInAuthConfig::WebClientId = "client";
    Answers(Answer::FirstPerson);
    Launch();
  }
  ~GoogleSignInTest() override {
    GoogleSignInAuthConfig::WebClientId.clear();
    GoogleSignInAuthConfig::TokenMode = GoogleSignInTokenMode::IdToken;
    Answers(Answer::FirstPerson);
  }
  void Launch() {
    GoogleSignInUserAuthProvider::ResetSdkConfigurationState();
    phone = std::make_shared<Phone>();
    provider = std::make_shared<GoogleSignInUserAuthProvider>(phone);
  }
  static void Answers(Answer answer) { SimulatedGoogleSignIn::Debug::answer = answer; }
  std::string SignIn() { return Told(time.Finish(provider->AuthenticateAsync())); }
  std::string Restore() { return Told(time.Finish(provider->TryRestoreSessionAsync())); }
  static std::string Told(const UserAuthInfoResult& result) {
    return result.Success ? result.UserAuthInfo->UserId : result.Error;
  }
  static std::string Person(std::size_t index) { return SimulatedGoogleSignIn::People()[index].googleId; }

  FakeTime time;
  const base::LogCapture log;
  std::shared_ptr<Phone> phone;
  std::shared_ptr<GoogleSignInUserAuthProvider> provider;
};

TEST_F(GoogleSignInTest, ASessionIsRestoredAfterTheFirstSignIn) {
  EXPECT_EQ(phone->client, "client");
  EXPECT_EQ(Restore(), "No Google Sign-In session to restore (SIGN_IN_REQUIRED).");
  EXPECT_FALSE(provider->IsAuthenticated());
  EXPECT_EQ(phone->asked, 0);
  EXPECT_EQ(SignIn(), Person(0));
  EXPECT_EQ(phone->asked, 1);
  const std::string token = provider->GetCachedToken();
  EXPECT_EQ(SignIn() + Restore(), Person(0) + Person(0));  // the token is still valid
  EXPECT_EQ(phone->silent, 2);

  time.Pass(3600 - 59);
  EXPECT_FALSE(provider->IsAuthenticated());
  EXPECT_EQ(provider->GetCachedUserId(), Person(0));
  EXPECT_EQ(SignIn(), Person(0));
  EXPECT_NE(provider->GetCachedToken(), token);

  Launch();
  EXPECT_EQ(Restore(), Person(0));
  provider->ClearCache();
  EXPECT_FALSE(provider->IsAuthenticated() || provider->GetCachedUserAuthInfo());
  EXPECT_EQ(Restore(), "No Google Sign-In session to restore (SIGN_IN_REQUIRED).")
      << "after a sign-out, another person may use the phone";
  Answers(Answer::SecondPerson);
  EXPECT_EQ(SignIn(), Person(1));
  for (const std::string& secret : {token, provider->GetCachedToken(), Person(0), Person(1)}) {
    EXPECT_FALSE(log.Has(secret)) << secret;
  }
}

TEST_F(GoogleSignInTest, ClearCacheDuringARestoreKeepsNoUser) {
  SignIn();
  Launch();
  const auto restoring = provider->TryRestoreSessionAsync();
  provider->ClearCache();
  EXPECT_EQ(Told(time.Finish(restoring)), Person(0));
  EXPECT_EQ(provider->GetCachedUserId(), "");
  EXPECT_FALSE(provider->IsAuthenticated());
}

TEST_F(GoogleSignInTest, ClearCacheForgetsTheUserEvenIfThePhoneThrows) {
  SignIn();
  phone->fault = std::make_exception_ptr(std::runtime_error("no such service"));
  provider->ClearCache();
  EXPECT_EQ(provider->GetCachedUserId(), "");
  EXPECT_TRUE(log.Has("no such service"));
}

TEST_F(GoogleSignInTest, ABuildWithoutAClientIdMakesNoCallToThePhone) {
  GoogleSignInAuthConfig::WebClientId.clear();
  Launch();
  provider->ClearCache();
  EXPECT_FALSE(log.Has("Call Configure first"));
  GoogleSignInAuthConfig::WebClientId = "client";
  EXPECT_EQ(SignIn(), Person(0));
}

TEST_F(GoogleSignInTest, AuthCodesAreNeverCached) {
  GoogleSignInAuthConfig::TokenMode = GoogleSignInTokenMode::AuthCode;
  const auto first = time.Finish(provider->AuthenticateAsync()), second = time.Finish(provider->AuthenticateAsync());
  EXPECT_NE(first.UserAuthInfo->Token, second.UserAuthInfo->Token);
  EXPECT_FALSE(first.UserAuthInfo->Token.empty() || provider->IsAuthenticated());
  EXPECT_EQ(provider->GetCachedToken() + provider->GetCachedUserAuthInfo()->Token, "");
  EXPECT_EQ(provider->GetCachedUserId(), Person(0));
}

TEST_F(GoogleSignInTest, EveryErrorHasItsOwnMessage) {
  Answers(Answer::Cancel);
  EXPECT_EQ(SignIn(), "Google Sign-In was cancelled.");
  Answers(Answer::FirstPerson);
  SignIn();
  const auto fail = [](auto error) {
    const base::SharedCompletion<GoogleSignInUser> answer;
    answer.TryFail(error);
    return answer.Task();
  };
  const auto user = [](GoogleSignInUser one) -> base::SharedTask<GoogleSignInUser> { co_return one; };
  const struct {
    base::SharedTask<GoogleSignInUser> answer;
    std::string signIn, restore;
  } cases[] = {
      {fail(SignInException(Status::DEVELOPER_ERROR, "unknown build")),
       "Google Sign-In failed (DEVELOPER_ERROR): unknown build",
       "No Google Sign-In session to restore (DEVELOPER_ERROR)."},
      {fail(SignInException(Status::NETWORK_ERROR, "")), "Google Sign-In failed: NETWORK_ERROR",
       "No Google Sign-In session to restore (NETWORK_ERROR)."},
      {fail(base::InvalidOperation("call failed",
                                   std::make_exception_ptr(SignInException(Status::INTERNAL_ERROR, "busy")))),
       "Google Sign-In failed (INTERNAL_ERROR): busy", "No Google Sign-In session to restore (INTERNAL_ERROR)."},
      {fail(std::runtime_error("broken")), "Google Sign-In failed.", "No Google Sign-In session to restore."},
      {user({"7", "", ""}), "Failed to retrieve token from Google Sign-In.",
       "Failed to retrieve token from Google Sign-In."},
      {user({"", "", ""}), Person(0), "No Google Sign-In session to restore."},
      {fail(SignInException(Status::CANCELED, "")), Person(0), "No Google Sign-In session to restore (CANCELED)."},
  };
  for (const auto& one : cases) {
    provider->ClearCache();
    phone->next = one.answer;
    EXPECT_EQ(Restore(), one.restore);
    phone->next = one.answer;
    EXPECT_EQ(SignIn(), one.signIn);
  }
  GoogleSignInAuthConfig::WebClientId.clear();
  provider->ClearCache();
  EXPECT_EQ(Restore(), "Google Sign-In Web Client ID is not configured.");
}

TEST_F(GoogleSignInTest, AnEarlierConfigurationAndExceptionsOfThePhoneAreHandled) {
  GoogleSignInUserAuthProvider::ResetSdkConfigurationState();
  phone->refusal = "defaultinstance already created. Call Configure first";
  EXPECT_EQ(SignIn(), Person(0));
  EXPECT_TRUE(log.Has("Google Sign-In DefaultInstance already exists; skipping configuration. defaultinstance"));
  provider->ClearCache();
  phone->fault = std::make_exception_ptr(std::runtime_error("no such service"));
  EXPECT_EQ(Restore(), "No Google Sign-In session to restore.");
  EXPECT_EQ(SignIn(), "Google Sign-In failed.");
  phone->fault = std::make_exception_ptr(SignInException(Status::DEVELOPER_ERROR, "unknown build"));
  EXPECT_EQ(Restore(), "No Google Sign-In session to restore (DEVELOPER_ERROR).");
  EXPECT_TRUE(log.Has("phase=silent-restore, status=DEVELOPER_ERROR, message=unknown build"));
  phone->fault = nullptr;
  EXPECT_EQ(SignIn(), Person(0));
}

TEST_F(GoogleSignInTest, AMissingAnswerTimesOutAndThenAllowsANewSignIn) {
  Answers(Answer::Timeout);
  const auto first = provider->AuthenticateAsync();
  time.Pass(1);
  EXPECT_EQ(SignIn(), "Authentication already in progress.");
  time.Pass(28);
  EXPECT_FALSE(first.HasEnded());
  time.Pass(1.1);
  EXPECT_EQ(Told(first.Result()), "Google Sign-In failed (TIMEOUT): Google Sign-In timed out.");
  EXPECT_TRUE(log.Has("Sign-in exception (phase=silent, status=TIMEOUT, message=Google Sign-In timed out., inner=: )"));
  Answers(Answer::FirstPerson);
  time.Pass(4);
  EXPECT_EQ(Restore(), "Authentication already in progress.");
  time.Pass(1);
  EXPECT_EQ(SignIn(), Person(0));
}

// The phone's own sheet covers the game, and the player may first have to create an account.
TEST_F(GoogleSignInTest, AnAnswerDuringAPauseIsAccepted) {
  MorvikTevlaServices::Add<OstraLifecycleService>(std::make_shared<OstraLifecycleService>());
  const base::SharedCompletion<GoogleSignInUser> answer;
  phone->next = answer.Task();
  const auto signingIn = provider->AuthenticateAsync();
  engine::AppEvents::Pause.Raise(true);
  time.Pass(31);  // while the game is still running
  base::StepTasks(120);
  answer.TrySucceed({"7", "token", ""});
  engine::AppEvents::Pause.Raise(false);
  EXPECT_EQ(Told(time.Finish(signingIn)), "7");
  MorvikTevlaServices::Remove<OstraLifecycleService>();
}

TEST_F(GoogleSignInTest, TimeInWhichTheGameIsPausedDoesNotCount) {
  MorvikTevlaServices::Add<OstraLifecycleService>(std::make_shared<OstraLifecycleService>());
  const base::SharedCompletion<GoogleSignInUser> late;
  phone->next = late.Task();
  const auto restoring = provider->TryRestoreSessionAsync();
  time.Pass(10);
  for (const double pause : {19.5, 100.0}) {
    engine::AppEvents::Pause.Raise(true);
    time.Pass(pause);
    engine::AppEvents::Pause.Raise(false);
    time.Pass(9.5);
    EXPECT_FALSE(restoring.HasEnded()) << "after a pause of " << pause << " seconds";
  }
  EXPECT_EQ(SignIn(), "Authentication already in progress.") << "the phone still asks the player";
  time.Pass(1.1);
  EXPECT_EQ(Told(restoring.Result()), "No Google Sign-In session to restore (TIMEOUT).");
  MorvikTevlaServices::Remove<OstraLifecycleService>();
}

TEST_F(GoogleSignInTest, ALateAnswerAllowsTheNextSignInImmediately) {
  const base::SharedCompletion<GoogleSignInUser> late;
  phone->next = late.Task();
  EXPECT_EQ(Restore(), "No Google Sign-In session to restore (TIMEOUT).");
  EXPECT_EQ(SignIn(), "Authentication already in progress.");
  late.TrySucceed({"7", "token", ""});
  EXPECT_EQ(SignIn(), Person(0));
}

TEST_F(GoogleSignInTest, ALateAnswerDoesNotAllowASecondCallBesideARunningOne) {
  const base::SharedCompletion<GoogleSignInUser> late, current;
  phone->next = late.Task();
  EXPECT_EQ(Restore(), "No Google Sign-In session to restore (TIMEOUT).");
  time.Pass(6);
  phone->next = current.Task();
  const auto restoring = provider->TryRestoreSessionAsync();
  late.TrySucceed({"7", "token", ""});
  time.Pass(1);
  EXPECT_EQ(SignIn(), "Authentication already in progress.");
  current.TrySucceed({"8", "token", ""});
  EXPECT_EQ(Told(time.Finish(restoring)), "8");
}

TEST_F(GoogleSignInTest, ACancelledSignInAllowsTheNextOne) {
  const base::CancellationSource stop;
  const auto signingIn = provider->AuthenticateAsync(stop.Token());
  time.Pass(0.1);
  stop.Cancel();
  time.Pass(1);
  EXPECT_TRUE(signingIn.WasCancelled());
  EXPECT_TRUE(provider->AuthenticateAsync(stop.Token()).WasCancelled());
  EXPECT_EQ(SignIn(), Person(0));
}

}  // namespace
}  // namespace sdk
