#pragma once
#include <string>
#include <vector>

#include "engine/scene/Template.h"
#include "engine/tween/Tween.h"
#include "game/common/Game.h"
#include "game/parts/islanddata/Economy.h"

namespace game {

// The pictures on a slot of a reward disk, one for each amount that the slot may bring. Shows one picture at a time.
// When the ball has landed, the slot of the player's reward runs like a slot machine, and then shows the picture of the
// won amount.
class DiskSkillLabel : public Component {
 public:
  using RewardType = DiskLuckReward::RewardType;
  struct InputData {
    std::string text, sprite;
  };
  struct Entry {
    RewardType kind = RewardType::CASH;
    std::vector<InputData> pictures;
  };

  Template spriteRenderer;  // a renderer with the material "sticker", for one picture
  Ref<Transform> spriteContainer;
  std::vector<std::string> blurredCash, blurredToken;  // pictures that run past first; the label blurs them
  float yOffset = 1;                                   // distance between two pictures

  void SetData(const std::vector<Entry>& entries);     // replaces the earlier pictures
  void StartShuffle(RewardType kind, int finalIndex);  // works for cash, tokens and symbols; does nothing for others

  void SetSprite(int finalIndex, RewardType kind);  // slides the result into the slot
  // Moves a picture of the running reel down by `step` times yOffset. A picture that leaves at the bottom comes back at
  // the top. `four`: the reel has four pictures.
  void MoveSprite(Transform& picture, float step, bool four) const;
  void SetFadeSprite(Renderer& picture, float height) const;  // `height` above the middle: 0 is opaque, 1 invisible
  // Limits the value to the first range, and maps it to the second. Remap01 maps it to 0 to 1.
  static float Remap(float value, float fromLow, float fromHigh, float toLow, float toHigh);
  static float Remap01(float value, float min, float max) { return Remap(value, min, max, 0, 1); }

 private:
  struct Picture {
    RewardType kind;
    Ref<Renderer> look;
  };
  using Pictures = std::vector<Picture>;

  Renderer& AddPicture(const std::string& sprite, int place, bool shown);
  void AddText(Renderer& picture, const std::string& text);
  void AddReel(const Entry& entry);
  Routine Shuffle(RewardType kind);
  std::vector<Ref<Renderer>> LayOutReel();
  void ShowRealPictures(const Pictures& reel, RewardType kind);
  Pictures ReelOf(RewardType kind) const;

  Pictures spriteRenderers_, fakeSprites_;  // the real pictures, and the blurred ones of the reel
  RoutineHandle reel_;
  Playback result_;  // shows the result after the reel, even if the label was inactive in the meantime
};

}  // namespace game
