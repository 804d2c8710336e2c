#include "game/flow/PlayTimeCounter.h"

#include <exception>

#include "base/Text.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "game/save/PrefsDates.h"
#include "sdk/analytics/AdjustWrapper.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {

static constexpr const char *installTime = "VortelWorldMap_InstallTime", *playTime = "VortelWorldMap_PlayTime";
static constexpr double day = 86400;

// The days end with day 3 and day 7; the day of the installation is day 0.
const PlayTimeCounter::Milestone PlayTimeCounter::d3 = {720, 4, "D3_12mins_playtime_android", "q7hbx3",
                                                        "VortelWorldMap_IsD3EventSent"};
const PlayTimeCounter::Milestone PlayTimeCounter::d7 = {840, 8, "D7_14mins_playtime_android", "t2pvd8",
                                                        "VortelWorldMap_IsD7EventSent"};

void PlayTimeCounter::OnCreated() { Object().KeepBetweenScenes(); }

void PlayTimeCounter::OnStart() {
  ReadInstallTime();
  if (!Preferences::Has(playTime)) Preferences::Set(playTime, 0.0f);
  for (const Milestone& milestone : {d3, d7}) {
    if (!Preferences::Has(milestone.sentKey)) Preferences::Set(milestone.sentKey, 0);
  }
  playTime_ = Preferences::GetFloat(playTime);
  isD3EventSent_ = Preferences::GetInt(d3.sentKey) == 1;
  isD7EventSent_ = Preferences::GetInt(d7.sentKey) == 1;
  const bool isOver = Date::UtcNow().SecondsSince(installTime_) > d7.days * day;
  isDisabled_ = isOver || (isD3EventSent_ && isD7EventSent_);
}

// Earlier releases have written "12/30/2026 17:00:00". A text that is no date means long ago.
void PlayTimeCounter::ReadInstallTime() {
  installTime_ = Date::UtcNow();
  if (Preferences::Has(installTime)) {
    if (const auto seconds = PrefsDates::ReadTimer(installTime)) {
      installTime_ = Date::FromUnixSeconds(*seconds).ToLocal();  // these were the numbers
      return;
    }
    try {
      installTime_ = Date::Parse(Preferences::GetText(installTime));
      return;
    } catch (const std::exception&) {
      installTime_ = {};
    }
  }
  Preferences::Set(installTime, installTime_.ToText());
}

void PlayTimeCounter::OnFrame() {
  if (isDisabled_) return;
  if (playTime_ > d3.seconds) TryMilestone(d3, isD3EventSent_);
  if (playTime_ > d7.seconds) TryMilestone(d7, isD7EventSent_);
  if (isD7EventSent_) isDisabled_ = true;
  playTime_ += Clock::FrameTime();
}

void PlayTimeCounter::TryMilestone(const Milestone& milestone, bool& sent) {
  if (sent || Date::UtcNow().SecondsSince(installTime_) > milestone.days * day) return;
  const sdk::Properties context = {{"total_playtime", static_cast<int>(playTime_ / 60)}, {"user_day", UserDay()}};
  sdk::MorvikTevla::TrackCustomEventWithContext(milestone.eventKey, context);
  sdk::AdjustWrapper::TrackEvent(milestone.adjustKey, context);
  sent = true;
  Preferences::Set(milestone.sentKey, 1);
}

std::string PlayTimeCounter::UserDay() const {
  const int days = static_cast<int>(Date::UtcNow().SecondsSince(installTime_) / day);
  return days > 6 ? "DX" : Format("D{}", std::max(days, 0));
}

// The game may be killed in the background.
void PlayTimeCounter::OnPause(bool paused) {
  if (paused) StorePlayTime();
}
void PlayTimeCounter::StorePlayTime() const { Preferences::Set(playTime, playTime_); }

}  // namespace game
