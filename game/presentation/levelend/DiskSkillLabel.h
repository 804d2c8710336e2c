#pragma once
#include <string>
#include <vector>

#include "engine/scene/Template.h"
#include "engine/tween/Tween.h"
#include "game/Game.h"
#include "game/master/data/Economy.h"

namespace game {

// The pictures on a slot of a reward disk, one for each amount that the slot may bring. For the player's reward, the
// pictures run past like on a slot machine until the right one stays.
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

  Template spriteRenderer;  // a renderer that shows a sticker
  Ref<Transform> spriteContainer;
  std::vector<std::string> blurredCash, blurredToken;  // blurred pictures that also run past
  float yOffset = 1;                                   // distance between two pictures

  void SetData(const std::vector<Entry>& entries);     // replaces the earlier pictures
  void StartShuffle(RewardType kind, int finalIndex);  // works for cash, tokens and symbols; does nothing for others

  void SetSprite(int finalIndex, RewardType kind);                   // shows the result
  void MoveSprite(Transform& picture, float step, bool four) const;  // `four`: the reel has four pictures
  void SetFadeSprite(Renderer& picture, float height) const;  // fades the picture with its distance from the middle
  // Maps the value from the first range to the second; Remap01 maps it to 0 to 1.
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
