#pragma once
#include <string>
#include <vector>

#include "engine/scene/Template.h"
#include "engine/ui/TextBlock.h"
#include "game/common/Game.h"

namespace game {

// For developers: pages through templates, text styles and pictures, also with the arrow keys.
class UIKitShowcase : public Component {
 public:
  static constexpr int SpritesPerPage = 20, GridColumns = 5;
  struct Page {
    std::string title;
    Template made = {};                     // null if the page shows something else
    std::vector<std::string> sprites = {};  // at most SpritesPerPage
    bool fontPage = false;
  };
  struct FontMaterial {
    std::string name;
    TextStyle style;
  };
  Ref<Rect> contentRoot;
  Ref<Label> pageLabel;
  Ref<Button> prevButton, nextButton;
  std::vector<FontMaterial> fontMaterials;
  std::vector<Page> pages;

  int PageCount() const { return static_cast<int>(pages.size()); }
  void Prev() { ShowPage(index_ - 1); }
  void Next() { ShowPage(index_ + 1); }
  void ShowPage(int index);  // wraps around at both ends

 private:
  void OnCreated() override;
  void OnStart() override { ShowPage(0); }
  void OnFrame() override;
  void AddTemplate(const Template& made);
  void AddFonts();
  void AddSprites(const std::vector<std::string>& sprites);
  int index_ = 0;
  float held_ = 0;  // the pressed arrow key: -1 left, 1 right
};

}  // namespace game
