// The celebrations of a finished building, and of a finished island.
#include <cmath>

#include "engine/scene/GameObject.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "game/common/Game.h"
#include "game/island/buildings/VortelBase.h"
#include "game/island/panels/GSUIWorldFollow.h"
#include "scenes/island/buildings/IslandPanels.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"

namespace scenes {
using namespace game;

namespace {
// When shown, its children fly apart and fade. They start at the new building, or in the middle.
class StarBurst : public Component {
  void OnEnabled() override {
    const Ref<VortelBase> island = First<VortelBase>();
    if (const Ref<Transform> building = island ? island->JustBuilt() : nullptr) {
      GSUIWorldFollow::PlaceOver(*this, building->Object());
    }
    float angle = 0.3f;
    for (Transform* star : Place().Children()) {
      angle += 2.4f;  // a different direction each time
      const float way = 300 + 60 * std::fmod(angle, 5.0f);
      star->SetScale(0.3f);
      star->MoveTo({way * std::cos(angle), way * std::sin(angle), 0}, 0.9f).Ease(Ease::OutCubic).Play(this);
      star->TurnTo(Rotation::Around(Vec3::Forward, 170), 0.9f).Play(this);
      Sequence size;
      size.Then(star->ScaleTo(1, 0.25f).Ease(Ease::OutBack))
          .Pause(0.25f)
          .Then(star->ScaleTo(0, 0.4f).Ease(Ease::InQuad));
      size.Play(this);
    }
  }
};

class Pops : public Component {
  void OnEnabled() override { kit::PopIn(*Get<Rect>()); }
};

Rect& AddArea(GameObject& object) {
  Picture& area = object.Add<Picture>();
  area.SetColor(Color::Clear);
  area.Area().SetLayout(Layout::Fill());
  return area.Area();
}

void AddStars(Rect& area, int count) {
  Rect& middle = area.AddPanel("Stars", {{0.5f, 0.64f}, {0.5f, 0.64f}, {0.5f, 0.5f}, {}, {10, 10}});
  for (int i = 0; i < count; ++i) kit::AddPicture(middle, "Star", Layout::Center({90, 90}), "icons/star");
  middle.Object().Add<StarBurst>();
}
}  // namespace

void AddIslandEffects(Templates& templates) {
  templates.Add("SegmentUpgrade", [](GameObject& object) { AddStars(AddArea(object), 14); });
  templates.Add("TowerCompleted", [](GameObject& object) {
    Rect& area = AddArea(object);
    kit::AddRays(area, {{0.5f, 0.64f}, {0.5f, 0.64f}, {0.5f, 0.5f}, {}, {1500, 1500}}, 0.35f);
    AddStars(area, 24);
    Rect& title = area.AddPanel("Title", {{0.5f, 0.64f}, {0.5f, 0.64f}, {0.5f, 0.5f}, {}, {1040, 300}});
    TextStyle style = kit::Gold(130);
    style.wraps = true;
    style.smallestSize = 60;
    kit::AddText(title, "Text", Layout::Fill(), style, Say("ISLAND_COMPLETE"), kit::GoldTop);
    title.Object().Add<Pops>();
  });
}

}  // namespace scenes
