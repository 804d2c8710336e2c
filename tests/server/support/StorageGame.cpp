#include "tests/server/support/StorageGame.h"

#include <algorithm>
#include <filesystem>
#include <random>
#include <set>

#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/DiagnosticsService.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "tests/base/support/FakeTime.h"
#include "tests/server/support/StandInStorage.h"
#include "tests/server/support/TestStorage.h"

using namespace server;
using Names = std::set<std::string>;

namespace {
// A second class of the same kind, since a fault of one object may affect the other.
struct Pouch : Purse {
  StorageType Type() const override { return StorageType::Of<Pouch>(); }
};
struct Chest : Purse {  // stored only on the device
  StorageType Type() const override { return StorageType::Of<Chest>(); }
};
const std::vector<StorageObjectDefinition>& Types() {
  static const std::vector<StorageObjectDefinition> types = {{.Key = "purse", .Type = StorageType::Of<Purse>()},
                                                             {.Key = "pouch", .Type = StorageType::Of<Pouch>()}};
  return types;
}
// The chest must stay last, since Do reaches only the two synchronized types by limiting the index
// to the size of Types.
std::vector<StorageObjectDefinition> AllTypes() {
  std::vector<StorageObjectDefinition> all = Types();
  all.push_back({.Key = "chest", .Type = StorageType::Of<Chest>(), .LocalOnly = true});
  return all;
}

Names In(IStorageObject& object) {
  // The storage may work on the same object, so its content is read under its own lock. The cast
  // needs an object derived from Purse, as all types here are.
  const std::lock_guard lock(object.Content());
  Names names;
  for (const auto& [name, count] : static_cast<Purse&>(object).counts) names.insert(name);
  return names;
}
// Tells whether `some` is a subset of `all`. The algorithm needs sorted ranges, which sets are; an
// empty `some` is a subset of anything.
bool Has(const Names& all, const Names& some) { return std::ranges::includes(all, some); }
std::string Text(const Names& names) {
  std::string text;
  for (const std::string& name : names) text += name + " ";
  return text;
}

// Resolves conflicts for both phones by keeping the names of both copies, so that a merge itself
// never loses one. It also notes conflicts that should not have come up; the game reads `fault`
// after its steps.
class Merging : public IConflictResolver {
 public:
  base::FreeTask<Decisions> Resolve(Conflicts conflicts, std::shared_ptr<IConflictSnapshot>,
                                    base::CancellationToken token) override {
    Decisions decisions;
    // The pause is reset before the wait begins, so it delays one merge only.
    if (pauseMs > 0) co_await base::Delay(std::exchange(pauseMs, 0), token);
    token.ThrowIfCancelled();
    for (const ConflictInfo& conflict : conflicts) {
      if (conflict.IsAutoResolved()) continue;
      const Names mine = In(*conflict.LocalObject), theirs = In(*conflict.RemoteObject);
      const Purse &there = static_cast<Purse&>(*conflict.RemoteObject),
                  &here = static_cast<Purse&>(*conflict.LocalObject);
      // If the phone has all names of the server and the same coins, the server merely has an
      // older version, and the phone should have uploaded without a conflict. For example, {7a1,
      // 7a2} against {7a1} is a fault. An empty server copy is exempt.
      if (Has(mine, theirs) && !theirs.empty() && there.coins == here.coins)
        if (!canRepeat) fault = "no conflict: the server has an earlier version of " + Text(mine);
      const auto merged = std::static_pointer_cast<Purse>(conflict.LocalObject->Type().Create());
      merged->coins = std::max(there.coins, here.coins);  // the server requests higher and higher numbers
      merged->skins = std::min(there.skins, here.skins);  // a merge must not add what neither copy had
      for (const Names& names : {mine, theirs}) {
        for (const std::string& name : names) merged->counts[name] = 1;
      }
      decisions[conflict.Key] = ConflictDecision(ConflictResolution::UseMerged, merged);
    }
    co_return decisions;
  }
  std::string fault;
  int pauseMs = 0;         // the length of the next merge, during which the player continues
  bool canRepeat = false;  // the phone may send an upload again that it has forgotten
};

// One action of a game. `device` is 0 or 1 and selects the phone; `number` is from 0 to 999, and
// each kind draws its own choices from it by division and remainder.
struct Step {
  enum Kind {
    Change,
    Claim,
    Flush,
    Wait,
    Fault,
    Kill,
    SignOut,
    Switch,
    Sync,
    Wish,
    Disk,
    BackUp,
    ComeBack,
    Quiet,
    Look,
    Adopt,
    Hesitate
  } kind;
  int device, number;
};
// Must have the order of Kind, since the report uses the kind as the index.
constexpr const char* stepNames[] = {"Change",   "Claim",  "Flush", "Wait",  "Fault",   "Kill",
                                     "SignOut",  "Switch", "Sync",  "Wish",  "Disk",    "BackUp",
                                     "ComeBack", "Quiet",  "Look",  "Adopt", "Hesitate"};

std::vector<Step> StepsOf(int seed, int count) {
  // The standard fixes the sequence of this generator, and plain remainders are used instead of
  // distributions, so a seed gives the same steps everywhere.
  std::mt19937 random(static_cast<unsigned>(seed));
  // Repeated entries are weights: of 18, Change has 5, Flush and Wait 4 each, Fault and Sync 2
  // each, and Kill 1.
  constexpr Step::Kind kinds[] = {Step::Change, Step::Change, Step::Change, Step::Flush, Step::Flush,  Step::Flush,
                                  Step::Wait,   Step::Wait,   Step::Wait,   Step::Fault, Step::Fault,  Step::Kill,
                                  Step::Sync,   Step::Sync,   Step::Change, Step::Flush, Step::Change, Step::Wait};
  std::vector<Step> steps;
  for (int i = 1; i <= count; ++i) {
    Step::Kind kind = kinds[random() % std::size(kinds)];
    // Later lines overrule earlier ones, so every 25th step is Quiet whatever was drawn before. A
    // new draw in between changes all steps that follow for the same seed.
    if (random() % 60 == 0) kind = Step::SignOut;
    if (random() % 60 == 0) kind = Step::Switch;
    if (random() % 30 == 0) kind = Step::Wish;
    if (random() % 12 == 0) kind = Step::Disk;
    if (random() % 10 == 0) kind = Step::Look;
    if (random() % 20 == 0) kind = Step::Adopt;
    if (random() % 10 == 0) kind = Step::Claim;
    if (random() % 12 == 0) kind = Step::Hesitate;
    if (random() % 40 == 0) kind = random() % 2 ? Step::BackUp : Step::ComeBack;
    if (i % 25 == 0) kind = Step::Quiet;
    // Parts in braces are evaluated from left to right, so the device is drawn before the number.
    steps.push_back({kind, static_cast<int>(random() % 2), static_cast<int>(random() % 1000)});
  }
  return steps;
}

// One game with its own time, server and phones. The accounts are "7" and "8", and every name
// begins with its account, which shows when data gets into the wrong one.
class Game {
 public:
  Game() {
    for (const std::string user : {"7", "8"}) {
      for (const auto& one : Types()) {
        // Gives for example {"counts":{"7purse":1},"skins":{"old":1}} with sequence 0. Real skins
        // are a list, so this row cannot be read until ReadLegacyRows changes it.
        storage_.Put(user, one.Key, {.data = R"({"counts":{")" + Legacy(user, one) + R"(":1},)" + unreadable_ + "}"});
      }
    }
    // Both phones start with the same account, so they compete for its storage from the beginning.
    for (Phone& phone : phones_) SignIn(phone, "7");
  }
  std::string Play(const std::vector<Step>& steps) {
    for (const Step& step : steps) {
      if (std::string fault = Do(step); !fault.empty()) return fault;
    }
    // A last quiet moment checks what the final steps have done.
    return Do({Step::Quiet, 0, 0});
  }

 private:
  struct Phone {
    StorageDevice device;
    // Names that each flush saves, by key.
    std::vector<std::pair<base::SharedTask<FlushResult>, std::map<std::string, Names>>> flushes = {};
    Names saved = {};  // names shown as saved on this phone, for the signed-in account
    Names kept = {};   // the same for the chest
    bool isSpoilt = false;
    bool canForget = false;  // may lose what only the disk has, since it cannot be read
  };

  void SignIn(Phone& phone, const std::string& user) {
    time_.Finish(phone.device.player->SignIn(user));
    Open(phone);
  }
  void Open(Phone& phone) {
    // The data of the previous user must be gone before the new synchronization starts. That one
    // is not waited for, so the next steps run into it.
    time_.WaitFor(phone.device->InvalidatePreviousUserDataAsync({}));
    sdk::Forget(base::Settled(phone.device->EnsureSyncedAsync({})));
  }
  Names Load(Phone& phone) {
    Names names;
    for (const auto& one : Types()) names.merge(In(*time_.Finish(phone.device->LoadAsync(one.Type, {}))));
    return names;
  }

  // The chest never leaves its phone, so its names are kept apart and compared only with that
  // phone.
  static void NoteSaved(Phone& phone, const std::string& key, const Names& names) {
    (key == "chest" ? phone.kept : phone.saved).insert(names.begin(), names.end());
  }

  // Collects the names saved since the last call.
  void Collect(Phone& phone) {
    // Flushes under way stay in the list. Failed ones are dropped without a promise, and
    // successful ones are judged key by key.
    std::erase_if(phone.flushes, [&](const auto& flush) {
      const auto& [task, names] = flush;
      if (!task.HasEnded()) return false;
      if (!task.HasSucceeded()) return true;
      for (const auto& [key, outcome] : task.Result().Outcomes) {
        const auto some = names.find(key);
        if (some == names.end()) continue;
        // Relies on the order of the outcomes in the enumeration.
        const bool isSaved = outcome >= FlushKeyOutcome::SavedToServer && outcome <= FlushKeyOutcome::ServerCopyAdopted;
        if (isSaved && !phone.canForget) NoteSaved(phone, key, some->second);
        // Only this outcome obliges the server, and thus every phone of the account. The other
        // saved outcomes bind just this phone.
        if (outcome == FlushKeyOutcome::SavedToServer) {
          confirmed_[phone.device.player->UserId()].insert(some->second.begin(), some->second.end());
        }
      }
      return true;
    });
  }

  // Only changes that the phone reports as unsynchronized may be lost.
  void Leave(Phone& phone) {
    // Finished flushes are booked under the current user id, so this must happen before another
    // user signs in.
    Collect(phone);
    // Without unsynchronized changes, everything shown as saved must be on the server, and other
    // phones have to find it there.
    if (!phone.device->HasUnsyncedChanges()) {
      confirmed_[phone.device.player->UserId()].insert(phone.saved.begin(), phone.saved.end());
    }
    phone.saved.clear();
    phone.flushes.clear();
    phone.kept.clear();
  }

  // An earlier release has left rows that this build cannot read and nothing may replace. A later build can read them.
  static std::string Legacy(const std::string& user, const StorageObjectDefinition& one) { return user + one.Key; }
  std::string ReadLegacyRows() {
    // Runs only once in a game, at the first quiet moment.
    if (!std::exchange(hasLegacyRows_, false)) return "";
    for (const std::string user : {"7", "8"}) {
      for (const auto& one : Types()) {
        StandInStorage::Row row = storage_.Find(user, one.Key).value_or(StandInStorage::Row());
        const std::size_t place = row.data.find(unreadable_);
        // The exact text must still be in the row; otherwise a phone has overwritten what it could
        // not read.
        if (place == std::string::npos) return "an unreadable row was replaced: " + one.Key + " of " + user;
        // Turns the skins into an empty list and leaves the counts alone. From here on the old
        // name must survive like any confirmed one.
        row.data.replace(place, unreadable_.size(), R"("skins":[])");
        storage_.Put(user, one.Key, row);
        confirmed_[user].insert(Legacy(user, one));
      }
    }
    return "";
  }

  std::string Do(const Step& step) {
    const bool needsRows = step.kind == Step::Wish || step.kind == Step::BackUp || step.kind == Step::ComeBack;
    // These steps are skipped until the old rows have become readable.
    if (hasLegacyRows_ && needsRows) return "";
    Phone& phone = phones_[step.device];
    StorageDevice& device = phone.device;
    Collect(phone);
    switch (step.kind) {
      case Step::Change:
      case Step::Claim: {  // saves only this object
        // With number 5, Claim takes entry 5 % 3 = 2, the chest, whereas Change takes entry 5 % 2
        // = 1, the pouch.
        const std::size_t kinds = step.kind == Step::Claim ? AllTypes().size() : Types().size();
        const StorageObjectDefinition one = AllTypes()[static_cast<std::size_t>(step.number) % kinds];
        const auto loading = device->LoadAsync(one.Type, {});
        time_.Pass(0);
        if (!loading.HasSucceeded()) break;  // the storage is busy, and the player waits
        const auto purse = std::static_pointer_cast<Purse>(loading.Result());
        {
          const std::lock_guard lock(purse->Content());
          // Names look like "7a12": the user, the phone and a running number that is never used
          // twice in a game.
          purse->counts[device.player->UserId() + (step.device ? "b" : "a") + std::to_string(++last_)] = 1;
        }
        if (purse->IsDeleted()) break;
        if (step.kind == Step::Change) {
          device->TryMarkDirty(one.Type);
        } else {
          // Only the names that the purse holds now are booked with this flush; later ones need
          // another flush.
          phone.flushes.emplace_back(device->Flush(purse, Patience(step.number)),
                                     std::map<std::string, Names>{{one.Key, In(*purse)}});
        }
        break;
      }
      case Step::Flush: {
        std::map<std::string, Names> names;
        for (const StorageObjectDefinition& one : Types()) {
          // A type that cannot be marked now gets no names in the books, so nothing is expected of
          // it.
          if (device->TryMarkDirty(one.Type) != MarkDirtyStatus::Marked) continue;
          const auto loading = device->LoadAsync(one.Type, {});
          time_.Pass(0);
          if (loading.HasSucceeded()) names[one.Key] = In(*loading.Result());
        }
        if (!names.empty()) phone.flushes.emplace_back(device->FlushDirty(Patience(step.number)), names);
        break;
      }
      case Step::Hesitate:
        resolver_->pauseMs = step.number;
        break;
      case Step::Wait:
        time_.Pass(std::array{0.0, 0.05, 0.3, 2.0, 40.0}[static_cast<std::size_t>(step.number) % 5]);
        break;
      case Step::Fault: {
        const char* calls[] = {StandInStorage::put,         StandInStorage::put,      StandInStorage::get,
                               StandInStorage::synchronize, StandInStorage::complete, StandInStorage::complete};
        const ::Fault faults[] = {::Fault::Cut(),
                                  ::Fault::Late(0.1),
                                  ::Fault::Slow(2),
                                  ::Fault::Slow(60),
                                  ::Fault::Refuse(StatusCode::Unavailable),
                                  ::Fault::Twice()};
        // One number makes three choices. 100 gives call 100 % 6 = 4, which is complete, fault 100
        // / 6 % 6 = 4, which is the refusal, and 1 + 100 % 4 = 1 as the last argument. Put and
        // complete are listed twice and so get twice as many faults.
        server_->Next(calls[step.number % 6], faults[step.number / 6 % 6], 1 + step.number % 4);
        break;
      }
      case Step::Kill:
        time_.Pass(0.2);  // a program cannot start faster
        Collect(phone);
        // Names of flushes still under way count as saved, because a killed program must find them
        // again on a healthy disk. Changes that were only marked are not booked.
        if (!phone.isSpoilt) {
          for (const auto& [task, names] : phone.flushes) {
            for (const auto& [key, some] : names) NoteSaved(phone, key, some);
          }
        }
        phone.flushes.clear();
        device.Restart();
        Open(phone);
        break;
      case Step::SignOut: {
        const base::CancellationSource patience;
        // Limits the upload to 5000 milliseconds, so a failing server cannot hold up the player
        // who leaves.
        patience.CancelAfter(5000);
        time_.WaitFor(base::Settled(device->UploadBeforeLogoutAsync(patience.Token())));
        // Must come after the attempt to upload and before the shutdown, since it asks the device
        // for unsynchronized changes and needs the old user id.
        Leave(phone);
        time_.WaitFor(device->ShutdownAsync(true));
        SignIn(phone, step.number % 2 ? "7" : "8");
        break;
      }
      case Step::Switch: {
        const std::string user = step.number % 2 ? "7" : "8";
        // Changes the user without an upload or a shutdown. If the same user signs in again, the
        // books stay valid.
        if (user != device.player->UserId()) Leave(phone);
        SignIn(phone, user);
        break;
      }
      case Step::Sync:
        sdk::Forget(base::Settled(device->EnsureSyncedAsync(Patience(step.number))));
        break;
      case Step::Look: {  // reads without changing anything
        // The type and the way of reading are chosen independently: 7 gives type 7 / 3 % 2 = 0,
        // the purse, and way 7 % 3 = 1, a fetch of the server's copy.
        const StorageType type = Types()[static_cast<std::size_t>(step.number) / 3 % 2].Type;
        if (step.number % 3 == 0) {
          sdk::Forget(base::Settled(device->LoadWithOriginAsync(type, {})));
        } else if (device->IsSynced()) {
          if (step.number % 3 == 1) sdk::Forget(base::Settled(device->FetchRemoteAsync(type, {})));
          if (step.number % 3 == 2) sdk::Forget(base::Settled(device->GetObjectsAsync({type}, false, true, {})));
        }
        break;
      }
      case Step::Adopt:
        if (device->IsSynced())
          Adopt(phone, Types()[static_cast<std::size_t>(step.number) % 2].Type, step.number % 4 < 2);
        break;
      case Step::Wish: {  // the server requests a change
        const std::string& user = device.player->UserId();
        const std::string& key = Types()[static_cast<std::size_t>(step.number) % 2].Key;
        // The running number becomes the coins, so a later wish is always higher, and a merge that
        // takes the maximum keeps it.
        wishes_[user + key] = ++last_;
        storage_.Override(user, key, R"({"coins":)" + std::to_string(last_) + "}");
        break;
      }
      case Step::Disk:
        SpoilDisk(phone, step.number);
        break;
      case Step::BackUp:
        storage_.BackUp();
        for (const std::string user : {"7", "8"}) {
          for (const auto& one : Types()) backedUp_[user + one.Key] = NumberOnServer(user, one.Key);
        }
        break;
      case Step::ComeBack:
        return ComeBack(phone);
      default:
        // Quiet ends here. BeQuiet returns the resolver's fault itself.
        return BeQuiet();
    }
    return resolver_->fault;
  }

  // Returns a caller's token, which sometimes gets cancelled.
  base::CancellationToken Patience(int number) {
    // Two of three numbers give a token that never gets cancelled.
    if (number % 3 > 0) return {};
    const base::CancellationSource stop;
    // 9 cancels after 9 / 30 = 0 milliseconds, 999 after 33, and 996, which is divisible by 4,
    // after 4980. This hits calls at once, early or late.
    stop.CancelAfter(number % 4 > 0 ? number / 30 : number * 5);
    stops_.push_back(stop);
    return stop.Token();
  }

  // The player chooses the server's copy: data that only this device had may be lost.
  void Adopt(Phone& phone, StorageType type, bool looksFirst) {
    // The captures live in the lambda object, not in the coroutine, so `adopt` must exist until
    // the coroutine has ended. The wait below ensures that.
    const auto adopt = [&]() -> base::SharedTask<> {
      if (!looksFirst) co_await phone.device->GetObjectsAsync({type}, true, true, {});
      const auto preview = looksFirst ? co_await phone.device->FetchRemoteAsync(type, {}) : nullptr;
      if (preview) co_await phone.device->AdoptRemoteAsync(preview, {});
    };
    time_.WaitFor(base::Settled(adopt()));
    Collect(phone);
    // Flushes that are still open may have been overtaken by the server's copy, so they no longer
    // promise anything.
    phone.flushes.clear();
    Names left;
    for (const auto& one : Types()) {
      const auto loading = phone.device->LoadAsync(one.Type, {});
      time_.WaitFor(base::Settled(loading));
      if (loading.HasSucceeded()) left.merge(In(*loading.Result()));
    }
    // Only names that are still there remain promised. Confirmed names are not reduced, since the
    // server's copy must contain them.
    std::erase_if(phone.saved, [&](const std::string& name) { return !left.contains(name); });
  }

  void SpoilDisk(Phone& phone, int number) {
    // Disk faults do not add up: each step starts with a healthy disk.
    RepairDisk(phone);
    const std::string purse =
        std::filesystem::path(phone.device.FileOf(AllTypes()[static_cast<std::size_t>(number) / 12 % 3].Key))
            .filename();
    // The number selects the files, reading or writing, and the object: 28 gives list 28 % 6 = 4
    // with all four files, 28 / 6 % 2 = 0 for reading, and 28 / 12 % 3 = 2, the chest. The empty
    // list only repairs the disk.
    const std::vector<std::string> files[] = {
        {purse}, {".indoubt"}, {".heldrows"}, {".owner"}, {purse, ".indoubt", ".heldrows", ".owner"}, {}};
    const std::vector<std::string>& some = files[number % 6];
    if (std::ranges::find(some, ".indoubt") != some.end()) resolver_->canRepeat = true;
    phone.isSpoilt = !some.empty();
    // Refused writes leave older files in place, so names already shown as saved must survive.
    // Just a kill promises nothing new while the disk is spoilt.
    if (number / 6 % 2) return phone.device.RefuseWrites(some);
    // If the object's own file cannot be read, data that only this phone had may be gone, so its
    // books start anew.
    phone.canForget = std::ranges::find(some, purse) != some.end();
    if (phone.canForget) {
      phone.saved.clear();
      phone.kept.clear();
    }
    phone.device.RefuseReads(some);
  }
  void RepairDisk(Phone& phone) {
    // Must come before the flags are reset, so flushes that ended on the spoilt disk are judged by
    // its rules.
    Collect(phone);
    phone.canForget = phone.isSpoilt = false;
    phone.device.RepairDisk();
  }

  std::int64_t NumberOnServer(const std::string& user, const std::string& key) const {
    return storage_.Find(user, key).value_or(StandInStorage::Row()).sequence;
  }

  // Restores the server from its backup. Nothing of the signed-in accounts may be lost, unless the backup is from just
  // before the last write, which the sequence numbers cannot show.
  std::string ComeBack(const Phone& first) {
    // Both phones must be in step with the server before it goes back in time.
    if (std::string fault = BeQuiet(); !fault.empty()) return fault;
    for (const Phone& phone : phones_) {
      const std::string& user = phone.device.player->UserId();
      for (const auto& one : Types()) {
        // No backup gives 0 and skips the restore. If the backup has number 8, the server must
        // have reached at least 10 in each row of the signed-in accounts.
        const std::int64_t backedUp = backedUp_[user + one.Key];
        if (backedUp == 0 || NumberOnServer(user, one.Key) < backedUp + 2) return "";
      }
    }
    storage_.ComeBack();
    // Wishes made after the backup are gone from the server, so nobody can apply them.
    wishes_.clear();
    for (auto& [user, names] : confirmed_) {
      // A signed-in phone can upload again what the backup lacks. For the other accounts nobody
      // can, so their promises shrink to the restored rows.
      if (std::ranges::any_of(phones_, [&](const Phone& phone) { return phone.device.player->UserId() == user; })) {
        continue;
      }
      Names left;
      for (const auto& one : Types()) {
        const std::string row = storage_.Find(user, one.Key).value_or(StandInStorage::Row()).data;
        if (!row.empty()) left.merge(In(*SyncedStorageSerializer::Deserialize(one.Type, row)));
      }
      std::erase_if(names, [&](const std::string& name) { return !left.contains(name); });
    }
    time_.Finish(first.device->EnsureSyncedAsync({}));
    return BeQuiet();
  }

  // Ends all faults, lets both phones synchronize and then checks every promise. Returns the first
  // one that was broken, or an empty text.
  std::string BeQuiet() {
    server_->CalmDown();
    for (Phone& phone : phones_) RepairDisk(phone);
    time_.Pass(200);
    // Comes before the rounds below, so the phones must pick up the old names in them.
    if (std::string fault = ReadLegacyRows(); !fault.empty()) return fault;
    // In the first round phone a finishes before phone b has uploaded. The second round brings the
    // changes of b to a.
    for (int round = 0; round < 2; ++round) {
      for (Phone& phone : phones_) {
        time_.Finish(phone.device->EnsureSyncedAsync({}));
        time_.Finish(phone.device->FlushDirty({}));
        time_.Finish(phone.device->UploadBeforeLogoutAsync({}));
      }
    }
    // Phone b was the last to upload, so a fetches the final state once more before the
    // comparison.
    time_.Finish(phones_[0].device->EnsureSyncedAsync({}));
    for (Phone& phone : phones_) {
      Collect(phone);
      const Names names = Load(phone);
      const Names chest = In(*time_.Finish(phone.device->LoadAsync(StorageType::Of<Chest>(), {})));
      if (!Has(chest, phone.kept)) return "local data is lost: " + Text(phone.kept) + " of " + Text(chest);
      const std::string& user = phone.device.player->UserId();
      // A name without the user id at its start comes from the other account.
      if (std::ranges::any_of(names, [&](const std::string& name) { return !name.starts_with(user); })) {
        return "the phone has data of another account: " + Text(names);
      }
      if (!Has(names, phone.saved))
        return "data saved on this phone is lost: " + Text(phone.saved) + " of " + Text(names);
      // Also covers names from the other phone and from earlier sign-ins, unlike the check before.
      if (!Has(names, confirmed_[user]))
        return "data that the server has confirmed is lost: " + Text(confirmed_[user]) + " of " + Text(names);
      if (phone.device->HasUnsyncedChanges()) return "some changes were not uploaded";
      for (const auto& one : Types()) {
        const auto purse = std::static_pointer_cast<Purse>(time_.Finish(phone.device->LoadAsync(one.Type, {})));
        // Merges keep the higher number of coins, so at least the latest wish must be there.
        // Without a wish the limit is 0.
        if (purse->coins < wishes_[user + one.Key]) return "an override of the server was not applied";
      }
      // Nothing is left to upload here, so from now on each phone of this account must have these
      // names.
      confirmed_[user].insert(phone.saved.begin(), phone.saved.end());
    }
    const bool isSameUser = phones_[0].device.player->UserId() == phones_[1].device.player->UserId();
    const auto text = [&](Phone& phone) {
      std::string all;
      for (const auto& one : Types()) {
        // Compares the complete text for the server, so different coins or skins are found as well
        // as missing names.
        all += SyncedStorageSerializer::Serialize(*time_.Finish(phone.device->LoadAsync(one.Type, {}))).Remote;
      }
      return all;
    };
    if (isSameUser && text(phones_[0]) != text(phones_[1])) return "the two phones have different data";
    // Uploads are settled now, so a repeated one would again be a fault.
    resolver_->canRepeat = false;
    return resolver_->fault;
  }

  // Members are destroyed in reverse order, so the phones go first and the time last. The storage
  // needs the server and therefore follows it.
  FakeTime time_;
  const std::shared_ptr<StandInServer> server_ = std::make_shared<StandInServer>();
  StandInStorage storage_{server_};
  const std::shared_ptr<Merging> resolver_ = std::make_shared<Merging>();
  // The phones share the server and the resolver and differ only in their installation id.
  Phone phones_[2] = {{StorageDevice(server_, "a", resolver_, AllTypes())},
                      {StorageDevice(server_, "b", resolver_, AllTypes())}};
  std::map<std::string, Names> confirmed_;        // names that must never be lost, by user id
  std::map<std::string, std::int64_t> backedUp_;  // sequence numbers in the backup, by user id and key
  std::map<std::string, int> wishes_;             // the latest requested changes, by user id and key
  std::vector<base::CancellationSource> stops_;
  const std::string unreadable_ = R"("skins":{"old":1})";
  bool hasLegacyRows_ = true;
  int last_ = 0;
};

// Each call plays a new game, so runs do not affect one another. An exception becomes a fault
// text, which lets Shrink treat it like any other failure.
std::string Play(const std::vector<Step>& steps) {
  try {
    return Game().Play(steps);
  } catch (const std::exception& error) {
    return std::string("exception: ") + error.what();
  }
}

// Removes all steps that the fault does not need.
std::vector<Step> Shrink(std::vector<Step> steps) {
  // Tries to cut out blocks of half the length, then a quarter and so on; 40 steps give blocks of
  // 20, 10, 5, 2 and 1. Every attempt plays a whole game.
  for (std::size_t size = steps.size() / 2; size > 0; size /= 2) {
    for (std::size_t at = 0; at + size <= steps.size();) {
      std::vector<Step> fewer = steps;
      fewer.erase(fewer.begin() + static_cast<std::ptrdiff_t>(at),
                  fewer.begin() + static_cast<std::ptrdiff_t>(at + size));
      // If the shorter game succeeds, the block is needed and stays. Otherwise the shorter list is
      // kept, and the same place is tried again with the steps that moved up. Any fault counts, so
      // it may differ from the first one.
      if (Play(fewer).empty()) {
        at += size;
      } else {
        steps = fewer;
      }
    }
  }
  return steps;
}
}  // namespace

// Plays one game for each seed from `firstSeed` on and stops at the first that fails. Returns its
// report, or an empty text if all succeed.
std::string PlayStorageGames(int firstSeed, int games, int length) {
  using Services = sdk::MorvikTevlaServices;
  Services::Add<sdk::DiagnosticsService>(std::make_shared<sdk::DiagnosticsService>(sdk::LogVerbosity::Error));
  // A shared pointer calls its deleter even for a null pointer, so the services are cleared on
  // every way out of this function, including exceptions.
  const std::shared_ptr<void> end(nullptr, [](void*) { Services::Clear(); });
  for (int seed = firstSeed; seed < firstSeed + games; ++seed) {
    std::vector<Step> steps = StepsOf(seed, length);
    std::string fault = Play(steps);
    if (fault.empty()) continue;
    steps = Shrink(std::move(steps));
    // Plays the shortened list once more, because its fault may read differently from that of the
    // full game.
    fault = base::Format("seed {}: {}\nafter shrinking: {}", seed, fault, Play(steps));
    for (const Step& step : steps) {
      // Lists kind, phone and number of each step, which is all that is needed to play the game
      // again.
      fault += base::Format("\n  {} {} {}", stepNames[step.kind], step.device ? "b" : "a", step.number);
    }
    return fault;
  }
  return "";
}
