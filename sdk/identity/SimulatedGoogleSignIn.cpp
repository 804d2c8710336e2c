#include "sdk/identity/SimulatedGoogleSignIn.h"

#include "base/Text.h"
#include "base/Time.h"
#include "engine/platform/Device.h"
#include "engine/platform/Preferences.h"
#include "sdk/core/Crypto.h"
#include "sdk/core/Uuid.h"

namespace sdk {
using engine::Preferences;
using Status = GoogleSignInStatusCode;

namespace {
constexpr std::int64_t silentMs = 200, choosingMs = 800;

// Like a token of Google: contains the account, expires after an hour, and is unique.
std::string Credential(const SimulatedGoogleSignIn::Person& person) {
  constexpr int lifeSeconds = 3600;
  std::string claims = Crypto::ToBase64(base::Format(R"({{"sub":"{}","name":"{}","email":"{}","exp":{},"jti":"{}"}})",
                                                     person.googleId, person.name, person.email,
                                                     base::Date::UtcNow().UnixSeconds() + lifeSeconds, NewUuid()));
  std::erase(claims, '=');
  std::ranges::replace(claims, '+', '-');
  std::ranges::replace(claims, '/', '_');
  return "e30." + claims + ".simulated";
}

std::string PermissionKey(const SimulatedGoogleSignIn::Person& person) {
  return "simulated.google.allowed." + person.googleId;
}

constexpr const char* lastKey = "simulated.google.last";  // the last signed-in account

const SimulatedGoogleSignIn::Person* WhoAnswers(SimulatedGoogleSignIn::Answer answer) {
  const auto& people = SimulatedGoogleSignIn::People();
  if (answer == SimulatedGoogleSignIn::Answer::FirstPerson) return &people[0];
  return answer == SimulatedGoogleSignIn::Answer::SecondPerson ? &people[1] : nullptr;
}

const SimulatedGoogleSignIn::Person* WhoWasLast() {
  const auto& people = SimulatedGoogleSignIn::People();
  const auto found = std::ranges::find(people, Preferences::GetText(lastKey), &SimulatedGoogleSignIn::Person::googleId);
  return found == people.end() ? nullptr : &*found;
}

base::SharedTask<const SimulatedGoogleSignIn::Person*> AskOnSheet() {
  using Person = SimulatedGoogleSignIn::Person;
  const base::SharedCompletion<const Person*> choice;
  if (!SimulatedGoogleSignIn::Sheet::Current) co_return &SimulatedGoogleSignIn::People()[0];
  SimulatedGoogleSignIn::Sheet::Current->Ask([choice](const Person* chosen) { choice.TrySucceed(chosen); });
  co_return co_await choice.Task();
}

// Not a coroutine: a coroutine that waits forever is never freed.
base::SharedTask<GoogleSignInUser> Never() { return base::SharedCompletion<GoogleSignInUser>().Task(); }

base::FreeTask<GoogleSignInUser> FindAsync(SimulatedGoogleSignIn::Answer answer) {
  const auto* person = answer == SimulatedGoogleSignIn::Answer::Sheet ? WhoWasLast() : WhoAnswers(answer);
  const bool isKnown = person && Preferences::GetInt(PermissionKey(*person)) == 1;
  co_await base::Delay(silentMs);
  if (!isKnown) throw SignInException(Status::SIGN_IN_REQUIRED, "No player has signed in on this device yet.");
  co_return GoogleSignInUser{person->googleId, Credential(*person), Credential(*person)};
}

base::SharedTask<GoogleSignInUser> AskAsync(SimulatedGoogleSignIn::Answer answer) {
  const auto* person = WhoAnswers(answer);
  if (answer == SimulatedGoogleSignIn::Answer::Sheet) {
    person = co_await AskOnSheet();
  } else {
    co_await base::Delay(choosingMs);
  }
  if (!person) throw SignInException(Status::CANCELED, "The player closed the sign-in.");
  if (!engine::Device::IsOnline()) throw SignInException(Status::NETWORK_ERROR, "There is no connection.");
  Preferences::Set(PermissionKey(*person), 1);
  Preferences::Set(lastKey, person->googleId);
  co_return GoogleSignInUser{person->googleId, Credential(*person), Credential(*person)};
}
}  // namespace

const std::array<SimulatedGoogleSignIn::Person, 2>& SimulatedGoogleSignIn::People() {
  static const std::array<Person, 2>& people = *new std::array<Person, 2>{
      Person{"104273965118204716352", "Camila Duarte", "camila.duarte@example.com", "avatars/peep05"},
      Person{"117840235569017448203", "Daniel Okoro", "daniel.okoro@example.com", "avatars/peep24"}};
  return people;
}

base::SharedTask<GoogleSignInUser> SimulatedGoogleSignIn::SignInSilently() {
  return Debug::answer == Answer::Timeout ? Never() : FindAsync(Debug::answer);
}
base::SharedTask<GoogleSignInUser> SimulatedGoogleSignIn::SignIn() {
  return Debug::answer == Answer::Timeout ? Never() : AskAsync(Debug::answer);
}

void SimulatedGoogleSignIn::SignOut() {
  for (const Person& person : People()) Preferences::Delete(PermissionKey(person));
  Preferences::Delete(lastKey);
}

}  // namespace sdk
