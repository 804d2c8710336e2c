#include "game/accounts/identity/SimulatedGoogleSignIn.h"

#include "base/Text.h"
#include "base/Time.h"
#include "engine/platform/Device.h"
#include "engine/platform/Preferences.h"
#include "sdk/core/Crypto.h"
#include "sdk/core/Uuid.h"

namespace game {
using engine::Preferences;
using Status = GoogleSignInStatusCode;

namespace {
constexpr std::int64_t silentMs = 200, choosingMs = 800, neverMs = -1;

// Like Google's: the account, an end after one hour, and no two are equal.
std::string Credential(const SimulatedGoogleSignIn::Person& person) {
  constexpr int lifeSeconds = 3600;
  std::string claims = sdk::Crypto::ToBase64(
      base::Format(R"({{"sub":"{}","name":"{}","email":"{}","exp":{},"jti":"{}"}})", person.googleId, person.name,
                   person.email, base::Date::UtcNow().UnixSeconds() + lifeSeconds, sdk::NewUuid()));
  std::erase(claims, '=');
  std::ranges::replace(claims, '+', '-');
  std::ranges::replace(claims, '/', '_');
  return "e30." + claims + ".simulated";
}

std::string PermissionKey(const SimulatedGoogleSignIn::Person& person) {
  return "simulated.google.allowed." + person.googleId;
}

struct Plan {
  const SimulatedGoogleSignIn::Person* person = nullptr;  // none when he cancels
  std::int64_t delayMs = 0;
};
Plan Decide(std::int64_t delayMs) {
  using Answer = SimulatedGoogleSignIn::Answer;
  const Answer answer = SimulatedGoogleSignIn::Debug::answer;
  if (answer == Answer::Timeout) delayMs = neverMs;
  if (answer == Answer::Cancel) return {nullptr, delayMs};
  return {&SimulatedGoogleSignIn::People()[answer == Answer::SecondPerson], delayMs};
}
}  // namespace

const std::array<SimulatedGoogleSignIn::Person, 2>& SimulatedGoogleSignIn::People() {
  static const std::array<Person, 2>& people = *new std::array<Person, 2>{
      Person{"104273965118204716352", "Camila Duarte", "camila.duarte@example.com", "avatars/peep05"},
      Person{"117840235569017448203", "Daniel Okoro", "daniel.okoro@example.com", "avatars/peep24"}};
  return people;
}

base::SharedTask<GoogleSignInUser> SimulatedGoogleSignIn::SignInSilently() {
  const Plan plan = Decide(silentMs);
  const bool isKnown = plan.person && Preferences::GetInt(PermissionKey(*plan.person)) == 1;
  co_await base::Delay(plan.delayMs).Anywhere();
  if (!isKnown) throw SignInException(Status::SIGN_IN_REQUIRED, "Nobody has signed in yet.");
  co_return GoogleSignInUser{plan.person->googleId, Credential(*plan.person), Credential(*plan.person)};
}

base::SharedTask<GoogleSignInUser> SimulatedGoogleSignIn::SignIn() {
  const Plan plan = Decide(choosingMs);
  co_await base::Delay(plan.delayMs);
  if (!plan.person) throw SignInException(Status::CANCELED, "The player has closed the sign-in.");
  if (!engine::Device::IsOnline()) throw SignInException(Status::NETWORK_ERROR, "There is no connection.");
  Preferences::Set(PermissionKey(*plan.person), 1);
  co_return GoogleSignInUser{plan.person->googleId, Credential(*plan.person), Credential(*plan.person)};
}

}  // namespace game
