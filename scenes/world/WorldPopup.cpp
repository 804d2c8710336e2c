#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Group.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/PopupTransition.h"
#include "game/parts/popups/PopupView.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/parts/widgets/Confetti.h"
#include "scenes/PopupTemplates.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"

namespace scenes {
using namespace game;

namespace {
class WorldPopup : public PopupView {
 public:
  Ref<Confetti> feast;

 private:
  void OnOpen(const std::shared_ptr<PopupHandle>& request) override {
    PopupView::OnOpen(request);
    feast->Play();
    SagaMapSoundManager::Play(SagaMapSoundEffectType::BigStar);
  }
};

void Build(GameObject& object) {
  Rect& screen = object.Add<Group>().Area();
  Rect& panel = kit::AddPanel(screen, "Panel", Layout::Center({920, 1180}), Say("WORLD_NEW"), Hue::Mango);
  Rect& stage = kit::AddShowcase(panel, Layout::Top({804, 560}, 104), Hue::Lagoon);
  kit::AddPicture(stage, "Island", Layout::Center({270, 240}, {-272, -120}), "sprites/islands/island-a");
  kit::AddPicture(stage, "Other island", Layout::Center({270, 240}, {272, -120}), "sprites/islands/island-coral");
  kit::AddPicture(stage, "World", Layout::Center({400, 400}, {0, 20}), "icons/globe-showing-americas!");
  kit::AddText(panel, "Text", Layout::Top({780, 200}, 704), kit::Lines(50), Say("WORLD_NEW_TEXT"), kit::Soft);
  Button& go = kit::AddButton(panel, "Close", Layout::Bottom({560, 156}, 76), Hue::Mango, Say("GO_ON"));
  kit::Breathe(go);
  WorldPopup& view = object.Add<WorldPopup>();
  go.Clicked.Add(&view, &PopupView::RequestClose);
  view.feast = panel.AddChild<Confetti>("Confetti", Layout::Center({10, 10}, {0, 330}));
  object.Add<PopupTransition>().target = panel.Place();
}
}  // namespace

void AddWorldPopup(Templates& templates) { templates.Add(GamePopupRequests::WorldNews, Build); }

}  // namespace scenes
