#include "SaveTest.h"
#include "base/Text.h"
#include "base/Time.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/save/erasing/PendingLocalReset.h"
#include "game/save/players/DevicePlayer.h"
#include "game/save/sections/CollectionsData.h"
#include "game/save/sections/LeagueData.h"
#include "game/save/sections/MissionsData.h"
#include "game/save/sections/OnboardingData.h"
#include "game/save/sections/ProfileData.h"
#include "game/save/sections/ProgressData.h"
#include "game/save/sections/RaceData.h"
#include "game/save/sections/SkinsData.h"
#include "game/save/sections/StatsData.h"
#include "game/save/sections/WalletData.h"

namespace game {
namespace {
using testing::ElementsAre;

template <class T>
T Section(const std::string& json) {
  T section;
  EXPECT_TRUE(section.ReadJson(json));
  return section;
}

class Sections : public SaveTest {};

template <class T>
std::string Unlisted() {
  return UnlistedFields(T());
}

TEST_F(Sections, StoreAllTheirFields) {
  EXPECT_EQ(Unlisted<ProgressData>() + Unlisted<WalletData>() + Unlisted<SkinsData>() + Unlisted<CollectionsData>() +
                Unlisted<MissionsData>() + Unlisted<RaceData>() + Unlisted<LeagueData>() + Unlisted<ProfileData>() +
                Unlisted<StatsData>() + Unlisted<OnboardingData>() + Unlisted<DevicePlayer>() +
                Unlisted<DevicePlayer::Choice>() + Unlisted<PendingLocalReset::CloudSave>(),
            "")
      << "these fields are missing in RECORD_FIELDS";
}

// The section that receives, the section that it merges, and what the receiver has afterwards.
struct MergeCase {
  const char *own, *other, *merged;
};

template <class T>
void CheckMerges(std::initializer_list<MergeCase> cases) {
  for (const auto& [own, other, merged] : cases) {
    T receiver = Section<T>(own);
    const T giver = Section<T>(other);
    receiver.MergeWith(&giver);
    EXPECT_EQ(receiver.ContentJson(), Section<T>(merged).ContentJson()) << own << " with " << other;
    receiver.MergeWith(&giver);
    EXPECT_EQ(receiver.ContentJson(), Section<T>(merged).ContentJson()) << own << " merged twice with " << other;
    const T before = Section<T>(own);
    if (before.LastUpdateTime() == giver.LastUpdateTime()) continue;
    T there = Section<T>(other);  // the other device must get the same result, or both would upload forever
    there.MergeWith(&before);
    EXPECT_EQ(there.ContentJson(), Section<T>(merged).ContentJson()) << other << " with " << own;
  }
}

TEST_F(Sections, MergeTheDataOfTwoDevices) {
  CheckMerges<ProgressData>({
      {R"({"MaxLevel":12,"CurrentLevel":3,"BestScore":5})", R"({"MaxLevel":12,"CurrentLevel":9,"BestScore":8})",
       R"({"MaxLevel":12,"CurrentLevel":3,"BestScore":8})"},
      {R"({"MaxLevel":11,"CurrentLevel":3,"BestScore":9})", R"({"MaxLevel":12,"CurrentLevel":9,"BossLevels":true})",
       R"({"MaxLevel":12,"CurrentLevel":9,"BestScore":9,"BossLevels":true})"},
      {R"({"MaxLevel":35})", R"({"MaxLevel":30,"FirstCoinChest":25})", R"({"MaxLevel":35,"FirstCoinChest":25})"},
      {R"({"MaxLevel":35,"FirstCoinChest":30})", R"({"MaxLevel":30,"FirstCoinChest":25})",
       R"({"MaxLevel":35,"FirstCoinChest":25})"},
      // Boss levels that the player took on the other device do not wait here.
      {R"({"MaxLevel":44,"LastBoss":2})", R"({"MaxLevel":64,"LastBoss":4})", R"({"MaxLevel":64,"LastBoss":4})"},
      {R"({"MaxLevel":64,"LastBoss":4})", R"({"_lastUpdateTime":9,"MaxLevel":44,"LastBoss":2})",
       R"({"MaxLevel":64,"LastBoss":4})"},
      {R"({"MaxLevel":64,"LastBoss":2})", R"({"_lastUpdateTime":9,"MaxLevel":64,"LastBoss":4})",
       R"({"MaxLevel":64,"LastBoss":4})"},
      {R"({"MaxLevel":44,"LastBoss":2})", R"({"MaxLevel":64})", R"({"MaxLevel":64,"LastBoss":2})"},
      // A boss level that the player left before winning it waits on both devices. It is the next level if the player
      // was there last.
      {R"({"MaxLevel":64,"LastBoss":2})", R"({"_lastUpdateTime":9,"MaxLevel":64,"LastBoss":3,"BossLevels":true})",
       R"({"MaxLevel":64,"LastBoss":3,"BossLevels":true})"},
      {R"({"MaxLevel":64,"LastBoss":3,"BossLevels":true})", R"({"_lastUpdateTime":9,"MaxLevel":64,"LastBoss":2})",
       R"({"MaxLevel":64,"LastBoss":2})"},
      {R"({"MaxLevel":64,"LastBoss":3,"BossLevels":true})", R"({"MaxLevel":65})", R"({"MaxLevel":65,"LastBoss":2})"},
      // A boss level that the player left here and won there does not come again, and the one after it is not lost.
      {R"({"MaxLevel":64,"LastBoss":3,"BossLevels":true,"BossTry":1})",
       R"({"_lastUpdateTime":9,"MaxLevel":64,"LastBoss":3})", R"({"MaxLevel":64,"LastBoss":3})"},
      {R"({"MaxLevel":64,"LastBoss":3})", R"({"_lastUpdateTime":9,"MaxLevel":65,"LastBoss":3,"BossLevels":true})",
       R"({"MaxLevel":65,"LastBoss":3})"},
      // A boss level that was offered there on the way does not come again, either.
      {R"({"MaxLevel":64,"LastBoss":3,"ShowedPopup":63})", R"({"MaxLevel":64,"LastBoss":4,"ShowedPopup":64})",
       R"({"MaxLevel":64,"LastBoss":4,"ShowedPopup":64})"},
      // The other device was used later, but does not know of the boss level yet.
      {R"({"MaxLevel":64,"LastBoss":4})", R"({"_lastUpdateTime":9,"MaxLevel":64,"LastBoss":2})",
       R"({"MaxLevel":64,"LastBoss":4})"},
  });
  CheckMerges<WalletData>({
      {"{}", R"({"_coins":500,"_gems":2})", R"({"_coins":500,"_gems":2})"},
      {R"({"_coins":101})", R"({"_coins":500,"_gems":2})", R"({"_coins":101})"},
  });
  CheckMerges<SkinsData>({
      {R"({"Unlocked":[1,3],"SelectedSkin":3,"RvCounts":[{"Id":5,"Count":2}]})",
       R"({"Unlocked":[1,2,4],"SelectedSkin":4,"RvCounts":[{"Id":2,"Count":1},{"Id":5,"Count":1}]})",
       R"({"Unlocked":[1,2,3,4],"SelectedSkin":4,"RvCounts":[{"Id":2,"Count":1},{"Id":5,"Count":2}]})"},
      {R"({"Unlocked":[1],"SelectedSkin":1})", R"({"Unlocked":[2],"SelectedSkin":2})",
       R"({"Unlocked":[1,2],"SelectedSkin":1})"},
      {R"({"Unlocked":[1,3],"SelectedSkin":3,"SelectionTime":5})",
       R"({"_lastUpdateTime":9,"Unlocked":[1,2,4],"SelectedSkin":4,"SelectionTime":4})",
       R"({"Unlocked":[1,2,3,4],"SelectedSkin":3})"},
  });
  CheckMerges<CollectionsData>({
      {R"({"WordId":2,"TotalLetters":4,"TotalKeys":3})", R"({"WordId":3,"TotalLetters":1,"TotalKeys":9})",
       R"({"WordId":3,"TotalLetters":1,"TotalKeys":3})"},
      {R"({"LastKeyLevel":20,"TotalKeys":2})", R"({"_lastUpdateTime":9,"LastKeyLevel":15})",
       R"({"LastKeyLevel":20,"TotalKeys":2})"},
      {R"({"LastKeyLevel":20,"TotalKeys":3})", R"({"_lastUpdateTime":9,"LastKeyLevel":20})", R"({"LastKeyLevel":20})"},
      {R"({"WordId":2,"Word":"2:SKY","TotalLetters":4})", R"({"_lastUpdateTime":9,"WordId":2,"TotalLetters":1})",
       R"({"WordId":2,"Word":"2:SKY","TotalLetters":4})"},
      {R"({"WordId":2,"Word":"2:SKY"})", R"({"WordId":3,"Word":"3:BALL","TotalLetters":1})",
       R"({"WordId":3,"Word":"3:BALL","TotalLetters":1})"},
      {R"({"HuntWords":"Easter_2026:2,Halloween_2026:1"})", R"({"HuntWords":"Halloween_2026:4"})",
       R"({"HuntWords":"Easter_2026:2,Halloween_2026:4"})"},
      {"{}", R"({"HuntWords":"Easter_2026:2"})", R"({"HuntWords":"Easter_2026:2"})"},
      // "Easter_2026 2:3": three letters of the third word.
      {R"({"HuntWords":"Easter_2026:2,Easter_2026 2:3"})", R"({"HuntWords":"Easter_2026:2,Easter_2026 2:4"})",
       R"({"HuntWords":"Easter_2026:2,Easter_2026 2:4"})"},
      {R"({"HuntWords":"Easter_2026:2,Easter_2026 2:3"})", R"({"HuntWords":"Easter_2026:3,Easter_2026 3:1"})",
       R"({"HuntWords":"Easter_2026:3,Easter_2026 3:1"})"},
      {R"({"HuntWords":"Easter_2026 0:3"})", R"({"_lastUpdateTime":9,"LastKeyLevel":1})",
       R"({"HuntWords":"Easter_2026 0:3","LastKeyLevel":1})"},
  });
  CheckMerges<MissionsData>({
      {R"({"Uncompleted":[{"Id":366101,"Value":"x"}]})",
       R"({"Completed":[{"Id":366101,"Value":"x"},{"Id":7,"Value":"x"}]})",
       R"({"Uncompleted":[{"Id":366101,"Value":"x"}],"Completed":[{"Id":7,"Value":"x"}]})"},
      {R"({"Uncompleted":[{"Id":1,"Value":"a"},{"Id":2,"Value":"a"},{"Id":1,"Value":"b"},{"Id":1,"Value":"c"}]})",
       R"({"Uncompleted":[{"Id":1,"Value":"d"}]})",
       R"({"Uncompleted":[{"Id":2,"Value":"a"},{"Id":1,"Value":"b"},{"Id":1,"Value":"c"},{"Id":1,"Value":"d"}]})"},
  });
  CheckMerges<RaceData>({
      {R"({"_lastUpdateTime":1000})", R"({"StartTimeUtc":900,"InProgress":true,"DidFreeTry":true})",
       R"({"DidFreeTry":true})"},
      {R"({"_lastUpdateTime":800})", R"({"StartTimeUtc":900,"InProgress":true,"Bots":[{"Rank":2},{},{},{}]})",
       R"({"StartTimeUtc":900,"InProgress":true,"Bots":[{"Rank":2},{},{},{}]})"},
      {R"({"StartTimeUtc":5000,"PlayerRank":1})", R"({"StartTimeUtc":5000,"PlayerRank":2})",
       R"({"StartTimeUtc":5000,"PlayerRank":1})"},
      {R"({"StartTimeUtc":5000,"PlayerRank":1})", R"({"_lastUpdateTime":1,"StartTimeUtc":5000,"PlayerRank":2})",
       R"({"StartTimeUtc":5000,"PlayerRank":2})"},
      // Levels won in the race on the other device count, even if this device was only looked at later.
      {R"({"_lastUpdateTime":9,"StartTimeUtc":5,"InProgress":true,"PlayerLevelRemaining":3})",
       R"({"_lastUpdateTime":8,"StartTimeUtc":5,"InProgress":true,"PlayerLevelRemaining":1})",
       R"({"StartTimeUtc":5,"InProgress":true,"PlayerLevelRemaining":1})"},
      {R"({"_lastUpdateTime":8,"StartTimeUtc":5,"JustFinished":true,"PlayerRank":1})",
       R"({"_lastUpdateTime":9,"StartTimeUtc":5,"InProgress":true,"PlayerLevelRemaining":3})",
       R"({"StartTimeUtc":5,"JustFinished":true,"PlayerRank":1})"},
      // The race was given up on the other device, which may offer the next one sooner than after a whole race.
      {R"({"StartTimeUtc":900,"InProgress":true,"NextTimeToAsk":20})",
       R"({"_lastUpdateTime":950,"NextTimeToAsk":17,"EndedRace":900})", R"({"NextTimeToAsk":17})"},
      // Either the other device has given out the prize, or it has never had this race.
      {R"({"StartTimeUtc":900,"JustFinished":true,"NextTimeToAsk":20})",
       R"({"_lastUpdateTime":950,"NextTimeToAsk":20})", R"({"NextTimeToAsk":20})"},
      {R"({"StartTimeUtc":900,"JustFinished":true,"NextTimeToAsk":20})", R"({"_lastUpdateTime":950,"NextTimeToAsk":9})",
       R"({"StartTimeUtc":900,"JustFinished":true,"NextTimeToAsk":20})"},
  });
  CheckMerges<LeagueData>({
      // The other device has begun the climb after the top, but has not won a level in it.
      {R"({"CurrentLeague":5,"CurrentRank":9000,"Maxed":true})",
       R"({"_lastUpdateTime":9,"CurrentLeague":5,"Maxed":true})",
       R"({"CurrentLeague":5,"CurrentRank":9000,"Maxed":true})"},
      {R"({"CurrentLeague":2,"CurrentRank":5})", R"({"CurrentLeague":3})", R"({"CurrentLeague":3})"},
      {R"({"CurrentLeague":2,"CurrentRank":5})", R"({"_lastUpdateTime":9,"CurrentLeague":2,"CurrentRank":30})",
       R"({"CurrentLeague":2,"CurrentRank":5})"},
      {R"({"CurrentLeague":2,"CurrentRank":5})", R"({"_lastUpdateTime":9,"CurrentLeague":2})",
       R"({"CurrentLeague":2,"CurrentRank":5})"},
      {R"({"CurrentLeague":9,"CurrentRank":1,"Maxed":true})",
       R"({"_lastUpdateTime":9,"CurrentLeague":9,"CurrentRank":30})",
       R"({"CurrentLeague":9,"CurrentRank":1,"Maxed":true})"},
      // In the top league, the player starts again after reaching rank 1.
      {R"({"CurrentLeague":9,"CurrentRank":5,"Maxed":true})",
       R"({"_lastUpdateTime":9,"CurrentLeague":9,"CurrentRank":30,"Maxed":true})",
       R"({"CurrentLeague":9,"CurrentRank":30,"Maxed":true})"},
      // An update has added a league above the one that the player has won.
      {R"({"CurrentLeague":9,"CurrentRank":1,"Maxed":true})", R"({"CurrentLeague":10,"CurrentRank":30})",
       R"({"CurrentLeague":10,"CurrentRank":30})"},
      // The chest of a promotion can be opened on either device, but only once.
      {"{}", R"({"CurrentLeague":1,"WaitingChest":0})", R"({"CurrentLeague":1,"WaitingChest":0})"},
      {R"({"CurrentLeague":1,"WaitingChest":0})", R"({"_lastUpdateTime":9,"CurrentRank":5})",
       R"({"CurrentLeague":1,"WaitingChest":0})"},
      {R"({"CurrentLeague":1,"WaitingChest":0})", R"({"_lastUpdateTime":9,"CurrentLeague":1,"WaitingChest":-1})",
       R"({"CurrentLeague":1,"WaitingChest":-1})"},
      {R"({"CurrentLeague":5,"Maxed":true,"WaitingChest":-1})",
       R"({"_lastUpdateTime":9,"CurrentLeague":5,"Maxed":true,"WaitingChest":5})",
       R"({"CurrentLeague":5,"Maxed":true,"WaitingChest":-1})"},
      // The other device has an earlier release, which stores no chest.
      {R"({"CurrentLeague":1,"WaitingChest":0})", R"({"_lastUpdateTime":9,"CurrentLeague":1})",
       R"({"CurrentLeague":1,"WaitingChest":0})"},
  });
  CheckMerges<ProfileData>({
      {R"({"PlayerName":"Ann"})", R"({"_lastUpdateTime":9,"FirstTryWins":2})",
       R"({"PlayerName":"Ann","FirstTryWins":2})"},
      {R"({"PlayerName":"Ann"})", R"({"_lastUpdateTime":9,"PlayerName":"Bea"})", R"({"PlayerName":"Bea"})"},
      {R"({"PlayerName":"Ann","NameTime":5})", R"({"_lastUpdateTime":9,"PlayerName":"Bea","NameTime":4})",
       R"({"PlayerName":"Ann"})"},
  });
  CheckMerges<StatsData>({
      {R"({"SessionsCount":5,"FailsCount":9})", R"({"_lastUpdateTime":1,"SessionsCount":3,"FailsCount":2})",
       R"({"SessionsCount":5,"FailsCount":2})"},
  });
  CheckMerges<OnboardingData>({
      {R"({"SurveyTaken":true,"SurveyShownCount":2})", R"({"SkinShopVisited":true,"SurveyShownCount":1})",
       R"({"SurveyTaken":true,"SkinShopVisited":true,"SurveyShownCount":2})"},
  });

  // Making the same choice again is no change. A change would restart the game.
  const auto first = Section<ProfileData>(R"({"PlayerName":"Ann","NameTime":5})");
  const auto again = Section<ProfileData>(R"({"PlayerName":"Ann","NameTime":6})");
  EXPECT_TRUE(first.ContentEquals(&again));

  StatsData stats;
  const ProfileData profile;
  stats.MergeWith(&profile);
  stats.MergeWith(nullptr);
  EXPECT_TRUE(stats.IsEmpty());
}

// Values that only the section stores, and no preference: the times of the player's choices, and others. EstateTest
// checks the copies of island and world.
constexpr std::string_view moments[] = {"NameTime", "SelectionTime"},
                           notes[] = {"Uncompleted", "EndedRace", "JustFinished", "Island", "World"};

// Two devices that made the same choice are equal, and a damaged time of a choice does not count as the latest forever.
template <class T>
void CheckMoment(const std::string& name) {
  const T empty, chosen = Section<T>(Format(R"({{"{}":5}})", name)),
                 damaged = Section<T>(Format(R"({{"{}":900000000000000000}})", name));
  EXPECT_EQ(chosen.ContentJson(), empty.ContentJson()) << "ClearStamps does not clear " << name;
  EXPECT_EQ(damaged.Json(), empty.Json()) << "BringIntoRange does not correct " << name;
}

// Every value of a section comes back from the preferences to which it was written, and from the cloud to a new device.
template <class T>
void CheckMirror(const std::string& json) {
  Preferences::DeleteAll();
  const T written = Section<T>(json);
  EXPECT_FALSE(written.IsEmpty()) << json;
  const auto unset = base::JsonMembers(T().ContentJson()), set = base::JsonMembers(written.ContentJson());
  constexpr std::size_t stamps = 3;
  for (std::size_t i = stamps; i < set.size(); ++i) {
    const auto& [name, value] = set[i];
    if (std::ranges::count(moments, name)) CheckMoment<T>(name);
    if (std::ranges::count(moments, name) || std::ranges::count(notes, name)) continue;
    EXPECT_NE(value, unset[i].second) << "the test needs a value for " << name
                                      << ", or the name in the list of moments";
    if (written.Name() == "progress") continue;  // for progress, IsEmpty checks only levels and score
    EXPECT_FALSE(Section<T>(Format(R"({{"{}":{}}})", name, value)).IsEmpty()) << "IsEmpty does not check " << name;
  }
  T merged;
  const T cloud = Section<T>(R"({"_lastUpdateTime":1,)" + json.substr(1));
  merged.MergeWith(&cloud);
  EXPECT_EQ(merged.ContentJson(), written.ContentJson()) << "Merge";
  written.WriteToPlayerPrefs();
  T read, refreshed;
  read.ImportFromPlayerPrefs();
  EXPECT_EQ(read.ContentJson(), written.ContentJson()) << "WriteToPlayerPrefs and ImportFromPlayerPrefs do not match";
  refreshed.RefreshFromPlayerPrefs();
  EXPECT_EQ(refreshed.ContentJson(), written.ContentJson()) << "RefreshFromPlayerPrefs";
  for (const std::string& key : written.PlayerPrefsKeys()) {
    Preferences::Delete(key);
    Preferences::Delete(key + ".long");
  }
  read.ImportFromPlayerPrefs();
  EXPECT_TRUE(read.IsEmpty()) << read.Json();

  Preferences::DeleteAll();
  T().WriteToPlayerPrefs();
  EXPECT_FALSE(std::ranges::any_of(T().PlayerPrefsKeys(), Preferences::Has))
      << "default values must not be written to the preferences";
}

TEST_F(Sections, CopyTheirValuesToAndFromPreferences) {
  CheckMirror<ProgressData>(
      R"({"CurrentLevel":1,"MaxLevel":2,"BestScore":5000000000,"BonusEndPlatformsCount":3,)"
      R"("DynamicDifficultyState":"{}","MaxOpenedChest":4,"ZoningAppearLevel":5,"BonusLevels":true,"BossLevels":true,)"
      R"("Mission":true,"CurrentBonusLevels":6,"CurrentBossLevels":7,"BonusTry":8,"BossTry":9,"ShowedPopup":10,)"
      R"("LastBonus":-1,"LastBoss":0,"DeclinedChest":4,"FirstCoinChest":0})");
  CheckMirror<WalletData>(
      R"({"_coins":0,"_gems":2,"_chestKeys":3,"_shieldBoosters":4,"_feverBoosters":5,"_midasHandBoosters":6,)"
      R"("_eventHeldBonusPoints":7,"_eventBonusPoints":8})");
  CheckMirror<SkinsData>(
      R"({"SelectedSkin":3,"StartingSkinId":0,"PriceFactor":2,"ClickedRvTimerUtc":1772388309,"Unlocked":[0,3,1031],)"
      R"("SelectedUnlocked":[3],"RvCounts":[{"Id":63,"Count":2}]})");
  CheckMirror<CollectionsData>(
      R"({"LastKeyLevel":1,"TotalKeys":2,"LastLetterLevel":3,"TotalLetters":4,"WordId":5,"Word":"5:JUMP",)"
      R"("HuntWords":"Easter_2026:2"})");
  CheckMirror<MissionsData>(
      R"({"Completed":[{"Id":366101,"Value":"yes"}],"Singular":[{"Event":"USE_BOOSTERS","Progress":1,)"
      R"("CurrentCount":2,"TargetCount":3}],"SingularCurrentEvent":"USE_BOOSTERS","SingularCurrentIndex":4,)"
      R"("BoosterRvCount":5})");
  CheckMirror<RaceData>(
      R"({"InProgress":true,"StartTimeUtc":1772388309,"StartLevel":1,"EndLevel":2,)"
      R"("NextTimeToAsk":0,"DidFreeTry":true,"PlayerLevelRemaining":3,"PlayerRank":4,"CurrentRank":5,)"
      R"("AllRacersFinished":true,"Bots":[{"TimePerLevel":1,"LevelTimeRemaining":2,"LevelRemaining":3,"Rank":4,)"
      R"("Name":"Ann","CountryCode":"FR"},{},{},{"Rank":1}]})");
  CheckMirror<LeagueData>(
      R"({"CurrentLeague":1,"Maxed":true,"CurrentRank":0,"LeaderboardRank":2,"LeaderboardScore":5000000000,)"
      R"("WaitingChest":0})");
  CheckMirror<ProfileData>(R"({"PlayerName":"Ann","FirstTryWins":2})");
  CheckMirror<StatsData>(R"({"SessionsCount":1,"FailsCount":2})");
  CheckMirror<OnboardingData>(
      R"({"DidFirstMissionLevel":true,"MissionOnboarded":true,"MissionsTabOnboarded":true,"MissionNavBarButton":true,)"
      R"("NewSkinFirstSelection":true,"SkinShopVisited":true,"SurveyShownCount":3,"SurveyTaken":true})");
}

TEST_F(Sections, RefreshFollowsThePreferencesAndIgnoresDamagedOnes) {
  MissionsData missions = Section<MissionsData>(R"({"Completed":[{"Id":366101,"Value":"x"},{"Id":5,"Value":"y"}]})");
  // The first preference was deleted, so the mission is taken back; the second mission has no preference.
  missions.RefreshFromPlayerPrefs();
  EXPECT_FALSE(missions.IsCompleted(366101));
  EXPECT_TRUE(missions.IsCompleted(5));
  EXPECT_THAT(missions.Uncompleted, ElementsAre(MissionsData::Completion{366101, "x"}));

  ProgressData progress = Section<ProgressData>(R"({"Mission":true,"CurrentLevel":4,"DynamicDifficultyState":"{}"})");
  Preferences::Set("bestScore", 12);
  Preferences::Set("bestScore.long", std::string("abc"));
  Preferences::Set("currentLevel", std::string("damaged"));
  progress.RefreshFromPlayerPrefs();
  EXPECT_EQ(progress.ContentJson(), Section<ProgressData>(R"({"CurrentLevel":4,"BestScore":12})").ContentJson());

  RaceData race = Section<RaceData>(R"({"StartTimeUtc":5000,"Bots":[]})");
  Preferences::Set("raceStartTime", std::string("yesterday"));
  race.RefreshFromPlayerPrefs();
  EXPECT_EQ(race.StartTimeUtc, 5000);
  EXPECT_EQ(race.Bots.size(), 4u);
  Preferences::Delete("raceStartTime");
  race.RefreshFromPlayerPrefs();
  EXPECT_EQ(race.StartTimeUtc, 0);
  EXPECT_TRUE(SaveData::IsDirty(race));

  OnboardingData onboarding;
  Preferences::Set("didFirstMissionLevel", 0);
  onboarding.ImportFromPlayerPrefs();
  EXPECT_FALSE(onboarding.DidFirstMissionLevel);
  onboarding.RefreshFromPlayerPrefs();
  EXPECT_TRUE(onboarding.DidFirstMissionLevel);
}

// The ball of a new player must not replace the one that the player has chosen on another phone.
TEST_F(Sections, TheFirstBallOfANewPlayerIsNoChoice) {
  SkinsData skins;
  const auto wear = [&skins](int ball) {
    Preferences::Set("SkinSelected", ball);
    skins.RefreshFromPlayerPrefs();
    return skins.SelectionTime;
  };
  EXPECT_EQ(wear(0), 0);
  Preferences::Set("VTL_StartingSkinId", 7);
  EXPECT_EQ(wear(7), 0);
  EXPECT_GT(wear(3), 0);

  // The player has bought and chosen a ball since the first start, and the section learns of both together.
  Preferences::Set("VTL_StartingSkinId", 0);
  skins = SkinsData();
  EXPECT_GT(wear(3), 0);
}

TEST_F(Sections, AreAllInTheCloudUnlessTheTuningNamesSome) {
  EXPECT_EQ(VTL_CloudSaveConfig().enabledClusters, SaveData::Names());
}

TEST_F(Sections, DatesKeepTheirStoredFormat) {
  Date::Pretend(Date::Parse("2026-01-01"));  // a device in UTC
  SkinsData skins;
  skins.ClickedRvTimerUtc = Date::Parse("2024-03-07 18:05:09").UnixSeconds();
  skins.WriteToPlayerPrefs();
  EXPECT_EQ(Preferences::GetText("Morvik_ClickedRVTimer"), "03/07/2024 18:05:09");

  for (const char* none : {"01/01/0001 00:00:00", "12/31/1969 23:59:59", "03/07/2024 18:05:0x", "03/07/2024"}) {
    Preferences::Set("Morvik_ClickedRVTimer", std::string(none));
    const std::int64_t before = skins.ClickedRvTimerUtc;
    skins.RefreshFromPlayerPrefs();
    EXPECT_EQ(skins.ClickedRvTimerUtc, before) << none;
  }

  RaceData race;
  const std::int64_t ticks = Date::Parse("2024-03-07 18:05:09").Ticks();
  for (const std::int64_t zone : {std::numeric_limits<std::int64_t>::min(), std::int64_t{1} << 62, std::int64_t{0}}) {
    Preferences::Set("raceStartTime", std::to_string(ticks | zone));
    race.ImportFromPlayerPrefs();
    EXPECT_EQ(race.StartTimeUtc, skins.ClickedRvTimerUtc);
  }
  Preferences::Set("raceStartTime", std::string("5"));  // a time in the year 1
  race.RefreshFromPlayerPrefs();
  EXPECT_EQ(race.StartTimeUtc, skins.ClickedRvTimerUtc);
}

}  // namespace
}  // namespace game
