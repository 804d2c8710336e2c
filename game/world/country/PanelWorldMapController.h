#pragma once
#include "game/parts/islandcommands/GSUIPanel.h"

namespace game {
class RaceModeRaceProgressUI;

// "PanelWorldMap": the buttons of the country's home screen. They lead to the next level, the map of the world, and
// waiting bonus and boss levels.
class PanelWorldMapController : public GSUIPanelController {
 public:
  // ---- set in the scene ----
  Ref<Button> buttonPlay;
  Ref<Button> buttonWorld;                 // may be null
  Ref<GameObject> buttonAsmr, buttonBoss;  // shown while such levels wait
  Ref<Label> textPlay, textAsmr, textBoss;
  Ref<RaceModeRaceProgressUI> raceProgressUi;  // may be null
  // True: a bonus or boss level waits here only after the player has declined its offer.
  bool countsDeclinedOnly = false;

  void Init(const std::vector<std::string>& texts) override;
  void SetData(const std::vector<std::string>& texts) override;  // "LEVEL", number; "ASMR" or "BOSS", "true" or "false"

 private:
  void OnCreated() override;
  void OnEnabled() override;
  void ShowLevel(const std::string& number);
};

}  // namespace game
