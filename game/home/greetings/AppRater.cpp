#include "game/home/greetings/AppRater.h"

#include <utility>

#include "base/Log.h"
#include "engine/platform/Preferences.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/parts/popups/PopupManager.h"
#include "game/run/flow/LevelBreak.h"
#include "game/run/flow/SceneLoader.h"
#include "sdk/analytics/AnalyticsStorageHelper.h"

namespace game {

void AppRater::OnStart() {
  if (const auto flow = Expected<SceneLoader>()) flow->sagaMapShowed.Add(this, &AppRater::TryAsk);
}

// True if another popup would be covered by the phone's sheet.
static bool IsGreetedOtherwise() {
  const Ref<PopupManager> popups = PopupManager::Instance();
  return !LevelBreak::HasRoomFor(LevelBreak::Screen::Rating) ||
         (popups && (popups->Top() || popups->PendingCount() > 0));
}

void AppRater::TryAsk() {
  constexpr const char* asked = "AppRater.asked";
  const bool hasLostSince = Preferences::GetInt(PlayerPrefsKeys::VORTEL_FAILS_COUNT) > 0;
  if (!std::exchange(hasWon_, false) || hasLostSince) return;
  if (Preferences::GetInt(asked) != 0) return;
  if (sdk::AnalyticsStorageHelper::Instance().GetGameCount() < minimumGamesPlayed) return;
  if (IsGreetedOtherwise()) return;  // asks at a later call
  LevelBreak::Note(LevelBreak::Screen::Rating);
  Preferences::Set(asked, 1);
  LogInfo("[AppRater] A phone would ask for a rating now.");
}

void AppRatingManager::OnStart() {
  const KWZAppRatingConfig& config = Config<KWZAppRatingConfig>();
  const auto rater = AppRater::Instance();
  if (config.OverrideMorvikTevlaSettings && rater) rater->minimumGamesPlayed = config.MinimumGamesPlayed;
}

}  // namespace game
