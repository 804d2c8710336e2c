#pragma once
#include <functional>
#include <string>
#include <vector>

#include "game/master/ui/GSUIPanel.h"

namespace engine {
class GameObject;
class TextField;
class Toggle;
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
  void SetData(const std::vector<std::string>& arguments) override;  // "SAVE"

 private:
  struct Field {
    Ref<engine::TextField> text;
    std::function<std::string()> read;
    std::function<bool(const std::string& text)> write;  // false: it is no number
  };
  struct Flag {
    Ref<engine::Toggle> toggle;
    bool* value;
  };
  static void Build(GameObject& object);
  void AddRows(Rect& content);
  bool Save();
  std::vector<Field> fields_;
  std::vector<Flag> flags_;
};

}  // namespace debugger
