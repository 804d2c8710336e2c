#include <gtest/gtest.h>
#include <signal.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <functional>
#include <random>
#include <thread>

#include "base/Log.h"
#include "engine/Loop.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "tests/engine/platform/FailingDisk.h"

using namespace engine;

// Each start of the game is a separate process, as on a phone.
class PreferencesTest : public testing::Test {
 protected:
  void SetUp() override {
    folder = testing::TempDir() + "preferences-XXXXXX";
    ASSERT_NE(mkdtemp(folder.data()), nullptr);
    Files::SetPlayerFolder(folder);
    file = folder + "/preferences";
  }
  void TearDown() override { std::filesystem::remove_all(folder); }

  static pid_t Start(const std::function<bool()>& game) {
    const pid_t process = fork();
    if (process == 0) _exit(game() ? 0 : 1);
    return process;
  }
  static bool Play(const std::function<bool()>& game) {
    int status = -1;
    waitpid(Start(game), &status, 0);
    return WIFEXITED(status) && WEXITSTATUS(status) == 0;
  }
  static bool PlayFrames(int first, int last) {
    for (int i = first; i <= last; ++i) {
      Preferences::Set("coins", i);
      Preferences::Set("level", "level " + std::to_string(i));
      Preferences::EndFrame();
    }
    return true;
  }
  static bool HasFrame(int i) {
    return Preferences::GetInt("coins") == i && Preferences::GetText("level") == "level " + std::to_string(i);
  }
  void Damage(const std::string& path, std::size_t at, std::size_t count = 1) const {
    std::string content = Files::Read(path);
    for (std::size_t i = at; i < at + count; ++i) content[i] = static_cast<char>(content[i] ^ 0x5a);
    std::FILE* out = std::fopen(path.c_str(), "wb");
    std::fwrite(content.data(), 1, content.size(), out);
    std::fclose(out);
  }

  std::string folder, file;
};

TEST_F(PreferencesTest, KeepTypedValuesBetweenStarts) {
  EXPECT_TRUE(Play([] {
    Preferences::Set("zero", 0);
    Preferences::Set("speed", 1.5f);
    Preferences::Set("name", std::string("a\0\nb", 4));
    Preferences::Set("gone", 1);
    Preferences::Delete("gone");
    Preferences::Delete("never there");
    Preferences::EndFrame();
    Preferences::Set("late", 1);  // belongs to a frame that never ends
    return true;
  }));
  EXPECT_TRUE(Play([] {
    return Preferences::Has("zero") && Preferences::GetInt("zero", 7) == 0 && Preferences::GetFloat("speed") == 1.5f &&
           Preferences::GetText("name") == std::string("a\0\nb", 4) && !Preferences::Has("gone") &&
           !Preferences::Has("late") && Preferences::GetInt("speed", 7) == 7;
  }));
}

TEST_F(PreferencesTest, SaveAnewRemovesDeletedValuesFromTheFiles) {
  EXPECT_TRUE(Play([] {
    Preferences::Set("name", "Camila");
    Preferences::Set("level", 7);
    Preferences::EndFrame();
    Preferences::Delete("name");
    return Preferences::SaveAnew();
  }));
  for (const std::string& path : {file, file + ".bak"}) EXPECT_EQ(Files::Read(path).find("Camila"), std::string::npos);
  EXPECT_TRUE(Play([] { return Preferences::GetInt("level") == 7 && !Preferences::Has("name"); }));
}

TEST_F(PreferencesTest, AChangeByAnotherThreadInTheBackgroundSurvivesAKill) {
  EXPECT_TRUE(Play([] {
    std::thread([] { Preferences::Set("owner", "7"); }).join();
    engine::Loop::WorkHidden();
    return true;
  }));
  EXPECT_TRUE(Play([] { return Preferences::GetText("owner") == "7"; }));
}

// The files contain ids of the device that give access to its account.
TEST_F(PreferencesTest, FilesAreAccessibleToTheirOwnerOnly) {
  const mode_t usual = umask(0);
  Files::SetPlayerFolder(folder + "/new");
  EXPECT_TRUE(Play([] { return PlayFrames(1, 3); }));
  umask(usual);
  for (const auto& copy : std::filesystem::recursive_directory_iterator(folder)) {
    using enum std::filesystem::perms;
    EXPECT_EQ(copy.status().permissions() & (group_all | others_all), none) << copy.path();
  }
}

TEST_F(PreferencesTest, AKillAtAnyMomentLosesAtMostOneFrame) {
  std::mt19937 random(1);
  int reached = 0;
  for (int kill = 0; kill < 40; ++kill) {
    int ready[2];
    ASSERT_EQ(pipe(ready), 0);
    const pid_t game = Start([&] {
      for (int i = reached + 1;; ++i) {
        PlayFrames(i, i);
        if (i % 50 == 0) Preferences::Save();
        if (write(ready[1], &i, sizeof i) != sizeof i) return false;
      }
    });
    close(ready[1]);
    int told = 0;
    while (told < reached + 30) ASSERT_EQ(read(ready[0], &told, sizeof told), static_cast<ssize_t>(sizeof told));
    std::this_thread::sleep_for(std::chrono::microseconds(random() % 3000));
    ::kill(game, SIGKILL);
    waitpid(game, nullptr, 0);
    while (read(ready[0], &told, sizeof told) > 0) {
    }
    close(ready[0]);
    reached = told;
    if (Play([&] { return HasFrame(told + 1); })) ++reached;  // killed between storing and reporting
    ASSERT_TRUE(Play([&] { return HasFrame(reached); })) << "frame " << reached;
  }
  EXPECT_GT(reached, 1000);  // the store was rewritten meanwhile
  EXPECT_TRUE(std::filesystem::exists(file + ".bak"));
}

TEST_F(PreferencesTest, ADamagedEndIsCutOff) {
  EXPECT_TRUE(Play([] { return PlayFrames(1, 10); }));
  for (const std::string& copy : {file, file + ".bak"}) Damage(copy, Files::Read(copy).size() - 3);
  EXPECT_TRUE(Play([] {
    base::LogCapture log;
    return HasFrame(9) && log.Has("is damaged") && PlayFrames(20, 21);
  }));
  EXPECT_TRUE(Play([] {
    base::LogCapture log;
    return HasFrame(21) && log.text.empty();
  }));
}

TEST_F(PreferencesTest, DamagedValuesAreRestoredFromTheOtherFile) {
  const auto play = [](int first, int last) {
    return Play([=] {
      PlayFrames(first, last);
      Preferences::Save();
      Preferences::SetComplete();
      return PlayFrames(last + 1, last + 5);
    });
  };
  ASSERT_TRUE(play(1, 1000));
  const std::string whole = Files::Read(file), backup = Files::Read(file + ".bak");
  const struct {
    const char* what;
    std::size_t at, count;
  } cases[] = {{"the first values", 20, 1}, {"the whole first page", 0, 100}, {"everything", 0, whole.size()}};
  for (const auto& damage : cases) {
    Files::Write(file, whole);
    Files::Write(file + ".bak", backup);
    Damage(file, damage.at, damage.count);
    EXPECT_TRUE(Play([&] {
      base::LogCapture log;
      return HasFrame(1005) && !Preferences::LackValues() && log.Has("preferences is damaged") &&
             PlayFrames(3000, 3001);
    })) << damage.what;
    EXPECT_TRUE(Play([] { return HasFrame(3001); })) << damage.what;
  }
}

TEST_F(PreferencesTest, LackValuesStaysTrueAfterBothFilesWereDamaged) {
  EXPECT_TRUE(Play([] {
    const bool isNew = Preferences::LackValues();
    Preferences::SetComplete();
    return isNew && PlayFrames(1, 2);
  }));
  Damage(file, 0, 16);
  Damage(file + ".bak", 0, 16);
  EXPECT_TRUE(Play([] {
    base::LogCapture log;
    return !Preferences::Has("coins") && log.Has("values are lost") && PlayFrames(1, 2);
  }));
  EXPECT_TRUE(Play([] { return HasFrame(2) && Preferences::LackValues(); }));
}

// The game continues, and stores everything when there is space again. After a kill on a full disk, it finds an earlier
// frame.
TEST_F(PreferencesTest, OccasionalErrorsOfTheDiskLoseNothing) {
  int stored = 0;
  for (int start = 1; start <= 30; ++start) {
    const int last = stored + 40;
    const bool isKilled = start % 3 == 0;
    ASSERT_TRUE(Play([&] {
      const base::LogCapture quiet;
      for (auto* refused : {&FailingDisk::links, &FailingDisk::folderSyncs, &FailingDisk::writes}) {
        *refused = start % 4 == 0 ? 100 : 20;
      }
      if (!HasFrame(stored) && stored > 0) return false;
      for (int frame = stored + 1; frame < last; ++frame) {
        PlayFrames(frame, frame);
        if (frame % 7 == 0) Preferences::Save();
      }
      if (!isKilled) FailingDisk::Work();
      return PlayFrames(last, last);
    })) << "start "
        << start;
    ASSERT_TRUE(Play([&] {
      const int found = Preferences::GetInt("coins");
      return isKilled ? found >= stored && HasFrame(found) : found == last;
    })) << "start "
        << start;
    if (!isKilled) stored = last;
    if (isKilled) {
      ASSERT_TRUE(Play([&] { return PlayFrames(last, last); }));
      stored = last;
    }
  }
}

TEST_F(PreferencesTest, ChangesOnAFullDiskSurviveRepeatedKills) {
  ASSERT_TRUE(Play([] { return PlayFrames(1, 100); }));
  for (int start = 1; start <= 5; ++start) {
    ASSERT_TRUE(Play([=] {
      const base::LogCapture quiet;
      FailingDisk::isFull = true;
      if (!HasFrame(100 * start)) return false;
      for (int frame = 1; frame <= 100; ++frame) {
        PlayFrames(100 * start + frame, 100 * start + frame);
        if (frame % 9 == 0 && !Preferences::Save()) return false;
      }
      return true;
    })) << "start "
        << start;
  }
}

// A backup restores the files without the space that they had reserved.
TEST_F(PreferencesTest, RestoredFilesOnAFullDiskTakeChanges) {
  ASSERT_TRUE(Play([] {
    Preferences::Set("island", std::string(12'000, 'a'));  // almost fills three blocks of the disk
    return PlayFrames(1, 100) && Preferences::SaveAnew();
  }));
  for (const std::string& path : {file, file + ".bak"}) {
    std::filesystem::copy_file(path, folder + "/copy");
    std::filesystem::rename(folder + "/copy", path);
  }
  for (int start = 1; start <= 5; ++start) {
    ASSERT_TRUE(Play([=] {
      const base::LogCapture quiet;
      FailingDisk::isFull = true;
      return HasFrame(100 * start) && PlayFrames(100 * start + 1, 100 * start + 100);
    })) << "start "
        << start;
  }
}

TEST_F(PreferencesTest, AFullDiskIsNamedInTheLog) {
  ASSERT_TRUE(Play([] { return PlayFrames(1, 10); }));
  std::filesystem::remove(file + ".bak");
  EXPECT_TRUE(Play([] {
    const base::LogCapture log;
    FailingDisk::isFull = true;
    for (int i = 0; i < 100; ++i) {
      Preferences::Set("island", std::string(30'000, static_cast<char>('a' + i % 26)));
      PlayFrames(i, i);
    }
    return log.Has("preferences: cannot write: No space left on device");
  }));
}

// Reserved space is reused, and one of the two files is undamaged at every moment.
TEST_F(PreferencesTest, AFullDiskAcceptsAnyNumberOfChanges) {
  ASSERT_TRUE(Play([] { return PlayFrames(1, 100); }));
  for (int frame = 101; frame < 12'000; frame += 6'000) {
    ASSERT_TRUE(Play([=] {
      const base::LogCapture log;
      FailingDisk::isFull = true;
      if (!HasFrame(frame - 1)) return false;
      for (int i = frame; i < frame + 6'000; ++i) {
        if (i % 7 == 0) Preferences::Set("island", std::string(3000, static_cast<char>('a' + i % 26)));
        PlayFrames(i, i);
      }
      return !log.Has("not stored");
    })) << "frame "
        << frame;
  }
  auto* told = static_cast<int*>(mmap(nullptr, sizeof(int), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
  ASSERT_NE(told, MAP_FAILED);
  *told = 12'100;
  for (int write = 1; write < 400; write += 3) {
    const int before = *told;
    ASSERT_TRUE(Play([=] {
      const base::LogCapture quiet;
      FailingDisk::isFull = true;
      FailingDisk::lastWrite = write;
      if (!HasFrame(before) && !HasFrame(before + 1)) return false;  // killed between storing and reporting
      for (*told = Preferences::GetInt("coins");; ++*told) PlayFrames(*told + 1, *told + 1);
    })) << "the preferences are damaged after a kill in write "
        << write << " after frame " << before;
  }
  munmap(told, sizeof(int));
}

// Happens after a kill during a write while the other file was already full. The other file still has everything.
TEST_F(PreferencesTest, AFullDiskAcceptsChangesAfterATornWrite) {
  ASSERT_TRUE(Play([] { return PlayFrames(1, 100); }));
  const auto tear = [&](const std::string& path, int fromEnd) {  // in place, so that the file keeps its disk space
    std::fstream torn(path, std::ios::binary | std::ios::in | std::ios::out);
    torn.seekp(-fromEnd, std::ios::end).put('?');
  };
  tear(file, 60);
  tear(file, 5);
  tear(file + ".bak", 5);
  EXPECT_TRUE(Play([] {
    const base::LogCapture log;
    FailingDisk::isFull = true;
    if (!HasFrame(99)) return false;
    for (int i = 100; i < 1'000; ++i) {
      Preferences::Set("island", std::string(9000, static_cast<char>('a' + i % 26)));
      PlayFrames(i, i);
    }
    return !log.Has("not stored");
  }));
  EXPECT_TRUE(Play([] { return HasFrame(999); }));
}

TEST_F(PreferencesTest, ManyDeletionsInOneFrameAreFast) {
  EXPECT_TRUE(Play([] {
    for (int i = 0; i < 120'000; ++i) Preferences::Set("counted_event_" + std::to_string(i), i);
    Preferences::Save();
    const std::clock_t start = std::clock();  // processor time, independent of other programs
    for (int i = 0; i < 119'999; ++i) Preferences::Delete("counted_event_" + std::to_string(i));
    Preferences::EndFrame();
    return std::clock() - start < 2 * CLOCKS_PER_SEC;
  }));
  EXPECT_TRUE(Play(
      [] { return !Preferences::Has("counted_event_0") && Preferences::GetInt("counted_event_119999") == 119'999; }));
}
