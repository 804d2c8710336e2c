#include <gtest/gtest.h>

#include <filesystem>

#include "base/Log.h"
#include "server/storage/FailedToSaveLocalError.h"
#include "server/storage/sync/StorageConflictNotificationQueue.h"
#include "tests/base/support/FakeTime.h"
#include "tests/server/support/StandInStorage.h"
#include "tests/server/support/TestStorage.h"

using namespace server;
using enum ConflictResolution;

namespace {
// A resolver that is controlled by the test.
class Resolver : public IConflictResolver, public IConflictResolutionObserver {
 public:
  // Records the conflicts before calling the answer, so a test can inspect them even if the answer
  // throws or does not finish in time. An answer must be set before a conflict occurs, because
  // calling an empty std::function throws.
  base::FreeTask<Decisions> Resolve(Conflicts conflicts, std::shared_ptr<IConflictSnapshot> snapshot,
                                    base::CancellationToken token) override {
    asked = conflicts;
    return answer(std::move(snapshot), std::move(token));
  }
  // Adds the text before it throws or waits, so a notice whose handling fails still shows up in
  // told. One resolved purse adds "purse UseLocal. ", and further notices are appended in the
  // order of their arrival.
  base::FreeTask<> OnConflictResolutionApplied(Conflicts, Resolutions resolutions, base::CancellationToken) override {
    for (const auto& [key, resolution] : resolutions) told += key + " " + base::NameOf(resolution) + ". ";
    if (isBroken) throw std::runtime_error("broken");
    // The notice stays unfinished until this task ends, which lets a test hold the observer open
    // or run storage calls inside it.
    if (onTold) co_await onTold();
  }
  using Answer =
      std::function<base::SharedTask<Decisions>(std::shared_ptr<IConflictSnapshot>, base::CancellationToken)>;
  Answer answer;
  // Holds the conflicts of the latest call; each call replaces them, whereas told accumulates.
  Conflicts asked;
  std::string told;
  bool isBroken = false;
  std::function<base::SharedTask<FlushResult>()> onTold;
};

// Is a Purse by inheritance but not the registered type itself, to show that a merged object of a
// derived type is refused.
class RichPurse : public Purse {};

// Builds a purse that no device has loaded, for use as a merge result.
std::shared_ptr<Purse> With(int coins) {
  const auto purse = std::make_shared<Purse>();
  purse->coins = coins;
  return purse;
}

// Leaves user 7 signed in and synchronized with a saved purse of 5 coins. The steps depend on each
// other: the device can take over the user's data only after the sign-in, and the save comes after
// the first synchronization. Derived fixtures pass their own resolver, since the device receives
// it during construction.
struct Conflict : testing::Test {
  explicit Conflict(std::shared_ptr<Resolver> game = std::make_shared<Resolver>()) : resolver(std::move(game)) {
    time.Finish(device.player->SignIn("7"));
    time.Finish(device->InvalidatePreviousUserDataAsync({}));
    time.Finish(device->EnsureSyncedAsync({}));
    Save(5);
  }
  // Loads through the device instead of reading a row or file, so it shows what the game would
  // see, including changes that are not saved yet.
  int Coins() { return time.Finish(device->LoadAsync<Purse>())->coins; }
  // Changes the loaded object and flushes that same object. With a rival row on the server, this
  // flush is what discovers the conflict.
  FlushResult Save(int coins) {
    const auto purse = time.Finish(device->LoadAsync<Purse>());
    purse->coins = coins;
    return time.Finish(device->Flush(purse, {}));
  }
  // Lets another device write 6, and this one 7.
  void Disagree(ConflictDecision decision) {
    // Copies the decision into the lambda, because the resolver keeps the lambda after this
    // function has returned.
    resolver->answer = [=](auto, auto) -> base::SharedTask<IConflictResolver::Decisions> {
      co_return {{"purse", decision}};
    };
    // The answer must be in place first, as the conflict is raised inside this call.
    Disagree();
  }
  // Raises a conflict with whatever answer is currently set, for tests that need their own
  // resolver behavior.
  void Disagree() {
    // Moves past the stored row so that the planted one looks like a later write: a row at 3 is
    // followed by one at 12.
    const std::int64_t sequence = storage.Find("7", "purse")->sequence + 9;
    storage.Put("7", "purse", {.sequence = sequence, .data = R"({"coins":6})"});
    // A fresh name makes the local content differ even if the purse already holds 7 coins, as it
    // does after an earlier round that kept the local copy. Without it, saving 7 again might
    // change nothing.
    time.Finish(device->LoadAsync<Purse>())->name = std::to_string(sequence);
    Save(7);
  }

  // The order of these members matters: the storage and the device are initialized from the server
  // and the resolver declared above them, and the device is destroyed before the things it was
  // given.
  FakeTime time;
  const std::shared_ptr<StandInServer> server = std::make_shared<StandInServer>();
  StandInStorage storage{server};
  const std::shared_ptr<Resolver> resolver;
  StorageDevice device{
      server,
      "device",
      resolver,
      {{.Key = "purse", .Type = StorageType::Of<Purse>()}, {.Key = "claims", .Type = StorageType::Of<Claims>()}}};
};

TEST_F(Conflict, TheGameDecidesAndInvalidDecisionsAreIgnored) {
  // The local copy has 7 coins and the remote one 6, so the result tells which copy won. An object
  // attached to UseLocal is ignored, hence 7 and not 99. A decision that cannot be carried out
  // falls back to the remote copy.
  const struct {
    ConflictDecision decision;
    int coins;
    const char* warning;
  } cases[] = {
      {UseLocal, 7, ""},
      {{UseLocal, With(99)}, 7, ""},
      {UseRemote, 6, ""},
      {{UseMerged, With(13)}, 13, ""},
      {{UseMerged, std::make_shared<Claims>()}, 6, "UseMerged(Claims); a merged object must be a Purse instance."},
      {{UseMerged, std::make_shared<RichPurse>()}, 6, "RichPurse); a merged object must be a Purse instance."},
      {UseMerged, 6, "UseMerged(null)"},
      {ConflictDecision(), 6, "with an unset ConflictDecision (default)"},
      {static_cast<ConflictResolution>(5), 6, "outside ConflictResolution"},
      {{UseLocal, nullptr, true}, 7, "tagged AbortingDelete on purse; ignored"},
  };
  for (const auto& [decision, coins, warning] : cases) {
    const base::LogCapture log;
    // Each round plants a new rival row, so the cases do not depend on the winner of the previous
    // one.
    Disagree(decision);
    EXPECT_EQ(Coins(), coins) << decision.ToString();
    EXPECT_TRUE(log.Has(warning)) << log.text;
    // Stops the test here if nothing was asked, since the next lines read the first element.
    ASSERT_EQ(resolver->asked.size(), 1u);
    EXPECT_FALSE(resolver->asked[0].IsAutoResolved());
    EXPECT_EQ(resolver->asked[0].Source, ConflictSource::Flush);
  }
}

TEST_F(Conflict, AConflictStaysOpenIfTheResolverThrows) {
  resolver->answer = [](auto, auto) -> base::SharedTask<IConflictResolver::Decisions> {
    throw std::runtime_error("broken");
    // Is not reached, but its presence makes the lambda a coroutine, so the exception is stored in
    // the returned task instead of leaving the call directly.
    co_return {};
  };
  EXPECT_THROW(Disagree(), std::runtime_error);
  // The device keeps its 7 and the server its 6, so the disagreement is still there to be decided
  // later.
  EXPECT_EQ(Coins(), 7);
  EXPECT_EQ(storage.Find("7", "purse")->data, R"({"coins":6})")
      << "without a decision, neither copy may replace the other";
  EXPECT_TRUE(device->HasUnsyncedChanges());
  resolver->answer = [](auto, auto) -> base::SharedTask<IConflictResolver::Decisions> {
    co_return {{"purse", UseLocal}};
  };
  // The coins are the same as before, yet the flush meets the open conflict again and this time
  // gets a decision that uploads the local copy.
  EXPECT_EQ(Save(7).Status, FlushStatus::Success);
  EXPECT_NE(storage.Find("7", "purse")->data.find("\"coins\":7"), std::string::npos);
}

TEST_F(Conflict, ASlowResolverTimesOut) {
  device.settings.conflictResolverTimeoutMs = 500;
  // The restart comes after the change of the setting, and the restarted device has to take over
  // the user and synchronize again before it can meet a conflict.
  device.Restart();
  time.Finish(device->InvalidatePreviousUserDataAsync({}));
  time.Finish(device->EnsureSyncedAsync({}));
  resolver->answer = [](auto, base::CancellationToken token) -> base::SharedTask<IConflictResolver::Decisions> {
    // Throws while the token is being cancelled, to show that a failing callback does not prevent
    // the timeout from settling the conflict.
    const auto broken = token.OnCancelled([] { throw base::InvalidOperation("broken"); });
    // Far longer than the 500 ms limit, so the decision for the local copy below comes too late to
    // count.
    co_await base::Delay(100000, token);
    co_return {{"purse", UseLocal}};
  };
  // Both rounds time out and take the remote 6, but the warning is logged in the first round only.
  for (const bool isFirst : {true, false}) {
    const base::LogCapture log;
    Disagree();
    EXPECT_EQ(Coins(), 6);
    EXPECT_EQ(log.Has("did not answer within 500 ms"), isFirst);
  }
}

// The purse changes while the resolver works, which makes its merge result outdated, so it is
// asked again. First it merges 7 + 6 = 13 and the purse rises to 17; then 17 + 6 = 23 and the
// purse rises to 27; the third answer, 27 + 6 = 33, meets no further change and is kept.
TEST_F(Conflict, ChangesDuringAMergeAreKept) {
  const auto purse = time.Finish(device->LoadAsync<Purse>());
  int asked = 0;
  resolver->answer = [&](auto, auto) -> base::SharedTask<IConflictResolver::Decisions> {
    // Must be computed before the coins rise, so that the answer misses the change made during the
    // merge.
    const auto merged = With(purse->coins + 6);
    if (++asked < 3) purse->coins += 10;
    co_return {{"purse", ConflictDecision(UseMerged, merged)}};
  };
  Disagree();
  EXPECT_EQ(Coins(), 7 + 6 + 20);
}

// The resolver writes the sum into one of the two objects it was handed instead of creating a
// third. The first round uses the local copy, the second the remote one, and both must give 7 + 6
// = 13.
TEST_F(Conflict, AResolverMayMergeIntoEitherCopy) {
  for (const bool isDevices : {true, false}) {
    resolver->answer = [&](auto, auto) -> base::SharedTask<IConflictResolver::Decisions> {
      const ConflictInfo& conflict = resolver->asked[0];
      const auto mine = isDevices ? conflict.LocalObject : conflict.RemoteObject;
      // The content lock is held while the coins are written, because the storage may use the same
      // object.
      const std::lock_guard lock(mine->Content());
      static_cast<Purse&>(*mine).coins =
          static_cast<Purse&>(*conflict.LocalObject).coins + static_cast<Purse&>(*conflict.RemoteObject).coins;
      // Refuses the upload that follows the decision, so the merged purse stays on the device as
      // an unsynced change until the server calms down.
      server->Next(StandInStorage::put, Fault::Refuse(StatusCode::PermissionDenied), 9);
      co_return {{"purse", ConflictDecision(UseMerged, mine)}};
    };
    Disagree();
    // Adding the server's 6 a second time would give 19.
    EXPECT_EQ(Coins(), 7 + 6) << "once";
    EXPECT_TRUE(device->HasUnsyncedChanges());
    server->CalmDown();
    time.Finish(device->FlushDirty({}));
    // Sends whatever the flush has left pending, so that the row can be checked right afterwards.
    time.Finish(device->UploadBeforeLogoutAsync({}));
    EXPECT_NE(storage.Find("7", "purse")->data.find("\"coins\":13"), std::string::npos) << isDevices;
  }
}

TEST_F(Conflict, ASignOutDoesNotWaitForTheResolver) {
  resolver->answer = [](auto, base::CancellationToken token) -> base::SharedTask<IConflictResolver::Decisions> {
    const auto broken = token.OnCancelled([] { throw base::InvalidOperation("broken"); });
    co_await base::Delay(100000, token);
    co_return {};
  };
  // A row with a higher sequence and different content is enough to make the coming flush ask the
  // resolver.
  storage.Put("7", "purse", {.sequence = 20, .data = R"({"coins":6})"});
  const auto purse = time.Finish(device->LoadAsync<Purse>());
  purse->coins = 7;
  const auto flushing = device->Flush(purse, {});
  // The flush is deliberately not finished: a little time passes so that it reaches the resolver
  // and gets stuck there.
  time.Pass(1);
  // Without this check the test could pass although the shutdown met no waiting resolver at all.
  ASSERT_FALSE(flushing.HasEnded() || resolver->asked.empty());
  time.Finish(device->ShutdownAsync(true));
  // The object belongs to the player who leaves, so it must be marked as deleted even though its
  // flush was interrupted.
  EXPECT_TRUE(purse->IsDeleted());
}

TEST_F(Conflict, AResolverCanReadOtherObjects) {
  const auto claims = time.Finish(device->LoadAsync<Claims>());
  // Stays unsaved on purpose: the snapshot has to offer the live object, not a stored state.
  claims->ids = {"crown"};
  std::shared_ptr<IConflictSnapshot> kept;
  base::CancellationToken stop;
  resolver->answer = [&](auto snapshot, auto token) -> base::FreeTask<IConflictResolver::Decisions> {
    // Kept beyond the call, to test below what the snapshot and the token do once the resolver has
    // answered.
    kept = snapshot;
    stop = token;
    const StorageCopies copies = co_await snapshot->GetCopiesAsync(StorageType::Of<Claims>(), token);
    // Compares pointers, so the local copy must be the very instance the game holds. No claims
    // were uploaded, hence there is no remote copy.
    const bool hasCrown = copies.Local == claims && !copies.Remote;
    co_return {{"purse", hasCrown ? UseLocal : UseRemote}};
  };
  Disagree();
  // The resolver chooses the local 7 only if both copies were as expected; otherwise this would be
  // 6.
  EXPECT_EQ(Coins(), 7);
  // A snapshot is valid only while its resolver call runs; later reads are refused.
  EXPECT_THROW(time.Finish(kept->GetCopiesAsync(StorageType::Of<Claims>())), base::InvalidOperation);
  EXPECT_FALSE(stop.IsCancelled()) << "the resolver has answered in time, so its token must not be cancelled";
}

// The rows come in through a synchronization here, and the purse changes during the first merge.
// The first answer is 7 + 6 = 13 while the purse moves to 17, so a second call follows and gives
// 17 + 6 = 23. Both calls must find the claims row, which yields "crown " twice.
TEST_F(Conflict, AResolverCalledAgainCanReadAllRowsAgain) {
  const auto purse = time.Finish(device->LoadAsync<Purse>());
  // Is not flushed, so that the synchronization finds the conflict and not a save.
  purse->coins = 7;
  StorageDevice other{server, "other"};
  time.Finish(other.player->SignIn("7"));
  time.Finish(other->EnsureSyncedAsync({}));  // makes the other device the master, so that this one receives the rows
  storage.Put("7", "purse", {.sequence = 20, .data = R"({"coins":6})"});
  storage.Put("7", "claims", {.sequence = 20, .data = R"({"ids":["crown"]})"});
  std::string seen;
  resolver->answer = [&](auto snapshot, auto token) -> base::FreeTask<IConflictResolver::Decisions> {
    const StorageCopies copies = co_await snapshot->GetCopiesAsync(StorageType::Of<Claims>(), token);
    seen += copies.Remote ? static_cast<Claims&>(*copies.Remote).ids[0] + " " : "nothing ";
    const auto merged = With(purse->coins + 6);
    if (purse->coins == 7) purse->coins = 17;  // the player continues during the merge
    co_return {{"purse", ConflictDecision(UseMerged, merged)}};
  };
  time.Finish(device->EnsureSyncedAsync({}));
  EXPECT_EQ(seen, "crown crown ");
  EXPECT_EQ(Coins(), 17 + 6);
}

// Separates two cases of a local copy: claims that were never saved are passed as the loaded
// default object, while a file that exists but cannot be read gives null. Treating the second like
// the first would present lost data as empty data.
TEST_F(Conflict, AResolverGetsDefaultsAndNullForAnUnreadableFile) {
  std::shared_ptr<IStorageObject> seen;
  resolver->answer = [&](auto snapshot, auto token) -> base::FreeTask<IConflictResolver::Decisions> {
    const StorageCopies copies = co_await snapshot->GetCopiesAsync(StorageType::Of<Claims>(), token);
    seen = copies.Local;
    co_return {{"purse", UseLocal}};
  };
  const auto claims = time.Finish(device->LoadAsync<Claims>());
  Disagree();
  EXPECT_EQ(seen, claims);

  claims->ids = {"crown"};
  time.Finish(device->Flush(claims, {}));
  // Drops the loaded objects, so that the resolver's request has to go to the file.
  device.Restart();
  time.Finish(device->InvalidatePreviousUserDataAsync({}));
  time.Finish(device->EnsureSyncedAsync({}));
  // Set after the synchronization, which must still be able to read the files.
  device.RefuseReads({std::filesystem::path(device.FileOf("claims")).filename()});
  Disagree();
  EXPECT_EQ(seen, nullptr);
  // The unreadable claims do not affect the decision on the purse.
  EXPECT_EQ(Coins(), 7);
}

TEST_F(Conflict, AResolverGetsNullForARowThatCannotBeRead) {
  StorageCopies seen;
  resolver->answer = [&](auto snapshot, auto token) -> base::FreeTask<IConflictResolver::Decisions> {
    seen = co_await snapshot->GetCopiesAsync(StorageType::Of<Claims>(), token);
    co_return {{"purse", UseLocal}};
  };
  const auto claims = time.Finish(device->LoadAsync<Claims>());
  claims->ids = {"crown"};
  time.Finish(device->LoadAsync<Purse>())->coins = 7;
  StorageDevice other{server, "other"};
  time.Finish(other.player->SignIn("7"));
  time.Finish(other->EnsureSyncedAsync({}));  // makes the other device the master, so that this one receives the rows
  storage.Put("7", "purse", {.sequence = 20, .data = R"({"coins":6})"});
  // The ids are an object where the type expects a list, so the row exists but cannot be turned
  // into Claims.
  storage.Put("7", "claims", {.sequence = 0, .data = R"({"ids":{"old":1}})", .updatedAt = 5});
  time.Finish(device->EnsureSyncedAsync({}));
  EXPECT_EQ(Coins(), 7);
  EXPECT_EQ(seen.Local, claims);
  EXPECT_EQ(seen.Remote, nullptr);
  // The time comes from the row itself, so it is known even though the content is not readable.
  EXPECT_EQ(seen.RemoteUpdatedAtUnix, 5);
}

// The resolver of a game that prefers fewer coins.
class Thrifty : public Resolver, public IStorageWriteGuard {
 public:
  // Strictly fewer coins are required: 5 may replace 7, but 7 may not replace 7.
  bool AllowsOverwrite(IStorageObject& incoming, IStorageObject& current) override {
    return static_cast<Purse&>(incoming).coins < static_cast<Purse&>(current).coins;
  }
};

TEST_F(Conflict, EqualContentOfAnotherDeviceIsNoConflict) {
  // The sequence shows a foreign write, but its content equals what the device is about to save,
  // so there is nothing to decide.
  storage.Put("7", "purse", {.sequence = 19, .data = R"({"coins":6})"});
  const FlushResult result = Save(6);
  EXPECT_EQ(result.Status, FlushStatus::Success);
  EXPECT_EQ(result.Outcomes.at("purse"), FlushKeyOutcome::SavedToServer);
  EXPECT_TRUE(resolver->asked.empty());
}

// Runs the same steps with a resolver that is no write guard and with one that prefers fewer
// coins. Without a guard the device keeps its newer 7; the thrifty guard accepts the restored 5,
// because 5 is less than 7.
TEST_F(Conflict, AnOlderRowIsAdoptedOnlyIfTheGameAllowsIt) {
  const auto thrifty = std::make_shared<Thrifty>();
  for (const auto& [game, coins] : {std::pair<std::shared_ptr<Resolver>, int>{resolver, 7}, {thrifty, 5}}) {
    StorageDevice other{server, "other", game};
    time.Finish(other.player->SignIn("7"));
    time.Finish(other->EnsureSyncedAsync({}));
    const auto purse = time.Finish(other->LoadAsync<Purse>());
    // Saves 5 and 6 here and 7 below, so that the sequence moves on and the row restored with
    // sequence 1 is clearly older.
    for (purse->coins = 5; purse->coins < 7; ++purse->coins) time.Finish(other->Flush(purse, {}));
    time.Finish(other->Flush(purse, {}));
    storage.Put("7", "purse", {.sequence = 1, .data = R"({"coins":5})"});  // restored from a backup
    time.Finish(other->EnsureSyncedAsync({}));
    EXPECT_EQ(purse->coins, coins);

    // Copied before the third device synchronizes, so that exactly this row can be put back
    // afterwards.
    const StandInStorage::Row agreed = *storage.Find("7", "purse");
    StorageDevice third{server, "third"};  // the server will forget its synchronization
    time.Finish(third.player->SignIn("7"));
    time.Finish(third->EnsureSyncedAsync({}));
    storage.Put("7", "purse", agreed);
    purse->coins = 9;
    time.Finish(other->EnsureSyncedAsync({}));
    // The thrifty guard lets the row's 5 replace the unsaved 9; without a guard the local 9 stays.
    EXPECT_EQ(purse->coins, game == thrifty ? coins : 9);
    EXPECT_TRUE(game->asked.empty()) << "an older row is no conflict, so the resolver must not be asked";
  }
}

// A write guard that is controlled by the test.
class Guard : public Resolver, public IStorageWriteGuard {
 public:
  // Recognizes the server's copy by its 6 coins, the amount these tests plant on the server. A
  // guarded test must therefore not give the device's own purse 6 coins before the guard is asked.
  bool AllowsOverwrite(IStorageObject& incoming, IStorageObject&) override {
    const char allows = static_cast<Purse&>(incoming).coins == 6 ? servers : devices;
    if (allows == '?') throw std::runtime_error("broken");
    return allows == 'y';
  }
  // Whether the server's copy and the device's copy may replace the other: y, n, or ? to throw.
  char servers = 'y', devices = 'y';
};
// Hands the guard to the base fixture as its resolver, which is why the tests can cast the
// resolver member back to Guard.
struct Guarded : Conflict {
  Guarded() : Conflict(std::make_shared<Guard>()) {}
};

TEST_F(Guarded, ADecisionIsReversedOnlyIfTheWriteGuardAllowsTheOther) {
  Guard& guard = static_cast<Guard&>(*resolver);
  // The guard is asked about the chosen copy and, if it refuses, about the other one. The decision
  // changes only if that other copy is allowed: with 'n' and 'y', UseRemote becomes UseLocal and
  // gives 7. If both are refused, or the second question throws, the decision stands. A merged
  // object is kept even though the guard refuses both copies.
  const struct {
    ConflictDecision decision;
    char servers, devices;
    int coins;
    std::string warning;
  } cases[] = {
      {UseRemote, 'n', 'y', 7, "IStorageWriteGuard refused UseRemote on purse; using UseLocal."},
      {UseLocal, 'y', 'n', 6, "IStorageWriteGuard refused UseLocal on purse; using UseRemote."},
      {UseRemote, 'n', 'n', 6, ""},
      {UseRemote, 'n', '?', 6, "IStorageWriteGuard threw on purse; the decision is kept, not moved. Later failures"},
      {UseLocal, 'y', '?', 7, "the decision is kept, not moved. runtime_error: broken"},
      {{UseMerged, With(13)}, 'n', 'n', 13, ""},
  };
  for (const auto& [decision, servers, devices, coins, warning] : cases) {
    guard.servers = servers;
    guard.devices = devices;
    const base::LogCapture log;
    Disagree(decision);
    EXPECT_EQ(Coins(), coins) << decision.ToString() << servers << devices;
    EXPECT_TRUE(log.Has(warning)) << log.text;
    // Also checks the opposite: where no warning is expected, the guard must not be mentioned in
    // the log.
    EXPECT_EQ(log.Has("Service: IStorageWriteGuard"), !warning.empty()) << log.text;
  }
}

TEST_F(Guarded, AnOlderRowIsAdoptedOnlyIfTheWriteGuardAllowsIt) {
  Guard& guard = static_cast<Guard&>(*resolver);
  guard.devices = 'n';
  // A guard that throws counts as a refusal here, so '?' and 'n' both keep 7. The allowing case
  // comes last and adopts the 6.
  for (const auto& [servers, coins] : {std::pair{'?', 7}, {'n', 7}, {'y', 6}}) {
    guard.servers = servers;
    // Several differing saves raise the sequence well above the 1 of the restored row, and the
    // last one leaves 7 coins as the value to compare with.
    for (const int saved : {8, 9, 7}) Save(saved);
    storage.Put("7", "purse", {.sequence = 1, .data = R"({"coins":6})"});  // restored from a backup
    time.Finish(device->EnsureSyncedAsync({}));
    EXPECT_EQ(Coins(), coins) << servers;
  }
}

// The first notice is recorded and then fails. It must neither be repeated nor block the next one,
// so each resolution appears once.
TEST_F(Conflict, AResolutionIsReportedAgainAfterTheObserverHasThrown) {
  resolver->isBroken = true;
  Disagree(UseLocal);
  resolver->isBroken = false;
  Disagree(UseRemote);
  EXPECT_EQ(resolver->told, "purse UseLocal. purse UseRemote. ");
}

// Two objects are in conflict in one flush, and only the file of the first becomes unwritable. The
// purse must still be settled and reported before the error for the claims reaches the caller.
TEST_F(Conflict, AFileThatCannotBeWrittenDoesNotStopOthers) {
  // An answer without a decision for a key lets the server's copy win, as the results below show.
  resolver->answer = [](auto, auto) -> base::SharedTask<IConflictResolver::Decisions> { co_return {}; };
  const auto claims = time.Finish(device->LoadAsync<Claims>());
  const auto purse = time.Finish(device->LoadAsync<Purse>());
  claims->ids = {"gift"};
  purse->coins = 7;
  storage.Put("7", "claims", {.sequence = 20, .data = R"({"ids":["crown"]})"});
  storage.Put("7", "purse", {.sequence = 20, .data = R"({"coins":6})"});
  // Delays the server's rows by a second, which leaves a gap between the local save and the
  // writing of the resolved copies.
  server->Next(StandInStorage::get, Fault::Slow(1));
  const auto flushing = device->FlushMany({claims, purse}, {});
  time.Pass(0.5);  // both are saved and compared with the server's rows
  device.RefuseWrites({std::filesystem::path(device.FileOf("claims")).filename()});
  EXPECT_THROW(time.Finish(flushing), FailedToSaveLocalError);
  EXPECT_EQ(purse->coins, 6);
  // The claims are missing, because their resolution could not be stored.
  EXPECT_EQ(resolver->told, "purse UseRemote. ");
  device.RepairDisk();
  // The adopted claims are still waiting to be written, so a flush after the repair is enough to
  // store them; the restart then shows that they last.
  time.Finish(device->FlushDirty({}));
  device.Restart();
  EXPECT_EQ(time.Finish(device->LoadAsync<Claims>())->ids, std::vector<std::string>{"crown"});
}

// Builds a conflict that is waiting at startup: the other device has uploaded 6, while this one
// could store its 7 only locally. The decision for the local copy must reach the server and be
// reported although the file can no longer be written.
TEST_F(Conflict, AnUploadSucceedsEvenIfTheLocalFileCannotBeWritten) {
  StorageDevice other{server, "other"};
  time.Finish(other.player->SignIn("7"));
  time.Finish(other->EnsureSyncedAsync({}));
  const auto purse = time.Finish(other->LoadAsync<Purse>());
  purse->coins = 6;
  time.Finish(other->Flush(purse, {}));
  // Keeps the 7 away from the server, so that both copies exist side by side after the restart.
  server->Next(StandInStorage::put, Fault::Refuse(StatusCode::PermissionDenied), 9);
  Save(7);
  server->CalmDown();
  device.Restart();
  time.Finish(device->InvalidatePreviousUserDataAsync({}));
  // Comes after the save, since the 7 has to be in the file before writing is refused.
  device.RefuseWrites({std::filesystem::path(device.FileOf("purse")).filename()});
  resolver->answer = [](auto, auto) -> base::SharedTask<IConflictResolver::Decisions> {
    co_return {{"purse", UseLocal}};
  };
  time.Finish(device->EnsureSyncedAsync({}));
  EXPECT_NE(storage.Find("7", "purse")->data.find("\"coins\":7"), std::string::npos);
  EXPECT_EQ(resolver->told, "purse UseLocal. ");
}

// The observer starts another flush and waits for it while the first flush is still being awaited.
// This would block forever if the notice were delivered while the first flush kept others out.
TEST_F(Conflict, AnObserverMaySaveAndAwaitTheSave) {
  resolver->answer = [](auto, auto) -> base::SharedTask<IConflictResolver::Decisions> { co_return {}; };
  resolver->onTold = [&] {
    device->MarkDirty<Purse>();
    return device->FlushDirtyNow();
  };
  storage.Put("7", "purse", {.sequence = 20, .data = R"({"coins":6})"});
  time.Finish(device->LoadAsync<Purse>())->coins = 7;
  device->MarkDirty<Purse>();
  EXPECT_TRUE(time.Finish(device->FlushDirtyNow()).IsDurableOnDevice());
  // The nested save finds the copies in agreement, so it adds no second notice.
  EXPECT_EQ(resolver->told, "purse UseRemote. ");
}

// A flush waits for its resolver, so a flush started inside the resolver cannot wait for the outer
// one. It must return Failed at once, and the outer flush must still succeed.
TEST_F(Conflict, ASaveInsideTheResolverFailsWithoutBlocking) {
  std::vector<FlushStatus> refused;
  resolver->answer = [&](auto, auto) -> base::FreeTask<IConflictResolver::Decisions> {
    refused.push_back((co_await device->FlushDirtyNow()).Status);
    co_return {{"purse", UseLocal}};
  };
  storage.Put("7", "purse", {.sequence = 20, .data = R"({"coins":6})"});
  time.Finish(device->LoadAsync<Purse>())->coins = 7;
  device->MarkDirty<Purse>();
  EXPECT_EQ(time.Finish(device->FlushDirtyNow()).Status, FlushStatus::Success);
  EXPECT_EQ(refused, std::vector{FlushStatus::Failed});
  EXPECT_NE(storage.Find("7", "purse")->data.find("\"coins\":7"), std::string::npos);
}

// Like a resolver that asks the player something.
TEST_F(Conflict, TheStorageIsKeptAliveUntilTheObserverHasFinished) {
  // The first signals that the observer has started; the second keeps it from ending until the
  // test allows it.
  const base::SharedCompletion<> isTold, isHandled;
  resolver->onTold = [=]() -> base::FreeTask<FlushResult> {
    isTold.TrySucceed();
    co_await isHandled.Task();
    co_return {};
  };
  resolver->answer = [](auto, auto) -> base::SharedTask<IConflictResolver::Decisions> {
    co_return {{"purse", UseLocal}};
  };
  storage.Put("7", "purse", {.sequence = 99, .data = R"({"coins":6})"});
  time.Finish(device->LoadAsync<Purse>())->coins = 7;
  device->MarkDirty<Purse>();
  EXPECT_EQ(time.Finish(device->FlushDirtyNow()).Status, FlushStatus::Success);  // does not wait for the resolver
  // The shutdown below must find the observer running, so the test waits until it has begun.
  time.Finish(isTold.Task());
  time.Finish(device->ShutdownAsync(false));
  device->Dispose();
  // Gives up the device's own reference and keeps a weak one. If the service is still alive
  // afterwards, something else holds it, here the unfinished notice.
  const std::weak_ptr<StorageService> released = std::exchange(device.storage, nullptr);
  EXPECT_FALSE(released.expired());
  // Lets the observer end, so that no coroutine stays suspended after the test.
  isHandled.TrySucceed();
}

// Two synchronizations fail, one because the resolver returns no task and one because the server
// refuses to complete it. The resolution made in the second must not be announced, as that
// synchronization did not take effect.
TEST_F(Conflict, AFailedSynchronizationReportsNoResolution) {
  storage.Put("7", "purse", {.sequence = 20, .data = R"({"coins":6})"});
  StorageDevice other{server, "other"};
  time.Finish(other.player->SignIn("7"));
  time.Finish(other->EnsureSyncedAsync({}));  // makes the other device the master, so that this one receives the rows
  time.Finish(device->LoadAsync<Purse>())->coins = 7;
  // Null instead of a task.
  resolver->answer = [](auto, auto) { return base::SharedTask<IConflictResolver::Decisions>(); };
  EXPECT_ANY_THROW(time.Finish(device->EnsureSyncedAsync({})));
  resolver->answer = [](auto, auto) -> base::SharedTask<IConflictResolver::Decisions> {
    co_return {{"purse", UseLocal}};
  };
  // Fails the last step, after the resolver has already decided.
  server->Next(StandInStorage::complete, Fault::Refuse(StatusCode::PermissionDenied));
  EXPECT_ANY_THROW(time.Finish(device->EnsureSyncedAsync({})));
  EXPECT_EQ(resolver->asked.size(), 1u);
  time.Finish(device->EnsureSyncedAsync({}));
  EXPECT_EQ(resolver->told, "");
  Disagree(UseLocal);
  EXPECT_EQ(resolver->told, "purse UseLocal. ") << "a failed synchronization must not delay later notices";
}

// Listeners of the synchronization and the observer write into the same string, so its content
// shows their order.
TEST_F(Conflict, AResolutionIsReportedAfterTheSynchronizationEvent) {
  StorageDevice other{server, "other"};
  time.Finish(other.player->SignIn("7"));
  time.Finish(other->EnsureSyncedAsync({}));  // makes the other device the master, so that this one receives the rows
  storage.Put("7", "purse", {.sequence = 20, .data = R"({"coins":6})"});
  storage.Put("7", "claims", {.sequence = 8, .data = R"({"ids":["crown"]})"});
  time.Finish(device->LoadAsync<Purse>())->coins = 7;
  StorageCopies claims;
  resolver->answer = [&](auto snapshot, auto token) -> base::FreeTask<IConflictResolver::Decisions> {
    claims = co_await snapshot->GetCopiesAsync(StorageType::Of<Claims>(), token);
    co_return {{"purse", UseLocal}};
  };
  device->AddOnSynced([&] { resolver->told += "synced. "; });
  // Removes earlier text, so that the comparison covers only what the next synchronization causes.
  resolver->told.clear();
  time.Finish(device->EnsureSyncedAsync({}));
  EXPECT_EQ(resolver->told, "synced. purse UseLocal. ");
  ASSERT_TRUE(claims.Remote);
  EXPECT_EQ(claims.Remote->Sequence(), 8) << "the copy must have the sequence number of its row";
}

// Follows four notices: a and b belong to synchronization attempts, c needs a completed
// synchronization, and d needs nothing. Clearing the failed attempt drops a and frees b. Then c
// waits for isSynced, and d waits behind c although it could go alone, because the order must be
// kept.
TEST(ConflictNotices, KeepTheirOrderAndWaitForTheSynchronization) {
  FakeTime time;
  const auto resolver = std::make_shared<Resolver>();
  // Passed to the queue once and changed later, so the queue has to look at the current value
  // whenever it delivers.
  std::atomic<bool> isSynced = false;
  StorageConflictNotificationQueue queue(isSynced, [&] { return resolver; });
  const auto add = [&](const char* key, bool requiresSync, std::int64_t attempt) {
    queue.Enqueue({}, {{key, UseLocal}}, requiresSync, attempt);
  };
  // Takes the text out after each delivery, so each check sees just the new notices.
  const auto told = [&] {
    time.Finish(queue.TryDrainAsync());
    return std::exchange(resolver->told, "");
  };
  const std::int64_t failing = queue.BeginSyncAttempt(), good = queue.BeginSyncAttempt();
  add("a", false, failing);
  add("b", false, good);
  add("c", true, 0);
  add("d", false, 0);
  EXPECT_EQ(told(), "");
  // Completing b's attempt is not enough while the earlier attempt that holds a is still open.
  queue.CompleteSyncAttempt(good);
  EXPECT_EQ(told(), "") << "the unfinished attempt must delay later notices";
  queue.ClearAttempt(failing);
  EXPECT_EQ(told(), "b UseLocal. ");
  isSynced = true;
  EXPECT_TRUE(queue.HasDeliverable());
  EXPECT_EQ(told(), "c UseLocal. d UseLocal. ");
}

// ---- trackers ----

class Tracker : public IStorageEventTracker {
 public:
  void TrackReadResult(const std::string& objectType, int, int sizeBytes, bool notFound, bool success) override {
    // A failed read counts as unreadable even if it is also marked as not found.
    const char* result = !success ? " unreadable, " : notFound ? " not found, " : " read, ";
    reads += objectType + result + std::to_string(sizeBytes) + ". ";
  }
  void TrackWriteResult(const std::string& objectType, int durationMs, int sizeBytes, bool success) override {
    EXPECT_GE(sizeBytes, 10);
    // A write of 1000 ms or more is marked as slow, so a test can see the duration without
    // depending on its exact value.
    events += objectType + (success ? " written" : " not written") + (durationMs >= 1000 ? " slowly. " : ". ");
  }
  // Throws on each conflict, so the tests also show that a broken tracker disturbs neither the
  // save nor later events.
  void TrackConflictOnWrite(const std::string&, std::int64_t, std::int64_t, int) override {
    throw std::runtime_error("broken");
  }
  void TrackCriticalError(const std::string&, const std::string&, const std::string&, bool) override {}
  void TrackSyncWaitCompleted(const std::string& syncingInstallationId, int totalRetries, int totalWaitMs) override {
    events += base::Format("waited {} times for {}. ", totalRetries, syncingInstallationId);
    EXPECT_GT(totalWaitMs, 3999);
  }
  std::string events, reads;
};

TEST_F(Guarded, ATrackerReceivesReadsWithTheirSize) {
  const auto tracker = std::make_shared<Tracker>();
  device.trackers->Register(tracker);
  // The ë takes two bytes in UTF-8, so the number of characters and the number of bytes differ by
  // one.
  time.Finish(device->LoadAsync<Purse>())->name = "Zoë";
  Save(5);
  // Makes the next load read the file instead of returning the object in memory.
  device.Restart();
  const auto purse = time.Finish(device->LoadAsync<Purse>());
  const std::size_t bytes = SyncedStorageSerializer::Serialize(*purse).Local.size();
  time.Finish(device->LoadAsync<Claims>());
  EXPECT_EQ(tracker->reads, "purse read, " + std::to_string(bytes - 1) + ". claims not found, 0. ");

  // Reads for a comparison are tracked, too.
  device.Restart();
  time.Finish(device->InvalidatePreviousUserDataAsync({}));
  time.Finish(device->EnsureSyncedAsync({}));
  const auto preview = time.Finish(device->FetchRemoteAsync(StorageType::Of<Purse>(), {}));
  // Fetching may cause reads of its own; only those of the adoption are of interest below.
  tracker->reads.clear();
  time.Finish(device->AdoptRemoteAsync(preview, {}));
  EXPECT_TRUE(tracker->reads.starts_with("purse read, ")) << tracker->reads;
}

// Both trackers must end up with the same text, although each throws when the conflict is
// reported. The first one's exception must not keep events from the second.
TEST_F(Conflict, EachTrackerReceivesWritesConflictsAndWaits) {
  const auto first = std::make_shared<Tracker>(), second = std::make_shared<Tracker>();
  device.trackers->Register(first);
  device.trackers->Register(second);
  EXPECT_THROW(device.trackers->Register(nullptr), base::ArgumentNullError);
  // Two seconds exceed the tracker's limit of 1000 ms, which gives "written slowly".
  server->Next(StandInStorage::put, Fault::Slow(2));
  Save(8);
  server->Next(StandInStorage::put, Fault::Refuse(StatusCode::Unavailable));
  Save(9);
  Disagree(UseLocal);
  // Another installation holds the lock, so the synchronization has to wait and try again before
  // it can go on.
  storage.Lock("7", "another", 5);
  time.Finish(device->EnsureSyncedAsync({}));
  EXPECT_EQ(first->events,
            "purse written slowly. purse not written. purse written. purse written. waited 1 times for another. ");
  EXPECT_EQ(second->events, first->events);
}

// Also implements the optional tracker interfaces. Each method writes a different phrase, so a
// comparison of the whole text reveals a wrong, missing or repeated report.
class DecisionTracker : public Tracker, public IStorageConflictEventTracker, public IStorageAutoResolveEventTracker {
 public:
  void TrackConflictAutoResolved(const std::string& key, const std::string& reason, int) override {
    decisions += key + " by itself: " + reason;
  }
  void TrackConflictResolved(const std::string& key, ConflictResolution resolution, int) override {
    decisions += key + ": " + base::NameOf(resolution);
  }
  void TrackAutoResolveOverridden(const std::string& key, const std::string& reason, ConflictResolution resolution,
                                  int) override {
    decisions += key + ": " + base::NameOf(resolution) + " in spite of " + reason;
  }
  std::string decisions;
};

// Here only the other device has changed the purse, so its copy is adopted automatically and the
// resolver can merely object. An unset decision or an exception leaves the automatic choice in
// place; UseLocal overrides it.
TEST_F(Conflict, ChangesOfOnlyOneDeviceAreAdoptedUnlessTheResolverObjects) {
  const auto tracker = std::make_shared<DecisionTracker>();
  device.trackers->Register(tracker);
  StorageDevice other{server, "other"};
  time.Finish(other.player->SignIn("7"));
  const std::string automatic = "purse by itself: AncestorFastForward";
  // Serves as a marker: the answer below compares with it and throws instead of returning it.
  const auto broken = ConflictDecision(static_cast<ConflictResolution>(5));  // makes the resolver throw
  const struct {
    ConflictDecision decision;
    bool isTaken;
    std::string told;
    const char* warning;
  } cases[] = {
      {UseRemote, true, automatic, ""},
      {ConflictDecision(), true, automatic, "unset ConflictDecision"},
      {UseLocal, false, "purse: UseLocal in spite of AncestorFastForward", ""},
      {broken, true, automatic,
       "IConflictResolver failed on auto-resolved conflicts; keeping the automatic decisions."},
      {broken, true, automatic, ""},  // logged before
  };
  int coins = 10;
  for (const auto& [decision, isTaken, told, warning] : cases) {
    // The first round saves 20 and the other device makes it 21; the next saves 30. This device
    // has no changes of its own after the save, so the row is a plain successor of its copy.
    Save(coins += 10);
    // The other device must receive the new amount first, otherwise its change would not build on
    // it.
    time.Finish(other->EnsureSyncedAsync({}));
    const auto purse = time.Finish(other->LoadAsync<Purse>());
    ++purse->coins;
    time.Finish(other->Flush(purse, {}));
    resolver->answer = [&](auto, auto) -> base::SharedTask<IConflictResolver::Decisions> {
      if (decision.Resolution == broken.Resolution) throw std::runtime_error("broken");
      co_return {{"purse", decision}};
    };
    tracker->decisions.clear();
    const base::LogCapture log;
    time.Finish(device->EnsureSyncedAsync({}));
    // The flag counts as 0 or 1: in the first round an adopted row gives 21, a rejected one leaves
    // 20.
    EXPECT_EQ(Coins(), coins + isTaken) << decision.ToString();
    EXPECT_EQ(tracker->decisions, told);
    EXPECT_TRUE(log.Has(warning)) << log.text;
    EXPECT_EQ(log.Has("IConflictResolver failed"), std::string(warning).starts_with("IConflictResolver")) << log.text;
  }
}

// ---- instances ----

TEST_F(Conflict, WithoutACacheObjectsCanOnlyBeFlushed) {
  device.settings.enableObjectCache = false;
  device.Restart();
  time.Finish(device->InvalidatePreviousUserDataAsync({}));
  time.Finish(device->EnsureSyncedAsync({}));
  const auto own = time.Finish(device->LoadAsync<Purse>());
  EXPECT_EQ(time.Finish(device->LoadAsync<Purse>()), own);
  // Flushes the same object twice, because the first save must leave it usable for the next.
  for (const int coins : {8, 9}) {
    own->coins = coins;
    EXPECT_EQ(time.Finish(device->Flush(own, {})).Status, FlushStatus::Success);
    EXPECT_EQ(Coins(), coins);
    EXPECT_NE(storage.Find("7", "purse")->data.find(std::to_string(coins)), std::string::npos);
  }
  EXPECT_EQ(device->TryMarkDirty(StorageType::Of<Purse>()), MarkDirtyStatus::CacheDisabled);
}

// Objects handed out without a cache must still be found and marked as deleted when the user
// changes, while the new user's object starts out undeleted.
TEST_F(Conflict, WithoutACacheObjectsAreDeletedWhenThePlayerChanges) {
  device.settings.enableObjectCache = false;
  device.Restart();
  time.Finish(device->InvalidatePreviousUserDataAsync({}));
  const auto first = time.Finish(device->LoadAsync<Purse>()), second = time.Finish(device->LoadAsync<Purse>());
  time.Finish(device.player->SignIn("8"));
  time.Finish(device->InvalidatePreviousUserDataAsync({}));
  EXPECT_TRUE(first->IsDeleted() && second->IsDeleted());
  EXPECT_FALSE(time.Finish(device->LoadAsync<Purse>())->IsDeleted());
}

TEST_F(Conflict, AReplacedInstanceIsAlsoDeletedWhenThePlayerChanges) {
  const auto first = time.Finish(device->LoadAsync<Purse>());
  // Provides a second instance of the same type beside the one loaded above.
  const auto objects = time.Finish(device->GetObjectsAsync({StorageType::Of<Purse>()}, false, false, {}));
  const StorageObjectRef second = objects.at(StorageType::Of<Purse>());
  // Flushing the second instance makes it the one that later loads return; the check below makes
  // sure of that before the user changes.
  time.Finish(device->Flush(second, {}));
  ASSERT_EQ(time.Finish(device->LoadAsync<Purse>()), second);
  time.Finish(device.player->SignIn("8"));
  time.Finish(device->InvalidatePreviousUserDataAsync({}));
  EXPECT_TRUE(second->IsDeleted());
  EXPECT_TRUE(first->IsDeleted())
      << "the replaced instance must be deleted, too, otherwise it could be saved for the next player";
}

// The object is marked as dirty and also listed twice, yet it must have one outcome and one
// upload. Afterwards its sequence is one above that of the row, for example 5 against 4.
TEST_F(Conflict, AnObjectPassedTwiceIsSentOnce) {
  const auto purse = time.Finish(device->LoadAsync<Purse>());
  purse->coins = 8;
  device->MarkDirty<Purse>();
  const FlushResult result = time.Finish(device->FlushMany({purse, purse}, {}));
  EXPECT_EQ(result.Status, FlushStatus::Success);
  EXPECT_EQ(result.Outcomes.at("purse"), FlushKeyOutcome::SavedToServer);
  EXPECT_EQ(purse->Sequence(), storage.Find("7", "purse")->sequence + 1);
}

// The observer releases the storage that is calling it and then continues for a second, so neither
// the notice nor the remaining flush may depend on the device's reference.
TEST_F(Conflict, AnObserverMayDestroyTheStorage) {
  resolver->answer = [](auto, auto) -> base::SharedTask<IConflictResolver::Decisions> { co_return {}; };
  resolver->onTold = [&]() -> base::FreeTask<FlushResult> {
    device.storage = nullptr;
    co_await base::Delay(1000);
    co_return {};
  };
  storage.Put("7", "purse", {.sequence = 20, .data = R"({"coins":6})"});
  time.Finish(device->LoadAsync<Purse>())->coins = 7;
  device->MarkDirty<Purse>();
  time.WaitFor(device->FlushDirtyNow());
  // Lets the observer's delay of 1000 ms run out after the storage has been given up.
  time.Pass(2);
  EXPECT_EQ(resolver->told, "purse UseRemote. ");
}

// The observer leaves a new change behind and shuts the storage down while the synchronization is
// finishing. The uploads still pending are then given up with one message, and the second wording
// must not appear as well.
TEST_F(Conflict, AShutdownBeforePendingUploadsIsLoggedOnce) {
  StorageDevice other{server, "other"};
  time.Finish(other.player->SignIn("7"));
  time.Finish(other->EnsureSyncedAsync({}));  // makes the other device the master, so that this one receives the rows
  storage.Put("7", "purse", {.sequence = 20, .data = R"({"coins":6})"});
  const auto purse = time.Finish(device->LoadAsync<Purse>());
  purse->coins = 7;
  resolver->answer = [](auto, auto) -> base::SharedTask<IConflictResolver::Decisions> {
    co_return {{"purse", UseLocal}};
  };
  resolver->onTold = [&]() -> base::FreeTask<FlushResult> {
    // Changes the purse after the conflict is settled, so there is something left to upload when
    // the shutdown starts.
    purse->coins = 8;
    co_await device->ShutdownAsync(false);
    co_return {};
  };
  const base::LogCapture log;
  time.Finish(device->EnsureSyncedAsync({}));
  EXPECT_TRUE(log.Has("Pending-upload drain aborted")) << log.text;
  EXPECT_FALSE(log.Has("Skipping pending-upload drain")) << log.text;
}
}  // namespace
