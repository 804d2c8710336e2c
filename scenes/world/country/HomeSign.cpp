/*
 * Puts a component on a picture that, whenever it is enabled, picks a globe and "WORLD" or an
 * island and "MAP", depending on whether the world map is reached.
 */
#include "engine/scene/GameObject.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/run/flow/IWorldMap.h"
#include "scenes/kit/Say.h"
#include "scenes/world/WorldTemplates.h"

namespace scenes {
using namespace game;

namespace {
class HomeSign : public Component {
 public:
  std::vector<Ref<Label>> texts;

 private:
  // The state is asked anew here, so a later enabling shows a change.
  void OnEnabled() override {
    const bool isWorld = IWorldMap::IsReached();
    Get<Picture>()->SetSprite(isWorld ? "icons/globe-showing-americas!" : "icons/desert-island!");
    for (const Ref<Label>& text : texts) text->SetText(Say(isWorld ? "WORLD" : "MAP"));
  }
};
}  // namespace

void AddHomeSign(Picture& picture, const std::vector<Ref<Label>>& texts) {
  picture.Object().Add<HomeSign>().texts = texts;
}

}  // namespace scenes
