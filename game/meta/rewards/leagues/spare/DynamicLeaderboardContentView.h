#pragma once
#include <functional>
#include <vector>

#include "engine/scene/Template.h"
#include "game/Game.h"
#include "game/meta/rewards/leagues/LeaderboardClimb.h"

namespace game {
class LeaderboardListItemView;
struct DynamicLeaderboardSettingsModel;

// A long list with a few rows. It scrolls by moving its own area: a row that leaves at one end comes back at the other
// with the next place.
class DynamicLeaderboardContentView : public Component {
 public:
  // ---- placed by the author ----
  Template listItemTemplate;  // with a LeaderboardListItemView
  int itemCount = 7;
  float spacing = 0;                                          // between rows
  const DynamicLeaderboardSettingsModel* settings = nullptr;  // how it moves
  std::function<LeaderboardListItemModel(int index)> ListItemModelCallback;

  void Initialize();      // once
  void ResetToDefault();  // the first rows, where it began
  int ItemCount() const { return itemCount; }
  int TopItemPosition() const { return position_ - itemCount; }
  int BottomItemPosition() const { return position_; }  // one past the lowest row
  LeaderboardListItemModel GetListItemModelFor(int index) const;

  // Both end when the rows have arrived: start them, or wait for them in another routine.
  Routine MoveUpPlaces(int places, float duration, std::function<void(int places)> passed);
  Routine MakeRoomForPlayerPosition(Vec2 position);  // on the canvas

  void AddToTop();     // the lowest row goes there
  void AddToBottom();  // the highest one

 private:
  void OnStart() override { Initialize(); }
  void OnFrame() override;
  struct Row {
    Ref<LeaderboardListItemView> view;
    int index = 0;
  };
  static float HeightOf(const Row& row);
  void ShowAt(Row& row, float y, int index);
  float Pitch() const { return listItemHeight_ + spacing; }

  Ref<Rect> area_;
  std::vector<Row> items_;  // the highest first
  Vec2 startAnchoredPos_;
  float lastFrameY_ = 0, deltaY_ = 0, listItemHeight_ = 0;
  int position_ = 0;
  bool initialized_ = false;
};

}  // namespace game
