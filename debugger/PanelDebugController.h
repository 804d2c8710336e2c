#pragma once
#include <functional>
#include <string>
#include <vector>

#include "game/parts/islandcommands/GSUIPanel.h"

namespace engine {
class GameObject;
}  // namespace engine

namespace debugger {
using namespace game;

// "PanelDebug": edits how the towers of the second mode are built, and the player's energy, cash and tokens. Can be
// opened while that mode runs. Changes take effect when the tester presses SAVE.
class PanelDebugController : public GSUIPanelController {
 public:
  static void AddTemplate();  // call it once, before Open
  static void Open();

  void Init(const std::vector<std::string>&) override;  // shows the present values
  // "SAVE": the values of the panel take effect from the top down to the first text that is not a number. If all texts
  // are numbers, the player's values are also written to the device.
  void SetData(const std::vector<std::string>& arguments) override;
  void OnSaveClick() { SetData({"SAVE"}); }

 private:
  struct Control {
    std::function<void()> show;
    std::function<bool()> save;  // returns false if the text is not a number
  };
  static void Build(GameObject& object);
  void AddRows(Rect& content);
  std::vector<Control> controls_;  // in the order of saving
};

}  // namespace debugger
