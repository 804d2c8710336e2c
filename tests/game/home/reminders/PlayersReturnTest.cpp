// Notifications that remind players of the game, and the counter of their play time.
#include "base/Text.h"
#include "base/Time.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Notifications.h"
#include "engine/scene/World.h"
#include "game/common/config/Config.h"
#include "game/common/config/LevelConfigs.h"
#include "game/common/config/MasterConfigs.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/config/VTL_SeasonalSkinEvents.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/common/helpers/Table.h"
#include "game/home/reminders/NotificationManager.h"
#include "game/parts/analytics/PlayTimeCounter.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/run/lettersandwords/LetterCollectionController.h"
#include "game/run/lettersandwords/SeasonalWordHunt.h"
#include "sdk/analytics/AnalyticsSessionManager.h"
#include "sdk/analytics/MorvikAnalyticsManager.h"
#include "sdk/facade/MorvikTevlaBehaviour.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {
using testing::ElementsAre;
using testing::HasSubstr;

// The tests set a pretended date and a configuration, pause the game and read what was scheduled,
// since a pause is the moment at which NotificationManager plans its reminders. The ids it stores
// in preferences are the shortest way to see which reminders were chosen. Initialize has to run
// first, as nothing is scheduled without permission. The tests of PlayTimeCounter use the same
// pretended date to place the installation some days in the past.
class PlayersReturn : public KitTest {
 protected:
  PlayersReturn() { Date::Pretend(now_); }
  static NotificationsConfig AllReminders() {
    return {.IsEnabled = true,
            .RetentionNotificationsEnabled = true,
            .StartShowingFromSessionNumber = 0,
            .EventNotificationsEnabled = true};
  }
  // Members are initialized before the body of the constructor, so Pretend already receives this
  // value. The evening near the end of the year makes the next day, month and yearly date fall
  // into 2027 in several tests.
  const Date now_ = Date::Parse("2026-12-30 18:00");
};

// The expected moments follow the order of the ids. The retention reminder comes two days after
// the pause, at the same time of day. Dates and hours that have passed move on, so December 24
// goes to 2027 and 9:00 to the next morning, while December 31 and 20:00 today are still ahead.
TEST_F(PlayersReturn, EveryPauseReschedulesTheReminders) {
  const ConfigOverride config(AllReminders());
  NotificationManager& manager = AddObject("Notifications").Add<NotificationManager>();
  const auto at = [](int id, NotificationTriggerType type, TimeInfo time) {
    NotificationConfig notification;
    notification.id = id;
    notification.timeTrigger = {type, time};
    return notification;
  };
  manager.config.retentionNotifications = {at(1, NotificationTriggerType::Daily, {})};
  manager.config.eventNotifications = {
      at(2, NotificationTriggerType::Annual, {.months = 12, .days = 24}),
      at(3, NotificationTriggerType::Annual, {.months = 12, .days = 31}),
      at(4, NotificationTriggerType::Daily, {.hours = 9}),
      at(5, NotificationTriggerType::Daily, {.hours = 20}),
      at(6, NotificationTriggerType::ExactDate, {.years = 2027, .months = 2, .days = 1}),
      at(7, NotificationTriggerType::Repeat, {.months = 1}),
  };
  const LogCapture log;
  World::Pause(true);
  EXPECT_TRUE(Notifications::Scheduled().empty()) << "notifications need the player's permission first";

  // The list has one usable id, one that is no number and one that is too large for an int. The
  // bad ones must be logged and skipped without keeping the others from being cancelled.
  Preferences::Set("NotificationManager.notificationIDs", std::string("1,two,99999999999"));
  Routines::Start(manager.Initialize(), nullptr);
  // The second pause must replace the reminders of the first one, otherwise there would be
  // fourteen instead of seven.
  for (int i = 0; i < 2; ++i) World::Pause(true);
  std::vector<std::string> moments;
  for (const auto& notification : Notifications::Scheduled()) moments.push_back(notification.moment.ToText());
  EXPECT_THAT(moments,
              ElementsAre("2027-01-01 18:00:00", "2027-12-24 00:00:00", "2026-12-31 00:00:00", "2026-12-31 09:00:00",
                          "2026-12-30 20:00:00", "2027-02-01 00:00:00", "2027-01-30 18:00:00"));
  // A repetition by months is turned into seconds from the current date, and December 30 to
  // January 30 is 31 days.
  EXPECT_EQ(Notifications::Scheduled().back().repeatAfter, 31 * 86400);
  EXPECT_EQ(Preferences::GetText("NotificationManager.notificationIDs"), "1,2,3,4,5,6,7");
  for (const char* id : {"two", "99999999999"}) {
    EXPECT_TRUE(log.Has(Format("NotificationManager::CancelAllNotifications failed to parse notification id {}", id)));
  }
}

// The three cases use the same manager, so a refusal must not prevent a later start. The required
// session is inclusive: the current number is enough, and one more is not.
TEST_F(PlayersReturn, RemindersRequireTheirSettingAndEnoughSessions) {
  const int session = sdk::AnalyticsSessionManager::Instance().SessionInfo().count;
  const struct {
    bool isEnabled;
    int fromSession;
    const char* log;
    std::size_t count;
  } cases[] = {
      {false, session, "notifications disabled, skipping initialization.", 0},
      {true, session + 1, "notifications disabled, not enough sessions.", 0},
      {true, session, "Permission result: Allowed", 1},
  };
  // The first two cases expect an empty list, so nothing may be left over from before.
  Notifications::CancelAll();
  NotificationManager& manager = AddObject("Notifications").Add<NotificationManager>();
  manager.config.retentionNotifications.resize(1);
  for (const auto& [isEnabled, fromSession, text, count] : cases) {
    const ConfigOverride config(NotificationsConfig{.IsEnabled = isEnabled,
                                                    .RetentionNotificationsEnabled = true,
                                                    .RetentionNotificationsInactivityDuration = 3,
                                                    .StartShowingFromSessionNumber = fromSession,
                                                    .RetentionNotificationsRepeatEnabled = true});
    const LogCapture log;
    Routines::Start(manager.Initialize(), nullptr);
    // The answer to the request for permission needs a moment to arrive before the game is paused.
    Run(0.02);
    World::Pause(true);
    EXPECT_TRUE(log.Has(Format("NotificationManager::Initialize {}", text)));
    EXPECT_EQ(Notifications::Scheduled().size(), count) << text;
  }
  // The last case is the one that schedules, so its reminder is still in the list. Its three days
  // of inactivity are also the interval of the repetition.
  EXPECT_EQ(Notifications::Scheduled().front().repeatAfter, 3 * 86400);
}

// Reminder 104 needs both a chest room and seven won levels, and each of the two is taken away
// once. Reminder 101 is checked beside it in all cases, to show that an empty result comes from
// the rule for keys and not from a pause that plans nothing.
TEST_F(PlayersReturn, TheKeyReminderRequiresAChestRoomAndEnoughLevels) {
  const ConfigOverride config(NotificationsConfig{
      .IsEnabled = true, .RetentionNotificationsEnabled = true, .StartShowingFromSessionNumber = 0});
  NotificationManager& manager = AddObject("Notifications").Add<NotificationManager>();
  Routines::Start(manager.Initialize(), nullptr);
  const struct {
    int wonLevels;
    bool hasRoom;
    const char* ofKeys;
  } cases[] = {{6, true, ""}, {7, true, "104"}, {7, false, ""}};
  for (const auto& [wonLevels, hasRoom, ofKeys] : cases) {
    const ConfigOverride room(KWZRemoteConfig{.ChestRoom = hasRoom});
    Preferences::Set("currentMaxLevel", wonLevels);
    for (const auto& [id, expected] : {std::pair(104, ofKeys), std::pair(101, "101")}) {
      // The table is read again for each id, because the next line removes the other reminders
      // from the manager's copy.
      manager.config = ReadTable<NotificationManagerConfig>("tables/notifications.json");
      std::erase_if(manager.config.retentionNotifications, [=](const auto& reminder) { return reminder.id != id; });
      World::Pause(true);
      EXPECT_EQ(Preferences::GetText("NotificationManager.notificationIDs"), expected) << wonLevels << hasRoom;
    }
  }
}

// Reminders 201, 202 and 203 announce three seasons. A changed start date for Halloween removes
// 201 alone, while a disabled calendar or a level as low as 4 removes all three.
TEST_F(PlayersReturn, SeasonsAreAnnouncedOnlyIfThePlayerCanPlayThem) {
  const ConfigOverride config(
      NotificationsConfig{.IsEnabled = true, .StartShowingFromSessionNumber = 0, .EventNotificationsEnabled = true});
  NotificationManager& manager = AddObject("Notifications").Add<NotificationManager>();
  // Just the event list is taken from the table, so retention reminders cannot appear among the
  // ids.
  manager.config.eventNotifications =
      ReadTable<NotificationManagerConfig>("tables/notifications.json").eventNotifications;
  std::erase_if(manager.config.eventNotifications, [](const auto& one) { return one.group != "season"; });
  Routines::Start(manager.Initialize(), nullptr);
  const struct {
    int level;
    VTL_SeasonalSkinEvents calendar;
    const char* ids;
  } cases[] = {
      {20, {.isEnabled = true}, "201,202,203"},
      {20, {.isEnabled = true, .halloweenStartDate = "October 20"}, "202,203"},
      {20, {.isEnabled = false}, ""},
      {4, {.isEnabled = true}, ""},
  };
  const LogCapture log;
  for (const auto& [level, calendar, ids] : cases) {
    Preferences::Set("currentMaxLevel", level);
    const ConfigOverride seasons(calendar);
    World::Pause(true);
    EXPECT_EQ(Preferences::GetText("NotificationManager.notificationIDs"), ids) << level;
  }
  // The third case stores an empty list, which the pause of the fourth case then has to read.
  EXPECT_FALSE(log.Has("failed to parse"));  // an empty list of ids is valid, too

  Date::Pretend(Date::Parse("2026-12-25 10:00"));  // some hours before the notification
  Preferences::Set("currentMaxLevel", 20);
  // The two entries together mark the Christmas hunt of this year as known to the player.
  Preferences::Set(SeasonalWordHunt::KeyEventKey, std::string("Christmas_2026"));
  Preferences::Set(SeasonalWordHunt::KeySeen, 1);
  // The overrides in the loop ended with their cases, so the calendar has to be enabled again.
  const ConfigOverride seasons(VTL_SeasonalSkinEvents{.isEnabled = true});
  World::Pause(true);
  EXPECT_EQ(Preferences::GetText("NotificationManager.notificationIDs"), "201,202")
      << "the player already plays the third season, so it is not announced";

  // The number of the ball is taken from the data of the season, so the test stays right if the
  // ball is changed there.
  const int maple = SeasonalWordHunt::Data().Get(VortelEventType::Thanksgiving)->skinId;
  Preferences::Set(SeasonalWordHunt::SkinUnlockedKey(maple), 1);
  World::Pause(true);
  EXPECT_EQ(Preferences::GetText("NotificationManager.notificationIDs"), "201")
      << "the player owns the ball that the second season promises";
}

// The reminder for the last evening depends on the progress of the hunt. It is absent before the
// first letter, present from then on, and absent again when no word is left. Each of the two dates
// lies in a different season, and each season has its own reminder.
TEST_F(PlayersReturn, TheLastEveningOfASeasonRemindsOnlyOfABegunHunt) {
  const ConfigOverride config(
      NotificationsConfig{.IsEnabled = true, .StartShowingFromSessionNumber = 0, .EventNotificationsEnabled = true});
  const ConfigOverride seasons(VTL_SeasonalSkinEvents{.isEnabled = true});
  NotificationManager& manager = AddObject("Notifications").Add<NotificationManager>();
  manager.config.eventNotifications =
      ReadTable<NotificationManagerConfig>("tables/notifications.json").eventNotifications;
  std::erase_if(manager.config.eventNotifications, [](const auto& one) { return one.group != "season end"; });
  Routines::Start(manager.Initialize(), nullptr);
  // Each call pauses the game again, so the result reflects the progress at that moment and not an
  // earlier plan.
  const auto planned = [] {
    World::Pause(true);
    return Preferences::GetText("NotificationManager.notificationIDs");
  };
  Preferences::Set("currentMaxLevel", 20);
  for (const auto& [day, reminder] : {std::pair("2026-11-01 10:00", "206"), std::pair("2026-11-29 10:00", "207")}) {
    Date::Pretend(Date::Parse(day));
    EXPECT_EQ(planned(), "") << "the player has found nothing yet";
    const auto first = SeasonalWordHunt::TryGetCurrentWord();
    ASSERT_TRUE(first);
    SeasonalWordHunt::AddLetters(first->eventKey, first->index, 1, static_cast<int>(first->word.size()));
    EXPECT_EQ(planned(), reminder);
    // Advancing starts a word without letters. The reminder must therefore look at finished words,
    // too, and not just at the letters of the current word.
    ASSERT_TRUE(SeasonalWordHunt::AdvanceWord(first->eventKey, first->index, false));
    EXPECT_EQ(planned(), reminder) << "the first word is complete, and the second one has no letter yet";
    // TryGetCurrentWord returns nothing after the last word, which ends the loop.
    while (const auto word = SeasonalWordHunt::TryGetCurrentWord()) {
      ASSERT_TRUE(SeasonalWordHunt::AdvanceWord(word->eventKey, word->index, false));
    }
    EXPECT_EQ(planned(), "") << "all words are complete";
  }
}

// Play ends at night, at noon and shortly before midnight, and the reminders must come at 17:00 on
// the same three days in each case. A reminder that simply added some hours to the end of play
// would come at night in some of them. The moments are in the order of planning, which is not the
// order of time.
TEST_F(PlayersReturn, RemindersOfOurTableComeInTheDaytime) {
  const ConfigOverride config(AllReminders());
  const ConfigOverride master(VortelMasterConfig{.IsMasterEnabled = true});
  NotificationManager& manager = AddObject("Notifications").Add<NotificationManager>();
  manager.config = ReadTable<NotificationManagerConfig>("tables/notifications.json");
  Routines::Start(manager.Initialize(), nullptr);
  // These two entries let the reminders of the league chest and of full energy apply, as the next
  // test shows one by one.
  Preferences::Set(PlayerPrefsKeys::LEAGUE_CHEST, 2);
  Preferences::Set(PlayerPrefsKeys::MASTER_POPUP_SHOWED, 1);
  PlayerInfo& player = PlayerInfo::Instance();
  for (const char* end : {"2026-03-02 01:30", "2026-03-02 12:00", "2026-03-02 23:50"}) {
    Date::Pretend(Date::Parse(end));
    // Empty energy that was updated just now is still refilling at the pause, so the time at which
    // it is full depends on the end of play.
    player.energyResource.amount = 0;
    player.lastEnergyUpdate = Date::UtcNow();
    World::Pause(true);
    std::vector<std::string> moments;
    for (const auto& notification : Notifications::Scheduled()) moments.push_back(notification.moment.ToText());
    EXPECT_THAT(moments, ElementsAre("2026-03-04 17:00:00", "2026-03-03 17:00:00", "2026-03-05 17:00:00")) << end;
  }
}

// Each reminder is tried alone, first in a state where it must stay away and then after its
// condition was met. The steps build on one another: levels, letters and the calendar set for one
// reminder remain for those below.
TEST_F(PlayersReturn, EachReminderIsScheduledOnlyWhenItApplies) {
  const ConfigOverride config(AllReminders());
  const ConfigOverride master(VortelMasterConfig{.IsMasterEnabled = true});
  NotificationManager& manager = AddObject("Notifications").Add<NotificationManager>();
  Routines::Start(manager.Initialize(), nullptr);
  const auto comes = [&manager](int id) {
    // The table is read anew because the last call left one reminder in the lists. With the others
    // removed, the stored text is either this id or empty.
    manager.config = ReadTable<NotificationManagerConfig>("tables/notifications.json");
    for (auto* const list : {&manager.config.retentionNotifications, &manager.config.eventNotifications}) {
      std::erase_if(*list, [id](const NotificationConfig& one) { return one.id != id; });
    }
    World::Pause(true);
    return Preferences::GetText("NotificationManager.notificationIDs") == std::to_string(id);
  };
  constexpr int letters = 103, fullEnergy = 204, leagueChest = 205, lastEvening = 208;
  // At the start there are no words, no chest, no season and no master feature for the player, so
  // none of the four may come.
  for (const int id : {letters, fullEnergy, leagueChest, lastEvening}) EXPECT_FALSE(comes(id)) << id;

  const auto comesForLastLetter = [&](const std::string& word) {
    const int length = static_cast<int>(word.size());
    for (int found = 0; found < length; ++found) {
      LetterCollectionController::SetLetterCount(found);
      // The reminder is meant for a player who lacks a single letter. BALLOON has seven letters,
      // so it comes with 6 found and with no smaller number.
      EXPECT_EQ(comes(letters), found == length - 1) << found << " of " << word;
    }
  };
  LetterCollectionController& words = AddObject("Words").Add<LetterCollectionController>();
  words.words = {"BALLOON"};
  words.SetWord();
  comesForLastLetter("BALLOON");
  Preferences::Set(PlayerPrefsKeys::LEAGUE_CHEST, 2);
  EXPECT_TRUE(comes(leagueChest));
  Preferences::Set("currentMaxLevel", 20);
  const ConfigOverride seasons(VTL_SeasonalSkinEvents{.isEnabled = true});
  Date::Pretend(Date::Parse("2026-12-27 18:00"));
  ASSERT_TRUE(SeasonalWordHunt::IsInProgress());
  // During a season the word of the season counts instead of BALLOON, and its length decides which
  // number of letters is the last but one.
  comesForLastLetter(SeasonalWordHunt::TryGetCurrentWord()->word);
  // The loop above left the season's word with letters in it, so the hunt has begun and its last
  // evening is worth a reminder.
  EXPECT_TRUE(comes(lastEvening));
  // The letters stay as they are and just the date changes, so the missing reminder can only be
  // due to the end of the season.
  Date::Pretend(now_);
  EXPECT_FALSE(comes(letters)) << "the season will have ended";
  Preferences::Set(PlayerPrefsKeys::MASTER_POPUP_SHOWED, 1);
  PlayerInfo& player = PlayerInfo::Instance();
  player.energyResource.amount = player.energyMax - 1;
  EXPECT_TRUE(comes(fullEnergy));
  player.energyResource.amount = player.energyMax;
  EXPECT_FALSE(comes(fullEnergy)) << "the energy was already full, so there is no reminder";
  // The stored amount is 0, but the last update was 24 hours ago. The amount must be worked out
  // for the present moment, because the stored one is out of date.
  player.energyResource.amount = 0;
  player.lastEnergyUpdate = Date::UtcNow().AddSeconds(-24 * 3600);
  EXPECT_FALSE(comes(fullEnergy)) << "the energy has become full, although the player was not on the island";
}

TEST_F(PlayersReturn, EveryReminderHasItsTexts) {
  const auto& table = ReadTable<NotificationManagerConfig>("tables/notifications.json");
  // With an empty list the loop below would have less to check and might pass for that reason
  // alone.
  EXPECT_FALSE(table.retentionNotifications.empty() || table.eventNotifications.empty());
  std::vector<NotificationConfig> all = table.retentionNotifications;
  all.insert(all.end(), table.eventNotifications.begin(), table.eventNotifications.end());
  for (const NotificationConfig& reminder : all) {
    for (const char* end : {"", "_TEXT"}) {
      // The fallback is an empty text, so a missing entry and an empty one fail in the same way. A
      // reminder needs both a title and a text with the ending _TEXT.
      EXPECT_NE(LocalizationManager::GetStringOr(Format("NOTIFICATION_{}{}", reminder.id, end), ""), "") << reminder.id;
    }
  }
}

// The played time is in seconds, and the limits are 12 minutes (720) for the first report and 14
// minutes (840) for the second. Each report also has its last day: on day 5 it is too late for D3,
// on day 6 D7 is still sent, and on day 9 neither is.
TEST_F(PlayersReturn, LongPlayInTheFirstDaysIsReportedOnce) {
  const struct {
    int day;
    float played;
    int d3, d7;
  } cases[] = {{0, 719, 0, 0}, {1, 721, 1, 0}, {1, 841, 1, 1}, {5, 721, 0, 0}, {6, 841, 0, 1}, {9, 841, 0, 0}};
  for (const auto& [day, played, d3, d7] : cases) {
    Preferences::DeleteAll();
    // The extra minute puts the installation safely past the full number of days.
    Preferences::Set("VortelWorldMap_InstallTime", now_.AddSeconds(-86400.0 * day - 60).ToText());
    Preferences::Set("VortelWorldMap_PlayTime", played);
    GameObject& counter = AddObject("Counter");
    counter.Add<PlayTimeCounter>();
    // The run adds a tenth of a second, so 719 stays below the limit of 720.
    Run(0.1);
    EXPECT_EQ(Preferences::GetInt("VortelWorldMap_IsD3EventSent"), d3) << day << " " << played;
    EXPECT_EQ(Preferences::GetInt("VortelWorldMap_IsD7EventSent"), d7) << day << " " << played;
    counter.Destroy();
  }
}

// The report contains full minutes and full days: 899 seconds are 14 minutes, and 167.9 hours are
// still day 6. From 168 hours on, the day is called DX, although the report itself is still sent
// at 168.1. An installation date in the future, as after a change of the clock, counts as D0.
TEST_F(PlayersReturn, TheLongPlayReportHasDayAndMinutes) {
  sdk::MorvikTevlaBehaviour::Start();
  Run(1);
  std::string told;
  const Subscription listening = sdk::MorvikAnalyticsManager::Written.Add(
      [&](const std::string& name, const std::string& line) { told += name + line; });
  const struct {
    double hours;
    const char* day;
  } cases[] = {{-5, "D0"}, {23.9, "D0"}, {24.1, "D1"}, {167.9, "D6"}, {168.1, "DX"}};
  for (const auto& [hours, day] : cases) {
    Preferences::DeleteAll();
    Preferences::Set("VortelWorldMap_InstallTime", now_.AddSeconds(-hours * 3600).ToText());
    Preferences::Set("VortelWorldMap_PlayTime", 899.0f);
    // Without this, the lines of an earlier case could satisfy the checks of the next one.
    told.clear();
    GameObject& counter = AddObject("Counter");
    counter.Add<PlayTimeCounter>();
    Run(0.1);
    counter.Destroy();
    EXPECT_THAT(told, HasSubstr("D7_14mins_playtime_android")) << hours;
    EXPECT_THAT(told, HasSubstr(Format(R"("total_playtime":14,"user_day":"{}")", day))) << hours;
  }
  // The listener refers to a local variable and must be removed before the test ends.
  sdk::MorvikAnalyticsManager::Written.Remove(listening);
  sdk::MorvikTevlaBehaviour::Stop();
}

// No frame runs between adding the counter and the pause. The saved 300 seconds must be loaded by
// then, otherwise the pause would overwrite them with a time that started at zero.
TEST_F(PlayersReturn, PlayTimeIsKeptWhenTheGameIsPausedAtOnce) {
  Preferences::Set("VortelWorldMap_PlayTime", 300.0f);
  AddObject("Counter").Add<PlayTimeCounter>();
  World::Pause(true);
  EXPECT_EQ(Preferences::GetFloat("VortelWorldMap_PlayTime"), 300);
}

// Two short runs of 0.1 seconds and the 60 seconds without frames give 60.2. The paused round,
// with its own 60 seconds and its run, must add nothing, and the tolerance of 0.05 is small enough
// to notice even that run.
TEST_F(PlayersReturn, PlayTimeIncludesARestingScreenButNoPause) {
  GameObject& counter = AddObject("Counter");
  counter.Add<PlayTimeCounter>();
  Run(0.1);
  for (const bool paused : {false, true}) {
    Clock::SetPaused(paused);
    Clock::StandStill(60);
    Run(0.1);
  }
  Clock::SetPaused(false);
  counter.Destroy();
  EXPECT_NEAR(Preferences::GetFloat("VortelWorldMap_PlayTime"), 60.2, 0.05);
}

// The stored dates come in several notations, with the month, the day or the year first and with
// 12 or 24 hours. The PM matters: 19:00 on December 26 is 95 hours ago and still in time for the
// report, while 7:00 would be 107 hours ago.
TEST_F(PlayersReturn, TheInstallationDateIsReadInEachFormat) {
  const struct {
    std::string stored;
    int reported;
    Date now = Date::Parse("2026-12-30 18:00");
  } cases[] = {
      {"12/30/2026 17:00:00", 1}, {"2026-12-30 17:00:00", 1}, {"12/26/2026 7:00:00 PM", 1}, {"12/01/2026 17:00:00", 0},
      {"30.12.2026 17:00:00", 1}, {"2026/12/30 17:00:00", 1}, {"30/12/2026 5:00:00 pm", 1}, {"soon", 0}};
  for (const auto& [stored, reported, now] : cases) {
    Date::Pretend(now);
    Preferences::DeleteAll();
    Preferences::Set("VortelWorldMap_InstallTime", stored);
    Preferences::Set("VortelWorldMap_PlayTime", 721.0f);
    GameObject& counter = AddObject("Counter");
    counter.Add<PlayTimeCounter>();
    Run(0.1);
    counter.Destroy();
    Run(0.1);
    // With -1 as the fallback, an expected 0 means that the counter has written the flag itself.
    EXPECT_EQ(Preferences::GetInt("VortelWorldMap_IsD3EventSent", -1), reported) << stored;
    // Time is counted on for a recent installation. It stands still at 721 for one that is too
    // old, or whose date cannot be read.
    EXPECT_EQ(Preferences::GetFloat("VortelWorldMap_PlayTime") > 721, reported == 1) << stored;
    // A readable date stays in the notation in which it was stored. An unreadable one is replaced
    // by the earliest date, which makes the installation count as old.
    EXPECT_EQ(Preferences::GetText("VortelWorldMap_InstallTime"), stored == "soon" ? "0001-01-01 00:00:00" : stored);
  }
}

}  // namespace
}  // namespace game
