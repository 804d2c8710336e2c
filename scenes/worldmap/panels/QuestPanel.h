#pragma once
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
  base::Ref<engine::Rect> panel;
  base::Ref<engine::Picture> countryFlag, countryShape;
  base::Ref<engine::Label> countryTitle;
  base::Ref<engine::Button> startButton, closeButton;

  void Show(const game::WorldV3CountryModel& country);
  void Hide();

 private:
  void OnCreated() override;
  void OnFrame() override;
  void Start();
};
WorldV3StartQuestPanelView& AddQuestPanel(engine::Rect& screen);

}  // namespace scenes
