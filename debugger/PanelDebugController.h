#pragma once
#include <functional>
#include <string>
#include <vector>

#include "game/master/ui/GSUIPanel.h"

namespace engine {
class GameObject;
}  // namespace engine

namespace debugger {
using namespace game;

// "PanelDebug": how the towers of the second mode are made, and what its player has. It can be opened while that mode
// runs; what is written there counts when it is saved.
class PanelDebugController : public GSUIPanelController {
 public:
  static void AddTemplate();  // once, before it is opened
  static void Open();

  void Init(const std::vector<std::string>&) override;               // shows what there is
  void SetData(const std::vector<std::string>& arguments) override;  // "SAVE": up to the first text that is no number
  void OnSaveClick() { SetData({"SAVE"}); }

 private:
  struct Control {
    std::function<void()> show;
    std::function<bool()> save;  // false: what stands there is no number
  };
  static void Build(GameObject& object);
  void AddRows(Rect& content);
  std::vector<Control> controls_;  // in the order in which they are saved
};

}  // namespace debugger
