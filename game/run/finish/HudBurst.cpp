#include "game/run/finish/HudBurst.h"

#include "base/Random.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Picture.h"

namespace game {

void HudBurst::OnCreated() {
  const Ref<Rect> area = Get<Rect>();
  for (int i = 0; i < count; ++i) {
    Picture& picture = area->AddChild<Picture>("Piece", Layout::Center({size, size}));
    const auto index = static_cast<std::size_t>(i);
    if (!sprites.empty()) {
      picture.SetSprite(sprites[index % sprites.size()]);
    } else if (!colors.empty()) {
      picture.SetColor(colors[index % colors.size()]);
      picture.SetRounding(size / 6);
    }
    picture.Object().SetActive(false);
    pictures_.push_back(picture);
  }
}

void HudBurst::Play() {
  flight_.Stop();
  Random& random = Random::OfDecoration();
  Sequence steps;
  float angle = random.Between(0.0f, 360.0f);
  for (const Ref<Picture>& picture : pictures_) {
    angle += 360 / static_cast<float>(count);
    const Vec3 way = Rotation::Around(Vec3::Forward, angle) * Vec3::Right * (reach * random.Between(0.5f, 1.0f));
    picture->Object().SetActive(true);
    // Starts away from the middle, so that the text in the middle stays readable.
    picture->Area().SetPosition(Vec2{way.x, way.y} * 0.4f);
    picture->Place().SetScale(1);
    picture->SetColor(picture->Color().WithAlpha(1));
    steps.At(0, picture->Area().MoveTo({way.x, way.y - fall}, seconds).Ease(Ease::OutCubic));
    steps.At(0, picture->Place().ScaleTo(0.4f, seconds).Ease(Ease::InQuad));
    steps.At(seconds / 2, picture->ColorTo(picture->Color().WithAlpha(0), seconds / 2));
  }
  steps.CallAt(seconds, [this] { Clear(); });
  flight_ = steps.InRealTime().Play(this);
}

void HudBurst::Clear() {
  flight_.Stop();
  for (const Ref<Picture>& picture : pictures_) {
    if (picture) picture->Object().SetActive(false);
  }
}

}  // namespace game
