/*
 * Browses a list of pages and shows one at a time under contentRoot. The two buttons and the
 * horizontal input axis both go through Prev and Next to ShowPage, which wraps the index, destroys
 * what the former page built and then builds the new page from a template, the font list or a grid
 * of pictures. Each builder adds its objects below contentRoot, so the next call can clear them
 * without knowing which builder ran.
 */
#include "spare/parts/UIKitShowcase.h"

#include <algorithm>
#include <utility>

#include "base/Text.h"
#include "engine/input/Input.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"

namespace game {

void UIKitShowcase::OnCreated() {
  if (prevButton) prevButton->Clicked.Add(this, &UIKitShowcase::Prev);
  if (nextButton) nextButton->Clicked.Add(this, &UIKitShowcase::Next);
}

void UIKitShowcase::OnFrame() {
  const float now = Input::Axes().x;
  // The exchange stores the new axis value and returns that of the last frame, so a key held at
  // one value turns a single page. Letting go gives 0, which allows the next press without turning
  // a page.
  if (std::exchange(held_, now) == now || now == 0) return;
  now < 0 ? Prev() : Next();
}

void UIKitShowcase::ShowPage(int index) {
  if (pages.empty() || !contentRoot) return;
  // The second modulo is needed because % keeps the sign of its left side: with 5 pages, -1 % 5 is
  // -1, and (-1 + 5) % 5 is 4, the last page.
  index_ = (index % PageCount() + PageCount()) % PageCount();
  const std::vector<Transform*> former = contentRoot->Place().Children();
  for (Transform* child : former) child->Object().Destroy();
  const Page& page = pages[static_cast<std::size_t>(index_)];
  if (page.made) {
    AddTemplate(page.made);
  } else if (page.fontPage) {
    AddFonts();
  } else {
    AddSprites(page.sprites);
  }
  if (pageLabel) pageLabel->SetText(Format("{}/{}  ·  {}", index_ + 1, PageCount(), page.title));
}

// Shows templates with a size of their own at double size. All others fill the page.
void UIKitShowcase::AddTemplate(const Template& made) {
  const Ref<Rect> area = made.Copy(contentRoot->Place()).Get<Rect>();
  if (!area) return;
  const Layout& layout = area->GetLayout();
  if (layout.from != layout.to) return area->SetLayout(Layout::Fill());
  area->SetLayout(Layout::Center(layout.size));
  area->Place().SetScale(2);
}

void UIKitShowcase::AddFonts() {
  constexpr float row = 240;
  Rect& list = contentRoot->AddPanel("Fonts", Layout::Fill());
  // Centres the rows around 0: three fonts start at 240 * 2 / 2 = 240 and go on at 0 and -240.
  float y = row * static_cast<float>(fontMaterials.size() - 1) / 2;
  // Each entry is copied, so the size set below does not reach fontMaterials.
  for (auto [name, style] : fontMaterials) {
    style.size = 84;
    Label& text = list.AddChild<Label>(name, Layout::Center({1000, 200}, {0, y}));
    text.SetStyle(style);
    text.SetText(Format("Spin Drop 123\n<size=36>{}</size>", name));
    y -= row;
  }
}

void UIKitShowcase::AddSprites(const std::vector<std::string>& sprites) {
  constexpr Vec2 cell = {190, 250}, step = {202, 262}, largest = {170, 180};
  // A short row gets fewer columns, so that it is still centred: three sprites stand at x = -202,
  // 0 and 202. Without sprites, columns is 0, but the loop that divides by it does not run.
  const int count = static_cast<int>(sprites.size()), columns = std::min(count, GridColumns);
  Rect& grid = contentRoot->AddPanel("Grid", Layout::Fill());
  for (int i = 0; i < count; ++i) {
    const Vec2 place = {(static_cast<float>(i % columns) - static_cast<float>(columns - 1) / 2) * step.x,
                        static_cast<float>(i / columns) * step.y};
    Layout layout = Layout::Top(cell, place.y);
    layout.position.x = place.x;
    const std::string& name = sprites[static_cast<std::size_t>(i)];
    Picture& ground = grid.AddChild<Picture>(name, layout);
    ground.SetColor(Color::White.WithAlpha(0.06f));
    Picture& picture = ground.Area().AddChild<Picture>("Sprite", Layout::Center(largest, {0, 25}));
    picture.SetSprite(name);
    const Vec2 size = picture.SpriteSize();
    // The smaller ratio keeps the proportions within the largest size: a sprite of 340 x 180 gets
    // min(0.5, 1) and becomes 170 x 90. A sprite without a size keeps the layout's size, as it
    // would lead to a division by zero.
    if (size != Vec2()) picture.Area().SetSize(size * std::min(largest.x / size.x, largest.y / size.y));
    Label& label = ground.Area().AddChild<Label>("Name", Layout::Bottom({178, 56}, 4));
    label.SetStyle({.size = 17, .smallestSize = 10});
    label.SetColor(Color::White.WithAlpha(0.85f));
    label.SetText(name);
  }
}

}  // namespace game
