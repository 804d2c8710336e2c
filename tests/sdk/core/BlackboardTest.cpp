/*
 * Checks the shared store of named values: what stays in memory, what goes into
 * blackboardData.json in the player folder, and who hears of changes. Blackboard is static, so
 * values and subscribers outlive a test unless it clears them, and a new player folder counts only
 * after Bootstrap. Clearing the session cache makes the next Get read from the file, which is how
 * the tests see what was really stored. Several tests call Blackboard again from a subscriber, a
 * destructor or a log line, and these calls must neither block nor undo each other.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <atomic>
#include <filesystem>
#include <thread>

#include "base/Log.h"
#include "engine/platform/Files.h"
#include "sdk/core/Blackboard.h"
#include "sdk/core/DiagnosticsService.h"
#include "sdk/core/MorvikTevlaServices.h"

using namespace sdk;

TEST(Blackboard, SetRaisesEventsAndSetPersistentStoresTheValue) {
  const std::string folder = testing::TempDir() + "blackboard" + std::to_string(getpid());
  std::filesystem::remove_all(folder);
  engine::Files::SetPlayerFolder(folder);
  Blackboard::Bootstrap();
  Blackboard::ClearSessionCache();
  std::string heard;
  const auto subscription = Blackboard::Subscribe<int>("count", [&](int value) { heard += std::to_string(value); });
  Blackboard::Set("count", 1);
  // The value is the same as before, so subscribers hear nothing: the expected "12" is a 1 and a
  // 2.
  Blackboard::Set("count", 1);
  Blackboard::SetPersistent("count", 2);
  Blackboard::UnSubscribe<int>("count", subscription);
  // Ten values in a row for one key; the file must end up with the last.
  for (int i = 3; i <= 12; ++i) Blackboard::SetPersistent("count", i);
  Blackboard::SetPersistent("server", "Dev");
  // A byte must be stored as the number 200 and not as a character.
  Blackboard::SetPersistent<std::uint8_t>("byte", 200);
  Blackboard::SetPersistent("gone", true);
  Blackboard::Remove("gone");
  EXPECT_EQ(heard, "12");
  // In memory the value has a type, and asking for another one throws. Once it comes from the file
  // as text, a wrong type gives the default instead.
  EXPECT_THROW(Blackboard::Get<bool>("count"), base::InvalidOperation);

  Blackboard::ClearSessionCache();
  // Each value is JSON text inside a JSON string, so the text Dev carries its own escaped quotes.
  EXPECT_EQ(engine::Files::Read(folder + "/blackboardData.json"), R"({"byte":"200","count":"12","server":"\"Dev\""})");
  EXPECT_EQ(Blackboard::Get<bool>("count", true), true);  // the text is not a bool
  EXPECT_EQ(Blackboard::Get<int>("count"), 12);
  EXPECT_EQ(Blackboard::Get<std::uint8_t>("byte"), 200);
  EXPECT_EQ(Blackboard::Get("server", "Tech"), "Dev");
  EXPECT_FALSE(Blackboard::HasKey("gone"));
  Blackboard::ClearPersistentCache();
  Blackboard::ClearSessionCache();
  EXPECT_FALSE(Blackboard::HasKey("count") || std::filesystem::exists(folder + "/blackboardData.json"));
}

TEST(Blackboard, StoresTheValueThatASubscriberSetsInItsCallback) {
  engine::Files::SetPlayerFolder(testing::TempDir() + "answered" + std::to_string(getpid()));
  Blackboard::Bootstrap();
  // The callback stores 9 while the call with 12 is still running. That outer call must not write
  // its 12 afterwards. The inner call ends the chain, since 9 is not above 9.
  const auto subscription = Blackboard::Subscribe<int>("level", [](int value) {
    if (value > 9) Blackboard::SetPersistent("level", 9);
  });
  Blackboard::SetPersistent("level", 12);
  Blackboard::UnSubscribe<int>("level", subscription);
  Blackboard::ClearSessionCache();
  EXPECT_EQ(Blackboard::Get<int>("level"), 9);
  Blackboard::ClearPersistentCache();
  Blackboard::ClearSessionCache();
}

TEST(Blackboard, StoresTheLastValueWhenTwoThreadsSetTheSameKey) {
  const std::string folder = testing::TempDir() + "blackboardthreads" + std::to_string(getpid());
  engine::Files::SetPlayerFolder(folder);
  Blackboard::Bootstrap();
  constexpr int keys = 400;
  std::atomic<int> steps = 0;
  const auto setAll = [&steps](char letter) {
    for (int i = 0; i < keys; ++i) {
      // Each thread adds 1 and waits until both have arrived: for key 0 the sum must reach 2, for
      // key 1 it must reach 4. Neither can run ahead of the other.
      for (++steps; steps < 2 * (i + 1);) std::this_thread::yield();  // both threads set the same key at once
      Blackboard::SetPersistent(std::to_string(i), std::string(5000, letter));
    }
  };
  {
    // The threads are joined at the end of this block, so the values no longer change when they
    // are read.
    const std::jthread first(setAll, 'a'), second(setAll, 'b');
  }
  std::string before, after;
  // The first letter tells which thread came last for a key. It is read from memory here and from
  // the file below, and the two must agree.
  for (int i = 0; i < keys; ++i) before += Blackboard::Get(std::to_string(i), "none")[0];
  Blackboard::ClearSessionCache();
  for (int i = 0; i < keys; ++i) after += Blackboard::Get(std::to_string(i), "none")[0];
  EXPECT_EQ(before, after);
  Blackboard::ClearPersistentCache();
  Blackboard::ClearSessionCache();
  std::filesystem::remove_all(folder);
}

TEST(Blackboard, AnOldSubscriptionEndsNoSubscriptionOfAReaddedKey) {
  std::string heard;
  const auto subscribe = [&](const char* name) {
    return Blackboard::Subscribe<int>("level", [&heard, name](int) { heard += name; });
  };
  const auto old = subscribe("old");
  // Removing the key also ends its subscriptions, so the old one is no longer valid when the key
  // is used again.
  Blackboard::Remove("level");
  const auto fresh = subscribe("fresh");
  // Must not hit the new subscription, even though the key and the type are the same.
  Blackboard::UnSubscribe<int>("level", old);
  Blackboard::Set("level", 1);
  Blackboard::UnSubscribe<int>("level", fresh);
  Blackboard::Set("level", 2);
  EXPECT_EQ(heard, "fresh");
  Blackboard::Remove("level");
}

TEST(Blackboard, ADestroyedSubscriberMayUnsubscribeInItsDestructor) {
  // The callback of the first subscription holds the only lasting pointer to its watcher. When
  // that subscription goes, the destructor runs in the middle of the removal and calls Blackboard
  // again.
  struct Watcher {
    ~Watcher() {
      Blackboard::UnSubscribe<int>("level", second);
      ++ended;
    }
    int& ended;
    Blackboard::Subscription first, second;
  };
  int ended = 0;
  const auto watch = [&ended] {
    const auto watcher = std::make_shared<Watcher>(ended);
    watcher->first = Blackboard::Subscribe<int>("level", [watcher](int) {});
    watcher->second = Blackboard::Subscribe<int>("level", [](int) {});
    return watcher->first;
  };
  // The subscription can go in four ways, tried one after another: by UnSubscribe, with its key,
  // with the session cache, and at the end of the program.
  Blackboard::UnSubscribe<int>("level", watch());
  EXPECT_EQ(ended, 1);
  watch();
  Blackboard::Remove("level");
  EXPECT_EQ(ended, 2);
  watch();
  Blackboard::ClearSessionCache();
  EXPECT_EQ(ended, 3);
  // A separate program: a fork would have no workers, and wait for them.
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  // std::exit destroys static objects but not local ones, so the watcher goes with Blackboard
  // itself while the counter still exists.
  const auto endProgram = [&watch] {
    watch();
    std::exit(0);
  };
  EXPECT_EXIT(endProgram(), testing::ExitedWithCode(0), "");
}

TEST(Blackboard, ALogSubscriberMayReadValues) {
  const base::LogCapture log;
  const std::string folder = testing::TempDir() + "blackboardlog" + std::to_string(getpid());
  engine::Files::SetPlayerFolder(folder);
  MorvikTevlaServices::Clear();
  const auto diagnostics = std::make_shared<DiagnosticsService>();
  MorvikTevlaServices::Add<DiagnosticsService>(diagnostics);
  diagnostics->StartListeningForApplicationLogs();
  int lines = 0;
  // Runs while a Blackboard call is writing to the log. Reading and flushing from here would block
  // if that call still held a lock they need.
  diagnostics->OnLogReceivedEvent.Add("console", [&](const std::string&, const std::string&, base::LogLevel) {
    ++lines;
    Blackboard::Get<int>("other");
    Blackboard::Flush();
  });
  Blackboard::Bootstrap();
  Blackboard::ClearSessionCache();
  // The stored text is no number, so reading it as an int logs a line and gives 0.
  Blackboard::SetPersistent<std::string>("count", "many");
  Blackboard::ClearSessionCache();
  EXPECT_EQ(Blackboard::Get<int>("count"), 0);
  EXPECT_GE(lines, 3) << log.text;
  for (int i = 0; i < 2; ++i) {  // with and without a file
    Blackboard::ClearSessionCache();
    Blackboard::ClearPersistentCache();
    EXPECT_FALSE(Blackboard::HasKey("count"));
  }
  MorvikTevlaServices::Clear();
  std::filesystem::remove_all(folder);
}

TEST(Blackboard, AKeyRemovedWhileItIsReadStaysRemoved) {
  const base::LogCapture log;
  const std::string folder = testing::TempDir() + "blackboardremoval" + std::to_string(getpid());
  engine::Files::SetPlayerFolder(folder);
  // The second entry is no number. Its warning comes while the list is being read, and the
  // subscriber removes the key at that moment.
  engine::Files::Write(folder + "/blackboardData.json", R"({"scores":"[1,\"many\"]"})");
  Blackboard::ClearSessionCache();
  Blackboard::Bootstrap();
  MorvikTevlaServices::Clear();
  const auto diagnostics = std::make_shared<DiagnosticsService>();
  MorvikTevlaServices::Add<DiagnosticsService>(diagnostics);
  diagnostics->StartListeningForApplicationLogs();
  int warnings = 0;
  diagnostics->OnLogReceivedEvent.Add("remover", [&](const std::string&, const std::string&, base::LogLevel) {
    ++warnings;  // for the entry that is not a number
    Blackboard::Remove("scores");
  });
  Blackboard::Get<std::vector<int>>("scores");
  MorvikTevlaServices::Clear();
  EXPECT_EQ(warnings, 1);
  // The interrupted Get must not put the value it was reading back into memory.
  EXPECT_FALSE(Blackboard::HasKey("scores"));
  Blackboard::ClearPersistentCache();
  std::filesystem::remove_all(folder);
}

TEST(Blackboard, LogsWhatIsWrongWithItsFile) {
  const base::LogCapture log;
  const std::string folder = testing::TempDir() + "blackboarddamaged" + std::to_string(getpid());
  engine::Files::SetPlayerFolder(folder);
  // One entry has no usable value. It still counts as a key but gives the default, and the good
  // entry beside it must stay readable.
  engine::Files::Write(folder + "/blackboardData.json", R"({"count":"","level":"3"})");
  Blackboard::ClearSessionCache();
  Blackboard::Bootstrap();
  EXPECT_TRUE(Blackboard::HasKey("count"));
  EXPECT_EQ(Blackboard::Get<int>("count", 7), 7);
  EXPECT_TRUE(log.Has("The stored value of 'count' has a wrong type, and is ignored."));
  EXPECT_EQ(Blackboard::Get<int>("level"), 3);

  // The text breaks off, so the whole file is unreadable this time.
  engine::Files::Write(folder + "/blackboardData.json", R"({"level")");
  Blackboard::ClearSessionCache();
  EXPECT_FALSE(Blackboard::HasKey("level"));
  EXPECT_TRUE(log.Has("Blackboard data read failed with exception:"));
  EXPECT_FALSE(log.Has("Blackboard has no persistent data")) << "damaged data must not be reported as missing";
  std::filesystem::remove_all(folder);
}

TEST(Blackboard, BootstrapChangesToTheCurrentPlayerFolder) {
  const base::LogCapture log;
  const std::string folder = testing::TempDir() + "blackboards" + std::to_string(getpid());
  engine::Files::SetPlayerFolder(folder + "/first");
  Blackboard::Bootstrap();
  Blackboard::SetPersistent("count", 1);
  engine::Files::SetPlayerFolder(folder + "/second");
  Blackboard::SetPersistent("count", 2);  // still belongs to the first folder
  Blackboard::Bootstrap();
  Blackboard::ClearSessionCache();
  EXPECT_FALSE(Blackboard::HasKey("count"));
  // Both values went to the first folder, because SetPlayerFolder alone does not move the store.
  EXPECT_EQ(engine::Files::Read(folder + "/first/blackboardData.json"), R"({"count":"2"})");

  std::filesystem::remove_all(folder + "/second");
  // A plain file takes the place of the folder, so nothing can be stored below it.
  engine::Files::Write(folder + "/second", "");
  Blackboard::Bootstrap();
  EXPECT_TRUE(log.Has("Blackboard persistent data path is invalid\nPath: " + folder + "/second"));
  Blackboard::SetPersistent("count", 3);  // stays in memory
  EXPECT_EQ(Blackboard::Get<int>("count"), 3);
  // Clearing normally drops values that the file also holds, but this one exists nowhere else yet.
  Blackboard::ClearSessionCache();
  EXPECT_EQ(Blackboard::Get<int>("count"), 3) << "a value that could not be written must stay in memory";
  std::filesystem::remove(folder + "/second");
  std::filesystem::create_directories(folder + "/second");
  // The folder exists now, so Flush can write the value that was held back.
  Blackboard::Flush();
  EXPECT_EQ(engine::Files::Read(folder + "/second/blackboardData.json"), R"({"count":"3"})");
  std::filesystem::remove_all(folder);
}
