#include "tests/app/accounts/slow/Visit.h"

#include <unistd.h>

#include <csignal>
#include <cstring>
#include <utility>

#include "app/LevelPlayer.h"
#include "app/Program.h"
#include "app/Seen.h"
#include "base/SharedTask.h"
#include "base/Text.h"
#include "engine/platform/AppEvents.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "game/accounts/CloudObjects.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "game/parts/namesandphotos/PlayerProfileData.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/lettersandwords/SeasonalWordHunt.h"
#include "game/save/CurrencyManager.h"
#include "game/save/players/DevicePlayers.h"
#include "game/save/sections/ProfileData.h"
#include "game/save/sections/ProgressData.h"
#include "game/save/sections/SkinsData.h"
#include "game/save/sections/WalletData.h"
#include "game/world/state/WorldV3SaveFile.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "sdk/identity/SimulatedGoogleSignIn.h"
#include "server/core/INakamaApiService.h"
#include "tests/engine/platform/FailingDisk.h"

using engine::Preferences;
using Keys = game::PlayerPrefsKeys;

namespace {
constexpr const char *safe = "PROGRESS SAVED WITH GOOGLE", *invitation = "Sign in with Google",
                     *question = "WHICH PROGRESS?", *deletion = "DELETE ACCOUNT?", *loss = "DELETE PROGRESS?";
constexpr int boughtEnergy = 1000;  // more than the game gives by itself

bool Sees(const char* name) { return app::FindSeen(name).has_value(); }

std::string MarkOf(std::size_t win) {
  const int number = static_cast<int>(win) + 1;  // everybody has worn ball 0
  const int id = number < game::SkinsData::RegularIdLimit
                     ? number
                     : game::SkinsData::EventIdStart + number - game::SkinsData::RegularIdLimit;
  return game::SkinsData::SelectedUnlockedKey(id);
}
std::size_t WinOf(int id) {
  const bool isRegular = id < game::SkinsData::EventIdStart;
  return static_cast<std::size_t>(isRegular ? id
                                            : id - game::SkinsData::EventIdStart + game::SkinsData::RegularIdLimit) -
         1;
}

const sdk::SimulatedGoogleSignIn::Person& GoogleOf(Person person) {
  return sdk::SimulatedGoogleSignIn::People()[person];
}
std::string SignedInUser() {
  const auto api = sdk::MorvikTevlaServices::TryGet<server::INakamaApiService>();
  return api ? api->UserId() : "";
}
void SetName(Found& found, const std::string& name) { std::strncpy(found.name, name.c_str(), sizeof found.name - 1); }
}  // namespace

Visit::Visit(const Evening& evening, Diary& diary, ServerProcess& server, Tell tell)
    : evening_(evening),
      diary_(diary),
      server_(server),
      tell_(std::move(tell)),
      game_(app::StartGame),
      start_(evening.date.AddSeconds(evening.clockError)),
      other_(evening.who == Father ? Daughter : Father),
      own_(diary.traces[evening.who][evening.phone]),
      others_(diary.traces[other_][evening.phone]) {}

void Visit::Fail(const std::string& what) {
  tell_("  WRONG: " + what);
  tell_("  on the screen:\n" + app::DescribeInterface());
  std::strncpy(diary_.fault, what.c_str(), sizeof diary_.fault - 1);
  _exit(0);
}

// ---- time ----

void Visit::HearFrame() {
  const double played = game_.date.SecondsSince(start_);
  server_.SetDate(evening_.date.AddSeconds(played));
  if (evening_.killAfter > 0 && played > evening_.killAfter) {
    tell_("  killed after " + base::Format("{}", evening_.killAfter) + " s");
    _exit(0);
  }
}

// Taps the first of `ways` that is visible, until the goal is reached. Closes what is in the way.
bool Visit::Until(const std::function<bool()>& goal, double seconds, std::initializer_list<const char*> ways) {
  int idle = 0;
  for (const base::Date start = game_.date; !goal(); game_.RunFrames(1, goal)) {
    if (game_.date.SecondsSince(start) > seconds) return false;
    if (Sees(question)) {
      AnswerWhichProgress();
      continue;
    }
    if (Sees(deletion) && !isDeleting_) {  // the game asks again after an unfinished deletion
      tell_("  does not want to delete the account any more");
      game_.RunFrames(1);  // buttons take no tap before the player can have seen them
      app::TapOneOf(game_, {"Cancel"});
      continue;
    }
    idle = app::TapOneOf(game_, ways) ? 0 : idle + 1;
    if (idle > 3) app::TapOneOf(game_, {"Close", "No thanks", "Back"});
  }
  return true;
}

// ---- what the person sees ----

Found Visit::Here() const {
  Found found;
  for (std::size_t i = 0; i < diary_.wins; ++i) found.wins[i] = Preferences::GetInt(MarkOf(i)) == 1;
  found.level = Preferences::GetInt(Keys::VORTEL_CURRENT_MAX_LEVEL);
  found.coins = game::CurrencyManager::GetCurrency();
  SetName(found, Preferences::GetText(Keys::PROFILE_NAME));
  return found;
}

template <class Object, class Section>
static Section Read(const ServerProcess& server, const std::string& userId) {
  Section section;
  Object object;
  const std::string row = server.StoredIn(userId, "vtlsave" + section.Name());
  if (!row.empty() && base::FromJson(row, object)) section.ReadJson(object.Json);
  return section;
}
Found Visit::InAccount(const std::string& userId) const {
  Found found;
  for (const int id : Read<game::SkinsCloudObject, game::SkinsData>(server_, userId).SelectedUnlocked) {
    if (WinOf(id) < ::Win::Most) found.wins.set(WinOf(id));
  }
  found.level = Read<game::ProgressCloudObject, game::ProgressData>(server_, userId).MaxLevel;
  found.coins = Read<game::WalletCloudObject, game::WalletData>(server_, userId).Coins();
  SetName(found, Read<game::ProfileCloudObject, game::ProfileData>(server_, userId).PlayerName);
  return found;
}

bool Visit::HasOwn(const Found& found) const {
  for (std::size_t i = 0; i < diary_.wins; ++i) {
    if (found.wins[i] && diary_.win[i].who == evening_.who) return true;
  }
  return false;
}
bool Visit::HasOthers(const Found& found) const {
  for (std::size_t i = 0; i < diary_.wins; ++i) {
    if (found.wins[i] && diary_.win[i].who != evening_.who) return true;
  }
  return false;
}
// A guest may find an older progress: after each sign-out, the progress from before the first sign-in on this phone
// comes back.
bool Visit::HasLatest(const Found& found) const {
  for (std::size_t i = 0; i < diary_.wins; ++i) {
    const bool isExpected = own_.seen[i] && diary_.win[i].state == ::Win::Stored;
    if (isExpected && !found.wins[i]) return false;
  }
  return true;
}
bool Visit::IsOwn(const Found& here) const {
  return HasOwn(here) && !HasOthers(here) && (IsSignedIn() || HasLatest(here));
}
bool Visit::IsNew(const Found& found) { return found.wins.none() && found.level == 0; }
bool Visit::HasAccount(Person person) const { return !server_.AccountOfGoogle(GoogleOf(person).googleId).empty(); }
bool Visit::IsSignedIn() const {
  const std::string user = SignedInUser();
  return !user.empty() && user == server_.AccountOfGoogle(GoogleOf(evening_.who).googleId);
}
bool Visit::IsGuest() const {
  const std::string user = SignedInUser();
  return user.empty() || (user != server_.AccountOfGoogle(GoogleOf(Father).googleId) &&
                          user != server_.AccountOfGoogle(GoogleOf(Daughter).googleId));
}

// ---- the question ----

std::string Visit::Text(const Found& found) const {
  std::string text = base::Format("level {}, {} coins, named '{}', wins", found.level, found.coins, found.name);
  for (std::size_t i = 0; i < diary_.wins; ++i) {
    if (found.wins[i]) text += base::Format(" {}{}", std::string(NameOf(diary_.win[i].who), 1), i);
  }
  return text;
}
void Visit::GiveUp(const Found& lost, const Found& kept) {
  for (std::size_t i = 0; i < diary_.wins; ++i) {
    // What the person keeps in the midst of a deletion goes with the account.
    if (kept.wins[i] && diary_.win[i].state == ::Win::GivenUp && !isDeleting_) diary_.win[i].state = ::Win::Stored;
    if (lost.wins[i] && !kept.wins[i]) diary_.win[i].state = ::Win::GivenUp;
  }
}

void Visit::AnswerWhichProgress() {
  game_.RunFrames(1);  // buttons take no tap before the player can have seen them
  const std::string user =
      isSigningIn_ ? server_.AccountOfGoogle(Preferences::GetText("simulated.google.last")) : SignedInUser();
  const Found here = Here(), there = InAccount(user);
  tell_("  is asked WHICH PROGRESS? Here: " + Text(here) + ". In the account: " + Text(there));
  const bool isOthersHere = HasOthers(here), isOthersThere = HasOthers(there);
  if (isOthersThere && !isOthersHere) Fail("the game asked whether to take the other person's progress");
  constexpr int patience = 3;
  if (isOthersThere && ++unanswered_ <= patience) {
    tell_("  closes the question, since both sides have the other person's progress");
    app::TapOneOf(game_, {"Close"});
    return;
  }
  const bool isBorrower = isOthersHere && !isOthersThere;
  // The game cannot know whose progress a guest has made, even if an account's progress has replaced it since. The
  // borrower knows. A guest's progress lacks what the other person has last won here with the account.
  const bool isLatest = (here.wins & others_.seen) == others_.seen;
  bool isSurelyOthers = false;
  for (std::size_t i = 0; i < diary_.wins; ++i) {
    isSurelyOthers |= here.wins[i] && diary_.win[i].who == other_ && diary_.win[i].state == ::Win::Stored;
  }
  // After the other person's sign-out, the game asks whether the progress goes along into a new account.
  const bool isSignedOut = game::DevicePlayers::Current().signIn == game::DevicePlayer::SignIn::SignedOut;
  if (isBorrower && isSurelyOthers && isLatest && !isSignedOut && others_.isKnown) {
    Fail("the game asked a borrower about the other person's progress");
  }
  // Of two own progresses, the person always keeps the one that is further. Otherwise the phones would never agree.
  const bool keeps = !isBorrower && std::pair(here.level, here.coins) >= std::pair(there.level, there.coins);
  tell_(keeps ? "  keeps this device" : "  uses the account");
  hasAnswered_ = true;
  Traces& owners = isOthersHere && !isBorrower ? others_ : own_;
  owners.awaitsAccount = !keeps;
  if (!isBorrower) {
    keeps ? GiveUp(there, here) : GiveUp(here, there);
    // The game does not know whether an island that was a guest's belongs to the account's player. It waits then, and
    // comes back after a sign-out.
    // A new name after a sign-out makes the player a guest, too.
    const game::DevicePlayer player = game::DevicePlayers::Current();
    const bool isFromGuest = !owners.isKnown || player.HasNoAccount() || player.MayBeGuests();
    if (!keeps && isFromGuest) owners.left.isSure = false;
    if (!keeps) owners.hasGuest = true;
  }
  if (!app::TapOneOf(game_, {keeps ? "Keep this device" : "Use the account"}))
    Fail("the question has no button for the answer");
  game_.RunFrames(1);
  if (Sees(loss)) app::TapOneOf(game_, {"Yes"});  // the server has not told how far the account is
  if (keeps) return;
  constexpr double longest = 40;
  const auto hasCome = [&] { return (Here().wins & there.wins) == there.wins; };
  game_.RunFrames(longest, hasCome);
  owners.awaitsAccount = !hasCome();
}

// ---- accounts ----

bool Visit::SignOut() {
  tell_("  signs the account out");
  FailingDisk::lastWrite = evening_.killAtWrite;
  const std::string before = SignedInUser();
  // After a kill, the game cannot tell a sign-out from a deletion of the account on another phone. The next login then
  // takes the progress, as that of a guest.
  bool& isKnown = (IsSignedIn() ? own_ : others_).isKnown;
  const bool wasKnown = std::exchange(isKnown, false);
  const bool isDone =
      Until([&] { return SignedInUser() != before && Sees(invitation); }, 90, {"Yes", "Google", "Profile"});
  isKnown = wasKnown;
  return isDone;
}

bool Visit::SignIn(bool isSecondTry) {
  tell_("  signs in");
  own_.hasSignedIn = true;
  FailingDisk::lastWrite = evening_.killAtWrite;
  const auto isDone = [this] { return IsSignedIn() && (Sees(safe) || IsNew(Here())); };
  const auto isOthers = [this] { return !IsSignedIn() && !IsGuest(); };
  const bool hadOwn = HasOwn(Here());
  const int before = game::DevicePlayers::Current().number;
  isSigningIn_ = true;
  Until([&] { return isDone() || isOthers(); }, 120, {GoogleOf(evening_.who).name.c_str(), "Google", "Profile"});
  isSigningIn_ = false;
  if (isOthers()) {  // on a slow server, the other person's session may only just have begun
    if (isSecondTry) Fail("the sign-in led to the other person's account, although the right account was chosen");
    return SignOut() && SignIn(true);
  }
  if (hadOwn) ForgetWhatWaits(before);
  const std::bitset there = InAccount(SignedInUser()).wins;
  // Without a question, too, the account's progress may still be on its way.
  if (!hasAnswered_ && isDone() && (Here().wins & there) != there) own_.awaitsAccount = true;
  return isDone();
}

bool Visit::ComeToOwnProgress() {
  const bool isCalm = evening_.isOnline && !evening_.isServerIll && !evening_.isDiskFull;
  const auto hasOwn = [this] { return IsOwn(Here()); };
  Until(hasOwn, 20);
  if (!IsSignedIn() && !IsGuest()) {  // the other person has not signed out
    // Only the owner's account may come by itself: after the owner has linked it on a copy of this phone.
    const bool isOwner = OwnerOf(evening_.phone) == evening_.who;
    if (isOwner && !others_.hasSignedIn) Fail("the game has signed a borrower in by itself");
    if (!evening_.isOnline) return false;
    if (!SignOut()) return isCalm ? Fail("the other person's account could not be signed out"), false : false;
    Until(hasOwn, 20);
  }
  if (!IsSignedIn()) {
    const bool isOwner = OwnerOf(evening_.phone) == evening_.who;
    // Without a connection, the phone may still have the account that somebody else has left.
    if (isOwner && evening_.isOnline && !hasOwn() && !HasAccount(evening_.who))
      Fail("the progress of a guest is lost; the phone has " + Text(Here()));
    const bool wantsToSignIn = evening_.isLast || evening_.seed % 3 == 0 || HasAccount(evening_.who);
    if (hasOwn() && !(wantsToSignIn && evening_.isOnline)) return true;  // the person plays on as a guest
    if (!evening_.isOnline) return false;
    if (!SignIn()) return isCalm ? Fail("the sign-in failed"), false : false;
  }
  const auto hasArrived = [this] {
    return !HasOthers(Here()) && (HasOwn(Here()) || !HasOwn(InAccount(SignedInUser())));
  };
  if (Until(hasArrived, 60)) return true;
  if (evening_.isOnline && Sees(safe)) Fail("the person is signed in, but the phone has " + Text(Here()));
  return false;
}

void Visit::DeleteAccount() {
  tell_("  deletes the account");
  for (std::size_t i = 0; i < diary_.wins; ++i) {
    if (diary_.win[i].who == evening_.who) diary_.win[i].state = ::Win::GivenUp;
  }
  own_.left.isSure = false;
  // On the person's other phones, the progress is a guest's from then on.
  for (Traces& traces : diary_.traces[evening_.who]) traces.isKnown = false;
  Found last;
  const auto isGone = [&] {  // the phone begins a new game, or a guest who waits there gets it back
    const bool isThere = HasAccount(evening_.who);
    if (isThere) last = Here();
    return !isThere && (IsNew(Here()) || Here().wins != last.wins);
  };
  isDeleting_ = true;
  const bool isDone = Until(isGone, 60, {"Yes", "Delete account", "Profile"});
  isDeleting_ = false;
  if (!isDone) return tell_("  the deletion did not succeed");
  if (IsNew(Here())) own_.left = {};
}

// ---- play ----

void Visit::Stay(double seconds) {
  Until([] { return false; }, seconds);
}

// Nobody can play while the game starts or asks. It may also restart between two things that a person does.
void Visit::UntilPlayable() {
  Until([] { return !Sees(question) && game::SceneLoader::Instance(); }, 10);
}

void Visit::Win(Person who) {
  UntilPlayable();
  const std::size_t number = diary_.wins;
  if (number == ::Win::Most) return;
  constexpr int firstLevel = 12;  // far enough for the home screen
  if (IsNew(Here())) game::PlayerProfileData::SetName(NameOf(who));
  const int level = std::max(Preferences::GetInt(Keys::VORTEL_CURRENT_MAX_LEVEL), firstLevel) + 1 + evening_.seed % 3;
  const bool isShopping = evening_.seed % 7 < 2 && Here().coins > 2000;
  const int coins = (isShopping ? -700 : 1000) + static_cast<int>(number);
  diary_.win[number] = {who, level, coins, ::Win::Unsure};
  Traces& traces = diary_.traces[who][evening_.phone];
  traces.seen = Here().wins;
  traces.seen.set(number);
  ++diary_.wins;
  tell_("  wins " + std::to_string(number) + ": level " + std::to_string(level) +
        (isShopping ? ", and buys something" : ""));
  Preferences::Set(MarkOf(number), 1);
  for (const char* reached : {Keys::VORTEL_CURRENT_MAX_LEVEL, Keys::VORTEL_CURRENT_MAX_OPENNED_CHEST}) {
    Preferences::Set(reached, level);
  }
  Preferences::Set(Keys::VORTEL_CURRENT_LEVEL.Key(), level);
  game::CurrencyManager::AddCurrency(coins);
  game_.RunFrames(0.1);
  // On the other person's phone, the win waits until this person comes back there, unless it has reached the account.
  const bool isSafe = OwnerOf(evening_.phone) == who && !traces.awaitsAccount;
  if (!evening_.isDiskFull && isSafe) diary_.win[number].state = ::Win::Stored;
}

// ---- what is never in the cloud ----

namespace {
// The places on a phone that can hold the number of a LeftHere, see Life.h: island, countries, photo, and what waits to
// be opened.
struct Thing {
  const char* name;
  std::function<int()> read;
  std::function<void(int)> write;
};

Thing Preference(const char* name, const char* key) {
  return {name, [key] { return Preferences::GetInt(key); }, [key](int value) { Preferences::Set(key, value); }};
}
int BoughtEnergy() {
  const int energy = game::PlayerInfo::Instance().energyResource.amount;
  return energy < boughtEnergy ? 0 : energy - boughtEnergy;
}
void BuyEnergy(int amount) {
  Preferences::Set(Keys::MASTER_POPUP_SHOWED, 1);  // otherwise the island is new, and begins again when it is opened
  game::PlayerInfo::Instance().energyResource.Add(boughtEnergy + amount, true);
}

const std::vector<Thing>& Things() {
  constexpr const char *countries = "life", *photo = game::PlayerProfileData::PictureKey;
  static const std::vector<Thing> things = {
      {"energy", BoughtEnergy, BuyEnergy},
      {"countries", [] { return std::atoi(game::WorldV3SaveFile::Get(countries).c_str()); },
       [](int value) { game::WorldV3SaveFile::Set(countries, std::to_string(value)); }},
      {"photo", [] { return std::atoi(Preferences::GetText(photo).c_str()); },
       [](int value) { Preferences::Set(photo, std::to_string(value)); }},
      Preference("country gifts", "CountryMilestones_gamesPlayedLastGift"),
      Preference("prize", game::SeasonalWordHunt::KeyPrizeCoins),
  };
  return things;
}
}  // namespace

void Visit::LeaveSomethingHere() {
  UntilPlayable();
  LeftHere& left = own_.left;
  left = {static_cast<int>(diary_.wins) * 10 + evening_.phone + 1, false};
  for (const Thing& thing : Things()) thing.write(left.number);
  tell_("  leaves things here: " + std::to_string(left.number));
  game_.RunFrames(0.1);
  left.isSure = !evening_.isDiskFull;
}

std::string Visit::WhatIsWrongHere() const {
  const LeftHere &own = own_.left, &others = others_.left;
  for (const Thing& thing : Things()) {
    const int found = thing.read();
    if (found == own.number) continue;
    if (own.isSure)
      return base::Format("the person's {} on this phone was {}, and is now {}", thing.name, own.number, found);
    if (found != 0 && found == others.number)
      return base::Format("the phone shows the other person's {}: {}", thing.name, found);
  }
  return "";
}

void Visit::CheckWhatWasLeftHere() {
  constexpr double patience = 15;  // the game may be restarting with it just now
  if (!Until([this] { return WhatIsWrongHere().empty(); }, patience)) Fail(WhatIsWrongHere());
  own_.left.isSure =
      std::ranges::all_of(Things(), [this](const Thing& thing) { return thing.read() == own_.left.number; });
}

// Call it if the account's progress may have taken the place of a guest's: what the guest has left here waits, too.
void Visit::ForgetWhatWaits(int former) {
  if (game::DevicePlayers::Current().number == former) return;
  own_.left.isSure = false;
  own_.hasGuest = true;
}

// ---- the evening ----

void Visit::BeginOnNewPhone() {
  app::ComeToLevel(game_, 1);  // so that no tutorial is left
  Win(evening_.who);
  diary_.isBegun[evening_.phone] = true;
}

void Visit::PutAway() {
  if (evening_.isLast || evening_.seed % 2 == 0) game_.Leave(2);
  diary_.found[evening_.phone] = Here();
  const Found account = IsSignedIn() ? InAccount(SignedInUser()) : Found();
  const bool hasAccounts = account.wins.any() && (Here().wins & account.wins) == account.wins;
  if (hasAccounts) own_.awaitsAccount = false;
  // On a full disk, the game forgets at its end that the person has signed in.
  if (hasAccounts && Here().wins == account.wins && !evening_.isDiskFull) own_.isKnown = true;
  for (std::size_t i = 0; i < diary_.wins; ++i) {
    if (account.wins[i] && diary_.win[i].state == ::Win::Unsure) diary_.win[i].state = ::Win::Stored;
  }
  if (IsOwn(Here())) own_.seen = Here().wins;
  if (IsGuest() && !SignedInUser().empty() && !evening_.isDiskFull) {
    own_.hasSignedIn = others_.hasSignedIn = false;
  }
  tell_("  puts the phone away: " + Text(Here()));
  game_.End();
  diary_.isPutAway = true;
}

void Visit::Play() {
  game_.date = start_;
  base::Date::Pretend(start_);  // a new phone stores its first values before the first frame
  game_.seed = evening_.seed;
  game_.SetFrames(100, 100);
  game_.SetOnline(evening_.isOnline);
  sdk::SimulatedGoogleSignIn::Debug::answer = sdk::SimulatedGoogleSignIn::Answer::Sheet;
  engine::AppEvents::Frame.Add([this] { HearFrame(); });
  if (evening_.isServerIll) server_.Disturb(1 + evening_.seed % 8, static_cast<unsigned>(evening_.seed));
  if (!diary_.isBegun[evening_.phone]) BeginOnNewPhone();
  FailingDisk::isFull = evening_.isDiskFull;
  UntilPlayable();
  if (!Until([this] { return Sees("Profile") || IsNew(Here()); }, 60)) Fail("the home screen did not appear");
  if (!Until([this] { return !IsNew(Here()); }, 20)) {
    // The game was killed after a new game had begun. Only the first levels lead to the home screen, whichever person
    // is signed in.
    Win(IsSignedIn() || IsGuest() ? evening_.who : other_);
  } else if (ComeToOwnProgress()) {
    const int player = game::DevicePlayers::Current().number;
    // Until the account's progress has come, the phone shows what the person has won here as a guest.
    if (!own_.awaitsAccount) CheckWhatWasLeftHere();
    if (!evening_.isLast) Enjoy();
    const auto isHome = [] { return Sees("Profile") || Sees(safe); };  // false in the first levels of a new game
    if (evening_.away > 0 && isHome()) LeaveInBackground();
    Stay(evening_.isLast ? 25 : evening_.seed % 30);
    ForgetWhatWaits(player);
    if (evening_.signsOut && isHome() && IsSignedIn()) SignOut();
  } else {
    tell_("  does not play: there is " + Text(Here()));
  }
  PutAway();
}

// The phone stops the game some seconds after it was left. Life continues it when the other phone was put away.
static base::SharedTask<> StopAsync() {
  co_await base::Delay(25'000);
  raise(SIGSTOP);
}

void Visit::LeaveInBackground() {
  tell_("  leaves the game in the background");
  base::Launch("the phone stops the game", StopAsync());
  game_.Leave(evening_.away);
  tell_("  returns to the game");
  const bool isBack = ComeToOwnProgress();
  isBack ? Win(evening_.who) : tell_("  does not play on: there is " + Text(Here()));
}

void Visit::Enjoy() {
  if (evening_.deletesAccount && IsSignedIn()) DeleteAccount();
  Win(evening_.who);
  if (evening_.seed % 2 == 0) LeaveSomethingHere();
  if (evening_.seed % 5 == 0 || !std::string(Here().name).starts_with(NameOf(evening_.who))) {
    game::PlayerProfileData::SetName(NameOf(evening_.who) + std::to_string(diary_.wins));
  }
}
