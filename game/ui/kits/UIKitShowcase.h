#pragma once
#include <string>
#include <vector>

#include "engine/scene/Template.h"
#include "engine/ui/TextBlock.h"
#include "game/Game.h"

namespace game {

// Leafs through what screens are made of: templates, text styles and pictures, also with the arrow keys. For those who
// develop the game.
class UIKitShowcase : public Component {
 public:
  static constexpr int SpritesPerPage = 20, GridColumns = 5;
  struct Page {
    std::string title;
    Template made = {};                     // or
    std::vector<std::string> sprites = {};  // not more than SpritesPerPage; or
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
  void ShowPage(int index);  // past an end it goes on at the other one
  void Prev() { ShowPage(index_ - 1); }
  void Next() { ShowPage(index_ + 1); }

 private:
  void OnCreated() override;
  void OnStart() override { ShowPage(0); }
  void OnFrame() override;
  void AddTemplate(const Template& made);
  void AddFonts();
  void AddSprites(const std::vector<std::string>& sprites);
  int index_ = 0;
  float held_ = 0;  // the arrow key that is down: -1 left, 1 right
};

}  // namespace game
