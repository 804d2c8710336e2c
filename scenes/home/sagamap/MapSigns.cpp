#include "scenes/home/sagamap/MapSigns.h"

#include "engine/platform/Window.h"
#include "engine/render/Camera.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "game/common/helpers/CanvasPlace.h"
#include "game/common/helpers/Orders.h"
#include "game/home/races/RaceModeRaceProgressUI.h"
#include "game/home/races/RaceModeSagaMapManager.h"
#include "game/home/sagamap/SagaMapLevelObjectDumb.h"
#include "game/home/sagamap/SagaMapLevelObjectTop.h"
#include "game/home/sagamap/SagaMapPlayerAvatar.h"
#include "game/levels/LevelTitle.h"
#include "game/run/flow/SceneLoader.h"
#include "scenes/home/sagamap/MapPieces.h"
#include "scenes/home/sagamap/MapScenery.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"

namespace scenes {
using namespace game;

namespace {
// Keeps an area of the interface at a place in the world, with the scale of the world there. 100 canvas units are one
// world unit.
class SignPlace : public Component {
 public:
  Ref<Transform> place;
  Vec3 offset;

 private:
  int LateOrder() const override { return LateMove::AfterCamera; }
  void OnLateFrame() override {
    const Ref<Camera> camera = Camera::Main();
    if (!camera) return;
    const bool isSeen = place && place->Object().IsActiveInScene();
    const Vec2 screen = Window::Size();
    const Vec3 at = isSeen ? place->Position() + offset : Vec3();
    if (isSeen == wasSeen_ && camera->Place().Version() == view_ && at == at_ && screen == screen_) return;
    wasSeen_ = isSeen;
    view_ = camera->Place().Version();
    at_ = at;
    screen_ = screen;
    const Vec3 pixel = camera->ToScreen(at);
    const bool isInFront = isSeen && pixel.z > 0;
    Get<Group>()->SetAlpha(isInFront ? std::clamp(MapHorizon(*camera) + 0.5f - at.z, 0.0f, 1.0f) : 0);
    const float unitsPerPixel = Canvas::ScreenSize().x / screen.x;
    const Vec3 aside = camera->ToScreen(at + camera->Place().Right());
    Rect& area = *Get<Rect>();
    area.SetPosition(PositionAt(area, Vec2{pixel.x, pixel.y} * unitsPerPixel));
    Place().SetScale((aside.x - pixel.x) * unitsPerPixel / 100);
  }

  bool wasSeen_ = true;
  std::uint32_t view_ = 0;
  Vec3 at_;
  Vec2 screen_;
};

SignPlace& AddSign(Rect& signs, const std::string& name, Ref<Transform> place, Vec3 offset) {
  Group& group = signs.AddChild<Group>(name, {.from = {0, 0}, .to = {0, 0}, .size = {300, 200}});
  group.SetBlocksTouches(false);
  SignPlace& sign = group.Object().Add<SignPlace>();
  sign.place = place;
  sign.offset = offset;
  return sign;
}

// ---- levels ----

void StyleNumber(Label& number, bool isOpen) {
  const std::size_t digits = number.Text().size();
  const float size = digits < 2 ? 80 : digits < 3 ? 69 : digits < 4 ? 54 : 42;
  TextStyle style = isOpen ? kit::Outlined(size, "A84E00", "A84E00") : kit::Plain(size);
  style.smallestSize = 0;
  number.SetStyle(style);
  number.SetColor(isOpen ? Color::White : Color::Hex("6A5FB0"));
}

class LevelTop : public SagaMapLevelObjectTop {
 public:
  Ref<Label> number;
  Ref<SagaMapPlayerAvatar> ball;

  void ChangeTop(ESagaMapObjectState state) override {
    SagaMapLevelObjectTop::ChangeTop(state);
    StyleNumber(*number, state != ESagaMapObjectState::Locked);
    isSelected_ = state == ESagaMapObjectState::Selected;
    OnFrame();
  }

 private:
  // Hides the number below the ball, unless the ball is on the bonus or boss level beside it.
  void OnFrame() override {
    const Ref<SagaMapLevelObject> under = ball->targetedLevelObject;
    number->SetEnabled(!isSelected_ || (under && under->Get<SagaMapLevelObjectDumb>()));
  }
  bool isSelected_ = false;
};

// ---- ribbons ----

class Ribbon : public Element {
 public:
  Ref<Label> label;
  void SetText(const std::string& text) {
    if (text == label->Text()) return;
    label->SetText(text);
    Area().SetSize({label->TextSize().x + 56, 58});
  }

 private:
  bool Paints() const override { return true; }
  void Paint(Brush& brush, Vec2 size) override { Moulded(brush).Ribbon({}, size, Hue::Coral); }
};

Ribbon& AddRibbon(Rect& sign, Vec2 offset) {
  Ribbon& ribbon = sign.AddChild<Ribbon>("Ribbon", Layout::Center({190, 58}, offset));
  ribbon.label = kit::AddText(ribbon.Area(), "Text", Layout::Fill(), kit::Title(35, Hue::Coral));
  return ribbon;
}

// Hides the level under the ball, and its ribbon while the ball is on the level before.
class ExtraLevel : public Component {
 public:
  Ref<SagaMapLevelObject> level;
  Ref<GameObject> look, ribbon;
  Ref<SagaMapPlayerAvatar> ball;

 private:
  void OnFrame() override {
    Ref<SagaMapLevelObject> under = ball->targetedLevelObject;
    if (!ball->IsOn(under)) under = nullptr;
    look->SetActive(under != level);
    if (ribbon) ribbon->SetActive(!under || under->levelObjectNumber != level->levelObjectNumber - 1);
  }
};

class ChosenLevel : public Component {
 public:
  Ref<SagaMapPlayerAvatar> ball;
  Ref<Ribbon> ribbon;
  Ref<SignPlace> sign;

 private:
  void OnFrame() override {
    const auto flow = SceneLoader::Instance();
    const Ref<SagaMapLevelObject> level = ball->targetedLevelObject;
    const bool isThere = flow && level && level->levelObjectNumber == flow->currentSelectedLevel;
    sign->place = isThere ? Ref<Transform>(level->Place()) : nullptr;
    if (isThere) KeepClearOfRace();
    if (!isThere || (level == shown_ && level->levelObjectNumber == number_)) return;
    shown_ = level;
    number_ = level->levelObjectNumber;
    const Ref<SagaMapLevelObjectDumb> extra = level->Get<SagaMapLevelObjectDumb>();
    ribbon->SetText(LevelTitle(extra ? extra->Type() : LevelType::NORMAL, number_ + 1));
  }
  // Keeps long names out of the race's bar.
  void KeepClearOfRace() {
    const Ref<RaceModeSagaMapManager> race = RaceModeSagaMapManager::Instance();
    const Ref<RaceModeRaceProgressUI> bar = race ? race->progressUI : nullptr;
    float aside = 0;
    if (bar && bar->IsAwake()) {
      constexpr float gap = 8;
      const Rect& area = *bar->Get<Rect>();
      const float size = sign->Place().Scale().x, half = ribbon->Area().Size().x / 2;
      const float left = sign->Get<Rect>()->Center().x - half * size;
      aside = std::clamp((area.ToCanvas(area.Size()).x + gap - left) / std::max(size, 0.01f), 0.0f, half);
    }
    ribbon->Area().SetPosition({aside, ribbon->Area().Position().y});
  }

  Ref<SagaMapLevelObject> shown_;
  int number_ = -1;
};
}  // namespace

LevelSign AddLevelSign(Rect& signs, GameObject& level, const LevelPieces& pieces, SagaMapPlayerAvatar& ball) {
  SignPlace& sign = AddSign(signs, "Number", level.Place(), {0, numberHeight, 0});
  LevelTop& top = level.Add<LevelTop>();
  top.selected = pieces.selected;
  top.locked = pieces.locked;
  top.unlocked = pieces.unlocked;
  top.ball = ball;
  top.number = kit::AddText(*sign.Get<Rect>(), "Text", Layout::Fill(), kit::Plain(80));
  return {top.number, top};
}

Label& AddStoneSign(Rect& signs, Transform& stone) {
  SignPlace& sign = AddSign(signs, "Number", stone, {0, numberHeight, 0});
  return kit::AddText(*sign.Get<Rect>(), "Text", Layout::Fill(), kit::Plain(80));
}

void NumberStone(Label& sign, int level) {
  sign.SetText(std::to_string(level + 1));
  StyleNumber(sign, true);
}

void AddExtraLevelSign(Rect& signs, SagaMapLevelObjectDumb& level, bool isBoss, SagaMapPlayerAvatar& ball) {
  SignPlace& sign = AddSign(signs, isBoss ? "Boss" : "Bonus", level.Place(), {0, numberHeight, 0});
  Rect& look = sign.Get<Rect>()->AddPanel("Look", Layout::Fill());
  const Layout icon = Layout::Center({135, 135}, {0, isBoss ? 15.0f : 35.0f});
  kit::AddPicture(look, "Icon", icon, isBoss ? "icons/skull-and-crossbones!" : "icons/wrapped-gift!");
  ExtraLevel& extra = sign.Object().Add<ExtraLevel>();
  if (isBoss) {
    Ribbon& ribbon = AddRibbon(look, {0, -92});
    ribbon.SetText(Say("BOSS"));
    extra.ribbon = ribbon.Object();
  }
  extra.level = level;
  extra.look = look.Object();
  extra.ball = ball;
}

GameObject& AddVideoSign(Rect& signs, Transform& chest) {
  SignPlace& sign = AddSign(signs, "Video", chest, {0.55f, 0.95f, 0});
  return kit::AddPicture(*sign.Get<Rect>(), "Icon", Layout::Center({76, 76}), "icons/clapper-board!").Object();
}

void AddChosenLevelSign(Rect& signs, SagaMapPlayerAvatar& ball) {
  SignPlace& sign = AddSign(signs, "Chosen level", nullptr, {0, 0.3f, -0.95f});
  ChosenLevel& chosen = sign.Object().Add<ChosenLevel>();
  chosen.ball = ball;
  chosen.sign = sign;
  chosen.ribbon = AddRibbon(*sign.Get<Rect>(), {0, -34});
}

}  // namespace scenes
