/*
 * Connects the buttons of the home screen to the level flow and refreshes their texts and
 * visibility whenever the panel is enabled. A bonus or boss button first selects its waiting level
 * and then takes the same way through PlayNext as the play button. The counts and the level number
 * come from stored progress; SetData can overwrite single parts of the display until the next
 * refresh.
 */
#include "game/world/country/PanelWorldMapController.h"

#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "game/common/config/Config.h"
#include "game/common/config/WorldConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/home/bonusandbosslevels/ExoticLevelManager.h"
#include "game/home/races/RaceModeSagaMapManager.h"
#include "game/levels/nextlevel/LevelChoice.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/run/flow/SceneLoader.h"
#include "game/world/WorldMapController.h"
#include "game/world/map/WorldV3MapController.h"
#include "game/world/quests/WorldV3QuestController.h"

namespace game {

// True if the player has already pressed another button.
static bool IsLeaving() {
  // Without a scene loader, nobody can be leaving, and the buttons keep working.
  const auto scenes = SceneLoader::Instance();
  return scenes && scenes->IsAway();
}
static void PlayNext() {
  // Comes first, so that an expired quest has been left when the loading begins.
  if (const auto quests = Expected<WorldV3QuestController>()) quests->LeaveIfExpired();
  if (const auto scenes = Expected<SceneLoader>()) scenes->AutoLoadCurrentLevel();
}

void PanelWorldMapController::OnCreated() {
  buttonPlay->Clicked.Add(this, [] {
    if (const auto scenes = Expected<SceneLoader>()) scenes->UnSelectBonusLevel();
    PlayNext();
  });
  if (buttonWorld) {
    buttonWorld->Clicked.Add(this, [] {
      if (IsLeaving()) return;
      if (const auto map = Expected<WorldMapController>()) map->ShowWorldMapView();
    });
  }
  // `type` is captured by value, because the click comes long after this function has returned.
  const auto plays = [this](const Ref<GameObject>& place, LevelType type) {
    place->FindBelow<Button>()->Clicked.Add(this, [type] {
      if (IsLeaving()) return;
      // Has to precede PlayNext, which is not told the type of the level.
      ExoticLevelManager::SelectWaiting(type);
      PlayNext();
    });
  };
  plays(buttonAsmr, LevelType::ASRM);
  plays(buttonBoss, LevelType::BOSS);
}

void PanelWorldMapController::OnEnabled() {
  Init({});
  if (buttonWorld) buttonWorld->Object().SetActive(static_cast<bool>(WorldV3MapController::Instance()));
  const int level = Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, 0);
  // On the first visit, shows the country alone before the rest of the screen appears.
  const bool isNew = level == Config<VortelWorldMapConfig>().worldMapUnlockLevel;
  const auto show = [this, isNew](const Ref<GameObject>& place, const Ref<Label>& text, LevelType type) {
    const int waiting = ExoticLevelManager::CountWaiting(type, countsDeclinedOnly);
    // The label is set even when its button is hidden, so it is right if SetData shows the button
    // later.
    place->SetActive(waiting > 0 && !isNew);
    text->SetText(std::to_string(waiting));
  };
  show(buttonAsmr, textAsmr, LevelType::ASRM);
  show(buttonBoss, textBoss, LevelType::BOSS);
  const auto race = RaceModeSagaMapManager::Instance();
  if (race && raceProgressUi) race->ShowOn(raceProgressUi);
}

// Ignores its argument. A chosen bonus or boss level takes precedence over the number. The stored
// level counts from 0, so a stored 11 is shown as 12.
void PanelWorldMapController::Init(const std::vector<std::string>&) {
  const LevelType chosen = LevelChoice::Type();  // a bonus or boss level that the player has left before it began
  if (chosen == LevelType::ASRM) return textPlay->SetText(LocalizationManager::GetString("BONUS_LEVEL"));
  if (chosen == LevelType::BOSS) return textPlay->SetText(LocalizationManager::GetString("BOSS_LEVEL"));
  ShowLevel(std::to_string(Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, 0) + 1));
}

void PanelWorldMapController::SetData(const std::vector<std::string>& texts) {
  // Shorter messages are ignored, as are unknown keys. For the two buttons, a value other than
  // "true" hides them.
  if (texts.size() < 2) return;
  if (texts[0] == "LEVEL") ShowLevel(texts[1]);
  if (texts[0] == "ASMR") buttonAsmr->SetActive(texts[1] == "true");
  if (texts[0] == "BOSS") buttonBoss->SetActive(texts[1] == "true");
}

void PanelWorldMapController::ShowLevel(const std::string& number) {
  textPlay->SetText(LocalizationManager::GetString("LEVEL", number));
}

}  // namespace game
