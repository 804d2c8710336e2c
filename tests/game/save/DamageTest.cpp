/*
 * Damages, removes or blocks save files and preferences, then checks what SaveData loads
 * afterwards. Most tests start with Play, which leaves level 12 in the section files and level 7
 * in their backups. Progress is kept both in the preferences and in the section files, so either
 * can make up for a loss in the other. SaveData::Unload drops what is in memory, so the next
 * access has to load again.
 */
#include <fstream>

#include "SaveTest.h"
#include "engine/Loop.h"
#include "engine/scene/Scene.h"
#include "engine/scene/World.h"
#include "game/save/SaveDataHost.h"
#include "game/save/SaveFileStore.h"
#include "game/save/erasing/LocalProgressWipe.h"
#include "game/save/erasing/PendingLocalReset.h"
#include "game/save/sections/MissionsData.h"
#include "game/save/sections/ProgressData.h"
#include "game/save/sections/SkinsData.h"
#include "game/save/sections/WalletData.h"
#include "tests/engine/platform/FailingDisk.h"

namespace game {
namespace {

class DamageTest : public SaveTest {
 protected:
  // The settings of FailingDisk are global, so a test that ends with a full disk would otherwise
  // hand it on to the next test.
  ~DamageTest() override { FailingDisk::Work(); }

  // Plays up to level 12, in two sessions.
  static void Play() {
    Load();
    // The second flush turns the wallet of the first into the backup: the file then holds 50 * 12
    // = 600 coins and the .bak file 50 * 7 = 350.
    for (const int level : {7, 12}) {
      Preferences::Set("currentLevel", level);
      Preferences::Set("currentMaxLevel", level);
      Preferences::Set("bestScore.long", std::to_string(100 * level));
      Preferences::Set("Skin3Unlocked", 1);
      Preferences::Set("MissionsCompleted_366101", std::string("yes"));
      SaveData::Wallet().SetCoins(50 * level);
      SaveData::Wallet().SetGems(level);
      SaveData::FlushLocal(true);
    }
  }
  static std::string Owned() {
    // Reads through SaveData, so after an Unload it shows what a new start would load. The skin is
    // counted, so a skin stored twice would show up as 2.
    return Format("level {} of {}, best {}, {} coins, {} gems, skin {}, mission {}", SaveData::Progress().CurrentLevel,
                  SaveData::Progress().MaxLevel, SaveData::Progress().BestScore, SaveData::Wallet().Coins(),
                  SaveData::Wallet().Gems(), std::ranges::count(SaveData::Skins().Unlocked, 3),
                  SaveData::Missions().IsCompleted(366101));
  }
  static constexpr const char* all = "level 12 of 12, best 1200, 600 coins, 12 gems, skin 1, mission 1";
};

TEST_F(DamageTest, ADamagedByteInASectionLosesNoProgress) {
  Play();
  const LogCapture quiet;
  for (const char* name : {"progress", "wallet"}) {
    const std::string whole = FileOf(name);
    for (std::size_t at = 0; at < whole.size(); ++at) {
      // Flipping the lowest bit can leave valid JSON: it turns the 6 of 600 into a 7, so parsing
      // alone would accept 700 coins. Flipping all bits turns an ASCII character into a byte
      // outside ASCII.
      for (const int change : {0x01, 0xFF}) {
        SaveData::Unload();
        // Starts from the intact copy each time, so that one byte at a time is wrong even if an
        // earlier load has rewritten the file.
        std::string damaged = whole;
        damaged[at] = static_cast<char>(damaged[at] ^ change);
        std::ofstream(PathOf(name), std::ios::binary) << damaged;
        ASSERT_EQ(Owned(), all) << name << ", byte " << at;
      }
    }
  }
}

TEST_F(DamageTest, ADamagedSectionDoesNotBecomeTheBackup) {
  Play();
  SaveData::Unload();
  const std::string backup = Files::Read(PathOf("wallet") + ".bak");
  std::filesystem::resize_file(PathOf("wallet"), 20);
  const LogCapture quiet;
  // Loading has to bring back the 600 coins without first moving the cut file to .bak, which would
  // destroy the good older copy.
  Load();
  EXPECT_EQ(Files::Read(PathOf("wallet") + ".bak"), backup);
  EXPECT_THAT(FileOf("wallet"), testing::HasSubstr(R"("_coins":600)"));
}

TEST_F(DamageTest, AValueOfTheWrongTypeLoadsTheBackup) {
  Play();
  SaveData::Unload();
  // With this preference in place, its 600 coins would hide whether the backup with 350 was read.
  Preferences::Delete("currency");
  std::ofstream(PathOf("wallet"), std::ios::binary) << R"({"_version":9,"_coins":"x","_gems":3})";
  LogCapture log;
  EXPECT_EQ(SaveData::Wallet().Coins(), 350);
  EXPECT_TRUE(log.Has("[SaveData] Could not read " + PathOf("wallet")));
}

TEST_F(DamageTest, AnUnreadableSectionIsSetAsideAndReplaced) {
  Play();
  SaveData::Unload();
  for (const std::string& file : {PathOf("wallet"), PathOf("wallet") + ".bak"}) {
    std::filesystem::rename(file, file + ".mine");
    // A folder with something in it can be neither read nor simply deleted like a file. With both
    // copies blocked, the progress comes from the preferences, and the next flush has to get the
    // folder out of the way to store 601 coins.
    std::filesystem::create_directories(file + "/folder");  // another program has put it there
  }
  const LogCapture quiet;
  EXPECT_EQ(Owned(), all);
  SaveData::Wallet().SetCoins(601);
  SaveData::FlushLocal(true);
  EXPECT_THAT(FileOf("wallet"), testing::HasSubstr(R"("_coins":601)"));
  for (const char* file : {"wallet.json", "wallet.json.bak"}) {
    std::filesystem::remove_all(Folder() + "/" + file + ".damaged");
  }
}

// Cases that an interrupted write may leave behind.
TEST_F(DamageTest, TheBackupIsReadWhenTheFileIsMissingOrDamaged) {
  // A null text means that this file is not created.
  struct Case {
    const char *current, *backup;
    int coins;  // 0: there is nothing to read
    bool warns;
  };
  const char* const whole = R"({"_coins":7})";
  // A blank file counts as missing and gives no warning, while a lone brace is damaged and gives
  // one. In the sixth row the damaged backup goes unreported, because the file itself is good. In
  // the last row the backup is valid JSON but not an object, so nothing can be read.
  for (const Case& one : {Case{nullptr, nullptr, 0, false},
                          {nullptr, whole, 7, false},
                          {" \n", whole, 7, false},
                          {"\xEF\xBB\xBF{\"_coins\":7}", nullptr, 7, false},  // with a byte-order mark
                          {"{", whole, 7, true},
                          {whole, "{", 7, false},
                          {nullptr, R"({"_coins":7,"_gems":"x"})", 7, true},  // one wrong value only loses that value
                          {"{", "[]", 0, true}}) {
    std::filesystem::create_directories(Folder());
    // Clears both files of the previous row, which would otherwise be read where this row has
    // null.
    SaveFileStore::Delete(Folder(), "wallet");
    if (one.current) std::ofstream(PathOf("wallet")) << one.current;
    if (one.backup) std::ofstream(PathOf("wallet") + ".bak") << one.backup;
    EXPECT_EQ(SaveFileStore::Exists(Folder(), "wallet"), one.current || one.backup);
    const LogCapture log;
    const std::unique_ptr<WalletData> read = SaveFileStore::Read<WalletData>(Folder(), "wallet");
    EXPECT_EQ(read ? read->Coins() : 0, one.coins) << (one.current ? one.current : "none");
    EXPECT_EQ(log.Has("[SaveData] Could not read " + PathOf("wallet")), one.warns);
  }
}

TEST_F(DamageTest, AFailedWriteDoesNotChangeTheBackup) {
  Play();
  const std::string backup = Files::Read(PathOf("wallet") + ".bak");
  FailingDisk::isFull = true;
  // The write has to fail before it touches the .bak file. Had the current file been moved there
  // first, the backup would now hold 600 coins instead of 350.
  EXPECT_ANY_THROW(SaveFileStore::Write(Folder(), "wallet", "{}"));
  FailingDisk::Work();
  EXPECT_EQ(Files::Read(PathOf("wallet") + ".bak"), backup);
}

TEST_F(DamageTest, AFullDiskRestoresNothingOfThePreviousPlayer) {
  Play();
  FailingDisk::isFull = true;
  // Replace throws because the disk is full, yet the old 600 coins must not return at the next
  // load. The new wallet has 100 coins and 0 gems; level, score, skin and mission belong to other
  // sections and stay.
  EXPECT_ANY_THROW(SaveData::Replace(WalletData()));
  SaveData::Unload();  // before the next flush
  EXPECT_EQ(Owned(), "level 12 of 12, best 1200, 100 coins, 0 gems, skin 1, mission 1");
}

TEST_F(DamageTest, AFullDiskRestoresNoOlderProgressAtTheNextStart) {
  Play();
  // Left by a failed request.
  SaveFileStore::Write(Folder() + "/pending", "progress", R"({"CurrentLevel":3,"MaxLevel":3})");
  FailingDisk::isFull = true;
  // A request that fails must not count as pending, or ApplyIfPending would put the older level 3
  // in place of level 12.
  EXPECT_ANY_THROW(PendingLocalReset::RequestApplyCurrent());
  FailingDisk::Work();
  PendingLocalReset::ApplyIfPending();
  EXPECT_EQ(Owned(), all);
}

TEST_F(DamageTest, AFullDiskDuringARestoreLosesNoProgress) {
  Play();
  PendingLocalReset::RequestApplyCurrent();
  const LogCapture quiet;
  FailingDisk::writes = 100;
  // This attempt runs while writes fail, so it must not discard what the request has put aside.
  PendingLocalReset::ApplyIfPending();
  FailingDisk::Work();
  LocalProgressWipe::Run();  // the state of the disk if the game is killed at that moment
  // Marks the request as pending again. After the wipe, the second attempt has to rebuild the
  // progress from what RequestApplyCurrent stored.
  Preferences::Set("VTL_PendingLocalReset", 2);
  PendingLocalReset::ApplyIfPending();
  EXPECT_EQ(Owned(), all);
}

TEST_F(DamageTest, AFileThatCannotBeDeletedDoesNotStopAWipe) {
  Play();
  // A folder with content in place of the file makes a plain delete fail.
  std::filesystem::create_directories(Files::PlayerFolder() + "/WorldMap.json/full");
  Preferences::Set("MorvikTevla.RewardedVideo.Owed", 1);
  PendingLocalReset::RequestWipe();
  LogCapture log;
  PendingLocalReset::ApplyIfPending();
  std::filesystem::remove_all(Files::PlayerFolder() + "/WorldMap.json");
  EXPECT_TRUE(log.Has("[PendingLocalReset] Applied wipe at launch"));
  // The request has to end despite the failed delete. If it stayed pending, the next start would
  // wipe again, along with any progress made since.
  EXPECT_FALSE(PendingLocalReset::IsPending() || Preferences::Has("MorvikTevla.RewardedVideo.Owed"));
  EXPECT_EQ(Owned(), "level 0 of 0, best 0, 100 coins, 0 gems, skin 0, mission 0");
}

TEST_F(DamageTest, AFileThatCannotBeDeletedIsOverwritten) {
  Play();
  const std::string world = Files::PlayerFolder() + "/WorldMap.json";
  Files::Write(world, R"({"country":"FR"})");
  PendingLocalReset::RequestWipe();
  const LogCapture quiet;
  // Deleting fails here but writing still works, so the wipe has to empty the file instead: the
  // country is gone and an empty object remains.
  FailingDisk::removals = 100;
  PendingLocalReset::ApplyIfPending();
  FailingDisk::Work();
  EXPECT_EQ(Owned(), "level 0 of 0, best 0, 100 coins, 0 gems, skin 0, mission 0");
  EXPECT_EQ(Files::Read(world), "{}");
}

TEST_F(DamageTest, LostPreferencesAreRestoredFromTheSections) {
  Play();
  SaveData::Unload();
  Preferences::DeleteAll();
  // Marks the preferences as incomplete, so that loading fills them from the section files. Values
  // still present are kept if they are further on: level 13 beats the 12 in the file, while the
  // 600 coins come from the file. The mark has to be gone afterwards.
  Preferences::Set("PreferencesLackValues", 1);
  Preferences::Set("currentMaxLevel", 13);  // won after the last flush, and still stored
  Preferences::Set("currentLevel", 13);
  EXPECT_EQ(Owned(), "level 13 of 13, best 1200, 600 coins, 12 gems, skin 1, mission 1");
  EXPECT_EQ(Preferences::GetInt("currency"), 600);
  EXPECT_EQ(Preferences::GetInt("SaveMigrationVersion"), 2);
  EXPECT_FALSE(Preferences::LackValues());
}

// Phones refuse hard links, and some file systems cannot sync a folder.
// A phone was set up from a backup whose preferences are older than its files.
TEST_F(DamageTest, FilesNewerThanRestoredPreferencesLoseNoProgress) {
  Load();
  SaveDataHost::Create(Scenes::Active());
  Loop::RunFrame(0.1);
  const auto play = [](int level, int coins) {
    Preferences::Set("currentMaxLevel", level);
    SaveData::Wallet().SetCoins(coins);
    SaveData::FlushLocal(true);
  };
  play(20, 5000);
  // Both rounds end with level 21 and 4700 coins in the files, but 20 and 5000 in the preferences.
  // Just SaveVisits differs: set back to its earlier value, it makes the files win; left as it is,
  // the preferences win. The larger value does not decide, since the winning side has the higher
  // level or the higher coins, not both.
  for (const bool isRestored : {true, false}) {
    World::Pause(true);  // phones make backups now
    World::Pause(false);
    // The pause and resume after the next level have to change this number, or the older one would
    // not give away a restored backup.
    const int backup = Preferences::GetInt("SaveVisits");
    play(21, 4700);
    World::Pause(true);
    World::Pause(false);
    // The preferences as they were before the last level.
    Preferences::Set("currentMaxLevel", 20);
    Preferences::Set("currency", 5000);
    if (isRestored) Preferences::Set("SaveVisits", backup);
    Load();
    // Without a backup, the preferences have the latest changes.
    EXPECT_EQ(SaveData::Progress().MaxLevel, isRestored ? 21 : 20);
    EXPECT_EQ(SaveData::Wallet().Coins(), isRestored ? 4700 : 5000);
    EXPECT_EQ(Preferences::GetInt("currency"), SaveData::Wallet().Coins());
  }
  Loop::Quit();
}

TEST_F(DamageTest, SectionsAreStoredWithoutHardLinksOrFolderSync) {
  Load();
  const LogCapture quiet;
  for (int coins = 1000; coins < 1100; ++coins) {
    // Links and folder syncs are disturbed in every round, but writes just when coins is a
    // multiple of 3. So 1000 and 1001 have to be stored, while 1002 may fail.
    FailingDisk::links = coins % 2 ? 100 : 30;
    FailingDisk::folderSyncs = 50;
    FailingDisk::writes = coins % 3 ? 0 : 60;
    SaveData::Wallet().SetCoins(coins);
    SaveData::FlushLocal(false);
    const bool isStored = FileOf("wallet").find(Format("\"_coins\":{},", coins)) != std::string::npos;
    // A wallet that was not stored has to stay dirty, so that a later flush tries again, and a
    // stored one must not.
    ASSERT_EQ(isStored, !SaveData::IsDirty(SaveData::Wallet()));
    ASSERT_TRUE(isStored || FailingDisk::writes > 0);
    WalletData backup;
    // The first round may not have a backup yet. From then on it has to be readable, even after a
    // flush that failed.
    ASSERT_TRUE(coins == 1000 || backup.ReadJson(Files::Read(PathOf("wallet") + ".bak")));
  }
}

}  // namespace
}  // namespace game
