#include "KitTest.h"
#include "game/common/helpers/AbstractPersistenceController.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/common/helpers/PlayerPrefsLong.h"
#include "game/common/helpers/Property.h"
#include "game/common/helpers/SavedRecord.h"
#include "game/common/helpers/UtilsPlayerPrefs.h"

namespace game {
namespace {

struct Chest {
  int coins = 3;
  std::string skin = "plain";
  static const base::Record& Fields();
};
RECORD_FIELDS(Chest, coins, skin)

class WorldPrefs : public AbstractPersistenceController {
  std::string KeyPrefix() const override { return "World"; }
};

class PreferencesOfTheGame : public KitTest {};

TEST_F(PreferencesOfTheGame, AccessorsReadAValueOnce) {
  PlayerPrefsIntAccessor level("level");
  EXPECT_EQ(level.Get(5), 5);
  EXPECT_EQ(level.Get(7), 5);
  level.Set(3);
  EXPECT_EQ(Preferences::GetInt("level"), 3);
  level.Delete();
  EXPECT_FALSE(level.Exists());
  EXPECT_EQ(level, 3);
  level.Flush();
  EXPECT_EQ(Preferences::GetInt("level"), 3);
  level.Delete();
  level.Invalidate();
  EXPECT_EQ(level.Get(7), 7);

  Preferences::Set("flag", 2);
  EXPECT_FALSE(PlayerPrefsBoolAccessor("flag"));
}

TEST_F(PreferencesOfTheGame, AccessorsStoreRecords) {
  const LogCapture log;
  PlayerPrefsClassAccessor<Chest>("chest").Set({.coins = 9, .skin = "gold"});
  EXPECT_TRUE(log.Has(R"({"coins":9,"skin":"gold"})"));
  PlayerPrefsClassAccessor<Chest> chest("chest");
  EXPECT_EQ(chest.Get().skin, "gold");
  chest.Get().coins = 12;
  chest.Flush();
  EXPECT_EQ(PlayerPrefsClassAccessor<Chest>("chest").Get().coins, 12);
  Preferences::Set("chest", std::string("{broken"));
  EXPECT_EQ(PlayerPrefsClassAccessor<Chest>("chest").Get().coins, 3);
}

TEST_F(PreferencesOfTheGame, ADamagedRecordIsKeptUnderAnotherKey) {
  const LogCapture log;
  Chest chest;
  EXPECT_FALSE(SavedRecord::Read("chest", chest));
  EXPECT_EQ(log.text, "");
  Preferences::Set("chest", std::string("{broken"));
  EXPECT_FALSE(SavedRecord::Read("chest", chest));
  EXPECT_TRUE(log.Has("the damaged text is kept as chest_DAMAGED"));
  SavedRecord::Write("chest", Chest{.coins = 9});
  EXPECT_TRUE(SavedRecord::Read("chest", chest));
  EXPECT_EQ(chest.coins, 9);
  EXPECT_EQ(Preferences::GetText("chest_DAMAGED"), "{broken");
}

TEST_F(PreferencesOfTheGame, InvalidatingPlayerValuesKeepsSettings) {
  PlayerPrefsKeys::VORTEL_CURRENT_LEVEL.Set(4);
  PlayerPrefsKeys::VORTEL_SOUNDS_ON.Set(true);
  Preferences::Set("currentLevel", 8);
  Preferences::Set("soundsOn", 0);
  EXPECT_EQ(PlayerPrefsKeys::VORTEL_CURRENT_LEVEL, 4);
  PlayerPrefsKeys::InvalidatePlayerValues();
  EXPECT_EQ(PlayerPrefsKeys::VORTEL_CURRENT_LEVEL, 8);
  EXPECT_TRUE(PlayerPrefsKeys::VORTEL_SOUNDS_ON);
  PlayerPrefsKeys::VORTEL_SOUNDS_ON.Invalidate();
}

TEST_F(PreferencesOfTheGame, HoldNumbersBeyond32Bits) {
  constexpr std::int64_t large = 5'000'000'000;
  PlayerPrefsLong::Set("score", large);
  EXPECT_EQ(PlayerPrefsLong::Get("score"), large);
  EXPECT_EQ(Preferences::GetInt("score"), 2147483647);
  PlayerPrefsLong::Set("score", -large);
  EXPECT_EQ(Preferences::GetInt("score"), -2147483648);

  const struct {
    const char* text;
    std::int64_t value;
  } cases[] = {{" -12\n", -12}, {"+7", 7}, {"", 42}, {"12a", 42}, {"+-7", 42}, {"99999999999999999999", 42}};
  Preferences::Set("score", 42);  // a value that older releases have stored
  for (const auto& test : cases) {
    Preferences::Set("score.long", std::string(test.text));
    EXPECT_EQ(PlayerPrefsLong::Get("score"), test.value) << test.text;
  }
  EXPECT_EQ(PlayerPrefsLong::Get("missing", large), large);
}

TEST_F(PreferencesOfTheGame, MissingNumbersAreZeroAndMissingFlagsFalse) {
  EXPECT_EQ(UtilsPlayerPrefs::GetInteger("skin"), 0);
  EXPECT_FALSE(UtilsPlayerPrefs::GetBool("skin"));
  for (const int value : {1, 2}) {
    UtilsPlayerPrefs::SetInteger("skin", value);
    EXPECT_EQ(UtilsPlayerPrefs::GetInteger("skin"), value);
    EXPECT_EQ(UtilsPlayerPrefs::GetBool("skin"), value == 1);
  }
}

TEST_F(PreferencesOfTheGame, KeysOfOneControllerShareAPrefix) {
  const WorldPrefs prefs;
  prefs.SetBool("seen", true);
  prefs.SetLong("coins", 5'000'000'000);
  prefs.SetFloat("share", 0.5f);
  EXPECT_EQ(Preferences::GetInt("Morvik_World_seen"), 1);
  EXPECT_TRUE(prefs.GetBool("seen"));
  EXPECT_EQ(prefs.GetLong("coins"), 5'000'000'000);
  EXPECT_EQ(prefs.GetFloat("share"), 0.5f);
  EXPECT_EQ(prefs.GetLong("none", 4), 4);
  prefs.SetString("coins", "many");
  EXPECT_THROW(prefs.GetLong("coins"), std::invalid_argument);
  prefs.DeleteKey("coins");
  EXPECT_FALSE(prefs.HasKey("coins"));
}

TEST_F(PreferencesOfTheGame, PropertiesMayBeOverridden) {
  FloatProperty height(3);
  EXPECT_EQ(height, 3);
  height.baseValueGetter = [] { return 5.0f; };
  EXPECT_EQ(height, 5);
  height.overrideBaseValue = true;
  EXPECT_EQ(height, 3);
}

}  // namespace
}  // namespace game
