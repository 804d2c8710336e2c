#pragma once
#include "game/master/ui/GSUIPanel.h"

namespace game {
class RaceModeRaceProgressUI;

// "PanelWorldMap": what is pressed on the country's home screen. PLAY, the map of the world, and bonus and boss levels
// that the player has not played so far.
class PanelWorldMapController : public GSUIPanelController {
 public:
  // ---- placed by the author ----
  Ref<Button> buttonPlay;
  Ref<Button> buttonWorld;                 // may be missing
  Ref<GameObject> buttonAsmr, buttonBoss;  // while there are any
  Ref<Label> textPlay, textAsmr, textBoss;
  Ref<RaceModeRaceProgressUI> raceProgressUi;  // may be missing
  bool countsDeclinedOnly = false;  // such a level is offered with the next one, and waits here when he declines it

  void Init(const std::vector<std::string>& texts) override;
  void SetData(const std::vector<std::string>& texts) override;  // "LEVEL", number; "ASMR" or "BOSS", "true" or "false"

 private:
  void OnCreated() override;
  void OnEnabled() override;
  void ShowLevel(const std::string& number);
};

}  // namespace game
