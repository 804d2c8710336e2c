#pragma once
#include "base/Event.h"
#include "engine/ui/Rect.h"
#include "game/Game.h"

namespace game {
struct WorldV3CountryModel;
class WorldV3MapController;
}  // namespace game

namespace scenes {

const game::WorldV3CountryModel* QuestCountry();  // that one level can win now; null: none
engine::Label& AddQuestTimer(engine::Rect& parent, const engine::Layout& layout);  // "14:32", while it runs

// Offers that country.
class WorldV3StartQuestPanelView : public engine::Component {
 public:
  // ---- placed by the author ----
  base::Ref<engine::Rect> panel;
  base::Ref<engine::Picture> countryFlag, countryShape;
  base::Ref<engine::Label> countryTitle, questObjectiveText;
  base::Ref<engine::Button> startButton, closeButton;
  base::Ref<engine::Transform> timer;  // nods with each second

  base::Event<> StartClick, CloseClick;
  void Show();  // nothing happens without a quest
  void Hide();
  void EnterAnimation();  // comes with Show
  void UpdateTimer();     // each frame; without a quest the panel goes

 private:
  void OnCreated() override;
  void OnFrame() override { UpdateTimer(); }
  int lastRemainingSeconds_ = -1;
  bool wasShown_ = false;
};
WorldV3StartQuestPanelView& AddQuestPanel(engine::Rect& screen);

}  // namespace scenes
