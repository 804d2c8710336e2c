#include "game/run/finish/DiskSkillLabel.h"

#include <algorithm>
#include <utility>

#include "base/Random.h"
#include "engine/platform/Clock.h"
#include "engine/render/LetterMesh.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/render/Stickers.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/common/config/MasterConfigs.h"
#include "game/common/helpers/Collections.h"
#include "game/parts/islanddata/SymbolCollectionEvent.h"

namespace game {
using RewardType = DiskLuckReward::RewardType;

namespace {
constexpr float reelDelay = 0.55f, reelSeconds = 1.2f;

bool Runs(RewardType kind) {
  return kind == RewardType::CASH || kind == RewardType::TOKEN || kind == RewardType::SYMBOL;
}

// Counts only pictures of this kind: in token, token, symbol, symbol, index 1 of the symbols is
// the fourth picture. Returns null if the index is negative or too high. The cast gives null the
// same pointer type as the other return, which the deduced type requires.
template <class List>
auto* PictureAt(List& pictures, RewardType kind, int index) {
  for (auto& picture : pictures) {
    if (picture.kind == kind && index-- == 0) return &picture;
  }
  return static_cast<decltype(&*pictures.begin())>(nullptr);
}

void Show(const Ref<Renderer>& picture, bool shown) {
  if (picture) picture->Object().SetActive(shown);
}

// Returns how far the reel moves in a frame, as a part of the spacing. The reel slows down toward its end.
float ReelStep(float left, bool four) {
  const float factor = four ? 1 : 2;
  // The step is 0.3 until 0.8 s are left, then falls from 0.23 to about 0.14, and is 0.06 during
  // the last 0.3 s. A reel that does not have exactly four pictures moves twice as far.
  if (left > 0.3f && left < 0.8f) return (0.09f + left * 0.21f / reelSeconds) * factor;
  return (left < 0.3f ? 0.06f : 0.3f) * factor;
}
}  // namespace

// ---- the pictures ----

Renderer& DiskSkillLabel::AddPicture(const std::string& sprite, int place, bool shown) {
  GameObject& object = spriteRenderer.Copy(spriteContainer);
  object.Place().SetLocalPosition(object.Place().LocalPosition() + Vec3::Up * (yOffset * static_cast<float>(place)));
  object.SetActive(shown);
  Renderer& look = *object.Get<Renderer>();
  look.SetEnabled(!sprite.empty());  // some pictures consist only of text
  if (!sprite.empty()) look.overrides.SetNumber("_Picture", StickerNumber(sprite));
  look.overrides.SetNumber("_Transparency", 1);
  return look;
}

void DiskSkillLabel::AddText(Renderer& picture, const std::string& text) {
  if (text.empty()) return;
  constexpr float size = 0.55f;
  const Pose atFoot = {
      .position = {0, -0.8f, -0.1f}, .rotation = Rotation::Euler(-90, 0, 0), .scale = {size, size, size}};
  // As a child of the picture, the text moves and hides with it, and can still appear when the
  // picture's own renderer is disabled.
  Renderer& letters = picture.Object().AddChild("Text", atFoot).Add<Renderer>();
  letters.SetMesh(LetterMesh(text));
  letters.SetMaterial(Material::Named("solid"));
  letters.overrides.SetColor("_MidColor", Color::White);
}

void DiskSkillLabel::SetData(const std::vector<Entry>& entries) {
  // A running reel or a pending result would go on to work with the pictures that are destroyed
  // below, so both stop first.
  reel_.Stop();
  result_.Stop();
  for (Pictures* const before : {&spriteRenderers_, &fakeSprites_}) {
    for (const Picture& picture : std::exchange(*before, {})) {
      if (picture.look) picture.look->Object().Destroy();
    }
  }
  const auto has = [&](RewardType kind) { return std::ranges::find(entries, kind, &Entry::kind) != entries.end(); };
  const bool showsSymbol = has(RewardType::TOKEN) && has(RewardType::SYMBOL) &&
                           Config<VortelMasterConfig>().IsSymbolEventEnabled &&
                           SymbolCollectionEvent::Instance().IsUnlocked;
  for (const Entry& entry : entries) {
    int place = 0;
    for (const InputData& input : entry.pictures) {
      // Without symbols, each entry shows its first picture. With them, only the second entry
      // does, so the caller must put the symbols second. Both kinds were found, so entries[1]
      // exists.
      const bool shown = place == 0 && (!showsSymbol || &entry == &entries[1]);
      Renderer& picture = AddPicture(input.sprite, place++, shown);
      AddText(picture, input.text);
      spriteRenderers_.push_back({entry.kind, picture});
    }
  }
  for (const Entry& entry : entries) {
    if (Runs(entry.kind)) AddReel(entry);
  }
}

// Adds a blurred picture for each picture but the third.
void DiskSkillLabel::AddReel(const Entry& entry) {
  std::vector<std::string> sprites;
  if (entry.kind == RewardType::SYMBOL) {
    for (const InputData& input : entry.pictures) sprites.push_back(input.sprite);
  } else {
    sprites = entry.kind == RewardType::CASH ? blurredCash : blurredToken;
  }
  // Sprites repeat if there are too few: five pictures and two sprites give sprites 0, 1, 1, 0 for
  // the pictures 0, 1, 3, 4. Three tokens and three symbols give two each, a reel of four.
  for (std::size_t i = 0; i < entry.pictures.size() && !sprites.empty(); ++i) {
    if (i == 2) continue;
    Renderer& picture = AddPicture(sprites[i % sprites.size()], static_cast<int>(i), false);
    picture.overrides.SetNumber("_Blur", 1);
    fakeSprites_.push_back({entry.kind, picture});
  }
}

// ---- the reel ----

void DiskSkillLabel::StartShuffle(RewardType kind, int finalIndex) {
  if (!Runs(kind)) return;
  reel_.Stop();
  result_.Stop();
  reel_ = StartRoutine(Shuffle(kind));
  // This timer ends the reel after 0.55 + 1.2 = 1.75 s, independently of the loop in Shuffle.
  result_ = CallAfter(this, Seconds(reelDelay + reelSeconds), [this, kind, finalIndex] {
    reel_.Stop();
    SetSprite(finalIndex, kind);
  });
}

DiskSkillLabel::Pictures DiskSkillLabel::ReelOf(RewardType kind) const {
  Pictures mine, others;
  for (const Picture& picture : fakeSprites_) (picture.kind == kind ? mine : others).push_back(picture);
  // AddReel leaves out the third picture, so three real pictures have only two blurred ones. One
  // picture of another kind is borrowed to carry the missing real one.
  if (mine.size() < static_cast<std::size_t>(std::ranges::count(spriteRenderers_, kind, &Picture::kind)) &&
      !others.empty()) {
    mine.push_back(GetRandom(others, Random::OfDecoration()));
  }
  return mine;
}

// Places the pictures above each other in random order.
std::vector<Ref<Renderer>> DiskSkillLabel::LayOutReel() {
  std::vector<Ref<Renderer>> order;
  for (const Picture& picture : fakeSprites_) order.push_back(picture.look);
  order = GetRandoms(order, Random::OfDecoration());
  float place = 0;
  for (const Ref<Renderer>& look : order) {
    Show(look, true);
    look->Place().SetLocalPosition({0, yOffset * place++, 0});
    SetFadeSprite(*look, look->Place().LocalPosition().y);
  }
  return order;
}

void DiskSkillLabel::ShowRealPictures(const Pictures& reel, RewardType kind) {
  for (const Picture& picture : fakeSprites_) Show(picture.look, false);
  int index = 0;
  for (const Picture& picture : reel) {
    // The n-th picture of the reel takes the look of the n-th real picture of this kind. Reel
    // pictures without a counterpart stay hidden.
    const Picture* const real = PictureAt(spriteRenderers_, kind, index++);
    if (!real || !picture.look) continue;
    picture.look->overrides.SetNumber("_Picture", real->look->overrides.Number("_Picture"));
    picture.look->overrides.SetNumber("_Blur", 0);
    Show(picture.look, true);
  }
}

Routine DiskSkillLabel::Shuffle(RewardType kind) {
  const Pictures mine = ReelOf(kind);
  for (const Picture& picture : spriteRenderers_) Show(picture.look, false);
  const std::vector<Ref<Renderer>> order = LayOutReel();
  co_await Seconds(reelDelay);

  const bool four = order.size() == 4;
  bool isReset = false;
  for (float left = reelSeconds; left > 0;) {
    left -= Clock::FrameTime();
    // The factor of 60 turns a step per frame at 60 frames a second into one that fits the real
    // length of the frame, so the reel runs equally fast at other rates.
    const float step = ReelStep(left, four) * Clock::FrameTime() * 60;
    for (const Ref<Renderer>& look : order) {
      if (look) MoveSprite(look->Place(), step, four);
    }
    co_await NextFrame();
    if (isReset || left >= (four ? 0.35f : 0.5f)) continue;
    isReset = true;
    ShowRealPictures(mine, kind);  // slow enough for the player to recognise the real pictures
  }
}

void DiskSkillLabel::MoveSprite(Transform& picture, float step, bool four) const {
  // Four pictures at distance 1 fill a loop from 2 to -2, and three fill one from 1.5 to -1.5.
  // These limits do not follow yOffset, so they must be adapted if the distance changes.
  const float end = four ? 2 : 1.5f;
  float height = picture.LocalPosition().y - yOffset * step;
  if (height < -end) height = end;
  picture.SetLocalPosition({0, height, 0});
  SetFadeSprite(*picture.Get<Renderer>(), height);
}

void DiskSkillLabel::SetFadeSprite(Renderer& picture, float height) const {
  // A picture at height 0.25 or -0.25 gets 0.75. From a distance of 1 on it is invisible, which
  // hides the jump from the bottom to the top.
  picture.overrides.SetNumber("_Transparency", Remap(std::abs(height), 0, 1, 1, 0));
}

float DiskSkillLabel::Remap(float value, float fromLow, float fromHigh, float toLow, float toHigh) {
  if (fromLow == fromHigh) return toLow;
  // The range may run backwards: 5 in the range 10 to 0 maps to 0.5 in 0 to 1. An empty range has
  // returned above, as it would divide by zero.
  const float inside = std::clamp(value, std::min(fromLow, fromHigh), std::max(fromLow, fromHigh));
  return (toHigh - toLow) * (inside - fromLow) / (fromHigh - fromLow) + toLow;
}

void DiskSkillLabel::SetSprite(int finalIndex, RewardType kind) {
  constexpr float above = 1.8f, seconds = 0.25f;
  for (const Picture& picture : fakeSprites_) Show(picture.look, false);
  for (const Picture& picture : spriteRenderers_) Show(picture.look, false);
  // Both sets are hidden by now, so an index without a picture leaves the slot blank.
  const Picture* const result = finalIndex < 0 ? nullptr : PictureAt(spriteRenderers_, kind, finalIndex);
  if (!result || !result->look) return;
  result->look->overrides.SetNumber("_Transparency", 1);
  Show(result->look, true);
  Transform& place = result->look->Place();
  place.SetLocalPosition({0, above, 0});
  place.MoveTo({}, seconds).Play(this);
}

}  // namespace game
