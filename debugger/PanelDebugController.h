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

// "PanelDebug": edits how the towers of the second mode are built, and the player's energy, cash and tokens. Can be
// opened while that mode runs. Changes take effect when they are saved.
class PanelDebugController : public GSUIPanelController {
 public:
  static void AddTemplate();  // call it once, before Open
  static void Open();

  void Init(const std::vector<std::string>&) override;  // shows the present values
  // "SAVE": applies the values from the top down to the first text that is no number. Stores the player's values if all
  // are numbers.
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
