#pragma once
#include <string>
#include <vector>

#include "engine/scene/Template.h"
#include "engine/tween/Tween.h"
#include "game/Game.h"
#include "game/master/data/Economy.h"

namespace game {

// The pictures on a slot of a reward disk: one for each amount that it may bring. For the player's reward they run past
// as on a reel, until the right one stays.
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
  std::vector<std::string> blurredCash, blurredToken;  // what runs past among them
  float yOffset = 1;                                   // from one picture to the next

  void SetData(const std::vector<Entry>& entries);     // in place of what it showed before
  void StartShuffle(RewardType kind, int finalIndex);  // cash, tokens and symbols only; others stay as they are

  void SetSprite(int finalIndex, RewardType kind);  // what the reel ends with
  void MoveSprite(Transform& picture, float step, bool four) const;
  void SetFadeSprite(Renderer& picture, float height) const;  // the further from the middle, the fainter
  // The value's place between the first two, as one between the last two, or between 0 and 1.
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

  Pictures spriteRenderers_, fakeSprites_;  // the pictures, and the blurred ones of the reel
  RoutineHandle reel_;
  Playback result_;  // comes after the reel, also when that was put away meanwhile
};

}  // namespace game
