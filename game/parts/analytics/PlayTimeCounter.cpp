#include "game/parts/analytics/PlayTimeCounter.h"

#include <exception>
#include <utility>

#include "base/DeviceClock.h"
#include "base/Text.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "game/save/PrefsDates.h"
#include "sdk/analytics/AdjustWrapper.h"
#include "sdk/facade/MorvikTevla.h"
#include "server/storage/StorageDates.h"

namespace game {

static constexpr const char *installTime = "VortelWorldMap_InstallTime", *playTime = "VortelWorldMap_PlayTime";
static constexpr const char* latestDate = "LatestDate";
static constexpr double day = 86400;

void PlayTimeCounter::OnCreated() {
  Object().KeepBetweenScenes();
  playTime_ = Preferences::GetFloat(playTime);  // not later: the player may leave the game before its first frame
  DeviceClock::GoOnFrom(Date::FromUnixSeconds(PrefsDates::ReadBinary(latestDate).value_or(0)));
}

static double StoodStill() { return Clock::ForegroundTime() - Clock::RealTime(); }

void PlayTimeCounter::OnEnabled() { stoodStill_ = StoodStill(); }

void PlayTimeCounter::OnStart() {
  ReadInstallTime();
  StorePlayTime();
  ReadSent(d3_);
  ReadSent(d7_);
  const bool isOver = Date::UtcNow().SecondsSince(installTime_) > d7_.days * day;
  isDisabled_ = isOver || (d3_.isSent && d7_.isSent);
}

void PlayTimeCounter::ReadSent(Milestone& milestone) {
  if (!Preferences::Has(milestone.sentKey)) Preferences::Set(milestone.sentKey, 0);
  milestone.isSent = Preferences::GetInt(milestone.sentKey) == 1;
}

// Returns the date with day and month exchanged. Returns the date itself if there is no such month.
static Date OtherOrder(Date date) {
  if (date.Day() > 12) return date;
  const std::string timeOfDay = date.ToText().substr(10);
  return Date::Parse(Format("{:04}-{:02}-{:02}{}", date.Year(), date.Day(), date.Month(), timeOfDay));
}

// Parses the stored date. Earlier releases have stored it in the phone's format, such as "12/30/2026 5:00:00 PM" or
// "30.12.2026 17:00:00". If day and month may be in either order, takes the later date that is not in the future.
// Returns an early date if the text is not a date.
static Date ParseInstallTime() {
  const std::string text = Preferences::GetText(installTime);
  try {
    const Date date = Date::Parse(server::ReadableDate(text));
    const bool isYearFirst = text.find_first_of("/.-") == 4;
    const Date other = isYearFirst ? date : OtherOrder(date);
    const Date now = Date::UtcNow();
    return date > now || (other > date && other <= now) ? other : date;
  } catch (const std::exception&) {
    return {};
  }
}

void PlayTimeCounter::ReadInstallTime() {
  const bool isFirstStart = !Preferences::Has(installTime);
  installTime_ = isFirstStart ? Date::UtcNow() : ParseInstallTime();
  if (isFirstStart && !Date::IsKnown()) return;  // stored at a later start, when the date is known
  if (isFirstStart || installTime_ == Date()) Preferences::Set(installTime, installTime_.ToText());
}

void PlayTimeCounter::OnFrame() {
  if (isDisabled_) return;
  TryMilestone(d3_, d3SecondsPlaytime, d3EventKey, d3AdjustKey);
  isDisabled_ = TryMilestone(d7_, d7SecondsPlaytime, d7EventKey, d7AdjustKey);
  playTime_ += Clock::FrameTime();
  const double before = std::exchange(stoodStill_, StoodStill());
  if (!Clock::IsPaused()) playTime_ += static_cast<float>(stoodStill_ - before);
}

bool PlayTimeCounter::TryMilestone(Milestone& milestone, int seconds, const std::string& eventKey,
                                   const std::string& adjustKey) {
  if (milestone.isSent || playTime_ <= static_cast<float>(seconds)) return false;
  if (Date::UtcNow().SecondsSince(installTime_) > milestone.days * day) return false;
  const sdk::Properties context = {{"total_playtime", static_cast<int>(playTime_ / 60)}, {"user_day", UserDay()}};
  sdk::MorvikTevla::TrackCustomEventWithContext(eventKey, context);
  sdk::AdjustWrapper::TrackEvent(adjustKey, context);
  milestone.isSent = true;
  Preferences::Set(milestone.sentKey, 1);
  return true;
}

std::string PlayTimeCounter::UserDay() const {
  const int days = static_cast<int>(Date::UtcNow().SecondsSince(installTime_) / day);
  return days > 6 ? "DX" : Format("D{}", std::max(days, 0));
}

// Stores at once, since the system may end the game in the background.
void PlayTimeCounter::OnPause(bool paused) {
  if (paused) StorePlayTime();
}
void PlayTimeCounter::StorePlayTime() const {
  Preferences::Set(playTime, playTime_);
  if (Date::IsKnown()) PrefsDates::WriteBinary(latestDate, Date::UtcNow().UnixSeconds());
}

}  // namespace game
