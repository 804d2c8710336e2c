#include "game/flow/PlayTimeCounter.h"

#include <exception>

#include "base/Text.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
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
  _playTime = Preferences::GetFloat(playTime);
  _isD3EventSent = Preferences::GetInt(d3.sentKey) == 1;
  _isD7EventSent = Preferences::GetInt(d7.sentKey) == 1;
  const bool isOver = Date::UtcNow().SecondsSince(_installTime) > d7.days * day;
  _isDisabled = isOver || (_isD3EventSent && _isD7EventSent);
}

// A text that is no date means long ago.
void PlayTimeCounter::ReadInstallTime() {
  _installTime = Date::UtcNow();
  if (Preferences::Has(installTime)) {
    try {
      _installTime = Date::Parse(Preferences::GetText(installTime));
      return;
    } catch (const std::exception&) {
      _installTime = {};
    }
  }
  Preferences::Set(installTime, _installTime.ToText());
}

void PlayTimeCounter::OnFrame() {
  if (_isDisabled) return;
  if (_playTime > d3.seconds) TryMilestone(d3, _isD3EventSent);
  if (_playTime > d7.seconds) TryMilestone(d7, _isD7EventSent);
  if (_isD7EventSent) _isDisabled = true;
  _playTime += Clock::FrameTime();
}

void PlayTimeCounter::TryMilestone(const Milestone& milestone, bool& sent) {
  if (sent || Date::UtcNow().SecondsSince(_installTime) > milestone.days * day) return;
  const sdk::Properties context = {{"total_playtime", static_cast<int>(_playTime / 60)}, {"user_day", UserDay()}};
  sdk::MorvikTevla::TrackCustomEventWithContext(milestone.eventKey, context);
  sdk::AdjustWrapper::TrackEvent(milestone.adjustKey, context);
  sent = true;
  Preferences::Set(milestone.sentKey, 1);
}

std::string PlayTimeCounter::UserDay() const {
  const int days = static_cast<int>(Date::UtcNow().SecondsSince(_installTime) / day);
  return days > 6 ? "DX" : Format("D{}", std::max(days, 0));
}

// The game may be killed in the background.
void PlayTimeCounter::OnPause(bool paused) {
  if (paused) StorePlayTime();
}
void PlayTimeCounter::StorePlayTime() const { Preferences::Set(playTime, _playTime); }

}  // namespace game
