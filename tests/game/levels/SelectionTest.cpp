// Which level is played.
#include "TowerTest.h"
#include "base/Text.h"

namespace game {
namespace {

class SelectionTest : public TowerTest {
 protected:
  SelectionTest() {
    levels->levelGroupScriptableObjects = MakeGroups("group", 27, 40);
    levels->bossGroupScriptableObjects = MakeGroups("boss", 3, 4);
    levels->asmrGroupScriptableObjects = MakeGroups("bonus", 2, 4);
  }

  // Levels are called "group 17 level 3", from 0.
  LevelManager::Groups MakeGroups(const std::string& name, int count, int levelCount) {
    LevelManager::Groups made;
    for (int i = 0; i < count; ++i) {
      LevelGroupScriptableObject& group = groups.emplace_back();
      for (int j = 0; j < levelCount; ++j) {
        LevelScriptableObject& level = all.emplace_back();
        level.name = Format("{} {} level {}", name, i, j);
        group.AddLevel(level);
      }
      made.push_back(&group);
    }
    return made;
  }
  std::string Play(int index) {
    levels->CreateLevelByLevelIndex(index, false);
    return Current();
  }
  std::string Current() const { return levels->CurrentLevelSO() ? levels->CurrentLevelSO()->name : "none"; }
  std::string Selected() const {
    const LevelScriptableObject* const level = levels->TryResolveSelectedLevelForReuse();
    return level ? level->name : "none";
  }

  std::deque<LevelGroupScriptableObject> groups;
  std::deque<LevelScriptableObject> all;
};

TEST_F(SelectionTest, HandMadeLevelsTakeTheirPlaces) {
  EXPECT_EQ(Play(0), "group 17 level 0");
  EXPECT_EQ(Play(18), "group 17 level 18");
  EXPECT_EQ(Play(19), "group 18 level 19");
  EXPECT_EQ(Play(29), "group 18 level 29");
  EXPECT_EQ(Play(30), "group 19 level 30");
  EXPECT_EQ(Play(39), "group 19 level 39");
  EXPECT_EQ(Play(45), "group 17 level 5") << "after the last one the first one comes again";
  EXPECT_EQ(levels->CurrentGroup(), levels->levelGroupScriptableObjects[17]);
  EXPECT_EQ(levels->levelType, LevelType::NORMAL);
}

TEST_F(SelectionTest, TestLevelsWinOverHandMadeOnes) {
  const ConfigOverride test(ZNT_LevelsTest{.Enabled = true, .From = 1, .To = 20});
  EXPECT_EQ(Play(0), "group 22 level 0");
  EXPECT_EQ(Play(19), "group 22 level 19");
  EXPECT_EQ(Play(20), "group 18 level 20");
}

TEST_F(SelectionTest, ThemedFirstLevelKeepsItsType) {
  const ConfigOverride themed(KWZThematicsLevelsConfig{.FirstLevel = true});
  EXPECT_EQ(Play(0), "group 9 level 0");
  EXPECT_EQ(LevelManager::CurrentType(), LevelType::FRUITS);
  EXPECT_EQ(Play(1), "group 17 level 1");
  EXPECT_EQ(LevelManager::CurrentType(), LevelType::NORMAL);
}

TEST_F(SelectionTest, WrongGroupOfTheConfigurationPlaysTheUsualLevels) {
  const LogCapture log;
  SetConfig(KWZHandMadeLevels20to30{.HandMadeLevelGroupIndex = 99});
  EXPECT_EQ(Play(20), "group 17 level 20");
  EXPECT_TRUE(log.Has("There is no level group 99"));
  EXPECT_EQ(levels->TryResolveNormalLevelForReuse(20), nullptr);
  SetConfig(KWZHandMadeLevels20to30());

  levels->levelGroupScriptableObjects = {nullptr, levels->levelGroupScriptableObjects[3]};
  EXPECT_EQ(Play(0), "group 3 level 0") << "any is better than none";
  levels->levelGroupScriptableObjects.clear();
  EXPECT_EQ(Play(0), "none");
}

TEST_F(SelectionTest, BossAndBonusLevelsHaveGroupsOfTheirOwn) {
  const ConfigOverride beyond(KWZExoticLevelsRemoteConfig{.BOSSgroupIndex = 7});
  all.back().isBonus = true;
  levels->CreateBossLevelFromScriptableObject(5, false);
  EXPECT_EQ(Current(), "boss 2 level 1");
  EXPECT_EQ(levels->levelType, LevelType::BOSS);
  EXPECT_EQ(levels->exoticLevelNumber, 5);
  EXPECT_FALSE(levels->isBonus);

  levels->CreateAsmrLevelFromScriptableObject(3, false);
  EXPECT_EQ(Current(), "bonus 1 level 3");
  EXPECT_TRUE(levels->isBonus);
  levels->PrepareForNewLevel();
  EXPECT_EQ(Current(), "none");
  EXPECT_FALSE(levels->isBonus);
  EXPECT_EQ(levels->exoticLevelNumber, -1);
}

TEST_F(SelectionTest, MissionLevelsAreBuiltAsTheyWereMade) {
  LevelScriptableObject mission;
  mission.LevelType = LevelType::MISSION;
  mission.AddPlatform({0, 1, 0, 0});
  levels->CreateMissionLevelFromScriptableObject(mission);
  EXPECT_EQ(levels->levelType, LevelType::MISSION);
  EXPECT_EQ(levels->CurrentLevelSO(), &mission);
  EXPECT_EQ(Built(), (std::vector<std::string>{"Ring B", "Finish"}));
}

TEST_F(SelectionTest, TellsTheSelectedLevelWithoutBuildingIt) {
  using Keys = PlayerPrefsKeys;
  Keys::VORTEL_CURRENT_LEVEL.Set(19);
  EXPECT_EQ(Selected(), "group 18 level 19");
  Keys::MISSION.Set(false);
  EXPECT_EQ(Selected(), "none") << "a key that exists asks the missions, also when it is off";
  Keys::EXOTIC_BONUS_LEVELS.Set(true);
  Keys::EXOTIC_BONUS_CURRENT_LEVEL.Set(2);
  EXPECT_EQ(Selected(), "bonus 1 level 2");
  Keys::EXOTIC_BOSS_LEVELS.Set(true);
  EXPECT_EQ(Selected(), "boss 1 level 0");
  EXPECT_EQ(Current(), "none");
  EXPECT_TRUE(tower->platforms.empty());
}

TEST_F(SelectionTest, CheckIsContentOnlyWhenAllRingsExist) {
  all.front().AddPlatform({0, 0, 0, 0});
  {
    const LogCapture log;
    levels->Check();
    EXPECT_TRUE(log.Has("All Clear !"));
  }
  all.front().AddPlatform({5, 2, 0, 0});
  const LogCapture log;
  levels->Check();
  EXPECT_TRUE(log.Has("Error at : group 0 level 0, platform pool : 5, platform id : 2"));
  EXPECT_FALSE(log.Has("All Clear !"));
}

}  // namespace
}  // namespace game
